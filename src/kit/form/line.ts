import type { Amount } from '../../lib/numbers'
import { toast } from '../../lib/tips'
import { newsIn, newsOf, withBelongings, type News } from './belongings'
import { whenLeft, whileTyping } from './checks'
import type { Chooser } from '../chooser'
import { holdsSave } from './effects'
import type { Line, Turn } from '../definitions/effects'
import type { Field, Values } from '../definitions/field'
import type { TableDefinition } from '../definitions/table'
import { isRequired } from './layout'
import { differs, isOwn, offers } from './record'
import { asTyped, fillIn } from './rules'

/** The form on which lines are filled in. */
export interface FormOfLines {
  header: Values
  choosing: Chooser
  /** Something has been chosen in a line. */
  chosen: (field: Field, line: Line, anew: boolean) => void
  /** Lets a save wait for some work. */
  during: <T>(work: Promise<T>) => Promise<T>
}

/** What the user does with the fields of a table's lines, and what follows. The table is told when one is `touched`. */
export function formLines(
  { fields, rules = [], checks = {} }: TableDefinition,
  { header, choosing, chosen, during }: FormOfLines,
  touched: () => void,
) {
  const owners = fields.flatMap(({ belongsTo = [] }) => belongsTo)
  const tied = fields.filter(({ key, belongsTo }) => belongsTo ?? owners.includes(key))

  /** What a choice for a line depends on: the line's own fields first, then the bill's. */
  const around = ({ row }: Line): Values => ({
    ...row,
    // What the header tells of a line changes with the header.
    ...header,
    ...Object.fromEntries(fields.filter(field => isOwn(field, row)).map(({ key }) => [key, row[key] ?? ''])),
  })

  const note = (line: Line, { key }: Field) =>
    (line.filled = { [key]: line.still[key] as Amount, ...line.filled } as Values)

  /** Writes into a line; the figures that follow from it are brought in step. */
  function fillLine(line: Line, given: Values, following = rules) {
    fillIn(line.row, given, following, field => offers(field, line.row, header))
    touched()
  }
  /** Fills fields to stay, or lets another have his `turn`: what belongs to them comes along. Gives what has changed. */
  function enter(line: Line, given: Values, following = rules, turn?: Turn) {
    const { row, filled } = line
    const own = tied.filter(field => field.flagOfHeader || offers(field, row, header))
    const all = { fields: own, record: row, before: filled, at: (key: string) => around(line)[key] }
    const changed = withBelongings(all, given, turn)
    fillLine(line, changed, following)
    return changed
  }

  return {
    enter,
    fillLine,
    /** Lets another have his turn in all of them. Gives the offered fields of which the user has to know something then. */
    turn(lines: readonly Line[], turn: Turn): News {
      if (!owners.includes(turn.owner)) return { fields: [], records: [] }
      const told = lines.map(line => {
        const changed = enter(line, {}, rules, turn)
        return fields.filter(field => changed[newsOf(field.key)] && offers(field, line.row, header))
      })
      return { fields: [...new Set(told.flat())], records: lines.map(({ row }) => row) }
    },
    /** The user typed into a line. */
    type(line: Line, field: Field, value: string | number) {
      note(line, field)
      fillLine(line, { [field.key]: asTyped(value, field, line.row) }, whileTyping(rules, checks, field))
    },
    /** The user is done with a field: a number is put in order. */
    leave(line: Line, field: Field) {
      const { value, refused, following } = whenLeft(rules, checks, field, line.row)
      const changed = enter(line, { [field.key]: value }, following)
      const news = newsIn(fields, [changed], true)
      toast(refused ?? news)
      if (news) holdsSave(during)
    },
    async fill(line: Line, field: Field) {
      const choice = await choosing.fill(field, around(line), !isRequired(field, checks))
      if (!choice) return
      // What comes with it is not for fields that the line does not offer.
      for (const other of fields) if (!offers(other, line.row, header)) delete choice[other.key]
      // Of what belongs to something else it knows nothing.
      for (const { key, belongsTo } of fields)
        if (key !== field.key && !choice[key] && belongsTo?.every(owner => !(owner in choice)))
          delete choice[key]
      note(line, field)
      const isAnother = differs(line.row, choice)
      toast(newsIn(fields, [enter(line, choice)], true))
      chosen(field, line, isAnother)
    },
  }
}
