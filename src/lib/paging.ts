import { computed, shallowReactive, watch } from 'vue'
import {
  codeOf,
  NoAnswer,
  reasonOf,
  rowsOf,
  succeeded,
  type Answer,
  type CallOptions,
  type Row,
} from './server'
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
  /** Counts how often rows have come to stand where others stood. */
  moves: number
  /** By this a row is known when it comes again; one that nothing tells apart from others is always new. */
  readonly nameOf: (row: T) => unknown
  /** How a row that has been shown is shown now, if it is. */
  readonly now: (row: T) => T | undefined
}

/** Where the rows of a list come from, and what its page knows of them. */
interface Source<T> {
  window: PageWindow
  asks(page: number, options: CallOptions): Promise<Answer<unknown>>
  /** Told of each answer whose rows are shown. */
  shown?(answer: Answer<unknown>): void
  nameOf?: Paging<T>['nameOf']
  /** Whether some of the rows shown are ticked. */
  isTicked?(): boolean
}

/** So many pages come at once; what the user asks for meanwhile still gets through. */
const AT_ONCE = 4

/** Why an answer is no list, if it is none. What is refused, or comes without rows, is no empty one. */
function faultOf({ rows, total, ...answer }: Answer<unknown>) {
  if (!rowsOf(rows).length && !succeeded(answer)) return reasonOf(answer)
  return rows === undefined && codeOf(total) !== '0' ? '服务器没有给出列表' : ''
}

/** Whether a row that has come again says what it said, however it is written now: then nothing is drawn anew. */
const saysSame = (was: Row, is: Row) =>
  Object.keys({ ...was, ...is }).every(key => codeOf(was[key]) === codeOf(is[key]))

export function paging<T = Row>({
  window,
  asks,
  shown = () => {},
  nameOf = row => row,
  isTicked = () => false,
}: Source<T>) {
  const list: Paging<T> = shallowReactive({
    pages: [],
    loading: false,
    failed: '',
    nomore: false,
    round: 0,
    moves: 0,
    nameOf,
    now: row => byName.value.get(nameOf(row)),
  })
  watch(
    () => list.pages,
    (pages, before) => {
      // Those that are added below move none.
      if (!pages.length || pages[0] === before[0]) return
      const names = pages.flat().map(nameOf)
      // What nothing tells apart from others has no place of its own.
      const hasMoved = (row: T, place: number) => nameOf(row) !== row && nameOf(row) !== names[place]
      if (before.flat().some(hasMoved)) list.moves++
    },
    { flush: 'sync' },
  )
  const byName = computed(() => new Map(list.pages.flat().map(row => [nameOf(row), row])))
  let pageCount = 1
  let total = 0
  /** How many rows there were when the list was last asked for from its top. */
  let atFirst = 0
  /** On which page each row was seen last. */
  let places = new Map<unknown, number>()
  let latest = 0
  /** What has to come before anything can follow; where it has failed, it is asked for again. */
  let due: (() => Promise<unknown>) | undefined

  /** Asks for some pages, a few at once, as far as there are any. No answer counts that a newer question has overtaken. */
  async function fetch(
    pages: number[],
    options: CallOptions,
    take: (answer: Answer<unknown>, page: number) => unknown,
  ) {
    const question = latest
    const isThere = (page: number) => page === 1 || page <= pageCount
    for (let from = 0; from < pages.length; from += AT_ONCE) {
      const some = pages.slice(from, from + AT_ONCE).filter(isThere)
      const answers = await Promise.all(some.map(page => asks(page, options)))
      if (question !== latest) throw new NoAnswer('overtaken', true)
      for (const [place, answer] of answers.entries()) {
        // There may be fewer pages than before.
        if (!isThere(some[place]!)) return
        const fault = faultOf(answer)
        if (fault) throw new NoAnswer(undefined, true, fault)
        pageCount = Number(answer.pageCount ?? 0)
        take(answer, some[place]!)
      }
    }
  }

  /** Gives `several` pages from one on, or none where one of them fails. What `came` before it is not asked for again. */
  async function load(from: number, several = 1, waiting = false, came: Answer<unknown>[] = []) {
    // A page that follows changes nothing above it, nor what is being looked up there.
    const question = from === 1 ? ++latest : latest
    list.loading = true
    list.failed = ''
    try {
      const left = Array.from({ length: several - came.length }, (_, place) => from + came.length + place)
      await fetch(left, { waiting: waiting ? window : undefined }, answer => came.push(answer))
      if (!came.length) return []
      total = Number(came[0]!.total)
      if (from === 1) atFirst = total
      shown(came.at(-1)!)
      return came.map(({ rows }) => rowsOf<T>(rows))
    } catch (failure) {
      if (!(failure instanceof NoAnswer)) throw failure
      if (question === latest) list.failed = failure.message
    } finally {
      if (question === latest) list.loading = false
    }
  }

  /** Shows these pages. A row that has moved from one to the next meanwhile stands there once. */
  function show(pages: T[][]) {
    places = new Map()
    list.pages = pages.map((rows, place) => {
      const own = rows.map(nameOf)
      const others = rows.filter((_, place) => !places.has(own[place]))
      own.forEach(name => places.set(name, place + 1))
      return others.length < rows.length ? others : rows
    })
    list.nomore = pages.length >= pageCount
    due = undefined
  }

  /** Begins anew with the first page. */
  async function refresh(waiting = false) {
    // Where it fails, the rows of the same question may be ticked or read further by the time they are asked for again.
    if (due !== refresh) due = renew
    const answers: Answer<unknown>[] = []
    const came = await load(1, 1, waiting, answers)
    if (!came) return
    // Its user may have ticked rows only since then.
    if (isTicked()) return renew(false, answers)
    list.round++
    show(came)
  }

  /** Asks again for all that is shown: the rows change together, and the list keeps its place. */
  async function renew(waiting = false, came: Answer<unknown>[] = []) {
    due = () => renew(false, came)
    const pages = await load(1, Math.max(list.pages.length, 1), waiting, came)
    if (pages) show(pages)
  }

  /**
   * Asks again for some rows, on their own pages and then on those around, as far as others may have moved them. Gives
   * what shows them as they are now, each in its place and without those that have gone, and tells whether none has.
   */
  async function look(rows: readonly T[]) {
    const missing = new Set(rows.map(nameOf))
    const came = new Map<unknown, T>()
    const asked = new Set<number>()
    let moved = 0
    for (let reach = 0; missing.size && reach <= moved; reach++) {
      const near = [...missing].flatMap(name => [places.get(name)! - reach, places.get(name)! + reach])
      const next = near.filter(page => page > 0 && !asked.has(page) && asked.add(page))
      // A decision waits for it.
      await fetch(next, { once: true }, (answer, page) => {
        // As many may have come as have gone.
        moved = 1 + (Math.abs(Number(answer.total) - atFirst) || 0) / (list.pages[0]?.length || 1)
        for (const row of rowsOf<T>(answer.rows)) {
          came.set(nameOf(row), row)
          places.set(nameOf(row), page)
          missing.delete(nameOf(row))
        }
      })
    }
    return () => {
      const changed = new Map([...missing].map(name => [byName.value.get(name), [] as T[]]))
      for (const [name, is] of came) {
        const was = byName.value.get(name)
        if (was && !saysSame(was as Row, is as Row)) changed.set(was, [is])
      }
      if (changed.size) list.pages = list.pages.map(rows => rows.flatMap(row => changed.get(row) ?? [row]))
      return !missing.size
    }
  }

  return {
    list,
    refresh,
    renew,
    async look(rows: readonly T[]) {
      const question = latest
      return look(rows).catch((failure: unknown) => {
        if (question === latest) throw failure
        // The list has been asked for anew meanwhile: that says nothing of these rows.
        return look(rows)
      })
    },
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
      // Behind what has gone others have moved up; what has come, if any, only repeats some.
      if (!came.length || total < before) await renew()
    },
  }
}
