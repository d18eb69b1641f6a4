import type { Row } from '../lib/server'
import { fieldsIn, pairsFrom, show, valuesOf, type PairRows, type Pairs, type Told } from './show'

type Text = Pick<Told, 'label' | 'shown' | 'value'>

/**
 * A bill may be made of several documents. Their numbers stand on `each` line where lines differ in them, and else once
 * `above`. They are called as on the page, and what that or its lines tell anyway is left out.
 */
export function numbersOf(
  madeOf: Pairs = {},
  lines: readonly Row[],
  page: readonly Text[],
  line: readonly (Pairs | PairRows)[],
) {
  const onLine = line.flatMap(card => [card].flat()).flatMap(pairs => valuesOf(pairs, {}))
  const texts = page.flatMap(({ value }) => value.split(','))
  const above: (readonly [string, string])[] = []
  const each: typeof above = []
  for (const { label, shown } of valuesOf(madeOf, {})) {
    const isSame = (other: { shown: string }) =>
      fieldsIn(other.shown).some(field => fieldsIn(shown).includes(field))
    if (onLine.some(isSame)) continue
    const named = [page.find(isSame)?.label ?? label, shown] as const
    const [number, ...others] = new Set(lines.map(row => show(shown, row)))
    if (others.length) each.push(named)
    else if (number && !texts.includes(number)) above.push(named)
  }
  return { above: above[0] && pairsFrom(above), each: each[0] && pairsFrom(each) }
}
