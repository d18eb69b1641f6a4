import { rowsOf, type Row, type Tables } from '../../lib/server'
import type { Field } from '../definitions/field'
import { textIn } from '../kinds'
import { numbersOf } from '../madeOf'
import type { Table } from './table'

/** What the lines of a document tell of those of which it is made, as far as the header above them doesn't. */
export function documentsOf(
  header: readonly Field[],
  values: Row,
  { name, definition: { madeOf, pairs = {} } }: Pick<Table, 'name' | 'definition'>,
  document: Tables,
) {
  const told = header
    .filter(({ label }) => label)
    .map(field => ({ label: field.label, shown: field.name ?? field.key, value: textIn(field, values) }))
  return numbersOf(madeOf, rowsOf(document[name]), told, [pairs])
}
