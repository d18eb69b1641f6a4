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
  function takeNoTap() {
    const { style } = root()
    style.pointerEvents = 'none'
    clearTimeout(late)
    late = setTimeout(() => (style.pointerEvents = ''), LATE)
  }

  const drawn = () => [...root().querySelectorAll('.paged-rows > *')]
  /** The rows in sight by their names, and where each stands on the screen. */
  function inSight(names: readonly unknown[], { top, bottom }: DOMRect) {
    const seen = new Map<unknown, number>()
    for (const [place, row] of drawn().entries()) {
      const edges = row.getBoundingClientRect()
      if (edges.top >= bottom) break
      if (edges.bottom > top) seen.set(names[place], edges.top)
    }
    return [...seen]
  }

  let { round } = list
  watch(
    () => [list.pages, list.moves] as const,
    async ([pages, moves], [before, movesBefore]) => {
      const scroller = root().closest('.scrolls')!
      const isAnew = round !== list.round
      round = list.round
      if (isAnew) scroller.scrollTo(0, 0)
      // Pages that were added below move nothing.
      if (isAnew || !pages.length || pages[0] === before[0]) return moves !== movesBefore && takeNoTap()
      const seen = inSight(before.flat().map(list.nameOf), scroller.getBoundingClientRect())
      await nextTick()
      const names = pages.flat().map(list.nameOf)
      const rows = drawn()
      const movedBy = ([name, top]: (typeof seen)[number]) =>
        (rows[names.indexOf(name)]?.getBoundingClientRect().top ?? NaN) - top
      scroller.scrollTop += seen.map(movedBy).find(Number.isFinite) ?? 0
      if (!seen.every(row => Math.abs(movedBy(row)) < 1)) takeNoTap()
    },
  )
}
