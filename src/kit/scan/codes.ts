import { refusalOf, textOf } from '../../lib/server'
import { toast } from '../../lib/tips'
import { hasLost, MOST, putIn, takeOut, type Batch } from './batch'
import { newBatch } from './calls'
import { alertOf } from './camera'
import { heldCodes, type Bill, type Scanned } from './held'
import { looking } from './looking'
import { tireless } from './tireless'

/**
 * The codes of a scanned bill. The phone tells which they are: that stands in `held`. The server has them in a `batch`, of
 * which `looking` makes sure. Here they come in and out: they go to the server as they are scanned, and wait while it gives
 * no answer.
 */
export function scannedCodes(bill: Partial<Bill> = {}, scanned?: Scanned) {
  const held = heldCodes(bill, scanned)
  const { state, isOpen, isTold, isInUse, renew, judgeAnew, toSave, kept } = held
  const { look, isUnused, isLost } = looking(held)

  const besides = (code: string) => state.waiting.filter(other => other !== code)

  /** Those in a row of which the server tells nothing: it has lost them, or it tells nothing of one without codes. */
  const untold = new Set<Batch>()
  async function deal(code: string, batch: Batch, next: () => void) {
    await batch.begun
    const { refusal, change } = await (state.isOut
      ? takeOut(code, batch, state.codes)
      : putIn(code, batch, next))
    const holds = state.isOut || state.held === batch ? state.codes : []
    if (refusal && (await hasLost(batch, holds).catch(() => true))) {
      await held.tryAnother()
      if (untold.add(batch).size < MOST) throw refusalOf(refusal)
    }
    untold.clear()
    if (!isInUse(batch)) return
    Object.assign(state, { waiting: besides(code), stuck: '' })
    if (refusal) return void alertOf(code, textOf(refusal.message).trim() || '无法使用此条码')
    held.change(change(state.codes), batch)
    toast(state.isOut ? '移除完成!' : '扫码完成!')
  }

  /** Ends when it is known what has become of a code; `next` is called when another can be read. */
  function send(code: string, next = () => {}) {
    const batch = (state.at ??= held.full())
    const fail = (failure: unknown) => {
      if (isInUse(batch)) {
        // Where one never gets through, others may.
        state.waiting = [...besides(code), code]
        interrupt(failure)
      }
      held.leave(batch)
      throw failure
    }
    const sent =
      batch.sent.get(code) ??
      deal(code, batch, next)
        .catch(fail)
        .finally(() => batch.sent.delete(code))
    batch.sent.set(code, sent)
    return sent
  }

  /** Nobody waits any more for what is still on its way to a batch that has been left. */
  let interrupt: (failure: unknown) => void = () => {}
  /**
   * Codes go out as they are scanned. A server that has given no answer is tried with one at a time, and one at a time
   * comes out of a batch: it is to be seen which.
   */
  async function work() {
    while (isOpen()) {
      const due = state.waiting.slice(0, state.stuck || state.isOut ? 1 : undefined)
      if (due.length)
        await Promise.race([
          Promise.all(due.map(code => send(code))),
          new Promise((_, fail) => (interrupt = fail)),
        ])
      else if (!state.isScanned && !isTold()) await look()
      else return
    }
  }
  const { goOn } = tireless(newBatch(), state, work, () => isOpen() && !state.isUsedUp)

  return {
    state,
    isTold,
    isUnused,
    isLost,
    renew,
    judgeAnew,
    toSave,
    kept,
    goOn,
    /** Ends when the next code can be read. */
    take: (code: string) =>
      new Promise<void>(next => {
        if (state.waiting.includes(code)) return next()
        state.waiting = [...state.waiting, code]
        if (state.stuck || (state.isOut && state.waiting.length > 1)) return next()
        send(code, next).then(next, next)
        void goOn()
      }),
    /** Somebody begins to scan codes in, or out. Those that still wait go on as they were. */
    open(isOut: boolean) {
      state.isScanned = true
      if (!state.waiting.length) held.turn(isOut)
    },
    close() {
      state.isScanned = false
      void goOn()
    },
    /** Has the server tell of the codes once more: it may have used them up. */
    check() {
      state.linesOf = []
      void goOn()
    },
  }
}

export type ScannedCodes = ReturnType<typeof scannedCodes>
