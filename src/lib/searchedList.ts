import { reactive, watch } from 'vue'
import { paging } from './paging'
import { NoAnswer, rowsOf, type Answer, type Row } from './server'
import { refuse } from './tips'
import type { PageWindow } from './windows'

/** Milliseconds without a key after which a search runs. The letters of a syllable come within the second. */
const TYPING_PAUSE = 300
const COMPOSING_PAUSE = 600

/** A list that grows page by page and follows a search field. */
export function searchedList<T = Row>(
  window: PageWindow,
  ask: (page: number, condition: string, waiting?: PageWindow) => Promise<Answer<unknown>>,
) {
  /** What stands in the field, and whether a keyboard is still composing some of it. */
  const typed = reactive({ text: '', composing: false })
  /** What was searched for last: a later page belongs to that, not to what is being typed. */
  let condition = ''
  /** What the rows shown were found by. */
  let foundBy = ''
  let coming = Promise.resolve()
  const { list, first, next } = paging<T>({
    window,
    async asks(page, { waiting }) {
      const answer = await ask(page, condition, waiting)
      // Half a syllable finds nothing, which is no reason to take the list away.
      if (typed.composing && !rowsOf(answer.rows).length) throw new NoAnswer('half a word', true, '')
      return answer
    },
    shown: () => (foundBy = condition),
  })

  function load(waiting: boolean) {
    condition = typed.text
    return (coming = first(waiting))
  }

  async function search() {
    await load(false)
    // The former rows stay, which would look like what was searched for.
    refuse(list.failed)
  }

  /** Waits for the rows of what stands in the field; tells whether they have come. */
  async function found() {
    if (typed.text !== condition || (foundBy !== condition && !list.loading)) void search()
    await coming
    return foundBy === typed.text
  }

  watch(
    () => [typed.text, typed.composing],
    (_typed, _before, onCleanup) => {
      const pause = setTimeout(() => void found(), typed.composing ? COMPOSING_PAUSE : TYPING_PAUSE)
      onCleanup(() => clearTimeout(pause))
    },
    { flush: 'sync' },
  )

  return {
    typed,
    list,
    next,
    found,
    /** Asks for the rows of another question. */
    reload: () => load(true),
    /** Asks for the same rows again. */
    refresh: () => load(false),
  }
}
