import type { Component } from 'vue'
import type { Row } from '../../lib/server'
import type { Action } from '../actions'
import type { Field } from './field'
import type { LineLookUp, Opening } from './list'
import type { PairRows, Pairs, Shown } from '../show'
import type { Over } from './table'
import type { Totals } from '../totals'

/** A stored bill: what it tells, and what can be done with it. */
export interface DetailsDefinition {
  title: string
  /** The key that names the bill: in what opened the page, and in its actions. */
  id: string
  /** The key in the actions, where it is another. */
  actionId?: string
  /** Tells the document from others of the same controller, as on the list that opens it. */
  kind?: string
  /** None: the row that the opener handed over is shown. */
  load?: string
  /** The key by which it is asked for, where that is not `id`. */
  loadId?: string
  /** What stands out in the rows of its list stands out here, too; the rest is one tap away. */
  header: Pairs | PairRows
  /** Fields that the header has from the lines, too: all that they say of them. */
  fromLines?: readonly string[]
  /**
   * The numbers of the documents of which it may be made. What all lines agree in stands at the head, and what they
   * differ in on each; a field of the header tells all that its lines say of it.
   */
  madeOf?: readonly Field[]
  sections: Section[]
  /** Stands beside the whole bill, behind a tab of its own; `bill` names the other. */
  beside?: { bill: string; section: Section }
  totals?: { table: string; of: Totals }
  actions: BillAction[]
  /** The header alone says what can be done; else nothing can before the bill has come with what it is about. */
  headerDecides?: boolean
  /** Where 修改 leads, and while it does. What the page is told besides may depend on the bill. */
  edit?: {
    page: string
    when: (header: Row) => boolean
    extras?: Row | ((header: Row) => Row)
    /** The page for a bill whose goods have no codes, where the other one corrects by scanning. */
    typed?: string
  }
  opens?: readonly Door[]
}

/** A part of a bill below its header: more of the header's fields, or the rows of one of its tables. */
export type Section = { title: string } & (
  | {
      pairs: Pairs | PairRows
      figures?: PairRows
      /** Shown also when none of them says anything. */
      always?: true
    }
  | ({
      /** Shown also when the table has no rows. */
      always?: boolean
      /** A bill without that table has no such rows; any other names it, if only to say that there are none. */
      optional?: true
      /** What is said where there are none. */
      none?: string
    } & (
      | {
          table: string
          line: BillLine
          /** What the user can do to a line, such as ending one that will not be fulfilled. */
          action?: LineAction
          /** Where the user can go from a line. */
          opens?: readonly Door[]
        }
      /** Attached files to open, the steps of the bill's approval, or what draws the rows itself. */
      | { table: string | readonly string[]; shows: 'files' | 'road' | Component<{ rows: Row[] }> }
    ))
)

export interface BillLine {
  /** The field that numbers the line, where its place does not. */
  number?: string
  /** May depend on the bill's header. */
  title: Shown | ((header: Row) => Shown)
  pairs: Pairs | PairRows
  /** Fields that the bill's header holds for all lines. */
  ofHeader?: readonly string[]
  looksUp?: LineLookUp
  holds?: Held
}

/** Rows of another table that belong to a line, because they agree with it in these keys. */
export interface Held {
  title: string
  table: string
  by: readonly string[]
  line: BillLine
}

/** A page with which the user goes on from here; what is done there shows here. */
export interface Door extends Opening {
  label: string
  /** The record that is made there takes the place of this one. */
  turns?: true
}

/** What can be done to a line, which the server knows by a key of its own. */
export interface LineAction extends Omit<Action, 'kind' | 'opinion'> {
  /** With such a line it can't be done any more. */
  over?: Over
  /** The key that names the line, and the line's field that holds it. */
  names: readonly [key: string, from: string]
}

/** What can be done to the whole bill. */
export interface BillAction extends Action {
  when: (header: Row) => boolean
  /**
   * Close: the list starts anew. Stay: the bill is read again, and the list learns of it later. Once: the bill stays
   * as it is shown, this is not offered again, and the list keeps its place.
   */
  then: 'close' | 'stay' | 'once'
}
