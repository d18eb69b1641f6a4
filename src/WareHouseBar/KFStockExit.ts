/*
 * Configures the common purchase pages for returns to a supplier. Four refer pages lead to one
 * cite page, and the code each passes decides which action supplies the lines.
 */
import { bought } from '../bills/documents'
import * as by from '../bills/filters'
import { anyPartner, headerWith, ownScannedPurchase } from './purchase'

/** Goods sent back to a supplier: scanned, alone or for orders, notices and receipts. */
const bill = ownScannedPurchase({
  name: '采购退库',
  controller: '/BarKFStockExit',
  status: 'StockExit',
  billCode: 'KF12',
  documents: ['PurchaseOrder', 'ReturnNotify', 'MentNotify', 'AddInOut', 'Contract'],
  notes: ['ReturnNotify', 'MentNotify', 'AddInOut'],
  party: by.supplier,
})

export const KFStockExit = bill.list('KFStockExitDetails')
export const KFStockExitDetails = bill.details('KFStockExitCiteCreate', 'KFStockExitUpdate')
/**
 * Scanning replaces the shared header to offer all partners as suppliers, whereas citing keeps the
 * narrower supplier field.
 */
export const KFStockExitBarCreate = bill.scan({ header: headerWith(anyPartner), needsQuantity: true })
export const KFStockExitReferOrder = bill.refer(bought.orders, 'KFStockExitCiteCreate', '1')
export const KFStockExitReferReturnNotify = bill.refer(bought.returns, 'KFStockExitCiteCreate', '2')
export const KFStockExitReferMentNotify = bill.refer(bought.exchanges, 'KFStockExitCiteCreate', '3')
export const KFStockExitReferStockIn = bill.refer(bought.receipts, 'KFStockExitCiteCreate', '4')
/**
 * The order must agree with the refer pages: exchanges, for instance, pass '3' and so need
 * '/MentNotifyCreate' under 3.
 */
export const KFStockExitCiteCreate = bill.cite(
  { 1: '/OrderCreate', 2: '/ReturnNotifyCreate', 3: '/MentNotifyCreate', 4: '/StockInCreate' },
  { needsQuantity: true },
)
export const KFStockExitUpdate = bill.update()
