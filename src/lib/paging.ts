import { shallowReactive } from 'vue'
import { NoAnswer, reasonOf, rowsOf, succeeded, type Answer, type Row } from './server'
import type { PageWindow } from './windows'

/** A list that grows page by page, and is drawn anew from its first page. */
export interface Paging<T = Row> {
  /** The rows of each page as they came, so that a new page leaves the earlier ones alone. */
  pages: T[][]
  loading: boolean
  /** Why the last request brought no rows; those shown stay. */
  failed: string
  /** No page is left to ask for. */
  nomore: boolean
  /** Counts the lists that began anew, from their top; rows that were only asked for again keep their place. */
  round: number
  /** By this a row is known when it comes again; one that nothing tells apart from others is always new. */
  readonly nameOf: (row: T) => unknown
}

/** `ask` gets the window that is to show a sign of waiting, where one is wanted. */
export function paging<T = Row>(
  window: PageWindow,
  ask: (page: number, waiting?: PageWindow) => Promise<Answer<unknown>>,
  /** Told of each answer whose rows are shown. */
  shown: (answer: Answer<unknown>) => void = () => {},
  nameOf: Paging<T>['nameOf'] = row => row,
) {
  const list: Paging<T> = shallowReactive({
    pages: [],
    loading: false,
    failed: '',
    nomore: false,
    round: 0,
    nameOf,
  })
  let page = 0
  let pageCount = 1
  let latest = 0

  /** Asks for a page, or for `several` from there on, which change together in their place. */
  async function load(from: number, waiting: boolean, several = 0) {
    const turn = ++latest
    const came: T[][] = []
    list.loading = true
    list.failed = ''
    try {
      do {
        const answer = await ask(from + came.length, waiting ? window : undefined)
        if (turn !== latest) return
        const rows = rowsOf<T>(answer.rows)
        // What is refused, or comes without rows, is no empty list.
        if (!rows.length && !succeeded(answer)) list.failed = reasonOf(answer)
        else if (answer.rows === undefined) list.failed = '服务器没有给出列表'
        if (list.failed) break
        shown(answer)
        pageCount = Number(answer.pageCount ?? 0)
        came.push(rows)
      } while (came.length < several && came.length < pageCount)
    } catch (failure) {
      if (!(failure instanceof NoAnswer)) throw failure
      if (turn === latest) list.failed = failure.message
    } finally {
      if (turn === latest) list.loading = false
    }
    if (turn !== latest || !came.length) return
    page = from + came.length - 1
    if (from === 1 && !several) list.round++
    list.pages = [...list.pages.slice(0, from - 1), ...came]
    list.nomore = page >= pageCount
  }

  /** What is shown may be out of date, and nothing can follow it. */
  function begin() {
    list.nomore = false
    page = 0
    pageCount = 1
  }

  return {
    list,
    /** Asks for page 1, whose rows replace the list; the rows of another question go at once. */
    first(waiting = true) {
      if (waiting) list.pages = []
      begin()
      return load(1, waiting)
    },
    /** Asks again for all that is shown: its rows change, and the list keeps its place. */
    again(waiting = false) {
      begin()
      return load(1, waiting, list.pages.length)
    },
    /** Asks for the page after the last one that came, if there is one; for page 1 when that did not come. */
    async next() {
      if (list.loading || list.nomore) return
      if (page + 1 > pageCount) list.nomore = true
      else await load(page + 1, false)
    },
  }
}
