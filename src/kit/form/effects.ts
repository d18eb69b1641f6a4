import { awaited } from '../../lib/busy'
import { Refused, report } from '../../lib/server'
import { toast } from '../../lib/tips'
import type { Effect, Line, Moment, OpenForm } from '../definitions/effects'
import type { Field } from '../definitions/field'

export const when = (moment: Moment, does: Effect['does']): Effect => ({
  moment: typeof moment === 'string' ? moment : moment.key,
  does,
})

/** After every choice, also of what stood there already: other things may come with it now. */
export const whenever = (chosen: Field, does: Effect['does']): Effect => ({
  ...when(chosen, does),
  again: true,
})

/** Takes back what had been chosen before. */
export const empties =
  (...fields: readonly Field[]): Effect['does'] =>
  ({ values }) => {
    for (const { key, name } of fields) {
      values[key] = ''
      if (name) values[name] = ''
    }
  }

/**
 * Runs the effects of a form. A save waits until they are done, and stops where one has failed; the next one
 * first tries again what got no answer.
 */
export function following(effects: readonly Effect[], around: Omit<OpenForm, 'seenFirst'>) {
  let unseen = ''
  const form: OpenForm = { ...around, seenFirst: what => void (unseen = `请核对${what}，再保存`) }
  const { during, ended } = awaited()
  /** Those that have failed, with the lines about which they are to ask again where there was no answer. */
  const failed = new Map<Effect['does'], readonly Line[] | undefined>()

  function run(does: Effect['does'], lines: readonly Line[]) {
    failed.delete(does)
    during(Promise.resolve(does(form, lines))).catch((failure: unknown) => {
      failed.set(does, failure instanceof Refused ? undefined : lines)
      report(failure)
    })
  }

  return {
    /** Lets a save wait for some work. */
    during,
    /** Waits for all that is under way. */
    ended,
    /** `anew`: what has been filled in is not what stood there before. What has failed then is tried again. */
    follow(moment: string, lines: readonly Line[] = [], anew = true) {
      for (const { does, again, ...effect } of effects)
        if (effect.moment === moment && (anew || again || failed.has(does))) run(does, lines)
    },
    /** Whether all went well that was still under way. */
    async done() {
      unseen = ''
      for (const [does, lines] of [...failed]) if (lines) run(does, lines)
      const well = await ended()
      toast(unseen)
      return well && !unseen
    },
  }
}

export type Following = ReturnType<typeof following>
