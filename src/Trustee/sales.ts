import { typed } from '../kit'
import { numberOf, traded, type Traded } from '../bills/documents'
import * as by from '../bills/filters'
import { salesCard, salesChecks, salesHeader, salesLines } from '../bills/sales'
import { fourTabs } from '../bills/stock'
import { stockBill } from '../bills/stockBill'

interface Sale {
  name: string
  controller: string
  status: string
  actionId?: string
  /** What the sales department prepares for it. */
  note: Traded
}

/** A bill about entrusted goods that a customer gets or returns. */
export function sales({ note, ...told }: Sale) {
  const bill = stockBill({
    ...told,
    tabs: fourTabs,
    shows: salesCard,
    header: salesHeader,
    lines: salesLines('SellOrder', note.word, 'Contract'),
    checks: salesChecks,
  })

  return {
    ...bill,

    list: (details: string) =>
      bill.list({
        details,
        filters: by.trade(typed('SellOrderCode', '销售订单号'), by.customer, numberOf(note)),
      }),

    refer: (page: string, differs?: { title: string; action: string; goods: string }) =>
      bill.refer({ ...traded(by.customer, note), ...differs, cites: { page, code: '2' } }),

    /** How the goods are fetched is agreed with the customer each time. */
    cite: () =>
      bill.cite(
        { 1: '/OrderCreate', 2: `/${note.word}Create` },
        { asCited: true, sources: { DeliveryModeCode: '', DeliveryModeName: '' } },
      ),
  }
}
