import type { Picker } from '../lib/pickers'
import { ask, textOf, type Row } from '../lib/server'
import type { Extras } from '../lib/windows'
import type { Source } from './choosing'

/** The source of a reference picker, opened with these extras. */
export function referenceSource(picker: Picker, extras: Extras): Source {
  const entity = picker.entity ?? textOf(extras.urlName)
  const stem = picker.stem ?? entity
  const address = `/admin/get${encodeURIComponent(entity)}${picker.family}`
  const { relies, also } = picker
  /** Rows have a code and a name, by whatever names. */
  const called = (row: Row, end: 'Code' | 'Name') =>
    row['KeyField' + end] ??
    row[stem + end] ??
    row[stem] ??
    Object.entries(row).find(([key]) => key.endsWith(end))?.[1]
  const choiceOf = (row: Row) => ({
    code: textOf(called(row, 'Code')),
    name: textOf(called(row, 'Name')),
    // What a list doesn't bring is left as it is: a lot may come without its dates.
    also:
      also && Object.fromEntries(also.flatMap(field => (field in row ? [[field, textOf(row[field])]] : []))),
  })
  return {
    title: textOf(extras.title),
    searched: !relies,
    ask(page, condition, waiting) {
      const narrowed = relies ? { RelyInfo: extras[relies] ?? '' } : { condition }
      return ask<unknown>(address, ({ userName, dbName }) => ({ userName, page, ...narrowed, dbName }), {
        waiting,
      })
    },
    choiceOf,
  }
}

/** The goods sorts by which the goods picker narrows its list; they come all at once. */
export const sortsSource: Source = {
  title: '货品分类',
  searched: false,
  many: true,
  ask: (_page, _condition, waiting) =>
    ask<unknown>(
      '/admin/getHelpMaterialSortMultiple',
      ({ userName, dbName, uuid }) => ({ userName, dbName, PlugOrderID: 0, MobileID: uuid }),
      { waiting },
    ),
  choiceOf: row => ({ code: textOf(row.MaterialSortCode), name: textOf(row.MaterialSortName) }),
}
