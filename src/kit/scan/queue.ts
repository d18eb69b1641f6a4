import { shallowReactive } from 'vue'
import { touch } from '../../lib/busy'
import { NoAnswer, outcomeOf, type Answer } from '../../lib/server'
import { logins } from '../../lib/user'
import type { CodeQueue } from '../definitions/camera'

/** So long a queue rests that gets no answer. */
const PAUSE = 3000

interface Work<Code> {
  /** Has the server deal with a code. Without an answer that has to wait. */
  deals(code: Code): Promise<void>
  /** Whether it then tries again by itself. */
  goesOn(): boolean
  /** Told of those that wait, each time that one has come or gone. */
  hears?(codes: readonly Code[]): void
}

function whyItWaits(failure: unknown) {
  if (!(failure instanceof NoAnswer)) throw failure
  return failure.message
}

/** What has become of a call that has been answered. */
export async function answerTo(call: Promise<Answer>) {
  const outcome = await outcomeOf(call)
  const { is, reason } = outcome
  if (is === 'undone' || is === 'unsure') throw new NoAnswer(outcome, is === 'undone', reason)
  return outcome
}

/**
 * Codes on their way to the server, one after the other: the hand that scans waits for no answer. Where none comes, one
 * is tried at a time until one gets through, then the others.
 */
export function codeQueue<Code extends { code: string }>(
  name: string,
  { deals, goesOn, hears = () => {} }: Work<Code>,
) {
  const opened = logins
  const state = shallowReactive({ codes: [] as readonly Code[], stuck: '' } satisfies CodeQueue)
  let working: Promise<void> | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  /** Where one never gets through, others may. */
  let failures = 0

  function become(codes: readonly Code[]) {
    state.codes = codes
    hears(codes)
  }
  const add = (...codes: readonly Code[]) => become([...state.codes, ...codes])
  /** Takes out what nobody has to deal with any more. */
  function drop(gone: readonly Code[] = state.codes) {
    state.stuck = ''
    become(state.codes.filter(code => !gone.includes(code)))
  }

  async function work() {
    while (state.codes.length) {
      const code = state.codes[failures % state.codes.length]!
      const why = await deals(code).then(() => '', whyItWaits)
      // It may have been given up.
      if (why && state.codes.includes(code)) {
        failures++
        state.stuck = why
        return
      }
      drop([code])
    }
  }

  /** Ends when all have been dealt with, or have to wait. Nothing goes out in the name of the next user. */
  async function goOn() {
    clearTimeout(timer)
    timer = undefined
    if (opened !== logins) return
    working ??= touch(name, work).finally(() => {
      working = undefined
      if (state.stuck) timer = setTimeout(() => void (goesOn() ? goOn() : (timer = undefined)), PAUSE)
    })
    await working
  }

  return {
    state,
    add,
    drop,
    goOn,
    async take(code: Code) {
      add(code)
      if (!timer) await goOn()
    },
    /** Ends when nothing is on its way any more. */
    atRest: async () => working,
  }
}
