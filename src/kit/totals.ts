import { formatnumber, sum, type Amount } from '../lib/numbers'
import type { Row } from '../lib/server'
import { readable, toldBy } from './show'

/**
 * Sums over lines: label, field, and decimals where they are fixed; of "One|Other" the one by which a line tells it. Those
 * that only some bills have are left out of others.
 */
export type Totals = Record<string, string | [field: string, decimals?: number, told?: 'if any']>

/** `counts` tells which lines a field counts for, where that is not all of them. */
export const totalsOf = (
  totals: Totals,
  lines: readonly Row[],
  counts: (field: string) => ((line: Row) => boolean) | undefined = () => undefined,
) =>
  Object.entries(totals).flatMap(([label, total]) => {
    const [field, decimals, told] = typeof total === 'string' ? [total] : total
    const fits = counts(field)
    const fields = field.split('|')
    const amountIn = (line: Row) => line[toldBy(fields, line) ?? ''] as Amount
    const value = sum((fits ? lines.filter(fits) : lines).map(amountIn))
    if (told && value === '0') return []
    return { label, value: decimals === undefined ? readable(value, field) : formatnumber(value, decimals) }
  })
