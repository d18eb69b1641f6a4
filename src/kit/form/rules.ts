import {
  dividedBy,
  formatnumber,
  HIDDEN,
  inPlainSigns,
  isBlank,
  isHidden,
  isNumber,
  isZero,
  minus,
  numberOf,
  sum,
  times,
  type Amount,
} from '../../lib/numbers'
import type { Row } from '../../lib/server'
import type { Field, Formula, Operand, Values } from '../definitions/field'
import type { Rule } from '../definitions/rules'
import { isFigure } from '../kinds'

export const sets = (fills: Field, by: Formula, ...also: Field[]): Rule => ({
  fills,
  by,
  also: also.map(({ key }) => key),
})

export const onLeaving = (rule: Rule): Rule => ({ ...rule, onLeaving: true })

/** A way to work a figure out of others, mostly of two. */
const outOf =
  <Fields extends readonly Field[] = [one: Field, other: Field]>(result: Formula['result']) =>
  (...fields: Fields): Formula => ({ of: fields.map(({ key }) => key), result })

/**
 * Both figures are needed: when one is taken out the result goes too. Beside one that was missing anyway the result has
 * come from elsewhere, and stays; so it does beside one of 0, which is how servers keep an empty one.
 */
const both = (work: (one: Amount, other: Amount) => string | undefined) =>
  outOf((operands, now) => {
    const wasMissing = ({ value, changed }: Operand) =>
      !changed && (isBlank(value) || (isZero(value) && !isZero(now)))
    if (operands.some(wasMissing)) return undefined
    return operands.some(({ value }) => isBlank(value)) ? '' : work(operands[0]?.value, operands[1]?.value)
  })

export const product = both(times)
/** A rate that is missing or 0 converts nothing. */
export const byRate = both((figure, rate) => (isZero(rate) ? undefined : times(figure, rate)))
export const perRate = both(dividedBy)

/**
 * So much for each unit of a figure. Without a rate, or with one of 0, it is the figure itself, but for one that differed
 * from it already.
 */
export const atRate = outOf(([figure, rate], now) => {
  if (isBlank(figure?.value) && !figure?.changed) return undefined
  if (!isZero(rate?.value)) return times(figure?.value, rate?.value)
  const isApart = !rate?.changed && !isZero(now) && !numberOf(now).eq(numberOf(figure?.was))
  return isApart ? undefined : times(figure?.value, 1)
})

/** An empty figure counts as 0, here and in what follows. */
export const difference = outOf(([from, less]) => minus(from?.value, less?.value))
export const total = outOf<readonly Field[]>(parts => sum(parts.map(({ value }) => value)))
/** So much for each, and something besides. */
export const productAnd = outOf<[figure: Field, each: Field, besides: Field]>(([figure, each, besides]) =>
  sum([times(figure?.value, each?.value), besides?.value]),
)

/** What is left of a price when a rate goes off it; without a rate the former result stays. */
export const lessPercent = outOf(([price, rate]) => {
  if (isBlank(rate?.value) && !rate?.changed) return undefined
  if (isBlank(price?.value)) return price?.changed ? '' : undefined
  return times(price?.value, dividedBy(minus(100, rate?.value), 100))
})

/**
 * What a rate has added to a figure that contains it, to the cent. Without the other of the two nothing changes, and
 * it is empty where the one that has just been filled in is 0.
 */
export const percentWithin = outOf(([one, other]) => {
  const [now, before] = one?.changed ? [one, other] : [other, one]
  if (isBlank(before?.value) || numberOf(before?.value).lt(0)) return undefined
  if (isZero(now?.value)) return ''
  const within = dividedBy(times(one?.value, other?.value), sum([100, other?.value]))
  return within && formatnumber(within, 2)
})

function isOutside(value: Amount, { range }: Field, record: Values) {
  const figure = numberOf(value)
  return !!range && (figure.lt(0) || (!!range.upTo && figure.gt(numberOf(record[range.upTo]))))
}

/** Two decimals stand in full, longer ones lose their trailing noughts. */
function rounded(value: Amount, decimals: number) {
  const text = formatnumber(value, decimals)
  return decimals > 2 ? text.replace(/\.?0+$/, '') : text
}

/** A figure as its field keeps it: what lies outside its range is 0, and what would not be sent of it is cut off. */
export function settled(value: string | number, field: Field, record: Values) {
  const { range, cents, decimals } = field
  if (!isBlank(value) && !isNumber(value)) return value
  if (!range && !cents) {
    const fits = decimals === undefined || numberOf(value).round(decimals).eq(numberOf(value))
    return fits ? value : rounded(value, decimals)
  }
  const kept = isOutside(value, field, record) ? numberOf(0) : numberOf(value)
  return kept.toFixed(cents && !kept.eq(kept.round(0)) ? 2 : undefined)
}

/**
 * What people type is shown at once in plain signs, and what lies outside its range is put right: a save may be the next
 * tap. Decimals may go on, and what a comma means only shows in the end.
 */
export function asTyped(typed: string | number, field: Field, record: Values) {
  const value = isFigure(field) ? inPlainSigns(String(typed)) : typed
  const isWhole = !/\D/.test(String(value))
  return field.range && (isWhole || isOutside(value, field, record)) ? settled(value, field, record) : value
}

/** No screen has room for more decimals. */
const ENDLESS = 10

/** A worked-out figure as it is shown. */
const shownFigure = (value: string, field: Field, record: Values) =>
  isNumber(value) ? settled(rounded(value, field.decimals ?? ENDLESS), field, record) : value

/** Works a figure out that is `now` another one; undefined where the figures it needs are no numbers. */
export function workOut(
  { of, result }: Formula,
  record: Row,
  changed: (key: string) => boolean = () => false,
  now?: Amount,
  former: Values = {},
) {
  const operands = of.map(key => ({ value: record[key] as Amount, changed: changed(key), was: former[key] }))
  if (isBlank(now) && operands.some(({ value }) => isHidden(value))) return HIDDEN
  if (operands.some(({ value }) => !isBlank(value) && !isNumber(value))) return undefined
  return result(operands, now)
}

/**
 * Writes values into a record and brings the figures that depend on them in step. What has just been given,
 * and what follows from it already, is not worked out again. What has been typed took the place of the `former` values.
 */
export function fillIn(
  record: Values,
  given: Values,
  rules: readonly Rule[],
  offered: (field: Field) => boolean = () => true,
  former?: Values,
) {
  const changed = new Set(Object.keys(given))
  Object.assign(record, given)
  const isChanged = (key: string) => changed.has(key)
  for (const { fills, by, also } of rules) {
    // Nothing new comes into what the record doesn't offer, but what stands there goes along.
    if (changed.has(fills.key) || (!offered(fills) && isZero(record[fills.key]))) continue
    if (!by.of.some(isChanged) && !also.some(isChanged)) continue
    const result = workOut(by, record, isChanged, record[fills.key], former)
    if (result === undefined) continue
    // A figure that was missing anyway takes nothing along.
    if (result || !isBlank(record[fills.key])) changed.add(fills.key)
    record[fills.key] = shownFigure(result, fills, record)
  }
}
