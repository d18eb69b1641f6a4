import { paged, Refusal, text, type Answer, type Row } from '../answers.ts'
import { isCode, itemOf, named } from '../masters.ts'
import { dialectOf } from './dialect.ts'
import { goodsTable, isChecked, type Bill, type BillKind } from './kinds.ts'
import { sampleBills } from './samples.ts'
import { sumOf } from './shapes.ts'
import type { Firm } from './store.ts'

export type Book = ReturnType<typeof createBook>

const personName = (code: unknown) => itemOf('PersonCode', code)?.name ?? ''

/** All bills of one kind, the newest first, and how they are shown. */
export function createBook(controller: string, kind: BillKind) {
  const bills = sampleBills(controller, kind)
  const [goodsLines = '', { quantity = '', price = [] } = {}] = goodsTable(kind) ?? []
  const goodsOf = (bill: Bill) => bill.tables[goodsLines] ?? []

  /** A header with its names, as lists and single bills show it. */
  function headerRow({ id, header, state, road }: Bill): Row {
    return {
      ...named(header),
      [kind.id]: id,
      MakerName: personName(header.Maker),
      CheckerName: personName(header.Checker),
      IsExistLocation: !!itemOf('WareHouseCode', header.WareHouseCode)?.more.IsExistLocation,
      [kind.status + 'StatusCode']: state.padEnd(4),
      [kind.status + 'StatusName']: kind.states[state],
      ...(kind.road === 'walked' && road!.status()),
    }
  }

  const goodsText = (line: Row) =>
    `${text(line.MaterialName)} ${text(line.SpeciModel)} ${text(line[quantity])}${text(line.UnitName)}`

  return {
    controller,
    kind,
    bills,
    say: dialectOf(controller),
    /** The numbers of what is cited by the bills that were proposed under an id. */
    proposals: new Map<string, string>(),
    find(id: unknown) {
      const bill = bills.find(bill => bill.id === text(id))
      if (!bill) throw new Refusal(`${kind.title}不存在或已被删除`)
      return bill
    },
    /** How messages call a bill. */
    titleOf: (bill: Bill) => kind.title + text(bill.header[kind.number]),
    headerRow,
    listRow(bill: Bill): Row {
      const summed = [quantity, ...price.slice(1)].filter(Boolean)
      const sums = summed.map(field => [field, sumOf(goodsOf(bill), field)])
      return { ...Object.fromEntries(sums), ...headerRow(bill) } as Row
    },
    goodsOf,
    goodsText,
    /** The goods of a bill as texts, each in a row of its own. */
    goodsTexts: (bill: Bill, field: string) => goodsOf(bill).map(line => ({ [field]: goodsText(line) })),
  }
}

const NO_FILTERS = /^(userName|dbName|uuid|unitType|MobileID|page|billDate(Start|End)|\w+StatusCode)$/i

/**
 * Picked codes must be the same, typed texts may be a part; the lines count as well as the header, which is
 * the first of an item's rows.
 */
export function matching<Item>(items: Item[], body: Row, rowsOf: (item: Item) => Row[]) {
  const from = text(body.billDateStart ?? body.BillDateStart)
  const to = text(body.billDateEnd ?? body.BillDateEnd)
  const filters = Object.entries(body)
    .filter(([field, value]) => !NO_FILTERS.test(field) && text(value))
    .map(([field, value]) => [field, text(value).toLowerCase()] as const)
  const fits = (row: Row, field: string, wanted: string) => {
    const value = text(row[field]).toLowerCase()
    return isCode(field) ? value === wanted : value.includes(wanted)
  }
  if (!from && !to && !filters.length) return items
  return items.filter(item => {
    const rows = rowsOf(item)
    const date = text(rows[0]?.BillDate)
    if ((from && date < from) || (to && date > to)) return false
    return filters.every(([field, wanted]) => rows.some(row => fits(row, field, wanted)))
  })
}

/** What a bill is searched by. */
export const rowsOf = ({ header, tables }: Bill) => [header, ...Object.values(tables).flat()]

/** Lists what the bills of several controllers have moved, the latest first. */
export const summing =
  (controllers: string[]) =>
  (body: Row, { book }: Firm): Answer => {
    const rows = controllers.map(book).flatMap(({ bills, kind, listRow }) => {
      const moved = bills.filter(({ state }) => isChecked(kind, state))
      return matching(moved, body, rowsOf).map(listRow)
    })
    rows.sort((one, other) => text(other.BillDate).localeCompare(text(one.BillDate)))
    return paged(rows, body.page, row => row)
  }
