/*
 * Turns a short description of an outsourcing bill into functions that make its pages. The caller
 * supplies the name, controller, status and kind of note, and later the names of the pages to
 * link. The header, lines and checks are those of purchases, and the note decides which documents
 * can be listed and cited.
 */
import { byToday, calling, leftEmpty, unsent } from '../kit'
import { threeTabs } from '../bills/bill'
import { contact } from '../bills/contacts'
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

/**
 * The list filters by partner but shows this label, and the notes are listed under the same one.
 */
const supplier = by.supplier.label

interface Outsourced {
  name: string
  controller: string
  status: string
  /** What has been agreed with the processor. */
  note: Note
}

/** A bill with an outside processor, who is known as a supplier. */
export function entrustedOutsourcing({ note, ...bill }: Outsourced) {
  // Kept apart because the update page takes this plain purchase header, without the unsent fields
  // that the bill adds to it.
  const header = calling(handled, purchaseHeader)
  const pages = stockBill({
    ...asEntrusted(bill),
    tabs: threeTabs,
    shows: purchaseCard,
    header: [...header, ...unsent(...itsOperation, ...workOf(note))],
    lines: purchaseLines(...documents),
    checks: purchaseChecks,
  })

  return {
    list: (details: string) =>
      pages.list({ details, filters: outsourcingFilters({ ...by.partner, label: supplier }) }),

    details: (update: string) => pages.details({ update, more: partOf('TrustSend') }),

    // Code '1' matches the single path in cite, which is built from the note: TrustSend gives
    // /TrustSendCreate.
    refer: (page: string) => pages.refer(outsourcingNotes(note, supplier), page, '1'),

    /** It has contacts of its own. */
    cite: () => pages.cite({ 1: `/${note}Create` }, { sources: leftEmpty(...contact) }),

    create: () => pages.create({ needsGoods: true }),

    update: () => pages.update({ header: header.map(withItsDocument), sources: byToday }),
  }
}
