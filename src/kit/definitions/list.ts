import type { Row, Tables } from '../../lib/server'
import type { Action } from '../actions'
import type { Field } from './field'
import type { PairRows, Pairs, Shown } from '../show'
import type { Totals } from '../totals'

/** A list of documents, with its tabs and filters. */
export interface ListDefinition {
  title: string
  /** The list action. */
  path: string
  /** Asks the counts on the tabs. */
  counts?: string
  /** The word of the status: `<word>StatusCode` is sent, `<word>StatusCount` counts. */
  status?: string
  /** Label and status code of each tab. */
  tabs?: Record<string, string>
  filters: readonly Filter[]
  /**
   * The keys of the filters as they are sent, where that is not the order in which they are shown; uuid and
   * unitType only where they do not come last.
   */
  sends?: readonly string[]
  /** The server is not told from which device the list is asked for. */
  device?: false
  /** The short lists of the filters are asked for before the first page. */
  choicesFirst?: boolean
  row: RowCard
  /** The field that holds the id of a row's document; '{One|Other}' where servers differ in it and rows have no buttons. */
  id?: Shown
  /**
   * What tells rows apart where that does not, such as the ids of single lines: '{OrderMainID},{OrderSubID}'. Where they
   * have none, rows are the same if they tell the same.
   */
  apart?: Shown
  /** Tells its documents from others of the same controller, which may have the same ids. */
  kind?: string
  opens?: Opening | ((tab: string, row: Row) => Opening)
  /** The page behind 新建, or what is behind each button where several lead to a new record; the last is the main one. */
  creates?: string | Record<string, string>
  /** Figures that the answer gives for the whole list. */
  totals?: Record<string, string>
  /** Sums over all rows that are shown. */
  sums?: Totals
  /** What can be done to a row at once. */
  rowActions?: readonly Action[]
  /** What can be done to ticked rows, by the code of the tab. */
  rowsActions?: Record<string, readonly Action[]>
  /** The whole list comes at once, in tables of different kinds: the rows that they make up. */
  gathers?: (tables: Tables) => Row[] | undefined
}

/** A list of documents from which a bill can be made. */
export interface ReferDefinition extends Omit<ListDefinition, 'creates' | 'rowsActions'> {
  /** What a ticked document hands over, where that is more than what tells it apart. */
  gives?: Shown
  /** One document as a text, or all ticked ones as an array. */
  many?: boolean
  /** One document stands in an array, too. */
  inArray?: true
  /** Whoever has made a bill of one goes on under the same filters. */
  keepsFilters?: true
  /** The page that makes a bill of them, and the code by which it knows their kind. */
  makes: { page: string; code?: string | number }
}

export interface RowCard {
  /** A document has a row for each of its lines: what it tells is not the document's. */
  ofLine?: true
  /** Its number; the name by which it is looked for where none of its values is what it is about. */
  title: Shown
  /** The status word at the head of the row. */
  badge?: Shown
  /** What it tells; `about` and `amount` say which values stand out. */
  pairs: Pairs | PairRows
  /** What is needed once in a hundred rows, one tap away. */
  more?: Pairs | PairRows
  /** What that is called, where it is of one kind. */
  moreLabel?: string
  unfolds?: SubListDefinition
}

/** The page that a tap opens, with the row's fields that it is handed. */
export interface Opening {
  page: string
  extras?: readonly string[]
  /** Further extras, made of several fields. */
  made?: Record<string, Shown>
  /** It is handed the whole row, as `info`: what can't be asked for by an id. */
  whole?: true
}

export type FilterValue = string | null

/** A filter of a list, in the order in which the filters are sent. */
export interface Filter extends Field {
  /** What is sent until the filters are first applied. */
  start?: FilterValue
  /** That goes with the first question alone. */
  once?: true
  /** What is sent for an empty filter once they have been. */
  unset?: FilterValue
  /** 重置 leaves it alone. */
  keeps?: true
}

/** What a row asks for on a tap and shows below itself. */
export type SubListDefinition = {
  label: string
  path: string
  /** The key that names the row's document. */
  key?: string
  /** The fields of the row by which it is asked, where that is not by its document. */
  by?: readonly string[]
} & (
  | {
      /** Lines: an upstream document's goods, or a bill's overview. */
      table: string
      text: Shown
      /** What is said where there are none. */
      none?: string
    }
  /** The server looks something over, each time anew; this is said when it finds nothing wrong. */
  | { allWell: string }
)

/** What a line of a bill asks for by some of its fields, anew each time that it is unfolded. */
export type LineLookUp = SubListDefinition & { by: readonly string[] }
