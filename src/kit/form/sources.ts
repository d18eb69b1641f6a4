import * as dates from '../../lib/dates'
import { sum, type Amount } from '../../lib/numbers'
import { rowsOf, textOf } from '../../lib/server'
import type { User } from '../../lib/user'
import type { Field, Values } from '../definitions/field'
import type { Source, Sources } from '../definitions/form'

export const today = () => dates.today()
const now = () => dates.dateAndTime(new Date())
/** From the first line of the document; one without lines may know it itself. */
export const byFirstLine: Source = ({ document }, key) =>
  (rowsOf(document?.SubTable)[0] ?? document?.MainTable?.[0])?.[key]
const ofUser: Source = ({ user }, key) => user[key as keyof User]

export const byToday: Sources = { BillDate: today }
/** With the time of day. */
export const byNow: Sources = { BillDate: now }

/** A form may stand open overnight: a date that it has proposed, and nobody has `filled` since, follows the day. */
export function bringUpToDay(values: Values, filled: Values, sources: Sources = {}) {
  for (const [key, source] of Object.entries(sources)) {
    const date = [today, now].find(clock => clock === source)?.()
    if (date && !(key in filled) && !date.startsWith(textOf(values[key]).slice(0, 10))) values[key] = date
  }
}

/** What a field of all lines of the document makes up. */
export const sumOf =
  (field: string, table = 'SubTable'): Source =>
  ({ document }) =>
    sum(rowsOf(document?.[table]).map(row => row[field] as Amount))
export const byUser: Sources = { DeptCode: ofUser, DeptName: ofUser, PersonCode: ofUser, PersonName: ofUser }
/** The department and the person of the document, in place of the user's. */
export const byDocument: Sources = Object.fromEntries(
  Object.keys(byUser).map(field => [field, ({ document }) => document?.MainTable?.[0]?.[field]]),
)
/** What the page has been opened with. */
export const byOpener: Source = ({ extras }, key) => extras[key]
/** The user, in another part than that of the bill's person: userAs('Verifyer'). */
export const userAs = (stem: string): Sources => ({
  [stem + 'Code']: ({ user }) => user.PersonCode,
  [stem + 'Name']: ({ user }) => user.PersonName,
})

/** What a cited document says of these does not hold for the new bill; a choice is left empty with its name. */
export const leftEmpty = (...left: readonly (Field | string)[]): Sources =>
  Object.fromEntries(
    left
      .flatMap(each => (typeof each === 'string' ? each : [each.key, each.name ?? each.key]))
      .map(key => [key, '']),
  )
