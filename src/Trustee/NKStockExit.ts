/*
 * Derives the pages for goods sent back from a stockBill that borrows its header, lines, card and
 * checks from purchases. Return notices reach the citing page through the reference page; the
 * create page starts without one. The list, details and update pages are linked by their names.
 */
import { byToday, calling } from '../kit'
import { fourTabs } from '../bills/bill'
import { numberOf, returnNotices } from '../bills/documents'
import * as by from '../bills/filters'
import { handled } from '../bills/outsourcing'
import { purchaseCard, purchaseChecks, purchaseHeader, purchaseLines, purchaseOf } from '../bills/purchase'
import { stockBill } from '../bills/stockBill'

/**
 * The lines refer to these five kinds of document; the header above them takes just ReturnNotify,
 * MentNotify and AddInOut.
 */
const documents = ['PurchaseOrder', 'ReturnNotify', 'MentNotify', 'AddInOut', 'Contract']

/** Entrusted goods that go back to where they came from, by hand or from return notices. */
const bill = stockBill({
  name: '受托退货',
  controller: '/NKStockExit',
  status: 'StockExit',
  tabs: fourTabs,
  shows: purchaseCard,
  header: [...calling(handled, purchaseHeader), ...purchaseOf('ReturnNotify', 'MentNotify', 'AddInOut')],
  lines: purchaseLines(...documents),
  checks: purchaseChecks,
})

export const NKStockExit = bill.list({
  details: 'NKStockExitDetails',
  filters: by.trade(numberOf('PurchaseOrder'), by.supplier),
})

export const NKStockExitDetails = bill.details({ update: 'NKStockExitUpdate' })

/**
 * Code '2' picks /ReturnNotifyCreate from the four paths of the citing page.
 */
export const NKStockExitReferReturnNotify = bill.refer(returnNotices(), 'NKStockExitCiteCreate', '2')

export const NKStockExitCiteCreate = bill.cite({
  1: '/OrderCreate',
  2: '/ReturnNotifyCreate',
  3: '/MentNotifyCreate',
  4: '/StockInCreate',
})

export const NKStockExitCreate = bill.create()

export const NKStockExitUpdate = bill.update({ sources: byToday })
