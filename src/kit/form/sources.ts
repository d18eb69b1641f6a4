import * as dates from '../../lib/dates'
import { sum, type Amount } from '../../lib/numbers'
import { rowsOf, type Tables } from '../../lib/server'
import { type User } from '../../lib/user'
import type { Extras } from '../../lib/windows'
import type { Field } from '../definitions/field'

/** What a form's header can be filled from. */
export interface Origin {
  user: User
  /** What opened the page. */
  extras: Extras
  /** The stored bill or the cited document, with all its tables; none before it has come. */
  document?: Tables
}

/** Where a field's value comes from: always the same, or found for the field's key. */
export type Source = string | ((origin: Origin, key: string) => unknown)
export type Sources = Record<string, Source>

export const today: Source = () => dates.today()
/** From the first line of the document; one without lines may know it itself. */
export const byFirstLine: Source = ({ document }, key) =>
  (rowsOf(document?.SubTable)[0] ?? document?.MainTable?.[0])?.[key]
const ofUser: Source = ({ user }, key) => user[key as keyof User]

export const byToday: Sources = { BillDate: today }
/** With the time of day. */
export const byNow: Sources = { BillDate: () => dates.dateAndTime(new Date()) }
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
