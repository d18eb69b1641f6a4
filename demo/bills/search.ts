import type { Bill } from '../firm.ts'
import { paged, text, type Answer, type Row } from '../answers.ts'
import { isCode } from '../masters.ts'

const NO_FILTERS = /^(userName|dbName|uuid|unitType|MobileID|page|billDate(Start|End)|\w+StatusCode)$/i
/** Some codes that end like those of the tabs are picked. */
const isFilter = (field: string) => isCode(field) || !NO_FILTERS.test(field)

/** Bills may tell the hour as well, and some clients say "null" where no day is chosen. */
const day = (date: unknown) => text(date).replace('null', '').slice(0, 10)

/**
 * Picked codes must be the same, typed texts may be a part. The first of an item's rows is its header, whose own partner
 * or department is meant; the lines count for what it doesn't tell, and for numbers.
 */
export function matching<Item>(items: Item[], body: Row, rowsOf: (item: Item) => Row[]) {
  const from = day(body.billDateStart ?? body.BillDateStart)
  const to = day(body.billDateEnd ?? body.BillDateEnd)
  const filters = Object.entries(body)
    .filter(([field, value]) => isFilter(field) && text(value))
    .map(([field, value]) => [field, text(value).toLowerCase()] as const)
  function fits([header = {}, ...lines]: Row[], field: string, wanted: string) {
    const told = (row: Row) => text(row[field]).toLowerCase()
    if (!isCode(field)) return [header, ...lines].some(row => told(row).includes(wanted))
    return field in header ? told(header) === wanted : lines.some(row => told(row) === wanted)
  }
  if (!from && !to && !filters.length) return items
  return items.filter(item => {
    const rows = rowsOf(item)
    const date = day(rows[0]?.BillDate)
    if ((from && date < from) || (to && date > to)) return false
    return filters.every(([field, wanted]) => fits(rows, field, wanted))
  })
}

/** What a bill is searched by. */
export const rowsOf = ({ header, tables }: Bill) => [header, ...Object.values(tables).flat()]

/** One page of the rows that fit a query. */
export const search = (rows: Row[], body: Row): Answer =>
  paged(
    matching(rows, body, row => [row]),
    body.page,
    row => row,
  )
