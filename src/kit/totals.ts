import { formatnumber, sum, type Amount } from '../lib/numbers'
import type { Row } from '../lib/server'

/** Sums over lines: label, field, and decimals where they are fixed. */
export type Totals = Record<string, string | [field: string, decimals: number]>

/** `counts` tells which lines a field counts for, where that is not all of them. */
export const totalsOf = (
  totals: Totals,
  lines: readonly Row[],
  counts: (field: string) => ((line: Row) => boolean) | undefined = () => undefined,
) =>
  Object.entries(totals).map(([label, total]) => {
    const [field, decimals] = typeof total === 'string' ? [total, undefined] : total
    const fits = counts(field)
    const value = sum((fits ? lines.filter(fits) : lines).map(line => line[field] as Amount))
    return { label, value: decimals === undefined ? value : formatnumber(value, decimals) }
  })
