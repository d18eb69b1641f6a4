import { when, whenever, type Effect, type Field, type Values } from '../kit'
import { ask, codeOf, isOn, refusalOf, rowsOf, succeeded, textOf } from '../lib/server'

/** A choice that brings people along, where the server tells whom, and which of them it always names. */
type Bringing = readonly [chosen: Field, path: string, ...always: Field[]]

/** Whoever belongs to this choice is known, and comes back with it. */
const KNOWN = Infinity

let decisions = 0
/** Where a form notes the number of the last decision about a field, or about whom a question asks. */
const decisionOn = (what: string) => what + ' decision'

/** The question who belongs to what stands in a field now. */
const questionOn = ({ key }: Field, values: Values) => decisionOn(`${key} ${codeOf(values[key])}`)

const namedByHand = (field: Field) =>
  whenever(field, ({ values }) => void (values[decisionOn(field.key)] = ++decisions))

const bringing = (workers: readonly Field[], [chosen, path, ...always]: Bringing) => [
  when('loaded', ({ values }) => {
    // A task names its team and machine, but mostly nobody who works there.
    const isThere = ({ key }: Field) => !!codeOf(values[key])
    if (always.every(isThere) && workers.some(isThere)) values[questionOn(chosen, values)] = KNOWN
  }),
  whenever(
    chosen,
    async ({ values, write, seenFirst }) => {
      if (!codeOf(values[chosen.key])) return
      const question = questionOn(chosen, values)
      // What is asked again for want of an answer was chosen when it was asked first.
      const decision = (values[question] ||= ++decisions)
      if (decision === KNOWN) return
      const answer = await ask(path, { [chosen.key]: values[chosen.key] })
      values[question] = 0
      if (!succeeded(answer)) throw refusalOf(answer)
      const [people] = rowsOf(answer.data?.ReturnTable)
      if (!people || questionOn(chosen, values) !== question) return

      values[question] = KNOWN
      for (const { key, name = key } of isOn(people.IsExistsPerson) ? [...always, ...workers] : always) {
        if (decision < (values[decisionOn(key)] ?? 0)) continue
        values[decisionOn(key)] = decision
        if (codeOf(people[key]) !== codeOf(values[key])) seenFirst('人员')
        write({ [name]: textOf(people[name]), [key]: textOf(people[key]) })
      }
    },
    '人员',
  ),
]

/**
 * Lets choices bring along the people who belong to them, and the workers where the server knows any. Whoever was named
 * last stays, by hand or by a choice, in whatever order the answers come.
 */
export const bringingPeople = (workers: readonly Field[], ...choices: Bringing[]): Effect[] => [
  ...[...workers, ...choices.flatMap(([, , ...always]) => always)].map(namedByHand),
  ...choices.flatMap(choice => bringing(workers, choice)),
]
