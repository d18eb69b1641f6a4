import { computed } from 'vue'
import type { Choice } from '../lib/lookups'
import { marks } from '../lib/marks'
import { searchedList } from '../lib/searchedList'
import type { Answer, Row } from '../lib/server'
import type { PageWindow } from '../lib/windows'

/** What one picker page lists, and what it hands back. */
export interface Source {
  title: string
  searched: boolean
  /** Several rows can be marked. */
  many?: boolean
  ask(page: number, condition: string, waiting: boolean): Promise<Answer<unknown>>
  choiceOf(row: Row): Choice
  /** The event fired into the opener when the page goes back, without rows when nothing was confirmed. */
  event: string
  answer(chosen: Row[]): object
}

/** The state of a picker page: a list, the marked rows, and the way back. */
export function choosing(window: PageWindow, source: Source) {
  const rows = searchedList(source.ask)
  const marked = marks<Row>(!!source.many, () => rows.list.pages.flat())
  let confirmed: Row[] = []

  window.beforeBack(() => window.fireOpener(source.event, source.answer(confirmed)))
  void rows.reload()

  return {
    ...source,
    ...rows,
    marks: marked,
    count: computed(() => marked.chosen.value.length),
    confirm() {
      confirmed = marked.chosen.value
      if (confirmed.length) window.back()
    },
  }
}
