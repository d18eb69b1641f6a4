import type { Row } from '../lib/server'
import type { RowCard } from './definitions/list'
import { show, told, type PairRows, type Pairs, type Told } from './show'

/** What people read of a record: labelled texts, by what they are made of. Only by them can they tell that it changed. */
export type Texts = Record<string, Pick<Told, 'label' | 'value'>>

export const textsOf = (pairs: Pairs | PairRows, record: Row): Texts =>
  Object.fromEntries(told(pairs, record).map(each => [each.shown, each]))

/**
 * All that a list shows of a document but its place there, and the step of its approval: who has agreed to one has not
 * agreed to the next.
 */
export const asRow = ({ title = '', badge = '', pairs = [], more = [] }: Partial<RowCard> = {}): PairRows =>
  [{ 单号: title.replace(/{RowNumberID} */, ''), 状态: badge, 审批步骤: 'StepID' }, pairs, more].flat()

/** The rows of a table, each with its place. */
export interface Lines {
  called: string
  rows: { at: string; texts: Texts }[]
}

export const linesOf = (
  called: string,
  rows: readonly Row[],
  read: (row: Row) => Texts,
  numberedBy?: string,
): Lines => ({
  called,
  rows: rows.map((row, place) => ({
    at: `${called}第${numberedBy ? show(numberedBy, row) : place + 1}行`,
    texts: read(row),
  })),
})

/** A document as its user knows it: its header with all that goes with it, and its tables. */
export type Reading = readonly [header: Texts, ...tables: Lines[]]

const differing = (was: Texts, is: Texts) =>
  Object.keys({ ...was, ...is }).filter(key => was[key]?.value !== is[key]?.value)

const newsOf = (was: Texts, is: Texts, keys: string[], at = '') =>
  keys.map(key => {
    // Its id says nothing to anybody.
    if (key === 'StepID') return '已不在原来的审批步骤'
    const [before, now] = [was[key], is[key]]
    return `${at}${(now ?? before)!.label}：${before?.value || '空'} → ${now?.value || '空'}`
  })

/** Those of some rows that say what none of the others does, in whatever order they come. */
function apart(rows: Lines['rows'], others: Lines['rows']) {
  const said = ({ texts }: Lines['rows'][number]) =>
    JSON.stringify(Object.entries(texts).map(([key, { value }]) => [key, value]))
  const left = new Map<string, number>()
  for (const text of others.map(said)) left.set(text, (left.get(text) ?? 0) + 1)
  return rows.filter(row => {
    const text = said(row)
    const many = left.get(text) ?? 0
    left.set(text, many - 1)
    return many < 1
  })
}

function newsOfLines(was: Lines, is: Lines) {
  const [before, now] = [was, is].map(({ rows }) => rows.length)
  if (before !== now) return [`${was.called || '明细'}行数：${before} → ${now}`]
  const others = apart(is.rows, was.rows)
  return apart(was.rows, is.rows).flatMap(({ at, texts }, place) => {
    const now = others[place]!.texts
    return newsOf(texts, now, differing(texts, now), at)
  })
}

/** What has changed, in words. Where a page has its `own` idea of the document, only what that would take back. */
export function newsBetween(
  [was, ...before]: Reading,
  [is, ...now]: Reading,
  [own, ...held]: Reading = [was, ...before],
) {
  const lost = differing(own, is)
  const changed = differing(was, is).filter(key => lost.includes(key))
  return [
    ...newsOf(was, is, changed),
    // What is lost of a line may stand in another by now: then all its table has become is news.
    ...now.flatMap((table, place) =>
      newsOfLines(held[place]!, table).length ? newsOfLines(before[place]!, table) : [],
    ),
  ]
}
