/*
 * Configures the common purchase pages for receipts from a supplier. The list is searched by any
 * partner, while the forms for scanning and citing ask for a supplier from the narrower field.
 */
import { bought } from '../bills/documents'
import * as by from '../bills/filters'
import { receivedTotals, settledAsStored } from '../bills/purchase'
import { anyPartner, headerWith, ownScannedPurchase } from './purchase'

/** Goods received from a supplier: scanned, alone or for orders, receiving notes and plans. */
const bill = ownScannedPurchase({
  name: '采购入库',
  controller: '/BarKFStockIn',
  status: 'StockIn',
  billCode: 'KF11',
  documents: ['PurchaseOrder', 'Rewinding', 'BlueInvoice', 'Contract'],
  notes: ['Rewinding', 'Planning'],
  party: anyPartner,
})

export const KFStockIn = bill.list('KFStockInDetails')
export const KFStockInDetails = bill.details('KFStockInCiteCreate', 'KFStockInUpdate')
/** What a supplier has delivered is known by its codes. */
export const KFStockInBarCreate = bill.scan({ counterparty: 'BaccCode' })
export const KFStockInReferOrder = bill.refer(bought.orders, 'KFStockInCiteCreate', '1')
export const KFStockInReferRewinding = bill.refer(bought.deliveries, 'KFStockInCiteCreate', '2')
export const KFStockInReferPlanning = bill.refer(bought.plans, 'KFStockInCiteCreate', '3')
/**
 * Citing replaces the shared header just to exchange the usual cash settlement for
 * settledAsStored, and brings its own totals. The keys match the refer codes, so a plan passes '3'
 * and is fetched through '/PlanningCreate'.
 */
export const KFStockInCiteCreate = bill.cite(
  { 1: '/OrderCreate', 2: '/RewindingCreate', 3: '/PlanningCreate' },
  { header: headerWith(by.supplier, settledAsStored), needsQuantity: true, totals: receivedTotals },
)
export const KFStockInUpdate = bill.update()
