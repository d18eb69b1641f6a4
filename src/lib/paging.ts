import { shallowReactive } from 'vue'
import { codeOf, NoAnswer, reasonOf, rowsOf, succeeded, type Answer, type Row } from './server'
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

/** So many pages come at once; what the user asks for meanwhile still gets through. */
const AT_ONCE = 4

/** Why an answer is no list, if it is none. What is refused, or comes without rows, is no empty one. */
function faultOf({ rows, total, ...answer }: Answer<unknown>) {
  if (!rowsOf(rows).length && !succeeded(answer)) return reasonOf(answer)
  return rows === undefined && codeOf(total) !== '0' ? '服务器没有给出列表' : ''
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
  let pageCount = 1
  let total: unknown
  let latest = 0
  /** What has to come before anything can follow; where it has failed, it is asked for again. */
  let due: (() => Promise<unknown>) | undefined

  /**
   * Gives `several` pages from one on, or none where one of them fails or a newer question overtakes them. What `came`
   * before it failed is not asked for again.
   */
  async function load(from: number, several = 1, waiting = false, came: Answer<unknown>[] = []) {
    const turn = ++latest
    list.loading = true
    list.failed = ''
    try {
      do {
        const next = from + came.length
        const asked = Array.from({ length: Math.min(several - came.length, AT_ONCE) }, (_, place) =>
          ask(next + place, waiting ? window : undefined),
        )
        for (const answer of await Promise.all(asked)) {
          if (turn !== latest) return
          // There may be fewer pages than before.
          if (came.length && from + came.length > pageCount) break
          list.failed = faultOf(answer)
          if (list.failed) return
          pageCount = Number(answer.pageCount ?? 0)
          came.push(answer)
        }
      } while (came.length < several && from + came.length <= pageCount)
      total = came[0]!.total
      shown(came.at(-1)!)
      return came.map(({ rows }) => rowsOf<T>(rows))
    } catch (failure) {
      if (!(failure instanceof NoAnswer)) throw failure
      if (turn === latest) list.failed = failure.message
    } finally {
      if (turn === latest) list.loading = false
    }
  }

  /** Shows these pages. A row that has moved from one to the next meanwhile stands there once. */
  function show(pages: T[][]) {
    const names = new Set<unknown>()
    list.pages = pages.map(rows => {
      const own = rows.map(nameOf)
      const others = rows.filter((_, place) => !names.has(own[place]))
      own.forEach(name => names.add(name))
      return others.length < rows.length ? others : rows
    })
    list.nomore = pages.length >= pageCount
    due = undefined
  }

  /** Begins anew with the first page. */
  async function refresh(waiting = false) {
    const came = await load(1, 1, waiting)
    if (!came) return
    list.round++
    show(came)
  }

  /** Asks again for all that is shown: the rows change together, and the list keeps its place. */
  async function renew(waiting = false, came: Answer<unknown>[] = []) {
    due = () => renew(false, came)
    const pages = await load(1, Math.max(list.pages.length, 1), waiting, came)
    if (pages) show(pages)
  }

  const namesOf = (rows: T[]) => rows.map(nameOf).join()

  /** Asks again for the page of a row that has changed, and for all of them where other rows stand there now. */
  async function renewRow(changed: T, retries = false) {
    const page = list.pages.find(rows => rows.some(row => nameOf(row) === nameOf(changed)))
    if (!page || !list.pages[1] || (due && !retries)) return renew()
    due = () => renewRow(changed, true)
    const before = total
    const [rows] = (await load(list.pages.indexOf(page) + 1)) ?? []
    if (!rows) return
    if (total !== before || namesOf(rows) !== namesOf(page)) return renew()
    show(list.pages.map(other => (other === page ? rows : other)))
  }

  return {
    list,
    refresh,
    renew,
    renewRow,
    /** Asks another question. Its first page replaces the list; where it takes `waiting`, the former rows go at once. */
    first(waiting = true) {
      if (waiting) list.pages = []
      list.nomore = false
      due = refresh
      return refresh(waiting)
    },
    /** Asks for what has failed, or for the page after the last one, if there is one. */
    async next() {
      if (list.loading) return
      list.failed = ''
      if (due) return due()
      if (list.nomore) return
      const before = total
      const came = await load(list.pages.length + 1)
      if (!came) return
      show([...list.pages, ...came])
      // What has come or gone meanwhile has moved the others.
      if (total !== before) await renew()
    },
  }
}
