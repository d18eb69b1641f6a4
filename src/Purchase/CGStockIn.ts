/*
 * Gives goods taken into the warehouse a list and a page of details, both made by stockRecords
 * from one description. Beside the goods it follows the money: invoiced, applied for and paid.
 */
import { amount, typed } from '../kit'
import { stockRecords } from './records'

/** The list and the single bill have a name each for it. */
const total = '{PayingPurchaseMoney|EPayingPurchaseMoney}'

/** Purchased goods that the warehouse has taken in. */
const record = stockRecords({
  name: '采购入库',
  controller: '/CGStockIn',
  status: 'StockIn',
  tabs: { 待审核: '01', 待过账: '02', 待开票: '03', 待付款: '04' },
  number: '入库单号',
  date: '入库日期',
  cause: typed('RewindingCode', '采购收料'),
  shows: { 采购总额: amount(total), 付款金额: 'EPayingPaymentMoney' },
  more: { 申请付款: 'EPayingApplyMoney', 工程项目: 'ProjectName' },
  header: [
    { 入库单号: 'InOutCode', 入库日期: 'BillDate' },
    { 公司机构: 'CompanyName', 业务单元: 'BusinessTypeName' },
    { 采购部门: 'DeptName', 采购员: 'CountermanName' },
    { 采购类型: 'PurchaseTypeName', 创建方式: 'GenerationTypeName' },
    { 仓库: 'WareHouseName', 库管员: 'PersonName' },
    { 付款条件: 'PaymentTermName', 开票类型: 'BillingTypeName' },
    { 入库总额: total, 已开票额: 'EPayingInvoiceMoney' },
    { 已请款额: 'EPayingApplyMoney', 已付款额: 'EPayingPaymentMoney' },
    { 订单编号: 'PurchaseOrderCode', 采购收料: 'RewindingCode' },
  ],
})

/**
 * Opens the export below by its name, so rename both together.
 */
export const CGStockIn = record.list('CGStockInDetails')
/**
 * Takes no argument, as its header was given above; there total has to find its amount under
 * either name.
 */
export const CGStockInDetails = record.details()
