import { touch } from '../../lib/busy'
import { NoAnswer, outcomeOf, type Answer } from '../../lib/server'
import { loggedIn, logins } from '../../lib/user'

/** Why nothing is saved while some work is still to be done. */
export const NOT_YET = '还有条码没有处理，请稍后再保存'

/** So long rests what has got no answer. */
const PAUSE = 3000

/** What has become of a call that has been answered. */
export async function answerTo(call: Promise<Answer>) {
  const outcome = await outcomeOf(call)
  const { is, reason } = outcome
  if (is === 'undone' || is === 'unsure') throw new NoAnswer(outcome, is === 'undone', reason)
  return outcome
}

function whyItWaits(failure: unknown) {
  if (!(failure instanceof NoAnswer)) throw failure
  return failure.message
}

/**
 * Work that needs the server. Where that gives no answer, `state` tells why it is stuck, and it goes on by itself later.
 * Nothing is done in the name of the next user.
 */
export function tireless(
  name: string,
  state: { stuck: string },
  work: () => Promise<void>,
  goesOn = () => true,
) {
  const opened = logins
  let working: Promise<void> | undefined
  let timer: ReturnType<typeof setTimeout> | undefined

  async function begin() {
    state.stuck = await touch(name, work).then(() => '', whyItWaits)
    working = undefined
    if (state.stuck) rest()
  }
  /** Whoever has left the login is not led back to it. */
  function rest() {
    timer = setTimeout(() => goesOn() && (loggedIn() ? void goOn() : rest()), PAUSE)
  }
  /** Ends when all is done, or has to wait. */
  async function goOn() {
    clearTimeout(timer)
    if (opened === logins) await (working ??= begin())
  }
  return { goOn, atRest: async () => working }
}
