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
  /** What stood in its fields before the user filled them. */
  before?: Values
  /** The same with what the header tells of it. */
  around?: Values
}

/** Somebody else stands in a field, or the same again. */
export interface Turn {
  owner: string
  from: string
  to: string
}

/** What changes in a record when some of it is `given`, or another has his `turn` in the header; and of what there is news. */
export function withBelongings(
  { fields, record, before = {}, around = record }: Filled,
  given: Values,
  turn?: Turn,
) {
  const changed: Values = { ...given }
  const told = new Set<Field>()
  const at = (key: string) => changed[key] ?? around[key] ?? ''

  function follow({ owner, from, to }: Turn, isSame = from === to) {
    changed[settledFor(owner)] = to
    for (const field of fields) {
      const { key, name = key, belongsTo = [], ifAnother } = field
      if (!belongsTo.includes(owner)) continue
      const valueIn = (values: Values, more = '') => ({
        [name]: values[name + more] ?? '',
        [key]: values[key + more] ?? '',
      })
      const withWhom = (code: string) =>
        ' with ' + belongsTo.map(each => (each === owner ? code : codeOf(at(each)))).join(' ')
      const own = codeOf(record[key])
      const stood = valueIn(record)
      const came = key + withWhom(to) in record ? valueIn(record, withWhom(to)) : undefined
      const fresh = key in given ? valueIn(given) : undefined
      const isNamedApart = ifAnother === 'same' && own !== from
      // What has been chosen among the former one's is none of the next one's.
      const isWritten =
        key in before &&
        (key === name || !!ifAnother) &&
        own !== codeOf(record[broughtTo(key)] ?? before[key])

      function next() {
        if (isSame) return (!own && fresh) || stood
        if (isWritten || (!from && !came)) return fresh && codeOf(fresh[key]) ? fresh : stood
        if (came || fresh) return came ?? fresh!
        if (ifAnother === 'stays' || isNamedApart) return stood
        const named = fields.find(({ key }) => key === owner)?.name ?? owner
        return ifAnother ? { [name]: at(named), [key]: to } : valueIn({})
      }
      const value = next()
      const code = codeOf(value[key])
      if (from !== to) for (const part in stood) changed[part + withWhom(from)] = stood[part]!
      if (fresh || value !== stood) Object.assign(changed, value)
      if (code !== own) {
        changed[broughtTo(key)] = code
        if (key !== owner) follow({ owner: key, from: own, to: code })
      } else if (!own || isSame) continue

      const isRight = !from || isNamedApart || (came && codeOf(came[key]) === code)
      const news = isRight ? '' : !code ? '已清空' : code === own ? '请核对' : ''
      changed[newsOf(key)] = news
      if (news && field.label) told.add(field)
    }
  }

  for (const { key, belongsTo = [] } of fields)
    if (key in given) {
      changed[newsOf(key)] = ''
      for (const owner of belongsTo) changed[settledFor(owner)] = codeOf(at(owner))
    }
  for (const owner of new Set(fields.flatMap(({ belongsTo = [] }) => belongsTo))) {
    const [stands, settled] = [codeOf(record[owner]), record[settledFor(owner)]]
    if (turn?.owner === owner) {
      const from = codeOf(settled ?? (turn.from || stands))
      follow({ ...turn, from }, from === turn.to || (settled === undefined && stands === turn.to))
    } else if (owner in given) {
      const to = codeOf(given[owner])
      // What has been typed stands there already.
      follow({ owner, from: stands === to ? codeOf(settled ?? before[owner] ?? stands) : stands, to })
    }
  }
  return { changed, told: fields.filter(field => told.has(field)) }
}

/** What has come along with something else is not what the user has written. */
export const broughtAlong = (given: Values): Values =>
  Object.assign(
    {},
    ...Object.entries(given).map(([key, value]) => ({
      [key]: value,
      [broughtTo(key)]: codeOf(value),
      [newsOf(key)]: '',
    })),
  )

/** A field of a record. */
export type Place = readonly [Field, Values]

/** What the user must know of some fields; `briefly`, the first and the last stand for many. */
export function newsIn(places: readonly Place[], briefly = false) {
  const told = (['已清空', '请核对'] as const).flatMap(word => {
    const labels = [
      ...new Set(places.flatMap(([{ key, label }, at]) => (at[newsOf(key)] === word ? label : []))),
    ]
    if (!labels.length) return []
    if (!briefly || labels.length < 3) return word + labels.join('、')
    return `${word}${labels[0]}、${labels.at(-1)}等${labels.length}项`
  })
  return told.join('，')
}
