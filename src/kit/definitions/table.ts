import type { Answer, Row } from '../../lib/server'
import type { PageWindow } from '../../lib/windows'
import type { Field, Needs, Values } from './field'
import type { Check, Checks, Rule } from './rules'
import type { PairRows, Pairs, Shown } from '../show'
import type { Totals } from '../totals'

/** A table of lines on a form: what it shows, what can be done with it, and how it is sent. */
export interface TableDefinition {
  /** Under this name a document holds the lines, and a save sends them; SubTable where nothing is said. */
  table?: string
  /** A document without that table has no such lines; any other names it, if only to say that there are none. */
  optional?: true

  // What stands in a line.

  /** Stands above the lines where a form has several tables. */
  heading?: string
  /** Their number stands beside it. */
  showsCount?: true
  /** What a line is called, what is told beside it, and how much it is. */
  title: Shown
  about?: readonly Shown[]
  amount?: Shown
  over?: Over
  pairs?: Pairs | PairRows
  /** The numbers of the documents of which it may be made: above the lines, or on each where they differ. */
  madeOf?: readonly Field[]
  fields: readonly Field[]
  /** Fields that stand first in a line, though others are sent before them. */
  first?: readonly Field[]

  // What the user can do with the lines.

  /** Without it no lines are added. Those that are added by hand stay on the phone until they are saved. */
  adds?: LineSource
  /** No line can be taken out. */
  fixed?: true
  /** What the user is asked about when a line is taken out. */
  called?: string

  // With what they begin.

  /** It begins without lines, whatever the document has. */
  beginsEmpty?: boolean
  /** Fields that the document knows under other names, too. */
  takes?: Record<string, Shown>
  /** What every line begins with, whatever the document says. */
  begins?: Values

  // What follows from what.

  /** How the figures of a line follow from one another. */
  rules?: readonly Rule[]
  totals?: Totals
  /**
   * Figures of the header that tell the same as a field of all lines together: one follows the other until somebody has
   * typed it, and a save that differs is asked about.
   */
  makesUp?: Record<string, string>
  /** Names of the header that the lines tell, too, each by its own field: a save that differs is asked about. */
  names?: Record<string, string>

  // How they are numbered.

  /** The field by which a line is numbered on the screen, where that is not its place. */
  numberedBy?: string
  /** The field that is sent with the line's place. */
  place?: string
  /** The lines of a stored bill are numbered anew, too. */
  numberedAnew?: true
  /** The places are counted anew when a line is taken out. */
  closesUp?: true

  // How they are saved.

  checks?: Checks
  /** What may be so in a line, but is seldom meant, by its field: a save is asked about it. */
  doubts?: Record<string, Check>
  /** Each line is checked whole before the next one; else all lines are, check by check. */
  oneByOne?: true
  /** Each line is sent with all that it came with. */
  whole?: true
  /** Its lines are told, not sent. */
  unsent?: true
  /** Lines of the documents that the bill cites: it needs some of its own besides. */
  cited?: true
}

/** Said of a line that has this flag, because nothing more will become of it. */
export interface Over {
  flag: string
  says: string
}

/** Lines that stand for codes: each is there as soon as it is scanned, and the server then tells what it is. */
export interface ScannedLines {
  /** The page that reads the codes. */
  page: string
  /** The field of the code. */
  key: string
  asks(code: string): Promise<Answer>
  /** What an answer tells of the line. */
  tells(answer: Answer): Row
}

/** Where the user gets new lines from. */
export interface LineSource {
  label: string
  needs?: Needs
  /** The rows to add to those that are `present`. */
  rows?(window: PageWindow, present: readonly Row[], header: Row): Promise<readonly Row[]>
  /** They are scanned. */
  scans?: ScannedLines
  /** Lets the user write a line anew; undefined where it stays as it was. */
  edits?(window: PageWindow, row: Row, header: Row): Promise<Row | undefined>
}
