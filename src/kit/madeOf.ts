import { codeOf, type Row } from '../lib/server'
import type { Field } from './definitions/field'
import { fieldsIn, valuesOf, type PairRows, type Pairs, type Told } from './show'

/**
 * A bill may be made of several documents. Their numbers stand on `each` line where lines differ in them, and else once
 * `above`. They are called as on the page, and what that or its lines tell anyway is left out.
 */
export function numbersOf(
  madeOf: readonly Field[] = [],
  lines: readonly Row[],
  page: readonly Pick<Told, 'label' | 'shown' | 'value'>[],
  onLine: PairRows,
) {
  const cells = onLine.flatMap(pairs => valuesOf(pairs, {}))
  const texts = page.flatMap(({ value }) => value.split(','))
  const above: Pairs = {}
  const each: Pairs = {}
  for (const { key, label } of madeOf) {
    const tellsIt = ({ shown }: { shown: string }) => fieldsIn(shown).includes(key)
    if (cells.some(tellsIt)) continue
    const called = page.find(tellsIt) ?? { label, shown: key }
    const numbers = lines.map(line => codeOf(line[key]))
    const [number, ...others] = new Set(numbers)
    // The server may know a document by two names.
    const all = others.length ? numbers.join() : number
    if (!all || texts.includes(all)) continue
    texts.push(all)
    const place = others.length ? each : above
    place[called.label] = called.shown
  }
  return { above, each }
}
