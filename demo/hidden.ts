import type { Answer, Row } from './answers.ts'
import type { Table } from './firm.ts'

/** What stands in place of a figure that the user may not see. */
export const STARS = '***'

/** An answer without what anything costs. */
export const withoutPrices = (answer: Answer) =>
  JSON.parse(
    JSON.stringify(answer, (field, value: unknown) =>
      /(Price|Money)$/.test(field) && value ? STARS : value,
    ),
  ) as Answer

/** What comes back with stars is as it is known, and the money is that of the quantity now. */
export function uncovered(
  row: Row,
  known: Row = {},
  { quantity = '', price = ['', ''] }: Partial<Table> = {},
): Row {
  const hidden = Object.keys(row).filter(field => row[field] === STARS)
  const whole = {
    ...row,
    ...Object.fromEntries(hidden.map(field => [field, known[field] ?? known.InTaxPrice])),
  }
  const [cost, money] = price
  return hidden.includes(money) ? { ...whole, [money]: Number(whole[cost]) * Number(whole[quantity]) } : whole
}
