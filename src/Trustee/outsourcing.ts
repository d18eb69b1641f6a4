import { byToday, calling, unsent } from '../kit'
import { threeTabs } from '../bills/bill'
import { noContact } from '../bills/contacts'
import { partOf } from '../bills/documents'
import * as by from '../bills/filters'
import { asEntrusted } from '../bills/moving'
import {
  handled,
  itsOperation,
  outsourcingFilters,
  outsourcingNotes,
  workOf,
  type Note,
} from '../bills/outsourcing'
import { purchaseCard, purchaseChecks, purchaseHeader, purchaseLines } from '../bills/purchase'
import { stockBill, withItsDocument } from '../bills/stockBill'

const documents = ['PurchaseOrder', 'Rewinding', 'BlueInvoice', 'Contract']

const supplier = by.supplier.label

/** A bill with an outside processor, who is known as a supplier. */
export function outsourcing(name: string, controller: string, status: string, note: Note) {
  const header = calling(handled, purchaseHeader)
  const bill = stockBill({
    ...asEntrusted({ name }),
    controller,
    status,
    tabs: threeTabs,
    shows: purchaseCard,
    header: [...header, ...unsent(...itsOperation, ...workOf(note))],
    lines: purchaseLines(...documents),
    checks: purchaseChecks,
  })

  return {
    list: (details: string) =>
      bill.list({ details, filters: outsourcingFilters({ ...by.partner, label: supplier }) }),

    details: (update: string) => bill.details({ update, more: partOf('TrustSend') }),

    refer: (page: string) => bill.refer(outsourcingNotes(note, supplier), page, '1'),

    cite: () => bill.cite({ 1: `/${note}Create` }, { sources: noContact }),

    create: (draft: string) => bill.create(draft, { needsGoods: true }),

    update: () => bill.update({ header: header.map(withItsDocument), sources: byToday }),
  }
}
