import { codeOf } from '../../lib/server'
import type { Field, Values } from '../definitions/field'

/**
 * What belongs to something changes with it: addresses with their partner, dates with their lot, locations with their
 * warehouse. A record notes beside its fields what stood in them with whom: whoever is chosen again has it back.
 */

/** What the user must know of a field that told of somebody else, until it is filled or right again. */
export const newsOf = (key: string) => key + ' told'
/** What has come into a field by itself: anything else there is the user's. */
const broughtTo = (key: string) => key + ' brought'
/** To whom all belongs that belongs to this field: it may be typed into, or be the header's. */
const settledFor = (owner: string) => owner + ' settled'

/** A header or a line. */
interface Filled {
  fields: readonly Field[]
  record: Values
  /** What stood in its fields before the user filled them; none where something comes by itself. */
  before?: Values
  /** What it says together with the header. */
  at?: (key: string) => Values[string] | undefined
}

/** Somebody else stands in a field, or the same again. */
export interface Turn {
  owner: string
  from: string
  to: string
}

/** All that changes in a record when some of it is `given`, or when another has his `turn` in the header. */
export function withBelongings(
  { fields, record, before, at = key => record[key] }: Filled,
  given: Values,
  turn?: Turn,
): Values {
  const changed: Values = { ...given }
  const now = (key: string) => changed[key] ?? at(key) ?? ''
  const valueIn = (values: Values, { key, name = key }: Field, more = '') =>
    key + more in values ? { [name]: values[name + more] ?? '', [key]: values[key + more]! } : undefined
  /** The user has written it. What he has chosen among the former one's is none of the next one's. */
  const isWritten = ({ key, name = key, ifAnother }: Field) =>
    !!before &&
    key in before &&
    (key === name || !!ifAnother) &&
    codeOf(record[key]) !== codeOf(record[broughtTo(key)] ?? before[key])

  /** What a field says beside another one; undefined where it goes on as it is. */
  function beside(field: Field, { owner, from, to }: Turn, came?: Values): Values | undefined {
    const { key, name = key, ifAnother } = field
    const fresh = valueIn(given, field)
    // Nobody has gone with whom it could go. What tells the same comes back after both have been emptied.
    const isEmptied = ifAnother === 'same' && broughtTo(key) in record
    const isKept = (!from && !isEmptied) || isWritten(field)
    if (came && !isWritten(field)) return came
    if (fresh && (codeOf(fresh[key]) || !isKept)) return fresh
    if (isKept || ifAnother === 'stays' || isNamedApart(field, from)) return undefined
    const named = fields.find(({ key }) => key === owner)?.name ?? owner
    return ifAnother ? { [name]: now(named), [key]: to } : { [name]: '', [key]: '' }
  }
  const isNamedApart = ({ key, ifAnother }: Field, from: string) =>
    ifAnother === 'same' && codeOf(record[key]) !== from

  /** Writes into a field what has come with another one, or leaves in it what stood there. */
  function put(field: Field, owner: string, value?: Values) {
    const { key } = field
    const former = codeOf(record[key])
    const code = value ? codeOf(value[key]) : former
    if (value ?? key in given) Object.assign(changed, value ?? valueIn(record, field))
    if (code === former) return
    changed[broughtTo(key)] = code
    if (key !== owner) follow({ owner: key, from: former, to: code })
  }

  function follow(turn: Turn, isSame = turn.from === turn.to) {
    const { owner, from, to } = turn
    changed[settledFor(owner)] = to
    for (const field of fields) {
      const { key, belongsTo = [] } = field
      if (!belongsTo.includes(owner)) continue
      const stood = codeOf(record[key])
      if (isSame) {
        // The same one may bring what was missing.
        put(field, owner, stood ? undefined : valueIn(given, field))
        continue
      }
      const withWhom = (code: string) =>
        ' with ' + belongsTo.map(each => (each === owner ? code : codeOf(now(each)))).join(' ')
      for (const [part, value] of Object.entries(valueIn(record, field) ?? {}))
        changed[part + withWhom(from)] = value
      const came = valueIn(record, field, withWhom(to))
      const value = beside(field, turn, came)
      put(field, owner, value)
      const code = value ? codeOf(value[key]) : stood
      const isRight = !from || !stood || isNamedApart(field, from) || (came && codeOf(came[key]) === code)
      changed[newsOf(key)] = isRight ? '' : !code ? '已清空' : value ? '' : '请核对'
    }
  }

  for (const { key, belongsTo = [] } of fields)
    if (key in given) {
      changed[newsOf(key)] = ''
      if (!before) changed[broughtTo(key)] = given[key]!
      for (const owner of belongsTo) changed[settledFor(owner)] = codeOf(now(owner))
    }
  for (const owner of new Set(fields.flatMap(({ belongsTo = [] }) => belongsTo))) {
    const [stands, settled] = [codeOf(record[owner]), record[settledFor(owner)]]
    if (turn?.owner === owner) {
      // Unsaved lines come back without the bill's header, and cited ones may name somebody for themselves.
      const from = codeOf(settled ?? (turn.from || stands))
      follow({ ...turn, from }, from === turn.to || (settled === undefined && stands === turn.to))
    } else if (owner in given)
      // What has been typed stands there already.
      follow({ owner, from: codeOf(settled ?? before?.[owner] ?? stands), to: codeOf(given[owner]) })
  }
  return changed
}

/** What the user must know of some fields in any of these records; `briefly`, the first and the last stand for many. */
export function newsIn(fields: readonly Field[], records: readonly Values[], briefly = false) {
  const told = ['已清空', '请核对'].flatMap(word => {
    const labels = fields
      .filter(({ key, label }) => label && records.some(record => record[newsOf(key)] === word))
      .map(({ label }) => label)
    if (!labels.length) return []
    if (!briefly || labels.length < 3) return word + labels.join('、')
    return `${word}${labels[0]}、${labels.at(-1)}等${labels.length}项`
  })
  return told.join('，')
}
