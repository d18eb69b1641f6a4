import { rowsOf, type Row, type Tables } from '../../lib/server'
import type { Field } from '../definitions/field'
import { textIn } from '../kinds'
import { numbersOf } from '../madeOf'
import { withMore } from '../show'
import type { Table } from './table'

/** What stands above the lines of a document, and what each tells: of which others they come, too. */
export function documentsOf(
  header: readonly Field[],
  values: Row,
  { name, definition: { madeOf, pairs = {} } }: Pick<Table, 'name' | 'definition'>,
  document: Tables,
) {
  const told = header
    .filter(({ label }) => label)
    .map(field => ({ label: field.label, shown: field.name ?? field.key, value: textIn(field, values) }))
  const { above, each } = numbersOf(madeOf, rowsOf(document[name]), told, [pairs].flat())
  return { above, pairs: withMore(pairs, each) }
}
