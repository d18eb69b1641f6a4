import { formatnumber, sum, type Amount } from '../lib/numbers'
import type { Row } from '../lib/server'

/** Sums over lines: label, field, and decimals where they are fixed. */
export type Totals = Record<string, string | [field: string, decimals: number]>

export const totalsOf = (totals: Totals, lines: readonly Row[]) =>
  Object.entries(totals).map(([label, total]) => {
    const [field, decimals] = typeof total === 'string' ? [total, undefined] : total
    const value = sum(lines.map(line => line[field] as Amount))
    return { label, value: decimals === undefined ? value : formatnumber(value, decimals) }
  })
