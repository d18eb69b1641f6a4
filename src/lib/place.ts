import { nextTick, watch } from 'vue'
import type { Paging } from './paging'

/** So many rows fill a screen, and so long a finger may still be on its way to what it showed. */
const SCREEN = 10
const LATE = 400

/**
 * Rows in sight stay where they are on the screen while others come and go above them: nobody loses their place, and
 * no tap meets a row that has just moved there. A list that begins anew is shown from its top.
 */
export function keepPlace<T>(list: Paging<T>, root: () => HTMLElement) {
  const drawn = () => [...root().querySelectorAll('.paged-rows > *')]
  let { round } = list
  let late: ReturnType<typeof setTimeout>
  function takeNoTap() {
    const { style } = root()
    style.pointerEvents = 'none'
    clearTimeout(late)
    late = setTimeout(() => (style.pointerEvents = ''), LATE)
  }
  watch(
    () => list.pages,
    async (pages, before) => {
      // Pages that were added below move nothing.
      if (round === list.round && (!pages.length || pages[0] === before[0])) return
      const scroller = root().closest('.scrolls')!
      const names = pages.flat().map(list.nameOf)
      const former = before.flat().map(list.nameOf)
      /** Whether other rows now stand there than before, from these places on. */
      const isMoved = (was: number, is: number) =>
        former.slice(was, was + SCREEN).some((name, place) => name !== names[is + place])
      if (round !== list.round) {
        round = list.round
        if (isMoved(0, 0)) takeNoTap()
        return scroller.scrollTo(0, 0)
      }
      const { top } = scroller.getBoundingClientRect()
      const rows = drawn()
      const isInSight = (row: Element) => row.getBoundingClientRect().bottom > top
      const first = rows.findIndex((row, place) => isInSight(row) && names.includes(former[place]))
      const was = rows[first]?.getBoundingClientRect()
      await nextTick()
      const place = names.indexOf(former[first])
      const now = drawn()[place]?.getBoundingClientRect()
      if (was && now) scroller.scrollTop += now.top - was.top
      if (isMoved(Math.max(first, 0), place)) takeNoTap()
    },
  )
}
