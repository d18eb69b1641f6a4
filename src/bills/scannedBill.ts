import * as kit from '../kit'
import type { FormDefinition } from '../kit'
import { keepsLocations, scannedLine } from './stock'
import { stockBill, type StockBill } from './stockBill'

/**
 * A stock bill that is made with the scanner in hand: the server makes its lines of the scanned codes, and a save
 * sends the header alone. How such pages work is told below, once for all bills.
 */
export interface ScannedBill<Key extends string> extends StockBill<Key> {
  /** The kind of bill, by which the server judges the codes. */
  billCode?: string
  /** The field of the header by which it judges them, too. */
  counterparty?: Key
}

/** What one form of a bill has of its own. */
type Differs<Key extends string> = Partial<Pick<FormDefinition<Key>, 'header' | 'checks' | 'sources'>>

export function scannedBill<Key extends string>(bill: ScannedBill<Key>) {
  const { name, controller, header, lines, checks, billCode, counterparty } = bill
  const { effects = keepsLocations } = bill
  const pages = stockBill(bill)
  const form = { header, checks, effects, lines: { ...lines, ...scannedLine } }

  return {
    ...pages,

    /** A saved bill is changed on the page that also makes one of a document. */
    details: (correction: string) =>
      pages.details({ update: correction, extras: { code: 'update' }, codes: 'InOutBarTable' }),

    /** A bill of whatever is scanned; some are saved by another controller than their own. */
    scan: ({ path = controller + '/Insert', sources, ...differs }: Differs<Key> & { path?: string } = {}) =>
      kit.form<Key>({
        title: '扫码' + name,
        ...form,
        ...differs,
        sources: { ...kit.byToday, ...kit.byUser, ...kit.byHand, ...sources },
        batch: { billCode, counterparty },
        saves: kit.inserts(path, 'again'),
      }),

    /**
     * Makes a bill of a cited document, whose goods are still to be scanned, or corrects a saved one: its opener
     * says so by the code "update".
     */
    cite: (
      cites: Record<string, string>,
      {
        sources,
        correction,
        ...differs
      }: Differs<Key> & { correction?: FormDefinition<Key>['sources'] } = {},
    ) =>
      kit.form<Key>(({ code }) => {
        const common = { ...form, ...differs, batch: { billCode, counterparty, limited: true } }
        return code === 'update'
          ? {
              ...common,
              title: '修改' + name,
              sources: correction,
              corrects: controller + '/getOne',
              saves: kit.updates(controller + '/Update'),
            }
          : {
              ...common,
              title: name + '（引用单据）',
              sources: { ...kit.byToday, ...kit.byUser, ...sources },
              cites: Object.fromEntries(
                Object.entries(cites).map(([code, action]) => [code, controller + action]),
              ),
              saves: kit.inserts(controller + '/Insert', 'close'),
            }
      }),
  }
}
