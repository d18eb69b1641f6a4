import { fourTabs } from '../bills/bill'
import { traded, type SalesNote } from '../bills/documents'
import * as by from '../bills/filters'
import { asEntrusted } from '../bills/moving'
import { saleOf, salesCard, salesChecks, salesFilters, salesHeader, salesLines } from '../bills/sales'
import { stockBill } from '../bills/stockBill'

interface Sale {
  name: string
  controller: string
  status: string
  actionId?: string
  /** What the sales department prepares for it. */
  note: SalesNote
}

/** A bill about entrusted goods that a customer gets or returns. */
export function entrustedSale({ note, ...bill }: Sale) {
  const pages = stockBill({
    ...asEntrusted(bill),
    tabs: fourTabs,
    shows: salesCard,
    header: [...salesHeader, ...saleOf(note)],
    lines: salesLines('SellOrder', note.word, 'Contract'),
    checks: salesChecks,
  })

  return {
    ...pages,

    list: (details: string) =>
      pages.list({
        details,
        filters: salesFilters(note),
      }),

    refer: (page: string, differs?: Record<'action' | 'goods' | 'id' | 'number', string>) =>
      pages.refer({ ...traded(by.customer, note), ...differs }, page, '2'),

    /** How the goods are fetched is agreed with the customer each time. */
    cite: () =>
      pages.cite(
        { 1: '/OrderCreate', 2: `/${note.word}Create` },
        { asCited: true, sources: { DeliveryModeCode: '', DeliveryModeName: '' } },
      ),
  }
}
