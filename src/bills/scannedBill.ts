import * as kit from '../kit'
import type { Field, FormDefinition, Only, TableDefinition } from '../kit'
import { codeOf } from '../lib/server'
import { unit } from './bill'
import { madeByHand } from './header'
import { actionsOf, asScanned, goodsNeeded, scannedFigures, stockBill, type StockBill } from './stockBill'

/**
 * A stock bill that is made with the scanner in hand: the server makes its lines of the scanned codes, and a save
 * sends the header alone. How such pages work is told below, once for all bills.
 */
export interface ScannedBill<Key extends string> extends StockBill<Key>, Judged<Key> {}

/** By what the server judges the codes. */
interface Judged<Key extends string> {
  /** The kind of bill. */
  billCode?: string
  /** A field of the header. */
  counterparty?: NoInfer<Key>
}

/** What one form of a bill has of its own. */
interface Differs<Key extends string>
  extends Partial<Pick<FormDefinition<Key>, 'header' | 'first' | 'checks' | 'sources'>>, Judged<Key> {
  /** What has been scanned must come to something. Nothing else is asked of its lines: nobody can type into them. */
  needsQuantity?: true
  /** What is summed up of its lines, where that is not what a typed bill sums up. */
  totals?: TableDefinition['totals']
  /** It is not saved before anything has been scanned. */
  needsGoods?: boolean
  /** Its server takes no `id`, not even an empty one. */
  withoutId?: true
}

/**
 * A scanned bill is corrected by scanning, and by typing where its goods have no codes. One that is only changed by typing
 * names the page for that as `update`, like any other.
 */
type ScannedDetails<Key extends string> =
  | { correction: string; typed: string; more?: readonly Field[] }
  | Parameters<ReturnType<typeof stockBill<Key>>['details']>[0]

/** What all forms of a bill have in common. */
type Shared<Key extends string> = Omit<FormDefinition<Key>, 'title' | 'saves'>

/** Goods may come with their pieces, and with what they are worth, whatever the bill itself tells of them. */
export const alsoSummed: NonNullable<TableDefinition['totals']> = {
  件数: ['VisualUnitQuantity', undefined, 'if any'],
  金额: ['PurchaseMoney', 2, 'if any'],
}

/** A document may tell the unit alone. */
export const companyFollows = kit.when(
  'loaded',
  async ({ values, choicesOf }) => {
    if (codeOf(values.CompanyID) || !codeOf(values.BusinessTypeID)) return
    const units = await choicesOf(unit.key)
    Object.assign(values, units.find(({ code }) => codeOf(code) === codeOf(values.BusinessTypeID))?.also)
  },
  '公司机构',
)

export function scannedBill<Key extends string, Said extends string = never>(
  bill: Only<ScannedBill<Key>, Said>,
) {
  const { name, controller } = bill
  const { totals: own } = bill.lines
  /** Its own sums stand first, and as it tells them. */
  const totals = { ...own, ...alsoSummed, ...own }
  const pages = stockBill<Key>(bill)
  /** The quantity stands first in a line. */
  const [quantity] = bill.lines.first ?? []
  const itsCheck = quantity && { [quantity.key]: bill.lines.checks?.[quantity.key] }

  const judgedBy = ({ billCode = bill.billCode, counterparty = bill.counterparty }: Judged<Key>) => ({
    billCode,
    counterparty,
    figures: scannedFigures,
  })

  /** The server is told last for what the page was opened, if for anything. */
  const form = (
    {
      header = bill.header,
      withoutId,
      first,
      checks = bill.checks,
      needsQuantity,
      totals = bill.lines.totals,
      needsGoods,
    }: Differs<Key>,
    id: Field,
  ): Shared<Key> => ({
    first,
    header: withoutId ? header : [...header, id as Field<Key>],
    checks,
    lines: { ...asScanned(bill.lines), checks: needsQuantity && itsCheck, totals },
    needsLines: goodsNeeded(needsGoods),
  })

  return {
    ...pages,

    details: (details: ScannedDetails<Key>) =>
      pages.details(
        'correction' in details
          ? { ...details, update: details.correction, extras: { code: 'update' } }
          : details,
      ),

    /**
     * A bill of whatever is scanned. Some are saved by another controller than their own: what has been scanned tells it
     * which bill it is to make.
     */
    scan: <Said extends string = never>({
      path,
      ...differs
    }: Only<Differs<Key> & { path?: string }, Said> = {}) =>
      kit.form<Key>({
        title: '扫码' + name,
        ...form({ needsGoods: !!path, totals, ...differs }, kit.constant('id', 0)),
        sources: { ...kit.byToday, ...kit.byUser, ...madeByHand, ...differs.sources },
        scans: judgedBy(differs),
        saves: kit.inserts(path ?? controller + '/Insert', 'again'),
      }),

    /**
     * Makes a bill of a cited document, by the action of its cite code; only the document's goods can be scanned.
     * The same page corrects a saved bill, which any other code means: that keeps all it has but its date, which is
     * proposed anew.
     */
    cite: <Said extends string = never>(
      actions: Record<string, string>,
      { sources, ...differs }: Only<Differs<Key>, Said> = {},
    ) =>
      kit.form<Key>(({ code }) => {
        const common: Shared<Key> = {
          ...form(differs, { key: 'id', label: '' }),
          scans: judgedBy(differs),
        }
        return Object.hasOwn(actions, String(code))
          ? {
              ...common,
              title: name + '（引用单据）',
              sources: { ...kit.byToday, ...kit.byUser, ...sources, id: kit.byOpener },
              cites: actionsOf(controller, actions),
              effects: [companyFollows],
              saves: kit.inserts(controller + '/Insert', 'close'),
            }
          : {
              ...common,
              title: '修改' + name,
              sources: { ...kit.byToday, id: kit.byOpener },
              corrects: controller + '/getOne',
              saves: kit.updates(controller + '/Update'),
            }
      }),
  }
}
