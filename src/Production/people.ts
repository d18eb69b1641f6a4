import { when, whenever, type Effect, type Field, type Values } from '../kit'
import { ask, codeOf, isOn, refusalOf, rowsOf, succeeded, textOf } from '../lib/server'

/** A choice that brings people along, where the server tells whom, and which of them it always names. */
type Bringing = readonly [chosen: Field, path: string, ...always: Field[]]

/** Those of this choice are known: they come back with it. */
const KNOWN = Infinity

/**
 * Lets choices bring along the people who belong to them, and the workers where the server knows any. Whoever was named
 * last stays, by hand or by a choice, in whatever order the answers come.
 */
export function bringingPeople(workers: readonly Field[], ...choices: Bringing[]): Effect[] {
  let turns = 0
  const turnsOf = new WeakMap<Values, Map<string, number>>()
  /** At which turn each field of a form was last decided, and each question asked. */
  function decided(values: Values) {
    const known = turnsOf.get(values) ?? new Map<string, number>()
    turnsOf.set(values, known)
    return known
  }
  const questionIn = (values: Values, [{ key }, path]: Bringing) => `${path} ${codeOf(values[key])}`

  return [
    ...[...workers, ...choices.flatMap(([, , ...always]) => always)].map(field =>
      whenever(field, ({ values }) => void decided(values).set(field.key, ++turns)),
    ),
    when('loaded', ({ values }) => {
      for (const choice of choices) decided(values).set(questionIn(values, choice), KNOWN)
    }),
    ...choices.map(choice => {
      const [chosen, path, ...always] = choice
      return when(chosen, async ({ values, write }) => {
        const known = decided(values)
        const question = questionIn(values, choice)
        // What is asked again for want of an answer was chosen when it was asked first.
        const turn = known.get(question) ?? ++turns
        if (turn === KNOWN) return
        known.set(question, turn)
        const answer = await ask(path, { [chosen.key]: values[chosen.key] })
        known.delete(question)
        if (!succeeded(answer)) throw refusalOf(answer)
        const [people] = rowsOf(answer.data?.ReturnTable)
        if (!people || questionIn(values, choice) !== question) return

        known.set(question, KNOWN)
        for (const field of isOn(people.IsExistsPerson) ? [...always, ...workers] : always) {
          if (turn < (known.get(field.key) ?? 0)) continue
          known.set(field.key, turn)
          write(
            Object.fromEntries([field.key, field.name ?? field.key].map(key => [key, textOf(people[key])])),
          )
        }
      })
    }),
  ]
}
