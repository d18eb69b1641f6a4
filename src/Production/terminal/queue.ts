import { shallowReactive } from 'vue'
import { tireless } from '../../kit'
import { NoAnswer } from '../../lib/server'
import { unsent, type Unsent } from '../../lib/stores'
import { inOwnLogin } from '../../lib/user'

/** A code that stands on the phone's disk until the server has it: the phone may die meanwhile. */
export interface KeptCode {
  code: string
  /** Under which it stands there. */
  name: string
  /** Whether it does, indeed. A full phone has it only until the app is closed. */
  isKept: Promise<boolean>
  /** So many the server had when it was sent. Without an answer it may have one more by now. */
  after?: number
}
type OnDisk = Unsent & Pick<KeptCode, 'code' | 'after'>

/**
 * Codes that go to the server one after the other, while the hand that scans waits for no answer. Where one never gets
 * through, others may. What is known of a code beside itself lasts as long as the app is open.
 */
export function codeQueue<More extends object = object>(
  place: string,
  deals: (code: KeptCode & Partial<More>) => Promise<void>,
) {
  type Code = KeptCode & Partial<More>
  const state = shallowReactive({
    codes: [] as readonly Code[],
    stuck: '',
    /** They would outlast the app. */
    kept: true,
  })
  let failures = 0
  const { goOn, atRest } = tireless(place, state, work)

  async function work() {
    while (state.codes.length) {
      const code = state.codes[failures % state.codes.length]!
      try {
        await deals(code)
        end([code])
      } catch (failure) {
        failures++
        // It may have been given up.
        if (state.codes.includes(code)) throw failure
      }
    }
  }

  /** Writes at once, too: the app may be closed before the disk has answered. */
  function write(name: string, kept?: OnDisk) {
    unsent.putNow(name, kept)
    return unsent.change(name, () => kept)
  }

  /** Nobody has to deal with them any more. */
  function end(codes: readonly Code[]) {
    state.stuck = ''
    state.codes = state.codes.filter(code => !codes.includes(code))
    state.kept ||= !state.codes.length
    for (const { name } of codes) void write(name).catch(() => {})
  }

  return {
    state,
    end,
    goOn,
    atRest,
    /** Does without some that wait, and goes on with the rest; ends when all is done, or has to wait. */
    giveUp(codes: readonly Code[]) {
      end(codes)
      return goOn()
    },
    /** Ends when it has been dealt with, or has to wait. */
    async take(code: string, more?: More) {
      // Later ones sort behind earlier ones.
      const name = `${place} ${Date.now()}${String(Math.random()).slice(1)}`
      const isKept = inOwnLogin(write(name, { says: '条码 ' + code, code })).then(
        () => true,
        () => false,
      )
      void isKept.then(is => (state.kept &&= is))
      state.codes = [...state.codes, { ...more, code, name, isKept } as Code]
      if (!state.stuck) await goOn()
    },
    /**
     * Notes after how many a code is sent now, or that it hasn't gone in; false where it has been given up, or another tab
     * has dealt with it. What another has noted of it holds.
     */
    async note(code: Code, after?: number) {
      let known: Pick<OnDisk, 'after'> | undefined = code
      const note = (now?: OnDisk) => {
        known = now
        return now && now.after === code.after ? { ...now, after } : now
      }
      const keptNoMore = () => {
        code.isKept = Promise.resolve(false)
        state.kept = false
      }
      if (await code.isKept) await inOwnLogin(unsent.change(code.name, note).catch(keptNoMore))
      if (known && known.after !== code.after) {
        code.after = known.after
        throw new NoAnswer('sent by another tab', true, '条码正在另一个窗口中处理')
      }
      code.after = after
      return !!known && state.codes.includes(code)
    },
    /** Takes up those that have been left when the app was closed. */
    async collect() {
      const before = state.codes
      const left = await inOwnLogin(unsent.find<OnDisk>(place + ' ').catch(() => []))
      const names = new Set([...before, ...state.codes].map(({ name }) => name))
      const others = left
        .filter(({ name }) => !names.has(name))
        .map(({ name, thing: { code, after } }) => ({ code, after, name, isKept: Promise.resolve(true) }))
      state.codes = [...state.codes, ...(others as Code[])]
    },
  }
}
