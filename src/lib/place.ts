import { nextTick, watch } from 'vue'
import type { Paging } from './paging'

/** So long a finger may still be on its way to what stood there before. */
const LATE = 400

/**
 * Rows in sight stay where they are on the screen while others come and go above them, and where they can't, no tap meets
 * one that has just moved there. A list that begins anew is shown from its top.
 */
export function keepPlace<T>(list: Paging<T>, root: () => HTMLElement) {
  let late: ReturnType<typeof setTimeout>
  watch(
    () => list.moves,
    () => {
      const { style } = root()
      style.pointerEvents = 'none'
      clearTimeout(late)
      late = setTimeout(() => (style.pointerEvents = ''), LATE)
    },
  )

  const drawn = () => [...root().querySelectorAll('.paged-rows > *')]
  let { round } = list
  watch(
    () => list.pages,
    async (pages, before) => {
      const scroller = root().closest('.scrolls')!
      if (round !== list.round) {
        round = list.round
        return scroller.scrollTo(0, 0)
      }
      // Pages that were added below move nothing.
      if (!pages.length || pages[0] === before[0]) return
      const { top } = scroller.getBoundingClientRect()
      const names = pages.flat().map(list.nameOf)
      const former = before.flat().map(list.nameOf)
      const rows = drawn()
      const isInSight = (row: Element) => row.getBoundingClientRect().bottom > top
      const first = rows.findIndex((row, place) => isInSight(row) && names.includes(former[place]))
      const was = rows[first]?.getBoundingClientRect()
      await nextTick()
      const now = drawn()[names.indexOf(former[first])]?.getBoundingClientRect()
      if (was && now) scroller.scrollTop += now.top - was.top
    },
  )
}
