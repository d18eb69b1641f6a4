/*
 * Gives goods sent back to suppliers a list in three status tabs and a page of details, both made
 * by stockRecords from one description. No form is defined, so nothing here writes such a record.
 */
import { amount, typed } from '../kit'
import { stockRecords } from './records'

/** Purchased goods that the warehouse has sent back. */
const record = stockRecords({
  name: '采购退库',
  controller: '/CGStockExit',
  status: 'StockExit',
  tabs: { 待审核: '01', 待过账: '02', 待开票: '03' },
  number: '退库单号',
  date: '退库日期',
  cause: typed('ReturnNotifyCode', '退货通知'),
  shows: { 退货总额: amount('PayingPurchaseMoney') },
  header: [
    { 退库单号: 'InOutCode', 公司机构: 'CompanyName' },
    { 退库日期: 'BillDate', 业务单元: 'BusinessTypeName' },
    { 采购部门: 'DeptName', 采购员: 'CountermanName' },
    { 采购类型: 'PurchaseTypeName', 创建方式: 'GenerationTypeName' },
    { 仓库: 'WareHouseName', 库管员: 'PersonName' },
    { 退货总额: 'PayingPurchaseMoney', 开票类型: 'BillingTypeName' },
    { 订单编号: 'PurchaseOrderCode', 退货通知: 'ReturnNotifyCode' },
  ],
  reach: [{ 交货地址: 'ArriveAddress' }],
})

/**
 * The string must stay equal to the name of the export below.
 */
export const CGStockExit = record.list('CGStockExitDetails')
export const CGStockExitDetails = record.details()
