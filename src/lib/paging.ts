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
}

/** `ask` gets the window that is to show a sign of waiting, where one is wanted. */
export function paging<T = Row>(
  window: PageWindow,
  ask: (page: number, waiting?: PageWindow) => Promise<Answer<unknown>>,
  /** Told of each answer whose rows are shown. */
  shown: (answer: Answer<unknown>) => void = () => {},
) {
  const list: Paging<T> = shallowReactive({
    pages: [],
    loading: false,
    failed: '',
    nomore: false,
  })
  let page = 0
  let pageCount = 1
  let latest = 0

  async function load(wanted: number, waiting: boolean) {
    const turn = ++latest
    list.loading = true
    list.failed = ''
    try {
      const answer = await ask(wanted, waiting ? window : undefined)
      if (turn !== latest) return
      const rows = rowsOf<T>(answer.rows)
      // What is refused, or comes without rows, is no empty list.
      if (!rows.length && !succeeded(answer)) return void (list.failed = reasonOf(answer))
      if (answer.rows === undefined) return void (list.failed = '服务器没有给出列表')
      shown(answer)
      page = wanted
      pageCount = Number(answer.pageCount ?? 0)
      list.pages = wanted > 1 ? [...list.pages, rows] : [rows]
      list.nomore = page >= pageCount
    } catch (failure) {
      if (!(failure instanceof NoAnswer)) throw failure
      if (turn === latest) list.failed = failure.message
    } finally {
      if (turn === latest) list.loading = false
    }
  }

  return {
    list,
    /** Asks for page 1, whose rows replace the list; the rows of another question go at once. */
    first(waiting = true) {
      if (waiting) list.pages = []
      list.nomore = false
      page = 0
      pageCount = 1
      return load(1, waiting)
    },
    /** Asks for the page after the last one that came, if there is one; for page 1 when that did not come. */
    async next() {
      if (list.loading || list.nomore) return
      if (page + 1 > pageCount) list.nomore = true
      else await load(page + 1, false)
    },
  }
}

export type GrowingList<T = Row> = ReturnType<typeof paging<T>>
