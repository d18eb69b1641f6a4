import { shallowReactive } from 'vue'
import { NoAnswer, type Answer, type Row } from './server'

/** A list that grows page by page, and is drawn anew from its first page. */
export interface Paging<T = Row> {
  /** The rows of each page as they came, so that a new page leaves the earlier ones alone. */
  pages: T[][]
  total: number
  loading: boolean
  /** The last request got no answer; the rows shown stay. */
  failed: boolean
  /** No page is left to ask for. */
  nomore: boolean
}

export function paging<T = Row>(
  ask: (page: number, waiting: boolean) => Promise<Answer<unknown>>,
  /** Told of each answer whose rows are shown. */
  shown: (answer: Answer<unknown>) => void = () => {},
) {
  const list: Paging<T> = shallowReactive({
    pages: [],
    total: 0,
    loading: false,
    failed: false,
    nomore: false,
  })
  let page = 0
  let pageCount = 1
  let latest = 0

  async function load(wanted: number, waiting: boolean) {
    const turn = ++latest
    list.loading = true
    list.failed = false
    try {
      const answer = await ask(wanted, waiting)
      if (turn !== latest) return
      shown(answer)
      const rows = (answer.rows ?? []) as T[]
      page = wanted
      pageCount = Number(answer.pageCount ?? 0)
      list.pages = wanted > 1 ? [...list.pages, rows] : [rows]
      list.total = Number(answer.total ?? rows.length)
      list.nomore = page >= pageCount
      return answer
    } catch (failure) {
      if (!(failure instanceof NoAnswer)) throw failure
      if (turn === latest) list.failed = true
    } finally {
      if (turn === latest) list.loading = false
    }
  }

  return {
    list,
    /** Asks for page 1, whose rows replace the list; the rows of another question go at once. */
    first(waiting = true, clear = waiting) {
      if (clear) Object.assign(list, { pages: [], total: 0 })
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
