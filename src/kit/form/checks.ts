import { isBlank, isNumber, isZero, numberOf, type Amount } from '../../lib/numbers'
import type { Row } from '../../lib/server'
import { valueOf } from '../editors'
import type { Field, Values } from '../fields'
import { filled } from '../show'
import { settled } from './rules'

/** What a value must not be. */
export interface Check {
  fails: (value: Amount, record: Row) => boolean
  /** `{place}` stands for the line's place, `{label}` for the field's, other names for the record's fields. */
  message: string
  /** Asked when the field is left, too; only then does anything follow from its value. */
  onLeaving?: true
}

/** What is asked before a save, in this order: a text is said of an empty field. */
export type Checks<Key extends string = string> = { readonly [key in Key]?: string | Check }

/** Neither empty nor 0. */
export const counted = (message = '第{place}条货品{label}未填写'): Check => ({ fails: isZero, message })

/** More than 0. */
export const positive = (message: string): Check => ({ fails: value => !numberOf(value).gt(0), message })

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

const checkOf = (check: string | Check): Check =>
  typeof check === 'string' ? { fails: isBlank, message: check } : check

/** Whether nothing follows from a field before it has been left. */
export const waits = (checks: Checks, field: string) => !!checkOf(checks[field] ?? '').onLeaving

/** A field has been left: its value in order, what is said of it, and whether anything follows from it now. */
export function left(checks: Checks, field: Field, record: Values) {
  const value = settled(valueOf(field, record[field.key]), field, record)
  const { onLeaving, fails, message } = checkOf(checks[field.key] ?? '')
  const refused = onLeaving && fails(value, record) ? message : undefined
  return { value, refused, follows: !refused && !!(onLeaving || field.range) }
}

/** What can't be saved, and where it stands among its kind. */
export interface RecordFault {
  message: string
  field: string
  place: number
}

interface Records {
  /** Names a record before its field. */
  called?: (place: number) => string
  /** A record is checked whole before the next one; else all records are, check by check. */
  oneByOne?: boolean
}

/** The first thing wrong with the header, or with the lines of a table: what is no number comes first. */
export function faultIn(
  fields: readonly Field[],
  checks: Checks,
  records: readonly Values[],
  { called = () => '', oneByOne }: Records = {},
): RecordFault | undefined {
  const figures = fields.filter(({ editor }) => editor?.by === 'number')
  for (const [place, record] of records.entries())
    for (const { key, label } of figures)
      if (!isBlank(record[key]) && !isNumber(record[key]))
        return { message: `${called(place)}${label}“${record[key]}”不是数字`, field: key, place }
  const faults: RecordFault[] = []
  for (const [field, check = ''] of Object.entries(checks)) {
    const { fails, message } = checkOf(check)
    const place = records.findIndex(record => fails(record[field], record))
    if (place < 0) continue
    const label = fields.find(({ key }) => key === field)?.label
    faults.push({ message: filled(message, { ...records[place], place: place + 1, label }), field, place })
    if (!oneByOne) break
  }
  return faults.sort((one, other) => one.place - other.place)[0]
}
