import { Refusal, text, type Row } from '../answers.ts'
import { isCode, itemOf, named } from '../masters.ts'
import type { Bill, BillKind, State } from './kinds.ts'
import { personName, sampleBills } from './samples.ts'

export type Book = ReturnType<typeof createBook>

const STATES: Record<State, string> = {
  saved: '待提交',
  submitted: '已提交',
  finished: '已完成',
  closed: '已关闭',
}

/** All bills of one kind, the newest first, and how they are shown. */
export function createBook(name: string, kind: BillKind) {
  const bills = sampleBills(name, kind)

  /** A header with its names, as lists and single bills show it. */
  function headerRow({ id, header, state }: Bill): Row {
    return {
      ...named(header),
      [kind.id]: id,
      MakerName: personName(header.Maker),
      CheckerName: personName(header.Checker),
      IsExistLocation: !!itemOf('WareHouseCode', header.WareHouseCode)?.more.IsExistLocation,
      [kind.status + 'StatusCode']: kind.tabs[state],
      [kind.status + 'StatusName']: STATES[state],
    }
  }

  const sumOf = (bill: Bill, field: string) =>
    Number(bill.lines.reduce((sum, line) => sum + Number(line[field] ?? 0), 0).toFixed(4))

  const goodsText = (line: Row) =>
    `${text(line.MaterialName)} ${text(line.SpeciModel)} ${text(line[kind.quantity ?? ''])}${text(line.UnitName)}`

  return {
    kind,
    bills,
    /** What is cited by the bills that were proposed under an id. */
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
      const sums = [kind.quantity, kind.price?.[1]].filter(field => field !== undefined)
      return { ...headerRow(bill), ...Object.fromEntries(sums.map(field => [field, sumOf(bill, field)])) }
    },
    goodsText,
    /** The goods of a bill as texts, each in a row of its own. */
    goodsTexts: (bill: Bill, field: string) => bill.lines.map(line => ({ [field]: goodsText(line) })),
    /** How many bills wait to be submitted. */
    waiting: () => bills.filter(bill => bill.state === 'saved').length,
  }
}

const NO_FILTERS = /^(userName|dbName|uuid|unitType|MobileID|page|billDate(Start|End)|\w+StatusCode)$/i

/** Picked codes must be the same, typed texts may be a part; the lines count as well as the header. */
export function matching(bills: Bill[], body: Row) {
  const from = text(body.billDateStart ?? body.BillDateStart)
  const to = text(body.billDateEnd ?? body.BillDateEnd)
  const filters = Object.entries(body)
    .filter(([field, value]) => !NO_FILTERS.test(field) && text(value))
    .map(([field, value]) => [field, text(value).toLowerCase()] as const)
  const fits = (row: Row, field: string, wanted: string) => {
    const value = text(row[field]).toLowerCase()
    return isCode(field) ? value === wanted : value.includes(wanted)
  }
  return bills.filter(({ header, lines }) => {
    const date = text(header.BillDate)
    if ((from && date < from) || (to && date > to)) return false
    return filters.every(([field, wanted]) => [header, ...lines].some(row => fits(row, field, wanted)))
  })
}
