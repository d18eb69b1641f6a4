import { formatnumber, isBlank, isHidden, isNumber, isZero, numberOf, type Amount } from '../../lib/numbers'
import { textOf } from '../../lib/server'
import type { Field, Values } from '../definitions/field'
import type { Check, Checks, Rule } from '../definitions/rules'
import { isFigure, valueOf } from '../kinds'
import { isSame } from './belongings'
import { asLoaded } from './record'
import { settled } from './rules'
import { filled } from '../show'

/** All that is said of most fields. */
export const required = '请填写{label}'

/** Neither empty nor 0. */
export const notZero = (message = '第{place}条货品{label}未填写'): Check => ({ fails: isZero, message })

/** More than 0. */
export const positive = (message: string): Check => ({ fails: value => !numberOf(value).gt(0), message })

/** No less than a number; an empty figure counts as 0. */
export const atLeast = (least: number, message: string): Check => ({
  fails: value => numberOf(value).lt(least),
  message,
})

/** At least 0, which must be said. */
export const notNegative = (message: string): Check => ({
  fails: value => isBlank(value) || numberOf(value).lt(0),
  message,
})

/** No more than a number, or than another field of the record says. */
export const atMost = (most: number | Pick<Field, 'key'>, message: string): Check => ({
  fails: (value, record) =>
    isNumber(value) &&
    numberOf(value).gt(typeof most === 'number' ? most : numberOf(record[most.key] as Amount)),
  message,
  onLeaving: true,
})

/** Told when the field is left; it can be saved all the same, unless it is taken out. */
export const belowNought = (message: string, empties?: true): Check => ({
  fails: value => isNumber(value) && numberOf(value).lt(0),
  message,
  onLeaving: 'only',
  empties,
})

/** Of a figure that the user may not see nothing is known, and nothing refused. */
const checksOf = (checks: Checks[string] = []): readonly Check[] =>
  [checks].flat().map(check => {
    const { fails, ...rest } = typeof check === 'string' ? { fails: isBlank, message: check } : check
    return { ...rest, fails: (value, record) => !isHidden(value) && fails(value, record) }
  })

/** What is asked before a save. */
export const askedOnSaving = (checks: Checks, key: string) =>
  checksOf(checks[key]).filter(({ onLeaving }) => onLeaving !== 'only')

const askedOnLeaving = (checks: Checks, field: Field) =>
  checksOf(checks[field.key]).filter(({ onLeaving }) => onLeaving)

/** The rules by which something follows from a field while it is being typed. */
export const whileTyping = (rules: readonly Rule[], checks: Checks, field: Field) =>
  askedOnLeaving(checks, field).length ? [] : rules.filter(({ onLeaving }) => !onLeaving)

/**
 * A field has been left: its value in order, what is said of it, and the rules by which something follows now. What follows
 * only then does so only from another value than there `was`.
 */
export function whenLeft(
  rules: readonly Rule[],
  checks: Checks,
  field: Field,
  record: Values,
  was?: string | number,
) {
  const typed = valueOf(field, record[field.key])
  // From what has been typed others follow, now and later, not from what will be sent of it.
  const isUsed = rules.some(({ by }) => by.of.includes(field.key))
  const value = settled(typed, isUsed ? { ...field, decimals: undefined } : field, record)
  const asked = askedOnLeaving(checks, field)
  const refused = asked.find(({ fails }) => fails(value, record))
  const waited = asked.length > 0 || value !== typed
  const isAnother = was === undefined || !isSame(field, textOf(was), textOf(value))
  const following =
    refused && !refused.empties ? [] : rules.filter(({ onLeaving }) => (onLeaving ? isAnother : waited))
  return { value: refused?.empties ? '' : value, refused: refused?.message, following }
}

/** What can't be saved, and where it stands among its kind. */
export interface RecordFault {
  message: string
  field: string
  place: number
}

interface Records {
  /** The number by which the user knows a record, where there are several. */
  numberOf?: (place: number) => string | number
  /** A record is checked whole before the next one; else all records are, check by check. */
  oneByOne?: boolean
}

/** The first thing wrong with the header, or with the lines of a table: what is no number comes first. */
export function faultIn(
  fields: readonly Field[],
  checks: Checks,
  records: readonly Values[],
  { numberOf, oneByOne }: Records = {},
): RecordFault | undefined {
  const figures = fields.filter(isFigure)
  // A stored word goes back as it came.
  const isWrong = (value: Amount, stored: Amount) =>
    !isBlank(value) && !isNumber(value) && !isHidden(value) && value !== stored
  for (const [place, record] of records.entries())
    for (const { key, label } of figures)
      if (isWrong(record[key], record[asLoaded(key)])) {
        const called = numberOf ? `第${numberOf(place)}条` : ''
        return { message: `${called}${label}“${record[key]}”不是数字`, field: key, place }
      }
  const faults = Object.keys(checks).flatMap(field => {
    const { label, decimals } = fields.find(({ key }) => key === field) ?? {}
    // A figure too small for its decimals is sent as 0.
    const asSent = (value: Amount) =>
      decimals !== undefined && isNumber(value) ? formatnumber(value, decimals) : value
    return askedOnSaving(checks, field).flatMap(({ fails, message }) => {
      const at = records.findIndex(record => fails(asSent(record[field]), record))
      if (at < 0) return []
      const place = numberOf?.(at) ?? at + 1
      return { message: filled(message, { ...records[at], place, label }), field, place: at }
    })
  })
  return (oneByOne ? faults.sort((one, other) => one.place - other.place) : faults)[0]
}
