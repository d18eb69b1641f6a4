import { computed } from 'vue'
import { NONE } from '../lib/choose'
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
  ask(page: number, condition: string, waiting?: PageWindow): Promise<Answer<unknown>>
  choiceOf(row: Row): Choice
}

/** The state of a picker page: a list, the marked rows, and the way back. */
export function choosing(window: PageWindow, source: Source) {
  const rows = searchedList(window, source.ask)
  const marked = marks<Row>(
    !!source.many,
    () => rows.list.pages.flat(),
    // Lots of one number may differ in their dates.
    row => JSON.stringify(source.choiceOf(row)),
  )
  void rows.reload()
  function hand(chosen: Choice | Choice[]) {
    window.answer = chosen
    window.back()
  }

  return {
    ...source,
    ...rows,
    marks: marked,
    count: computed(() => marked.chosen.value.length),
    confirm() {
      const chosen = marked.chosen.value.map(source.choiceOf)
      if (chosen[0]) hand(source.many ? chosen : chosen[0])
    },
    /** Takes out what the page below has; nothing where there is none, or it can't do without. */
    clear: window.info.clears ? () => hand(NONE) : undefined,
  }
}
