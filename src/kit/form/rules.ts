import {
  dividedBy,
  formatnumber,
  isBlank,
  isNumber,
  isZero,
  minus,
  times,
  type Amount,
} from '../../lib/numbers'
import type { Field, Values } from '../fields'

/** A figure that others make up. */
export interface Formula {
  of: readonly string[]
  /** The result; empty where it has lost its ground, undefined where the former one stays. */
  result(operands: readonly Operand[]): string | undefined
}

export interface Operand {
  value: Amount
  /** It has just changed. */
  changed: boolean
}

/** Fills a field whenever one of the fields has changed that make it up. */
export interface Rule {
  fills: Field
  by: Formula
  /** Further fields that set it off. */
  also: readonly string[]
}

export const sets = (fills: Field, by: Formula, ...also: Field[]): Rule => ({
  fills,
  by,
  also: also.map(({ key }) => key),
})

type Work = (one: Amount, other: Amount) => string | undefined

/** Both figures are needed: when one is taken out the result goes too, one that never was changes nothing. */
const both =
  (work: Work) =>
  (one: Field, other: Field): Formula => ({
    of: [one.key, other.key],
    result(operands) {
      const empty = operands.filter(({ value }) => isBlank(value))
      if (empty.length) return empty.some(({ changed }) => changed) ? '' : undefined
      return work(operands[0]?.value, operands[1]?.value)
    },
  })

export const product = both(times)
/** A rate that is missing or 0 converts nothing. */
export const byRate = both((figure, rate) => (isZero(rate) ? undefined : times(figure, rate)))
export const perRate = both(dividedBy)

/** An empty figure counts as 0. */
export const difference = (one: Field, other: Field): Formula => ({
  of: [one.key, other.key],
  result: ([from, less]) => minus(from?.value, less?.value),
})

/** What is left of a price when a rate goes off it; without a rate the former result stays. */
export const lessPercent = (price: Field, rate: Field): Formula => ({
  of: [price.key, rate.key],
  result([price, rate]) {
    if (isBlank(rate?.value) && !rate?.changed) return undefined
    if (isBlank(price?.value)) return price?.changed ? '' : undefined
    return times(price?.value, dividedBy(minus(100, rate?.value), 100))
  },
})

/** A worked-out figure as it is shown: two decimals stand in full, longer ones lose their trailing noughts. */
function shownFigure(value: string, { decimals }: Field) {
  if (decimals === undefined || !isNumber(value)) return value
  const text = formatnumber(value, decimals)
  return decimals > 2 ? text.replace(/\.?0+$/, '') : text
}

/** Works a figure out; undefined where the figures it needs are no numbers. */
function workOut({ of, result }: Formula, record: Values, changed: (key: string) => boolean) {
  const operands = of.map(key => ({ value: record[key], changed: changed(key) }))
  if (operands.some(({ value }) => !isBlank(value) && !isNumber(value))) return undefined
  return result(operands)
}

/**
 * Writes values into a record and brings the figures that depend on them in step. What has just been given,
 * and what follows from it already, is not worked out again.
 */
export function change(
  record: Values,
  given: Values,
  rules: readonly Rule[],
  offered: (field: Field) => boolean = () => true,
) {
  const changed = new Set(Object.keys(given))
  Object.assign(record, given)
  const isChanged = (key: string) => changed.has(key)
  for (const { fills, by, also } of rules) {
    if (changed.has(fills.key) || !offered(fills)) continue
    if (!by.of.some(isChanged) && !also.some(isChanged)) continue
    const result = workOut(by, record, isChanged)
    if (result === undefined) continue
    record[fills.key] = shownFigure(result, fills)
    changed.add(fills.key)
  }
}
