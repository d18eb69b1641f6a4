/*
 * Sets up the list and the single-record page of outgoing stock: one call to stockRecords fixes
 * the names, keys and filters, and both pages are drawn from its result.
 */
import { fromMaster, typed } from '../kit'
import { stockRecords } from './records'
import { drivenBy, receivers } from './sales'

/** Goods that the warehouse has sent to customers. */
const record = stockRecords({
  name: '销售出库',
  controller: '/XSSellOut',
  status: 'SellOut',
  number: '出库单号',
  quantity: 'OutQuantity',
  tabs: { 待审核: '01', 待过账: '02', 待开票: '03', 待收款: '04' },
  filters: [typed('DeliveryCode', '送货单号'), fromMaster('Project', '项目')],
  sends: [
    'SellOrderCode',
    'DeliveryCode',
    'InOutCode',
    'PersonCode',
    'DeptCode',
    'BusinessTypeID',
    'CompanyID',
    'ProjectCode',
    'BaccCode',
    'WareHouseCode',
  ],
  cause: { 送货单号: 'DeliveryCode', 项目: 'ProjectName' },
})

export const XSSellOut = record.list('XSSellOutDetails')
/**
 * These sections follow the goods and the contacts, which stockRecords puts first.
 */
export const XSSellOutDetails = record.details(receivers, {
  title: '运输信息',
  pairs: [{ 承运单位: 'TrafficUnitName', 运单号: 'TrafficNumber' }, ...drivenBy],
})
