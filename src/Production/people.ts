import { when, whenever, type Effect, type Field, type Values } from '../kit'
import { ask, codeOf, isOn, refusalOf, rowsOf, succeeded, textOf } from '../lib/server'

/** A choice that brings people along, where the server tells whom, and which of them it always names. */
type Bringing = readonly [chosen: Field, path: string, ...always: Field[]]

/** Whoever belongs to this choice is known, and comes back with it. */
const KNOWN = Infinity

let turns = 0
/** Where a form notes at which turn a field was last decided, or a question asked. */
const turnOf = (what: string) => what + ' turn'

/**
 * Lets choices bring along the people who belong to them, and the workers where the server knows any. Whoever was named
 * last stays, by hand or by a choice, in whatever order the answers come.
 */
export function bringingPeople(workers: readonly Field[], ...choices: Bringing[]): Effect[] {
  const question = (values: Values, { key }: Field) => turnOf(`${key} ${codeOf(values[key])}`)

  return [
    ...[...workers, ...choices.flatMap(([, , ...always]) => always)].map(field =>
      whenever(field, ({ values }) => void (values[turnOf(field.key)] = ++turns)),
    ),
    ...choices.flatMap(([chosen, path, ...always]) => [
      when('loaded', ({ values }) => void (values[question(values, chosen)] = KNOWN)),
      when(chosen, async ({ values, write }) => {
        const asked = question(values, chosen)
        // What is asked again for want of an answer was chosen when it was asked first.
        const turn = (values[asked] ||= ++turns)
        if (turn === KNOWN) return
        const answer = await ask(path, { [chosen.key]: values[chosen.key] })
        values[asked] = 0
        if (!succeeded(answer)) throw refusalOf(answer)
        const [people] = rowsOf(answer.data?.ReturnTable)
        if (!people || question(values, chosen) !== asked) return

        values[asked] = KNOWN
        for (const { key, name = key } of isOn(people.IsExistsPerson) ? [...always, ...workers] : always) {
          if (turn < (values[turnOf(key)] ?? 0)) continue
          values[turnOf(key)] = turn
          write({ [name]: textOf(people[name]), [key]: textOf(people[key]) })
        }
      }),
    ]),
  ]
}
