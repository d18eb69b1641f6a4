import { shallowReactive } from 'vue'
import { dividedBy, formatnumber, isZero, times, type Amount } from '../lib/numbers'
import { codeOf, textOf, type Row } from '../lib/server'
import type { Totals } from './totals'
import { number, type Field, type Values } from './fields'

/** A field of a bill's line, in the order in which lines are sent. */
export interface LineField extends Field {
  /** Sent where the line has no such value; without it the key is then left out. */
  start?: '' | ' '
  /** Numbers are sent with this many decimals. */
  decimals?: number
  /** Always sent so. */
  always?: string | number
  /** Sent from the bill's header. */
  ofHeader?: string
  /** The line's flag without which the field is not offered; its value is kept all the same. */
  flag?: string
}

export interface LinesDefinition {
  /** The field that numbers the lines. */
  number: string
  fields: readonly LineField[]
  /** The fields that must agree with one another. */
  amounts: Amounts
  totals: Totals
}

export interface Amounts {
  quantity: string
  pieces?: string
  /** Units of quantity in a piece. */
  rate?: string
  price?: string
  money?: string
}

// --- words for line fields ---------------------------------------------------------------------------

/** Kept in the line and sent as it came. */
export const kept = (start: '' | ' ', ...keys: string[]): LineField[] =>
  keys.map(key => ({ key, label: '', start }))

export const figure = (key: string, label: string, decimals: number, start: '' | ' ' = ''): LineField => ({
  ...number(key, label),
  start,
  decimals,
})

export const constant = (key: string, always: string | number): LineField => ({ key, label: '', always })

export const ofHeader = (key: string): LineField => ({ key, label: '', ofHeader: key })

// --- lines -------------------------------------------------------------------------------------------

/** A line has a key of its own: a bill may hold the same goods twice. */
export interface Line {
  key: number
  row: Values
}

let lastKey = 0
export const newLine = (row: Row): Line => ({ key: ++lastKey, row: shallowReactive(row as Values) })

const OFF = new Set(['false', '0', ''])

/** Flags come as true, 1, "1" or "true". */
export const isOn = (flag: unknown) => !OFF.has(textOf(flag).trim().toLowerCase())

export const offers = ({ flag }: LineField, row: Row) => !flag || row[flag] === undefined || isOn(row[flag])

const blank = (value: Amount) => textOf(value).trim() === ''

/** Figures first, then what is chosen, then what is written. */
const RANK = { number: 0, lookup: 1, picker: 1, filter: 1, date: 1, switch: 1, text: 2, remark: 2 }
const rank = ({ editor }: Field) => (editor ? RANK[editor.by] : 0)

/** What the user sees of a line, in the order in which it is worked through. */
export const inUse = (fields: readonly LineField[]) =>
  fields.filter(field => field.editor).sort((one, other) => rank(one) - rank(other))

/** Writes a value into a line and brings the figures that depend on it in step. */
export function change(row: Values, key: string, value: string, amounts: Amounts) {
  const { quantity, pieces, rate, price, money } = amounts
  row[key] = value
  const perPiece = rate && row[rate]
  if (pieces && perPiece && !isZero(perPiece)) {
    if (key === quantity) row[pieces] = blank(value) ? '' : (dividedBy(value, perPiece) ?? '')
    if (key === pieces) row[quantity] = blank(value) ? '' : times(value, perPiece)
  }
  if (price && money && [quantity, pieces, price].includes(key) && !blank(row[price]))
    row[money] = blank(row[quantity]) ? '' : times(row[quantity], row[price])
}

/** A line as the server takes it. */
export function sentLine(fields: readonly LineField[], row: Row, header: Row): Row {
  const sent: Row = {}
  for (const field of fields) {
    const value = sentValue(field, row, header)
    if (value !== undefined) sent[field.key] = value
  }
  return sent
}

function sentValue(field: LineField, row: Row, header: Row) {
  const value = row[field.key]
  if (field.always !== undefined) return field.always
  if (field.ofHeader) return textOf(header[field.ofHeader])
  // Goods that are not counted in pieces have none, not 0 of them.
  if (field.decimals !== undefined && blank(value as Amount) && !offers(field, row)) return field.start
  if (field.decimals !== undefined) return formatnumber(value as Amount, field.decimals)
  if (value === undefined || value === null) return field.start
  const written = field.editor && !field.name
  return written ? textOf(value) : codeOf(value)
}
