import { blankAtFirst } from '../kit'
import { receivingNotes } from '../bills/documents'
import * as by from '../bills/filters'
import { storedPurchaseLines, typedCorrection } from '../bills/purchase'
import { scannedBill } from '../bills/scannedBill'
import { company, unit } from '../bills/stock'
import { customer, entrusted, entrustedHeader, nature, natureHelp, notCited } from './receipts'

const receipt = { name: '受托入库', controller: '/BarNKStockIn', billCode: 'NK11' }
const documents = ['PurchaseOrder', 'Rewinding', 'BlueInvoice', 'Contract']
const lines = storedPurchaseLines(...documents)

/** Goods that a customer entrusts to the firm. */
const bill = scannedBill({
  ...receipt,
  ...entrusted,
  status: 'StockIn',
  header: entrustedHeader({ ...receipt, nature, customer }),
  lines,
})

export const NKStockIn = bill.list({
  details: 'NKStockInDetails',
  filters: [
    ...by.date,
    by.number,
    by.person,
    by.dept,
    by.customer,
    by.wareHouse,
    unit,
    ...blankAtFirst(company),
  ],
})
export const NKStockInDetails = bill.details({ correction: 'NKStockInCiteCreate' })
export const NKStockInBarCreate = bill.scan()
export const NKStockInReferRewinding = bill.refer(receivingNotes)
export const NKStockInCiteCreate = bill.cite(
  { 1: '/OrderCreate', 2: '/RewindingCreate', 3: '/InvoiceCreate' },
  {
    header: entrustedHeader({ ...receipt, nature: natureHelp, customer }),
    sources: notCited,
    scanned: { checks: lines.checks, totals: { ...lines.totals, 金额: 'PurchaseMoney' } },
  },
)
export const NKStockInUpdate = typedCorrection(receipt, ...documents)
