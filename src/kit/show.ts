import { formatMoney, isBlank, isNumber } from '../lib/numbers'
import { isOn, textOf, type Row } from '../lib/server'

/** The name of a field, or a text with field names in braces: "{MaterialName}（{MaterialCode}）". */
export type Shown = string

/** So the server calls money, which looks the same everywhere, as in the fields where it is typed. */
export const MONEY = /(Money|Price)$/
/** And so it calls other figures. Whatever else looks like one is a code, and keeps its noughts. */
const FIGURE =
  /(Quantity|Rate|Ratio|Duration|Days|Stock|Captial|Turnover|PartBoxNumber|NumberBills|Persons|Copies)$/

/** What a field says, as people read it: 12.5 for "12.5000", and times with two digits, 09:07 for "9:7". */
export function readable(text: string, field: string) {
  if (MONEY.test(field) && isNumber(text)) return formatMoney(text)
  if (FIGURE.test(field)) return text.replace(/\.0+$|(\.\d*?)0+$/, '$1')
  return text.replace(
    /^(\d{4}-\d+-\d+) (\d+):(\d+)$/,
    (_, day: string, hour: string, minute: string) =>
      `${day} ${hour.padStart(2, '0')}:${minute.padStart(2, '0')}`,
  )
}

const asItIs: typeof readable = text => text

/** The fields that a text names. */
export const fieldsIn = (shown: Shown): string[] => shown.match(/\w+/g) ?? []

/**
 * Which of several fields tells what all of them would, the first where more do. Servers fill with a 0 what they don't
 * use: any other figure says more.
 */
const toldBy = (fields: readonly string[], row: Row) =>
  fields.find(field => Number(row[field] ?? 0) !== 0) ?? fields.find(field => !isBlank(row[field]))

/** What they tell, as it came. */
export const valueFor = (fields: readonly string[], row: Row) => row[toldBy(fields, row) ?? '']

/**
 * A text with the values of the fields that stand in braces, where "{One|Other}" is one of them. Where a field says
 * nothing, the blank before it goes, too.
 */
export const filled = (text: string, row: Row, told = asItIs) =>
  text.replace(/( ?)\{([\w|]+)\}/g, (_, blank: string, fields: string) => {
    const field = toldBy(fields.split('|'), row)
    return field ? blank + told(textOf(row[field]).trim(), field) : ''
  })

/** The text as the server has it, which may also be sent. */
export const show = (shown: Shown, row: Row, told = asItIs) =>
  shown.includes('{') ? filled(shown, row, told).replace('（）', '') : told(textOf(row[shown]).trim(), shown)

/** The text as people read it. */
export const read = (shown: Shown, row: Row) => show(shown, row, readable)

/** A value that is not simply shown. */
interface Value {
  shown: Shown
  /** Stands cut to one line until it is tapped. */
  long?: true
  /** Stands out: the figure for which one looks. */
  strong?: true
  /** A flag, told as 是 or 否. */
  flag?: true
  /** Without this flag of the row the value is left out, with its label. */
  given?: string
  /** So it is where another value of the card is the same. */
  repeats?: true
  /** What stands out in the row of a list, and what is told there with its label. */
  about?: true
  amount?: true
  labelled?: true
  /** A figure that stands behind 更多 there while it is 0. */
  asideIfNone?: true
}
const asValue = (value: Shown | Value): Value => (typeof value === 'string' ? { shown: value } : value)

export const long = (shown: Shown): Value => ({ shown, long: true })
export const strong = (shown: Shown): Value => ({ shown, strong: true })
export const yesNo = (flag: string): Value => ({ shown: flag, flag: true })
export const given = (flag: string, shown: Shown): Value => ({ shown, given: flag })
/** Left out where it is 0, or off. */
export function ifAny(value: Shown | Value): Value {
  const each = asValue(value)
  return { ...each, given: each.shown }
}

/** Who or what a row is about: by this it is looked for. */
export const about = (value: Shown | Value): Value => ({ ...asValue(value), about: true })
/** How much it is about, with the unit: amount('{Quantity} {UnitName}'). */
export const amount = (value: Shown | Value): Value => ({ ...asValue(value), amount: true })
/** Among the small print, too, it stands with its label: one of two warehouses, or of two people. */
export const labelled = (value: Shown | Value): Value => ({ ...asValue(value), labelled: true })

/** While there is none of it, the row keeps that for 更多. */
export const asideIfNone = (figure: string): Value => ({ shown: figure, asideIfNone: true })

/** What a card shows, label by label, in this order; a label that stands twice has both its values. */
export type Pairs = Record<string, Shown | Value | readonly (Shown | Value)[]>

/** The values that a card has of a row, each with its label and how it stands. */
export const valuesOf = (pairs: Pairs, row: Row) =>
  Object.entries(pairs)
    .flatMap(([label, values]) =>
      [values]
        .flat()
        .map(asValue)
        .filter(({ given }) => !given || isOn(row[given]))
        .map(each => ({
          ...each,
          label,
          value: each.flag ? (isOn(row[each.shown]) ? '是' : '否') : read(each.shown, row),
        })),
    )
    .filter(
      (one, place, all) =>
        !one.repeats || !all.some((other, at) => at !== place && other.value === one.value),
    )

export function pairsFrom(values: readonly (readonly [label: string, shown: Pairs[string]])[]): Pairs {
  const pairs: Pairs = {}
  for (const [label, shown] of values) pairs[label] = label in pairs ? [pairs[label]!, shown].flat() : shown
  return pairs
}

/** What a card has to say of a row: a value that is empty says nothing. */
export const told = (pairs: Pairs | PairRows = [], row: Row) =>
  valuesOf(pairsFrom([pairs].flat().flatMap(Object.entries<Pairs[string]>)), row).filter(({ value }) => value)
export type Told = ReturnType<typeof told>[number]

/** What a card shows, row by row: a value keeps its place beside others, even an empty one. */
export type PairRows = Pairs[]

/** A card that has more to show. */
export const withMore = (pairs: Pairs | PairRows, more: Pairs): Pairs | PairRows =>
  Array.isArray(pairs) ? [...pairs, more] : { ...pairs, ...more }
