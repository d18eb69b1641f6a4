import type { Answer, Row } from './answers.ts'
import type { Table } from './firm.ts'

/** What stands in place of a figure that the user may not see. */
export const STARS = '***'

/** A bill without what goods cost. */
export const withoutPrices = (answer: Answer) =>
  JSON.parse(
    JSON.stringify(answer, (field, value: unknown) =>
      /(Price|Money)$/.test(field) && value ? STARS : value,
    ),
  ) as Answer

/** What comes back with stars is as it is stored, and the money is that of the quantity now. */
export function uncovered(
  row: Row,
  stored: Row = {},
  { quantity = '', price = ['', ''] }: Partial<Table> = {},
): Row {
  const hidden = Object.keys(row).filter(field => row[field] === STARS)
  const known = { ...row, ...Object.fromEntries(hidden.map(field => [field, stored[field]])) }
  const [cost, money] = price
  return hidden.includes(money) ? { ...known, [money]: Number(known[cost]) * Number(known[quantity]) } : known
}
