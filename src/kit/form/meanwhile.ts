import { codeOf, rowsOf, type Row, type Tables } from '../../lib/server'
import { eitherOf } from '../../lib/tips'
import { listed } from '../../lib/watching'
import type { Field, Values } from '../definitions/field'
import type { FormDefinition } from '../definitions/form'
import { linesOf, newsBetween, textsOf, type Reading } from '../reading'
import { read, yesNo, type PairRows } from '../show'
import { fillHeader } from './loading'
import type { OpenBill } from './openBill'
import type { Table } from './table'

/** What has no label nobody can judge, and servers change much of it by themselves, such as stocks and ids. */
const pairsOf = (fields: readonly Field[]): PairRows =>
  fields
    .filter(({ label, unsent }) => label && !unsent)
    .map(({ key, name = key, label, editor }) => ({
      [label]: editor?.by === 'switch' ? yesNo(key) : `{${name}|${key}}`,
    }))

function readTable({ definition }: Table, rows: readonly Row[]) {
  const { heading = '', title, numberedBy, fields, pairs = [], whole, cited } = definition
  // What documents behind the bill say of themselves is not the bill's.
  const own = [{ '': title }, whole && !cited ? pairs : [], pairsOf(fields)].flat()
  return linesOf(heading.replace('填写', ''), rows, row => textsOf(own, row), numberedBy)
}

/** Reads a stored bill as the page would show it, or what the page holds now. */
function readingOf(definition: FormDefinition, bill: OpenBill, document?: Tables): Reading {
  const { window, tables, scanned, enclosed } = bill
  const header: Values = document ? {} : bill.values
  if (document) fillHeader(header, definition, window.info, document)
  const texts = textsOf(pairsOf(definition.header), header)
  for (const id of enclosed?.ids(document) ?? []) texts[id] = { label: '图片', value: '1张' }
  for (const code of rowsOf(scanned && (document ? document.InOutBarTable : scanned.now.codes)))
    texts[codeOf(code.BasicBarcode)] = { label: '条码', value: read('{BasicBarcode}（{Quantity}）', code) }
  const own = tables.filter(({ definition }) => !scanned && !definition.unsent)
  return [
    texts,
    ...own.map(table =>
      readTable(table, document ? table.loaded(rowsOf(document[table.name])) : table.rows()),
    ),
  ]
}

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
    const since = [readingOf(definition, bill, state.document), ...sent].map(was => newsBetween(was, is, own))
    return since.sort((one, other) => one.length - other.length)[0]!
  }

  /** Whether a save takes nothing back that others have stored, or its user wants it to. */
  async function isFree(named: (text: string) => string): Promise<boolean> {
    if (!definition.corrects) return true
    const now = await present()
    if (!now) return false
    const news = newsIn(now)
    if (!news.length) return true
    const text = ['打开之后单据有了变化，保存会覆盖：', ...listed(news), '重新载入会放弃您填写的内容。'].join(
      '\n',
    )
    const way = await eitherOf(named(text), ['重新载入', '仍要保存'])
    if (way === '重新载入') {
      // Whoever has left the page stands on one that shows the bill as it was.
      window.tell(true)
      window.reload()
    }
    if (way !== '仍要保存') return false
    state.document = now
    // While the question stood open more may have changed.
    return isFree(named)
  }

  return {
    /** The page stays open after a save, which may have been stored. */
    sent: () => void (definition.corrects && sent.push(readingOf(definition, bill))),
    isFree,
  }
}

export type Meanwhile = ReturnType<typeof meanwhile>
