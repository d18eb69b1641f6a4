import { isNumber, numberOf } from '../../lib/numbers'
import { codeOf } from '../../lib/server'
import type { Turn } from '../definitions/effects'
import type { Field, Values } from '../definitions/field'
import { isFigure } from '../kinds'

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

/** What has been chosen or typed in a record, and all that changes with it. */
interface Change extends Filled {
  changed: Values
}

const codeAt = ({ changed, record, at = key => record[key] }: Change, key: string) =>
  codeOf(changed[key] ?? at(key))

/** A field with its name, as it has been given or as it stood `withWhom`. */
const valueIn = (values: Values, { key, name = key }: Field, withWhom = ''): Values | undefined =>
  key + withWhom in values
    ? { [name]: values[name + withWhom] ?? '', [key]: values[key + withWhom]! }
    : undefined

/** A figure is the same however it is written. */
export const isSame = (field: Field, one: string, other: string) =>
  one === other || (isFigure(field) && isNumber(one) && isNumber(other) && numberOf(one).eq(numberOf(other)))

/** The user has put it there. What he has chosen among the former one's is none of the next one's. */
const isUsers = ({ record, before }: Change, field: Field) => {
  const { key, name = key, ifAnother } = field
  if (!before || !(key in before) || (key !== name && !ifAnother)) return false
  return !isSame(field, codeOf(record[key]), codeOf(record[broughtTo(key)] ?? before[key]))
}

/**
 * What a field says in somebody's turn: what `stood` there with him, else what he has `brought`, else what the former one
 * has left. Undefined where it goes on as it is, with what is told of it.
 */
function inTurn(change: Change, field: Field, turn: Turn, brought?: Values, stood?: Values) {
  const { fields, record, changed } = change
  const { owner, from, to, unseen } = turn
  const { key, name = key, editor, ifAnother } = field
  const stands = codeOf(record[key])
  // The same one may bring what was missing.
  if (from === to) return stands ? undefined : brought
  // Who has been named apart has not gone.
  if (ifAnother === 'same' && stands && !isSame(field, stands, from))
    return isSame(field, stands, to) ? {} : undefined
  if (stood) return stood
  // What comes along as none is not missed where nobody could fill it in.
  if (brought && (codeOf(brought[key]) || !editor)) return brought
  // Nobody has gone with whom it could go, unless both have been emptied.
  const isEmptied = ifAnother === 'same' && !stands && broughtTo(key) in record
  if ((!from || !stands) && !isEmptied) return undefined
  if (isUsers(change, field) || (ifAnother === 'stays' && !brought)) return { [newsOf(key)]: '请核对' }
  if (ifAnother !== 'same' || !to) return { [name]: '', [key]: '', [newsOf(key)]: unseen ? '' : '已清空' }
  const named = fields.find(({ key }) => key === owner)?.name ?? owner
  return { [name]: changed[named] ?? '', [key]: to }
}

/** Brings all that belongs to a field in step with whoever stands there now, and what belongs to that. */
function follow(change: Change, turn: Turn) {
  const { fields, record, changed } = change
  const { owner, from, to } = turn
  for (const field of fields) {
    const { key, name = key, belongsTo } = field
    if (!belongsTo?.includes(owner)) continue
    const withWhom = (code: string) =>
      ' with ' + belongsTo.map(each => (each === owner ? code : codeAt(change, each))).join(' ')
    changed[settledFor(owner)] = to
    // What comes along is held against what stands there.
    const brought = valueIn(changed, field)
    // What is still to be looked at may be somebody else's.
    const isHis = from && key in record && !record[newsOf(key)]
    for (const part of [name, key]) {
      delete changed[part]
      if (isHis) changed[part + withWhom(from)] = record[part] ?? ''
    }
    delete changed[newsOf(key)]
    const right = inTurn(change, field, turn, brought, valueIn(record, field, withWhom(to)))
    if (right) Object.assign(changed, { [newsOf(key)]: '' }, right)

    const next = { ...turn, owner: key, from: codeOf(record[key]), to: codeOf(changed[key] ?? record[key]) }
    if (next.from === next.to) continue
    changed[broughtTo(key)] = next.to
    // A line may name one of its own where the header names another.
    if (key !== owner) follow(change, next)
  }
}

/** All that changes in a record when some of it is `given`, or when another has his `turn` in the header. */
export function withBelongings(filled: Filled, given: Values, turn?: Turn): Values {
  const { fields, record, before } = filled
  const changed = { ...given }
  const change = { ...filled, changed }
  for (const { key, name = key, belongsTo } of fields)
    if (key in given && (belongsTo || record[newsOf(key)])) {
      for (const part of [name, key]) changed[newsOf(part)] = ''
      if (!before) changed[broughtTo(key)] = given[key]!
      for (const owner of belongsTo ?? []) changed[settledFor(owner)] = codeAt(change, owner)
    }
  for (const owner of turn ? [turn.owner] : Object.keys(given)) {
    const stands = codeOf(record[owner])
    const settled = record[settledFor(owner)]
    const from =
      settled ??
      // Unsaved lines come back without the bill's header, and cited ones may name somebody for themselves.
      ((turn && stands !== turn.to && turn.from) ||
        // What has been typed stands there already.
        (before?.[owner] ?? stands))
    // What a cited line has with its own is not offered before the header names somebody.
    const unseen = turn && (turn.unseen ?? (!turn.from && settled === undefined))
    follow(change, { owner, from: codeOf(from), to: turn?.to ?? codeOf(given[owner]), unseen })
  }
  return changed
}

/** Fields of which the user must know something, in some of these records. */
export interface News {
  fields: readonly Field[]
  records: readonly Values[]
}

/** What the user must know of some fields in any of these records; `briefly`, the first and the last stand for many. */
export function newsIn(fields: readonly Field[], records: readonly Values[], briefly = false) {
  const told = ['已清空', '请核对'].flatMap(word => {
    const news = fields.filter(
      ({ key, label }) => label && records.some(record => record[newsOf(key)] === word),
    )
    // The header and the lines may have fields of one name.
    const labels = [...new Set(news.map(({ label }) => label))]
    if (!labels.length) return []
    if (!briefly || labels.length < 3) return word + labels.join('、')
    return `${word}${labels[0]}、${labels.at(-1)}等${labels.length}项`
  })
  return told.join('，')
}
