/*
 * Declares the list and details of goods taken back into the warehouse, with no form to enter or
 * change them.
 */
import { typed } from '../kit'
import { stockRecords } from './records'

/** Goods that the warehouse has taken back from customers. */
const record = stockRecords({
  name: '销售退库',
  controller: '/XSSellExit',
  status: 'SellExit',
  number: '退库单号',
  quantity: 'OutQuantity',
  tabs: { 待审核: '01', 待过账: '02', 待开票: '03' },
  filters: [typed('RejectCode', '退货单号')],
  sends: [
    'SellOrderCode',
    'RejectCode',
    'InOutCode',
    'PersonCode',
    'BusinessTypeID',
    'CompanyID',
    'DeptCode',
    'BaccCode',
    'WareHouseCode',
  ],
  cause: { 退货单号: 'RejectCode' },
})

/**
 * The string must stay equal to the name of the export below, which the list opens.
 */
export const XSSellExit = record.list('XSSellExitDetails')
export const XSSellExitDetails = record.details()
