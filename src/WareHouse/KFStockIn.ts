import { typed } from '../kit'
import * as by from '../bills/filters'
import { purchase } from './trade'

/** Goods received from a supplier, by hand or from orders, receiving notes and plans. */
const bill = purchase({
  name: '采购入库',
  controller: '/KFStockIn',
  status: 'StockIn',
  numbers: ['RequisiteCode', 'PlanningCode', 'RewindingCode'],
  documents: ['Rewinding', 'Requisite'],
  citing: 'KFStockInCiteCreate',
})

export const KFStockIn = bill.list({ details: 'KFStockInDetails', creates: 'KFStockInCreate' })
export const KFStockInDetails = bill.details({ update: 'KFStockInUpdate' })

export const KFStockInReferOrder = bill.refer({
  word: 'Order',
  called: '采购订单',
  also: [by.order],
  code: 1,
})
export const KFStockInReferRewinding = bill.refer({
  word: 'Rewinding',
  called: '收料单',
  numbered: typed('RewindingCode', '收料单号'),
  also: [by.order],
  code: 2,
})
export const KFStockInReferPlanning = bill.refer({
  word: 'Planning',
  called: '采购计划',
  numbered: typed('PlanningCode', '计划单号'),
  shows: { 日期: 'BillDate', 部门: 'DeptName', 采购类型: 'PurchaseTypeName' },
  // One plan makes one bill.
  many: undefined,
  code: '3',
})

export const KFStockInCiteCreate = bill.takeOver({
  1: '/OrderCreate',
  2: '/RewindingCreate',
  3: '/InvoiceCreate',
})
export const KFStockInCreate = bill.create('StockInlsshuju')
export const KFStockInUpdate = bill.update()
