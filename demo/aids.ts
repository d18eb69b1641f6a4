import { text, type Row } from './answers.ts'

/** What a test wants to go wrong with the calls of a path, or of all below it. The last one counts. */
export interface Trouble {
  path: string
  /** Milliseconds before the answer. */
  delay?: number
  status?: number
  /** Sent in place of the server's answer. */
  answer?: unknown
  /**
   * Breaks the connection off without an answer: at once, or when the call has been carried out. Then whoever sends it
   * again gets the answer.
   */
  cut?: boolean | 'done'
  /** How many calls it befalls; all of them when it is missing. */
  times?: number
}

/** For tests: the calls that came in, and troubles on demand. */
export function createAids() {
  let calls: { path: string; body: Row }[] = []
  let troubles: Trouble[] = []
  return {
    note: (path: string, body: Row) => void calls.push({ path, body }),
    troubleWith(path: string) {
      const isMeant = (trouble: Trouble) => `${path}/`.startsWith(`${trouble.path}/`)
      const trouble = troubles.find(trouble => isMeant(trouble) && trouble.times !== 0)
      if (trouble?.times) trouble.times--
      return trouble
    },
    /** Answers /demo/calls, /demo/trouble (a Trouble), /demo/calm (forgets both) and /demo/restart. */
    serve(path: string, body: Row) {
      if (path === '/demo/trouble') troubles.unshift({ ...body, path: text(body.path) })
      if (path === '/demo/calm') [calls, troubles] = [[], []]
      return calls
    },
  }
}
