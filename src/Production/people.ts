import { whenever, type Effect, type Field, type Values } from '../kit'
import { accepted, ask, isOn, rowsOf, textOf } from '../lib/server'

/**
 * Lets choices bring along the people who belong to them: those in `always`, and the workers where the server knows
 * any. Whoever was named last stays, by hand or by a choice, in whatever order the answers come.
 */
export function bringingPeople(workers: readonly Field[], inCharge: Field) {
  let turns = 0
  const turnsOf = new WeakMap<Values, Map<string, number>>()
  /** At which turn each field of a form was last decided. */
  function decided(values: Values) {
    const known = turnsOf.get(values) ?? new Map<string, number>()
    turnsOf.set(values, known)
    return known
  }

  return {
    byHand: [...workers, inCharge].map(field =>
      whenever(field, ({ values }) => void decided(values).set(field.key, ++turns)),
    ),

    with: (chosen: Field, path: string, ...always: Field[]): Effect =>
      whenever(chosen, async ({ values }) => {
        const known = decided(values)
        const code = values[chosen.key]
        // What is asked again for want of an answer was chosen when it was asked first.
        const question = `${path} ${textOf(code)}`
        const turn = known.get(question) ?? ++turns
        known.set(question, turn)
        const answer = await ask(path, { [chosen.key]: code })
        known.delete(question)
        if (!accepted(answer)) return
        const [people] = rowsOf(answer.data?.ReturnTable)
        if (!people || values[chosen.key] !== code) return

        for (const field of isOn(people.IsExistsPerson) ? [...always, ...workers] : always) {
          if (turn < (known.get(field.key) ?? 0)) continue
          known.set(field.key, turn)
          for (const key of [field.key, field.name ?? field.key]) values[key] = textOf(people[key])
        }
      }),
  }
}
