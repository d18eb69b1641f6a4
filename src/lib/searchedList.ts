import { reactive, watch } from 'vue'
import { paging } from './paging'
import type { Answer, Row } from './server'
import { refuse } from './tips'
import type { PageWindow } from './windows'

/** Milliseconds without a key after which a search runs. */
const TYPING_PAUSE = 300

/** A list that grows page by page and follows a search field. */
export function searchedList<T = Row>(
  window: PageWindow,
  ask: (page: number, condition: string, waiting?: PageWindow) => Promise<Answer<unknown>>,
) {
  const typed = reactive({ text: '' })
  /** What the rows shown were searched by: a later page belongs to them, not to what is being typed. */
  let condition = ''
  const { list, first, next } = paging<T>(window, (page, waiting) => ask(page, condition, waiting))

  function load(waiting: boolean) {
    condition = typed.text
    return first(waiting)
  }

  async function search() {
    await load(false)
    // The former rows stay, which would look like what was searched for.
    refuse(list.failed)
  }

  watch(
    () => typed.text,
    (_text, _before, onCleanup) => {
      const pause = setTimeout(() => void search(), TYPING_PAUSE)
      onCleanup(() => clearTimeout(pause))
    },
    { flush: 'sync' },
  )

  return {
    typed,
    list,
    next,
    /** Asks for the rows of another question. */
    reload: () => load(true),
    /** Asks for the same rows again. */
    refresh: () => load(false),
  }
}
