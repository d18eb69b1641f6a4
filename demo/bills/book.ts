import type { Bill, BillKind, Book, Firm } from '../firm.ts'
import { paged, Refusal, text, type Answer, type Row } from '../answers.ts'
import { itemOf, named } from '../masters.ts'
import { dialectOf } from './dialect.ts'
import { goodsTable, isChecked, openStates, stepsOf, words } from './kinds.ts'
import { sampleBills } from './samples.ts'
import { matching, rowsOf } from './search.ts'
import { sumOf } from './shapes.ts'

const personName = (code: unknown) => itemOf('PersonCode', code)?.name ?? ''

/** All bills of one kind, the newest first, and how they are shown. */
export function createBook(controller: string, kind: BillKind, firm: Firm): Book {
  const bills = sampleBills(controller, kind, firm)
  const [goodsLines = '', { quantity = '', price = [], sums: further = '' } = {}] = goodsTable(kind) ?? []

  /** Bills that are closed as a whole, not line by line, say so. */
  const { Close: closed } = stepsOf(kind)

  /** How far a bill has got: 0 until others can cite it, 1 in its last state. */
  function progress(state: string) {
    const codes = Object.keys(kind.states)
    const [open, end] = [codes.indexOf(openStates(kind)[0]!), codes.length - 1]
    return end > open ? Math.max(0, (codes.indexOf(state) - open) / (end - open)) : 0
  }

  /** A header with its names, as lists and single bills show it. */
  function headerRow({ id, header, state, road, tables }: Bill): Row {
    const known = { ...header, [kind.id]: id }
    const told: Row = { ...named(known), ...kind.worksOut?.(known, progress(state), tables) }
    return {
      ...told,
      MakerName: personName(header.Maker),
      CheckerName: personName(header.Checker),
      IsExistLocation: !!itemOf('WareHouseCode', told.WareHouseCode)?.more.IsExistLocation,
      ...(closed && { ClosedownFlag: state >= closed.to }),
      [kind.status + 'StatusCode']: (kind.stateWords?.[state] ?? state).padEnd(4),
      [kind.status + 'StatusName']: kind.states[state],
      ...(kind.road === 'walked' && road!.status()),
    }
  }

  /** Its lines under one name, also those that follow from its header. */
  function linesOf(bill: Bill, name: string): Row[] {
    const { follows, worksOut } = kind.tables?.[name] ?? {}
    const done = progress(bill.state)
    const lines = follows ? follows(headerRow(bill), done) : (bill.tables[name] ?? [])
    return worksOut ? lines.map(line => ({ ...line, ...worksOut(line, done) })) : lines
  }
  const tablesOf = (bill: Bill): Bill['tables'] =>
    Object.fromEntries(
      Object.keys({ ...bill.tables, ...kind.tables }).map(name => [name, linesOf(bill, name)]),
    )
  const goodsOf = (bill: Bill) => linesOf(bill, goodsLines)

  /** Each line of its first table, alone and together with what the header tells. */
  function lineRows(bill: Bill) {
    const [first = ''] = Object.keys(kind.tables ?? {})
    const header = headerRow(bill)
    return linesOf(bill, first).map(line => ({
      line,
      row: { ...header, ...named(line), [kind.id]: bill.id },
    }))
  }

  const goodsText = (line: Row) =>
    `${text(line.MaterialName)} ${text(line.SpeciModel)} ${text(line[quantity])}${text(line.UnitName)}`

  return {
    controller,
    kind,
    bills,
    say: dialectOf(controller),
    proposals: new Map(),
    find(id) {
      const bill = bills.find(bill => bill.id === text(id))
      if (!bill) throw new Refusal(`${kind.title}不存在或已被删除`)
      return bill
    },
    titleOf: bill => kind.title + text(bill.header[kind.number]),
    headerRow,
    linesOf,
    tablesOf,
    lineRows,
    listRow(bill) {
      const summed = [quantity, ...price.slice(1), ...words(further)].filter(Boolean)
      const sums = summed.map(field => [field, sumOf(goodsOf(bill), field)])
      return { ...Object.fromEntries(sums), ...headerRow(bill) } as Row
    },
    goodsOf,
    goodsText,
    goodsTexts: (bill, field) => goodsOf(bill).map(line => ({ [field]: goodsText(line) })),
  }
}

/** Lists which goods the bills of several controllers have moved, the latest first. */
export const summing =
  (controllers: string[]) =>
  (body: Row, { book }: Firm): Answer => {
    const rows = controllers.map(book).flatMap(({ bills, kind, lineRows }) => {
      const moved = bills.filter(({ state }) => isChecked(kind, state))
      return matching(moved, body, rowsOf).flatMap(lineRows)
    })
    rows.sort(({ row: one }, { row: other }) => text(other.BillDate).localeCompare(text(one.BillDate)))
    return paged(rows, body.page, ({ row }) => row)
  }
