import { isOn, textOf, type Row } from '../lib/server'

/**
 * The name of a field, or a text with field names in braces: "{MaterialName}（{MaterialCode}）". A flag is told
 * as 是 or 否: "{IsQualityVerify?}".
 */
export type Shown = string

/** A text with the values of the fields that stand in braces. */
export const filled = (text: string, row: Row) =>
  text.replace(/\{(\w+)(\??)\}/g, (_, field: string, flag: string) =>
    flag ? (isOn(row[field]) ? '是' : '否') : textOf(row[field]).trim(),
  )

export const show = (shown: Shown, row: Row) =>
  shown.includes('{') ? filled(shown, row) : textOf(row[shown]).trim()

/** A text that stands cut to one line until it is tapped. */
interface Long {
  long: Shown
}
export const long = (shown: Shown): Long => ({ long: shown })

/** What a card shows, label by label, in this order; a label that stands twice has both its values. */
export type Pairs = Record<string, Shown | Long | readonly (Shown | Long)[]>

export function pairsFrom(told: readonly (readonly [label: string, shown: Shown])[]): Pairs {
  const pairs: Record<string, Shown | Shown[]> = {}
  for (const [label, shown] of told) pairs[label] = label in pairs ? [pairs[label]!, shown].flat() : shown
  return pairs
}

/** What a card shows, row by row: a value keeps its place there, even an empty one. */
export type PairRows = Pairs[]
