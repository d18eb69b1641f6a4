import { byToday } from '../kit'
import { outsourcingDocuments, outsourcingFilters } from '../bills/outsourcing'
import {
  newPurchaseLines,
  purchaseCard,
  purchaseChecks,
  purchaseHeader,
  storedPurchaseLines,
} from '../bills/purchase'
import { noContact, threeTabs } from '../bills/stock'
import { stockBill, withItsDocument } from '../bills/stockBill'

const cited = ['PurchaseOrder', 'Rewinding', 'BlueInvoice', 'Contract']

/** A bill with an outside processor. */
export function outsourcing(name: string, controller: string, status: string) {
  const bill = stockBill({
    name,
    controller,
    status,
    tabs: threeTabs,
    shows: purchaseCard,
    header: purchaseHeader,
    lines: storedPurchaseLines(...cited),
    checks: purchaseChecks,
  })

  return {
    list: (details: string) => bill.list({ details, filters: outsourcingFilters() }),

    details: (update: string) => bill.details({ update }),

    /** `documents` is the word of what is cited in the controller's actions. */
    refer: (title: string, documents: string, page: string) =>
      bill.refer(outsourcingDocuments(title, documents, page)),

    cite: (documents: string) => bill.cite({ 1: `/${documents}Create` }, { sources: noContact }),

    create: (draft: string) => bill.create(draft, { lines: newPurchaseLines(...cited), needsGoods: true }),

    update: () => bill.update({ header: purchaseHeader.map(withItsDocument), sources: byToday }),
  }
}
