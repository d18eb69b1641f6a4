import { isBlank, isNumber, isZero, numberOf, type Amount } from '../../lib/numbers'
import { valueOf } from '../editors'
import type { Field, Values } from '../fields'
import { filled } from '../show'

/** What a value must not be. */
export interface Check {
  fails: (value: Amount) => boolean
  /** `{place}` stands for the line's place, `{label}` for the field's, other names for the record's fields. */
  message: string
  /** Asked when the field is left, too; only then does anything follow from its value. */
  onLeaving?: true
}

/** What is asked before a save, in this order: a text is said of an empty field. */
export type Checks<Key extends string = string> = { readonly [key in Key]?: string | Check }

/** Neither empty nor 0. */
export const counted = (message = '第{place}条货品{label}未填写'): Check => ({ fails: isZero, message })

export const atMost = (most: number, message: string): Check => ({
  fails: value => isNumber(value) && numberOf(value).gt(most),
  message,
  onLeaving: true,
})

const checkOf = (check: string | Check): Check =>
  typeof check === 'string' ? { fails: isBlank, message: check } : check

/** Whether nothing follows from a field before it has been left. */
export const waits = (checks: Checks, field: string) => !!checkOf(checks[field] ?? '').onLeaving

/** A field has been left: its value in order, what is said of it, and whether anything follows from it now. */
export function left(checks: Checks, field: Field, entered: unknown) {
  const value = valueOf(field, entered)
  const { onLeaving, fails, message } = checkOf(checks[field.key] ?? '')
  const refused = onLeaving && fails(value) ? message : undefined
  return { value, refused, follows: !!onLeaving && !refused }
}

/** What can't be saved, and where it stands among its kind. */
export interface RecordFault {
  message: string
  field: string
  place: number
}

/**
 * The first thing wrong with the header, or with the lines of a table: first what is no number, then check by
 * check. `called` names a record before its field.
 */
export function faultIn(
  fields: readonly Field[],
  checks: Checks,
  records: readonly Values[],
  called: (place: number) => string = () => '',
): RecordFault | undefined {
  const figures = fields.filter(({ editor }) => editor?.by === 'number')
  for (const [place, record] of records.entries())
    for (const { key, label } of figures)
      if (!isBlank(record[key]) && !isNumber(record[key]))
        return { message: `${called(place)}${label}“${record[key]}”不是数字`, field: key, place }
  for (const [field, check = ''] of Object.entries(checks)) {
    const { fails, message } = checkOf(check)
    const place = records.findIndex(record => fails(record[field]))
    if (place < 0) continue
    const label = fields.find(({ key }) => key === field)?.label
    return { message: filled(message, { ...records[place], place: place + 1, label }), field, place }
  }
}
