import { ref } from 'vue'
import { codeOf, report } from './server'
import { waiting } from './tips'
import { ofLogin } from './user'
import type { PageWindow } from './windows'

/**
 * What is being done to a document, by its name; it may go on when the page that began it has been left. Who has logged out
 * gets no answer any more, and the next user does not wait for it.
 */
const underWay = ofLogin(() => new Map<string, Promise<unknown>>())

/**
 * The name of a document: the controller that keeps it, with which its actions begin, and its id; its kind, too, where
 * the controller keeps several.
 */
export const documentOf = (action: string, id: unknown, kind = '') =>
  `${action.replace(/[/_][^/_]*$/, '')}${kind} ${codeOf(id)}`

/** Whether something is being done to a document, by this page or by one that has been left. */
export const isTouched = (document: string) => underWay().has(document)

/** Whether anything is being done now, also by pages that have been left. */
export const isAtWork = () => underWay().size > 0

/** Waits until nothing is being done any more; the page says so meanwhile. */
export async function atRest(window: PageWindow) {
  const end = waiting(window, '正在保存，请稍候...')
  while (isAtWork()) await Promise.all(underWay().values())
  end()
}

/** Waits until nothing is being done to a document any more; the page says so meanwhile. */
export async function untouched(document: string, window: PageWindow) {
  const end = waiting(window, '正在处理...')
  while (isTouched(document)) await underWay().get(document)
  end()
}

/** Does something to a document that nobody else may touch meanwhile. */
export async function touch<T>(document: string, work: () => Promise<T>): Promise<T> {
  const works = underWay()
  const working = work()
  works.set(
    document,
    working.catch(() => {}),
  )
  try {
    return await working
  } finally {
    works.delete(document)
  }
}

/** What has begun and must end before something else begins, such as a save. */
export function awaited() {
  const works = new Set<Promise<unknown>>()
  return {
    during<T>(work: Promise<T>): Promise<T> {
      works.add(work)
      return work.finally(() => works.delete(work))
    },
    /** Waits for all of it, also for what begins meanwhile; tells whether it went well. */
    async ended() {
      let well = true
      while (works.size) {
        const ends = await Promise.allSettled(works)
        well &&= ends.every(({ status }) => status === 'fulfilled')
      }
      return well
    },
  }
}

let pages = 0

/**
 * Lets a page do one thing at a time: while a save or an action is on its way, further taps do nothing.
 * A call without an answer is told to the user, and the page stays as it was.
 */
export function oneAtATime(document = `page ${++pages}`) {
  const busy = ref(false)
  async function alone(work: () => Promise<void>) {
    if (busy.value || isTouched(document)) return
    busy.value = true
    try {
      await touch(document, work)
    } catch (failure) {
      report(failure)
    } finally {
      busy.value = false
    }
  }
  return { busy, alone }
}
