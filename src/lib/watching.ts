import { watch } from 'vue'
import { drawn } from './drawing'
import { alert, naming, waiting } from './tips'
import type { PageWindow } from './windows'

/** What somebody is asked about, as the page showed it then. */
export interface Seen {
  /** What its user calls it. */
  name: string
  /** Asks the server for it once more; gives what shows it as it is now. */
  look(): Promise<() => unknown>
  /** What the page shows of it that is new. */
  news(): string[]
}

/** Milliseconds from one look to the next, and until an answer is too old to decide on. */
const PAUSE = 3000
const OLD = 8000

/** Of more changes nobody reads. */
const MANY = 8
export const listed = (news: string[]) => [...news.slice(0, MANY), ...(news.length > MANY ? ['……'] : [])]

/**
 * Looks at what a question is about for as long as it is open: so its user decides on what there is now, and hardly ever
 * waits for that. What has changed closes the question, and is told.
 */
export function watchOver(window: PageWindow, { name, look, news }: Seen, close: () => void) {
  let isOpen = true
  let begun = 0
  let answered = 0
  let latest: Promise<void>
  const named = naming(window, name)

  const unwatch = watch(
    news,
    told => {
      if (!told.length) return
      end()
      close()
      void alert([named('单据已有变化，请核对后再处理：'), ...listed(told)].join('\n'), '', 'news')
    },
    { flush: 'sync' },
  )
  function end() {
    isOpen = false
    unwatch()
  }

  async function lookAgain() {
    begun = Date.now()
    try {
      const show = await look()
      answered = Date.now()
      if (isOpen) show()
    } catch (failure) {
      begun = 0
      // It keeps a confirmed decision from going out, perhaps once its page has been left.
      if (failure instanceof Error) failure.message = named(failure.message)
      throw failure
    }
  }
  async function keepLooking() {
    while (isOpen) {
      latest = lookAgain()
      await Promise.allSettled([latest, new Promise(resolve => setTimeout(resolve, PAUSE))])
      // Nothing is drawn where nobody looks, as in the background.
      await drawn()
    }
  }
  void keepLooking()

  return {
    end,
    /** Ends with the question: whether all is still as it was seen. What hangs is asked once more. */
    async isSame() {
      if (Date.now() - answered > OLD) {
        if (Date.now() - begun > OLD) latest = lookAgain()
        await latest.finally(waiting(window, '正在核对...'))
      }
      const same = isOpen
      end()
      return same
    },
  }
}
