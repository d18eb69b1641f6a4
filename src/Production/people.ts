import { when, type Effect, type Field, type Values } from '../kit'
import { ask, isOn, refusalOf, rowsOf, succeeded, textOf } from '../lib/server'

/**
 * Lets a choice bring along the people who belong to it: those in `always`, and the workers where the server
 * knows any. The latest choice decides who works, in whatever order the answers come.
 */
export function bringingPeople(workers: readonly Field[]) {
  let choices = 0
  const decided = new WeakMap<Values, number>()

  return (chosen: Field, path: string, ...always: Field[]): Effect =>
    when(chosen, async ({ values }) => {
      const choice = ++choices
      const code = values[chosen.key]
      const answer = await ask(path, { [chosen.key]: code })
      const [people] = rowsOf(answer.data?.ReturnTable)
      if (!succeeded(answer) || !people) throw refusalOf(answer)
      if (values[chosen.key] !== code) return

      const take = (fields: readonly Field[]) => {
        for (const { key, name = key } of fields)
          for (const field of [key, name]) values[field] = textOf(people[field])
      }
      take(always)
      if (!isOn(people.IsExistsPerson) || choice < (decided.get(values) ?? 0)) return
      decided.set(values, choice)
      take(workers)
    })
}
