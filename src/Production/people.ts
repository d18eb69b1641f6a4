import { whenever, type Effect, type Field, type Values } from '../kit'
import { accepted, ask, isOn, report, rowsOf, textOf, type Row } from '../lib/server'

/**
 * Lets a choice bring along the people who belong to it: those in `always`, and the workers where the server
 * knows any. The latest choice decides who works, in whatever order the answers come. Whom the user has named
 * meanwhile stays, and without an answer everybody can be named by hand.
 */
export function bringingPeople(workers: readonly Field[]) {
  let choices = 0
  const decided = new WeakMap<Values, number>()
  const brought: Row = {}

  return (chosen: Field, path: string, ...always: Field[]): Effect =>
    whenever(chosen, async ({ values }) => {
      const choice = ++choices
      const before = { ...values }
      const code = values[chosen.key]
      const answer = await ask(path, { [chosen.key]: code }).catch(report)
      if (!answer || !accepted(answer)) return
      const [people] = rowsOf(answer.data?.ReturnTable)
      if (!people || values[chosen.key] !== code) return

      const named = ({ key }: Field) => values[key] !== before[key] && values[key] !== brought[key]
      const take = (fields: readonly Field[]) => {
        for (const field of fields.filter(field => !named(field)))
          for (const key of [field.key, field.name ?? field.key])
            brought[key] = values[key] = textOf(people[key])
      }
      take(always)
      if (!isOn(people.IsExistsPerson) || choice < (decided.get(values) ?? 0)) return
      decided.set(values, choice)
      take(workers)
    })
}
