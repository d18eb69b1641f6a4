import { formatnumber, sum, type Amount } from '../lib/numbers'
import type { Row } from '../lib/server'
import { fieldsIn, readable, valueFor, type Shown } from './show'

/**
 * Sums over lines: label, field, and decimals where they are fixed. Those that only some bills have are left out of
 * others.
 */
export type Totals = Record<string, Shown | [field: Shown, decimals?: number, told?: 'if any']>

/** `counts` tells which lines a field counts for, where that is not all of them. */
export const totalsOf = (
  totals: Totals,
  lines: readonly Row[],
  counts: (field: string) => ((line: Row) => boolean) | undefined = () => undefined,
) =>
  Object.entries(totals).flatMap(([label, total]) => {
    const [shown, decimals, told] = typeof total === 'string' ? [total] : total
    const fields = fieldsIn(shown)
    const [field = ''] = fields
    const fits = counts(field)
    const value = sum((fits ? lines.filter(fits) : lines).map(line => valueFor(fields, line) as Amount))
    if (told && value === '0') return []
    return { label, value: decimals === undefined ? readable(value, field) : formatnumber(value, decimals) }
  })
