import { codeOf, textOf, type Row } from '../../lib/server'
import { refuse, toast } from '../../lib/tips'
import { newsIn, newsOf, withBelongings, type News } from './belongings'
import { whenLeft, whileTyping } from './checks'
import type { Chooser } from '../chooser'
import type { Field, Values } from '../definitions/field'
import type { FormDefinition } from '../definitions/form'
import { holdsSave, type Following } from './effects'
import { isRequired } from './layout'
import { asTyped, fillIn } from './rules'
import type { ScannedGoods } from './scannedGoods'
import { byUser } from './sources'
import { isTyped } from './sums'
import type { Table } from './table'

/** What comes along with a choice, such as somebody's company, belongs to it: whoever is chosen again has it back. */
const comingWith = ({ key, name }: Field, given: Values): Field[] =>
  Object.keys(given)
    .filter(other => other !== key && other !== name)
    .map(other => ({ key: other, label: '', belongsTo: [key] }))

/** The form above whose lines a header stands. */
interface Surroundings extends Pick<Following, 'follow' | 'during' | 'ended'> {
  values: Values
  /** What stood in its fields before the user filled them. */
  before: Values
  /** That of the document from which it was filled. */
  documentHeader(): Row
  choosing: Chooser
  tables: readonly Table[]
  scanned?: ScannedGoods
}

/** What the user does with the fields of a header, and what follows. */
export function formHeader(
  { header, rules = [], checks = {}, sources = {} }: FormDefinition,
  { values, before, documentHeader, choosing, tables, scanned, follow, during, ended }: Surroundings,
) {
  /**
   * Fills a field. What belongs to it changes with it, there and in the lines. Gives the fields of which the user has to
   * know something now.
   */
  function enter(field: Field, given: Values, following = rules) {
    const [from, to] = [values, given].map(record => codeOf(record[field.key])) as [string, string]
    const fields = [...header, ...comingWith(field, given)]
    const changed = withBelongings({ fields, record: values, before }, given)
    before[field.key] ??= textOf(values[field.key])
    fillIn(values, changed, following)
    const inHeader = header.filter(({ key }) => changed[newsOf(key)])
    const news = [
      { fields: inHeader, records: [values] },
      ...tables.map(table => table.turn({ owner: field.key, from, to })),
    ]
    return {
      fields: news.flatMap(({ fields }) => fields),
      records: news.flatMap(({ records }) => records),
    }
  }
  /** Figures that had been typed, and have given way to others: nobody saves those unseen. */
  function showLost(lost: readonly Field[]) {
    for (const { key } of lost) {
      delete before[key]
      values[newsOf(key)] = '请核对'
    }
    if (lost.length) holdsSave(during)
    return newsIn(lost, [values])
  }
  /** What the page proposes belongs on the bill: another takes its place. */
  const mayBeEmpty = (field: Field) => !isRequired(field, checks) && !{ ...byUser, ...sources }[field.key]
  /** What stood in the fields that are being typed into. */
  const former: Values = {}
  /** Says what there is to know once all has come that comes along, and says it at once: only the last word is seen. */
  const tell = ({ fields, records }: News) => void ended().then(() => toast(newsIn(fields, records, true)))

  return {
    /** What the user has to know of some fields now. */
    told: (fields: readonly Field[]) => newsIn(fields, [values]),
    /** What the record has of some fields stays as it is, and what another field decides. Blanks alone are nothing. */
    asGiven(field: Field): Field {
      const [by, code] = field.fixedBy ?? []
      const isStored = field.stays && codeOf(documentHeader()[field.key])
      return isStored || (by && codeOf(values[by]) === code) ? { ...field, editor: undefined } : field
    },
    /** The user typed into a field, or switched something. */
    type(field: Field, value: string | number) {
      former[field.key] ??= values[field.key] ?? ''
      enter(field, { [field.key]: asTyped(value, field, values) }, whileTyping(rules, checks, field))
    },
    /** The user is done with a field: a number is put in order. */
    leave(field: Field) {
      const { value, refused, following } = whenLeft(rules, checks, field, values, former[field.key])
      const typed = following.map(({ fills }) => fills).filter(({ key }) => isTyped(values, key, before))
      const stood = { ...values }
      fillIn(values, { [field.key]: value }, following, undefined, former)
      delete former[field.key]
      for (const { headerChanged } of tables.flatMap(({ sums }) => sums)) headerChanged(field.key)
      const lost = showLost(typed.filter(({ key }) => values[key] !== stood[key]))
      toast(refused ?? lost)
      if (!refused) follow(field.key)
    },
    async fill(field: Field) {
      const reason = scanned?.whySettled(field)
      if (reason) return refuse(reason)
      const choice = await choosing.fill(field, values, mayBeEmpty(field))
      if (!choice) return
      const isAnother = codeOf(choice[field.key]) !== codeOf(values[field.key])
      const news = enter(field, choice)
      follow(field.key, [], isAnother)
      tell(news)
    },
  }
}
