import { awaited } from '../../lib/busy'
import { Refused, report } from '../../lib/server'
import { toast } from '../../lib/tips'
import type { Effect, Line, Moment, OpenForm } from '../definitions/effects'
import type { Field } from '../definitions/field'

export const when = (moment: Moment, does: Effect['does'], asks?: string): Effect => ({
  moment: typeof moment === 'string' ? moment : moment.key,
  does,
  asks,
})

/** After every choice, also of what stood there already: other things may come with it now. */
export const whenever = (chosen: Field, does: Effect['does'], asks?: string): Effect => ({
  ...when(chosen, does, asks),
  again: true,
})

/**
 * A save in the tap that leaves a field would hide what has changed by that, and goes no further. No tap takes half a
 * second.
 */
export const holdsSave = (during: Following['during']) =>
  void during(new Promise((_, fail) => setTimeout(fail, 500))).catch(() => {})

/** Takes back what had been chosen before. */
export const empties =
  (...fields: readonly Field[]): Effect['does'] =>
  ({ values }) => {
    for (const { key, name } of fields) {
      values[key] = ''
      if (name) values[name] = ''
    }
  }

/** What takes longer to fail keeps one save waiting, not the next. */
const PATIENCE = 5000

/** What has failed. */
interface Failed {
  effect: Effect
  /** The lines about which it is to ask again, where there was no answer. */
  lines?: readonly Line[]
  isSlow: boolean
}

/**
 * Runs the effects of a form. A save waits until they are done, and tries again what got no answer. Where there is none
 * once more it stops. The next one goes on without what it can do without, and has been said to be missing.
 */
export function following(effects: readonly Effect[], around: Omit<OpenForm, 'seenFirst'>) {
  let unseen = ''
  const form: OpenForm = { ...around, seenFirst: what => void (unseen = `请核对${what}，再保存`) }
  const { during, ended } = awaited()
  /** What the user is told of failures. A save speaks after that: only the last word is seen. */
  const reports = awaited()
  const failed = new Map<Effect['does'], Failed>()
  /** Those that a save has named as missing. */
  const told = new Set<Effect['does']>()

  function run(effect: Effect, lines: readonly Line[]) {
    const { does } = effect
    failed.delete(does)
    const begun = Date.now()
    const work = Promise.resolve(does(form, lines)).catch((failure: unknown) => {
      const isAnswered = failure instanceof Refused
      const isSlow = Date.now() - begun > PATIENCE
      failed.set(does, { effect, lines: isAnswered ? undefined : lines, isSlow })
      if (isAnswered || !told.has(does)) throw failure
    })
    void reports.during(during(work).catch(report))
  }

  return {
    /** Lets a save wait for some work. */
    during,
    /** Waits for all that is under way. */
    ended,
    /** `anew`: what has been filled in is not what stood there before. What has failed then is tried again. */
    follow(moment: string, lines: readonly Line[] = [], anew = true) {
      for (const effect of effects)
        if (effect.moment === moment && (anew || effect.again || failed.has(effect.does))) {
          told.delete(effect.does)
          run(effect, lines)
        }
    },
    /** Whether all went well that was still under way. The bill may lack what would come of it. */
    async done(lacksSomething: boolean) {
      unseen = ''
      for (const { effect, lines, isSlow } of [...failed.values()])
        if (lines && (lacksSomething || !isSlow || !told.has(effect.does))) run(effect, lines)
      const well = await ended()
      await reports.ended()
      const missing = [...failed.values()].filter(
        ({ effect, lines }) => lines && effect.asks && !told.has(effect.does),
      )
      for (const { effect } of missing) told.add(effect.does)
      const names = new Set(missing.map(({ effect }) => effect.asks))
      if (names.size) unseen = `没有查到${[...names].join('、')}，请核对后再保存`
      toast(unseen)
      return well && !unseen
    },
  }
}

export type Following = ReturnType<typeof following>
