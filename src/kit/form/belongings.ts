import { reactive } from 'vue'
import { isBlank } from '../../lib/numbers'
import { codeOf } from '../../lib/server'
import { toast } from '../../lib/tips'
import type { Field, Values } from '../definitions/field'
import { asLoaded, differs, sourcesOf } from './record'

/** What belongs to something changes with it: in a header addresses with their partner, in a line dates with their lot. */

const keysOf = ({ key, name = key }: Field) => [key, name]

/**
 * What in a header changes with whoever stands in one of its fields. What stood in a field before the user filled it is
 * `before`.
 */
export function belongings(header: readonly Field[], values: Values, before: Values) {
  const isFilled = ({ key }: Field) => key in before && differs(values, { [key]: before[key]! })
  /** What has come with whom: whoever is chosen again has it back. */
  const came = new Map<string, Values>()
  /** What the user must know of fields that told of the former one. */
  const news = reactive(new Map<string, '已清空' | '请核对'>())

  /** What tells of the former one gives way, but for what the user has filled. */
  function replaced(owner: Field, choice: Values): Values {
    const [former = '', next = ''] = [values, choice].map(each => codeOf(each[owner.key]))
    if (!former) return {}
    const own = header.filter(({ belongsTo }) => belongsTo === owner.key)
    const lost = own.filter(field => !isFilled(field)).flatMap(keysOf)
    came.set(`${owner.key} ${former}`, Object.fromEntries(lost.map(key => [key, values[key] ?? ''])))
    const brought = { ...came.get(`${owner.key} ${next}`), ...choice }
    const changed: Values = Object.fromEntries(lost.map(key => [key, brought[key] ?? '']))
    for (const { key } of own)
      if (!isBlank(values[key]) && isBlank(changed[key])) news.set(key, key in changed ? '已清空' : '请核对')
    for (const field of header)
      if (field.mostly === owner.key && codeOf(values[field.key]) === former)
        if (isFilled(field)) news.set(field.key, '请核对')
        else Object.assign(changed, named(field, owner, choice))
    return changed
  }

  /** Who is the same one goes on being the same, with all that is his. */
  function named(field: Field, owner: Field, choice: Values): Values {
    const [code = '', name = ''] = keysOf(owner).map(key => choice[key])
    const same = { [field.name ?? field.key]: name, [field.key]: code }
    return { ...same, ...replaced(field, same) }
  }

  /** What the user must know of some fields; `briefly`, the first and the last stand for many. */
  const told = (fields: readonly Field[], briefly = false) =>
    (['已清空', '请核对'] as const)
      .flatMap(word => {
        const labels = fields.flatMap(({ key, label }) => (label && news.get(key) === word ? [label] : []))
        if (!labels.length) return []
        if (!briefly || labels.length < 3) return word + labels.join('、')
        return `${word}${labels[0]}、${labels.at(-1)}等${labels.length}项`
      })
      .join('，')

  return {
    told,
    /** What else changes when the user fills a field. */
    changedBy(field: Field, choice: Values) {
      news.delete(field.key)
      const owns = header.some(({ belongsTo, mostly }) => [belongsTo, mostly].includes(field.key))
      if (!owns || codeOf(values[field.key]) === codeOf(choice[field.key])) return {}
      news.clear()
      const changed = replaced(field, choice)
      toast(told(header, true))
      return changed
    },
  }
}

/** The fields of which a line keeps what they were. */
export const keptOf = (field: Field) =>
  field.belongsTo ? [field.belongsTo, field.key] : field.mostly ? [field.mostly] : sourcesOf(field)

/**
 * What comes along with something that has been filled in. What had come with the former one goes with that; what the
 * user has written since stays, and the same one again changes nothing.
 */
export function broughtBy(given: Values, record: Values, fields: readonly Field[]): Values {
  const brought: Values = {}
  const former = (key: string) => codeOf(record[asLoaded(key)])
  for (const { key, mostly } of fields) {
    if (!mostly || !(mostly in given)) continue
    const followed = key + ' followed'
    const before = record[followed] ?? record[asLoaded(mostly)]
    if (codeOf(record[key]) === codeOf(before)) brought[key] = given[mostly]!
    brought[followed] = given[mostly]!
  }
  for (const { key, belongsTo } of fields) {
    if (!belongsTo || !(belongsTo in given)) continue
    const isAnother = codeOf(given[belongsTo]) !== former(belongsTo)
    const goes = isAnother && !!former(belongsTo) && codeOf(record[key]) === former(key)
    const [own, fresh] = [goes ? '' : codeOf(record[key]), codeOf(given[key])]
    brought[key] = isAnother ? fresh || own : own || fresh
    if (brought[key] !== codeOf(record[key])) brought[asLoaded(key)] = brought[key]
    brought[asLoaded(belongsTo)] = given[belongsTo]!
  }
  return brought
}
