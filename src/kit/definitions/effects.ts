import type { Choice } from '../../lib/lookups'
import type { Row } from '../../lib/server'
import type { Field, Values } from './field'

/**
 * A field of the header or of a line has been filled, a document has come, lines have been added, have come back from an
 * earlier visit, or have been taken out.
 */
export type Moment = Field | 'loaded' | 'lines added' | 'lines back' | 'line removed'

/** What a form does by itself; `lines` are those that the moment is about. */
export interface Effect {
  moment: string
  /** What it looks up, if a save can do without: it then waits for no answer once its user has been told. */
  asks?: string
  /** Also when the same has been chosen again. */
  again?: true
  does: (form: OpenForm, lines: readonly Line[]) => unknown
}

/** What an effect finds on the form. */
export interface OpenForm {
  values: Values
  /** Fills the header; the figures that follow are brought in step. */
  write(given: Values): void
  tables: readonly OpenTable[]
  /** The header of the document from which the form was filled. */
  documentHeader(): Row
  /** Those of further documents that were ticked with it, and of which nothing is taken over. */
  leftOut(): readonly Row[]
  /** What the form offers for a field of its header. */
  choicesOf(key: string): Promise<Choice[]>
  /** Something has come that the user must see: a save that has waited for it goes no further, and says so. */
  seenFirst(what: string): void
}

/** What it finds of the lines of a table. */
export interface OpenTable {
  lines: readonly Line[]
  /** As they will be saved, be they typed or scanned. */
  rows(): Row[]
  offers(field: Field, line: Line): boolean
  /** Writes into a line; the figures that follow are brought in step. */
  write(line: Line, given: Values): void
  /** Another one stands in a field of the header, for all lines or for those: what belongs to him changes there. */
  turn(turn: Turn, those?: readonly Line[]): unknown
  /** Puts other lines in the place of those that are there. */
  renew(rows: readonly Row[]): void
}

/** Somebody else stands in a field, or the same again. */
export interface Turn {
  owner: string
  from: string
  to: string
  /** Nobody has seen yet what stood there with the former one. */
  unseen?: boolean
}

/** A line has a key of its own: a bill may hold the same goods twice. */
export interface Line {
  key: number
  /** What stands in the line. */
  readonly row: Values
  /** The same row unwatched: what goes through hundreds of lines is quicker with it. */
  still: Row
  /** Somebody has put it on the bill; any other has come with a document, and keeps all it came with. */
  byHand: boolean
  /** The fields that the user has filled, with what stood there before. */
  filled?: Values
}
