import { codeOf, rowsOf, type Row, type Tables } from '../../lib/server'
import { eitherOf } from '../../lib/tips'
import type { Field, Values } from '../definitions/field'
import type { FormDefinition } from '../definitions/form'
import { read, show, told, yesNo, type PairRows } from '../show'
import { fillHeader } from './loading'
import type { OpenBill } from './openBill'
import type { Table } from './table'

/** Of more changes nobody reads. */
const MANY = 8

/** What people read, by its labels; behind a tab stands what tells apart things with the same one. */
type Texts = Record<string, string>

/** A bill as people know it: its header with all that goes with it, and its tables. */
type Reading = readonly [header: Texts, ...tables: Texts[]]

/** What has no label nobody can judge, and servers change much of it by themselves, such as stocks and ids. */
const pairsOf = (fields: readonly Field[]): PairRows =>
  fields
    .filter(({ label, unsent }) => label && !unsent)
    .map(({ key, name = key, label, editor }) => ({
      [`${label}\t${key}`]: editor?.by === 'switch' ? yesNo(key) : `{${name}|${key}}`,
    }))

const textsOf = (pairs: PairRows, record: Row, at = ''): Texts =>
  Object.fromEntries(told(pairs, record).map(({ label, value }) => [at + label, value]))

/** How many lines there are stands first. */
function textsOfLines({ definition }: Table, rows: readonly Row[]): Texts {
  const { heading = '', title, numberedBy, fields, pairs = [], whole, cited } = definition
  const called = heading.replace('填写', '')
  // What documents behind the bill say of themselves is not the bill's.
  const own = [{ '': title }, whole && !cited ? pairs : [], pairsOf(fields)].flat()
  const lines = rows.map((row, place) =>
    textsOf(own, row, `${called}第${numberedBy ? show(numberedBy, row) : place + 1}行`),
  )
  return Object.assign({ [`${called || '明细'}行数`]: String(rows.length) }, ...lines) as Texts
}

/** Reads a stored bill as the page would show it, or what the page holds now. */
function readingOf(definition: FormDefinition, bill: OpenBill, document?: Tables): Reading {
  const { window, tables, batch, enclosed } = bill
  const header: Values = document ? {} : bill.values
  if (document) fillHeader(header, definition, window.info, document)
  const texts = textsOf(pairsOf(definition.header), header)
  for (const id of enclosed?.ids(document) ?? []) texts[`图片\t${id}`] = '1张'
  for (const code of rowsOf(batch && (document ? document.InOutBarTable : batch.state.codes)))
    texts[`条码\t${codeOf(code.BasicBarcode)}`] = read('{BasicBarcode}（{Quantity}）', code)
  const own = tables.filter(({ definition }) => !batch && !definition.unsent)
  return [
    texts,
    ...own.map(table =>
      textsOfLines(table, document ? table.loaded(rowsOf(document[table.name])) : table.rows()),
    ),
  ]
}

const differing = (was: Texts, is: Texts) =>
  Object.keys({ ...was, ...is }).filter(label => (was[label] ?? '') !== (is[label] ?? ''))

/** What has changed in a stored bill since it `was` read, and a save of the page's `own` would take back. */
const newsSince = (was: Reading, is: Reading, own: Reading) =>
  is.flatMap((now, place) => {
    const before = was[place]!
    const lost = differing(own[place]!, now)
    // What is lost of a line may stand in another by now: then all its table has become is news.
    let news = lost.length ? differing(before, now) : []
    const [count = ''] = Object.keys(now)
    if (!place) news = news.filter(label => lost.includes(label))
    // Behind a line that has come or gone the others have moved.
    else if (news.includes(count)) news = [count]
    return news.map(label => `${label.replace(/\t.*/, '')}：${before[label] || '空'} → ${now[label] || '空'}`)
  })

/** What others make of a stored bill while this page corrects it. `present` asks for it once more. */
export function meanwhile(
  definition: FormDefinition,
  bill: OpenBill,
  present: () => Promise<Tables | undefined>,
) {
  const { state, window } = bill
  /** What this page has stored itself, or may have, is no news. */
  const sent: Reading[] = []

  /** What a save would take back. */
  function newsIn(now: Tables) {
    // Reading hundreds of lines takes a phone a while.
    if (JSON.stringify(now) === JSON.stringify(state.document)) return []
    const [is, own] = [readingOf(definition, bill, now), readingOf(definition, bill)]
    const since = [readingOf(definition, bill, state.document), ...sent].map(was => newsSince(was, is, own))
    return since.sort((one, other) => one.length - other.length)[0]!
  }

  /** Whether a save takes nothing back that others have stored, or its user wants it to. */
  async function isFree(): Promise<boolean> {
    if (!definition.corrects) return true
    const now = await present()
    if (!now) return false
    const news = newsIn(now)
    if (!news.length) return true
    const told = news.length > MANY ? [...news.slice(0, MANY), '……'] : news
    const text = ['打开之后单据有了变化，保存会覆盖：', ...told, '重新载入会放弃您填写的内容。'].join('\n')
    const way = await eitherOf(text, ['重新载入', '仍要保存'])
    if (way === '重新载入') window.reload()
    if (way !== '仍要保存') return false
    state.document = now
    // While the question stood open more may have changed.
    return isFree()
  }

  return {
    /** The page stays open after a save, which may have been stored. */
    sent: () => void (definition.corrects && sent.push(readingOf(definition, bill))),
    isFree,
  }
}

export type Meanwhile = ReturnType<typeof meanwhile>
