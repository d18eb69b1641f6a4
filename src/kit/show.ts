import { formatMoney, isNumber } from '../lib/numbers'
import { isOn, textOf, type Row } from '../lib/server'

/** The name of a field, or a text with field names in braces: "{MaterialName}（{MaterialCode}）". */
export type Shown = string

/** A text with the values of the fields that stand in braces; of "{One|Other}" the first that says something. */
export const filled = (text: string, row: Row) =>
  text.replace(/\{([\w|]+)\}/g, (_, fields: string) => {
    const values = fields.split('|').map(field => textOf(row[field]).trim())
    return values.find(Boolean) ?? ''
  })

export const show = (shown: Shown, row: Row) =>
  shown.includes('{') ? filled(shown, row).replace('（）', '') : textOf(row[shown]).trim()

/** So the server calls money, which looks the same everywhere, as in the fields where it is typed. */
const MONEY = /(Money|Price)$/

/**
 * Figures without the zeros with which servers fill them up, and times with two digits: "12.5 千克" for "12.5000 千克",
 * 09:07 for "9:7". Sizes and codes stay as they are.
 */
export function readable(text: string, field = '') {
  if (MONEY.test(field) && isNumber(text)) return formatMoney(text)
  return text
    .replace(
      /(^|[^\w.,*×-])(-?\d[\d,]*\.\d{4})(?![\w.*×]*\d)/g,
      (_, before: string, figure: string) => before + figure.replace(/\.?0+$/, ''),
    )
    .replace(
      /^([\d-]+) (\d+):(\d+)$/,
      (_, day: string, hour: string, minute: string) =>
        `${day} ${hour.padStart(2, '0')}:${minute.padStart(2, '0')}`,
    )
}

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
}
const asValue = (value: Shown | Value): Value => (typeof value === 'string' ? { shown: value } : value)

export const long = (shown: Shown): Value => ({ shown, long: true })
export const strong = (shown: Shown): Value => ({ shown, strong: true })
export const yesNo = (flag: string): Value => ({ shown: flag, flag: true })
export const given = (flag: string, shown: Shown): Value => ({ shown, given: flag })

/** Who or what a row is about: by this it is looked for. */
export const about = (value: Shown | Value): Value => ({ ...asValue(value), about: true })
/** How much it is about, with the unit: amount('{Quantity} {UnitName}'). */
export const amount = (value: Shown | Value): Value => ({ ...asValue(value), amount: true })
/** Among the small print, too, it stands with its label: one of two warehouses, or of two people. */
export const labelled = (value: Shown | Value): Value => ({ ...asValue(value), labelled: true })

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
          value: each.flag
            ? isOn(row[each.shown])
              ? '是'
              : '否'
            : readable(show(each.shown, row), each.shown),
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
