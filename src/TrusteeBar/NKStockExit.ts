/*
 * Builds the scanned pages for entrusted goods that go back to their owner. The shared receipt
 * settings bring tabs, card and checks, and this code adds header, line documents and page links.
 * The typed correction is built apart from the scanned bill, by typedCorrection.
 */
import { carried, looked } from '../kit'
import { returnNotices } from '../bills/documents'
import { handled } from '../bills/outsourcing'
import { officePurchaseHeader, purchaseLines, typedCorrection } from '../bills/purchase'
import { scannedBill } from '../bills/scannedBill'
import {
  asReceipt,
  customer,
  customerAsSupplier,
  entrustedHeader,
  foundBy,
  natureHelp,
  leftOpen,
} from './receipts'

const giveBack = { name: '受托退货', controller: '/BarNKStockExit', billCode: 'NK12' }
const documents = ['PurchaseOrder', 'ReturnNotify', 'MentNotify', 'AddInOut', 'Contract']
const purchaseType = looked('PurchaseType', '采购类型', 'PurchaseType')

/**
 * The bill itself picks the customer from BaccRef, the citing page from SupplierRef; the rest of
 * the header is the same for both.
 */
const headerFor = (owner: typeof customer) =>
  entrustedHeader(
    { ...giveBack, nature: natureHelp, customer: owner },
    purchaseType,
    ...carried('ProjectCode'),
  )

/** Entrusted goods that go back to whom they belong. */
const bill = scannedBill({
  ...giveBack,
  ...asReceipt,
  status: 'StockExit',
  header: headerFor(customer),
  lines: purchaseLines(...documents),
})

export const NKStockExit = bill.list({ details: 'NKStockExitDetails', filters: foundBy(customerAsSupplier) })
export const NKStockExitDetails = bill.details({
  correction: 'NKStockExitCiteCreate',
  typed: 'NKStockExitUpdate',
  more: officePurchaseHeader,
})
export const NKStockExitBarCreate = bill.scan()
export const NKStockExitReferReturnNotify = bill.refer(
  returnNotices(customerAsSupplier),
  'NKStockExitCiteCreate',
  '2',
)
/**
 * The keys are the codes that a refer page passes on: return notices come with 2 and so load from
 * /ReturnNotifyCreate. The purchase type joins the fields that a cited document leaves open.
 */
export const NKStockExitCiteCreate = bill.cite(
  { 1: '/OrderCreate', 2: '/ReturnNotifyCreate', 3: '/MentNotifyCreate', 4: '/StockInCreate' },
  { header: headerFor(customerAsSupplier), sources: leftOpen(purchaseType) },
)
export const NKStockExitUpdate = typedCorrection(
  { ...giveBack, cashIsFixed: true, calls: handled },
  ...documents,
)
