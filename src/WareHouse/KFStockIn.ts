/*
 * Sets up the pages for goods received from a supplier. Orders, receiving notes and plans are
 * picked on refer pages of their own, which lead to one citing page.
 */
import { bought, partOf } from '../bills/documents'
import { ownPurchase } from './trade'

/** Goods received from a supplier, by hand or from orders, receiving notes and plans. */
const bill = ownPurchase({
  name: '采购入库',
  controller: '/KFStockIn',
  status: 'StockIn',
  numbers: partOf('Requisite', 'Planning', 'Rewinding'),
  documents: ['Rewinding', 'Requisite'],
})

export const KFStockIn = bill.list({ details: 'KFStockInDetails', creates: 'KFStockInCreate' })
export const KFStockInDetails = bill.details({ update: 'KFStockInUpdate' })

export const KFStockInReferOrder = bill.refer(bought.orders, 'KFStockInCiteCreate', 1)
export const KFStockInReferRewinding = bill.refer(bought.deliveries, 'KFStockInCiteCreate', 2)
// One plan makes one bill.
export const KFStockInReferPlanning = bill.refer({ ...bought.plans, many: false }, 'KFStockInCiteCreate', '3')

/**
 * The keys repeat the codes of the refer pages: an order comes with 1, a receiving note with 2.
 */
export const KFStockInCiteCreate = bill.takeOver({
  1: '/OrderCreate',
  2: '/RewindingCreate',
  3: '/InvoiceCreate',
})
export const KFStockInCreate = bill.create()
export const KFStockInUpdate = bill.update()
