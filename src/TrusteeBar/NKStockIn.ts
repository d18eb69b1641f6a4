/*
 * Builds the scanned pages for goods that a customer entrusts to the firm. One receipt object
 * gives name, controller and bill code to the bill, to both headers and to the typed correction,
 * so these cannot drift apart.
 */
import { receivingNotes } from '../bills/documents'
import * as by from '../bills/filters'
import { handled } from '../bills/outsourcing'
import { officePurchaseHeader, receivedTotals, purchaseLines, typedCorrection } from '../bills/purchase'
import { scannedBill } from '../bills/scannedBill'
import { asReceipt, customer, entrustedHeader, foundBy, nature, natureHelp, leftOpen } from './receipts'

const receipt = { name: '受托入库', controller: '/BarNKStockIn', billCode: 'NK11' }
const documents = ['PurchaseOrder', 'Rewinding', 'BlueInvoice', 'Contract']
/**
 * Shared lines serve the scanned bill; the typed correction gets the same document names and not
 * these lines.
 */
const lines = purchaseLines(...documents)

/** Goods that a customer entrusts to the firm. */
const bill = scannedBill({
  ...receipt,
  ...asReceipt,
  status: 'StockIn',
  header: entrustedHeader({ ...receipt, nature, customer }),
  lines,
})

export const NKStockIn = bill.list({ details: 'NKStockInDetails', filters: foundBy(by.customer) })
export const NKStockInDetails = bill.details({
  correction: 'NKStockInCiteCreate',
  typed: 'NKStockInUpdate',
  more: officePurchaseHeader,
})
export const NKStockInBarCreate = bill.scan()
export const NKStockInReferRewinding = bill.refer(receivingNotes, 'NKStockInCiteCreate', '2')
/**
 * The header is replaced here because the citing page looks the nature up in EntrustType_Help,
 * while the bill uses EntrustType. Receiving notes arrive with code 2 and load from
 * /RewindingCreate.
 */
export const NKStockInCiteCreate = bill.cite(
  { 1: '/OrderCreate', 2: '/RewindingCreate', 3: '/InvoiceCreate' },
  {
    header: entrustedHeader({ ...receipt, nature: natureHelp, customer }),
    sources: leftOpen(),
    needsQuantity: true,
    totals: receivedTotals,
  },
)
export const NKStockInUpdate = typedCorrection({ ...receipt, calls: handled }, ...documents)
