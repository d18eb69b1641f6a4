import { codeOf, rowsOf, type Row, type Tables } from '../../lib/server'
import type { Field, Values } from '../definitions/field'
import type { FormDefinition } from '../definitions/form'
import { read, show, told, yesNo, type PairRows } from '../show'
import { fillHeader } from './loading'
import type { OpenBill } from './openBill'
import type { Table } from './table'

/** What people read, by its labels; behind a tab stands what tells apart things with the same one. */
type Texts = Record<string, string>

/** A bill as people know it: its header with all that goes with it, and its tables. */
export type Reading = readonly [header: Texts, ...tables: Texts[]]

/** What has no label nobody can judge, and servers change much of it by themselves, such as stocks and ids. */
const pairsOf = (fields: readonly Field[]): PairRows =>
  fields
    .filter(({ label, unsent, ofHeader }) => label && !unsent && !ofHeader)
    .map(({ key, name = key, label, editor }) => ({
      [`${label}\t${key}`]: editor?.by === 'switch' ? yesNo(key) : `{${name}|${key}}`,
    }))

const textsOf = (pairs: PairRows, record: Row, at = ''): Texts =>
  Object.fromEntries(told(pairs, record).map(({ label, value }) => [at + label, value]))

/** How many lines there are stands first. */
function linesOf({ definition }: Table, rows: readonly Row[]): Texts {
  const { heading = '', title, numberedBy, fields, pairs = [], whole, cited } = definition
  // What documents behind the bill say of themselves is not the bill's.
  const own = [{ '': title }, whole && !cited ? pairs : [], pairsOf(fields)].flat()
  const lines = rows.map((row, place) =>
    textsOf(own, row, `${heading}第${numberedBy ? show(numberedBy, row) : place + 1}行`),
  )
  return Object.assign({ [`${heading || '明细'}行数`]: String(rows.length) }, ...lines) as Texts
}

/** Reads a stored bill as the page would show it, or what the page holds now. */
export function readingOf(definition: FormDefinition, bill: OpenBill, document?: Tables): Reading {
  const { window, tables, batch, enclosed } = bill
  const header: Values = document ? {} : bill.values
  if (document) fillHeader(header, definition, window.info, document)
  const texts = textsOf(pairsOf(definition.header), header)
  const besides: Tables = document ?? { InOutBarTable: batch?.state.codes, ...enclosed?.tables() }
  // A save names the photos in another table than the stored bill.
  for (const { AttachmentGuid } of rowsOf(
    enclosed && (besides.ImageNoMarkingTable ?? besides.ImageDocumentTable),
  ))
    texts[`图片\t${codeOf(AttachmentGuid)}`] = '1张'
  for (const code of rowsOf(batch && besides.InOutBarTable))
    texts[`条码\t${codeOf(code.BasicBarcode)}`] = read('{BasicBarcode}（{Quantity}）', code)
  const own = tables.filter(({ definition }) => !batch && !definition.unsent)
  return [
    texts,
    ...own.map(table => linesOf(table, document ? table.loaded(rowsOf(document[table.name])) : table.rows())),
  ]
}

const differing = (was: Texts, is: Texts) =>
  Object.keys({ ...was, ...is }).filter(label => (was[label] ?? '') !== (is[label] ?? ''))

/** What has changed in a stored bill since it `was` read, and a save of the page's `own` would take back. */
export const newsSince = (was: Reading, is: Reading, own: Reading) =>
  is.flatMap((now, place) => {
    const before = was[place]!
    const lost = differing(own[place]!, now)
    let news = lost.length ? differing(before, now) : []
    const [count = ''] = Object.keys(now)
    if (!place) news = news.filter(label => lost.includes(label))
    // Behind a line that has come or gone the others have moved.
    else if (news.includes(count)) news = [count]
    return news.map(label => `${label.replace(/\t.*/, '')}：${before[label] || '空'} → ${now[label] || '空'}`)
  })
