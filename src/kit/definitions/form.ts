import type { Component } from 'vue'
import type { ask, Row, Tables } from '../../lib/server'
import type { User } from '../../lib/user'
import type { Extras, PageWindow } from '../../lib/windows'
import type { BillLine } from './details'
import type { Effect } from './effects'
import type { Field } from './field'
import type { Checks, Rule } from './rules'
import type { PairRows, Pairs } from '../show'
import type { TableDefinition } from './table'

/** A bill being made or corrected: a header and any number of tables with lines. */
export interface FormDefinition<Key extends string = string> {
  title: string
  /** It is worked with gloves on: what is tapped is larger. */
  large?: true

  // What it begins with.

  /** The stored bill that is corrected. */
  corrects?: string
  /** What names the document in the question for it, where that is not its id. */
  by?: Parameters<typeof ask>[1]
  /** The documents from which a new bill is made, by their cite code where there are several kinds. */
  cites?: string | Record<string, string>
  /** Tables whose first rows make the document's header: what one leaves open the next one tells. */
  headerIn?: readonly string[]
  /** What is known before the server has been asked anything. */
  known?: Row
  /** Proposes for a new record what nobody can fill in. */
  defaults?: { path: string; by: Row; fills: readonly string[] }
  /** The server is not told from which device the bill is made, or only when it is saved. */
  device?: false | 'for the save'

  // What the user sees and fills.

  /** What of the document stands above the fields. */
  shows?: Pairs | PairRows
  header: readonly Field<Key>[]
  /** Fields that stand first, though others are sent before them. */
  first?: readonly NoInfer<Key>[]
  /** The heading of what is seldom looked at: it stands folded below the lines. */
  last?: string
  lines?: TableDefinition | readonly TableDefinition[]
  /** A document has lines of one kind: of its tables the first one that has any. */
  oneKind?: true
  /** What the money of all tables makes up together is called. */
  altogether?: string
  /** The ERP system's own name for the lines that stand unsaved on the phone, if it has one. Clearing the cache goes by it. */
  draft?: string
  encloses?: (window: PageWindow) => Enclosed
  /** The field with the number by which its user knows a stored bill: so it is named where that page has been left. */
  number?: NoInfer<Key>
  /** The lines of the first table are made by the server from scanned codes. */
  scans?: ScanDefinition
  /** Tables of the document that are shown below everything else. */
  tells?: readonly ShownTable[]

  // What follows from what.

  /** Where fields get their values from that do not take them from the document. */
  sources?: Sources
  /** How the figures of the header follow from one another. */
  rules?: readonly Rule[]
  effects?: readonly Effect[]

  // How it is saved.

  checks?: Checks<NoInfer<Key>>
  /** What is said of a bill without lines of its own, where there must be some. */
  needsLines?: string
  body?: Body
  saves: Save
  /** A second button, that goes further. */
  alsoSaves?: Save
}

export interface Save {
  /** None: the record goes to the page that opened this one, and is saved there. */
  path?: string
  /** What the button says, where that is not 保存. */
  label?: string
  /** What must happen right before it, and what must wait for it. Where that fails, nothing is saved. */
  through?: <Saved>(save: () => Promise<Saved>) => Promise<Saved>
  done: string
  /**
   * Asks the server whether something sent has been saved, where no list would tell after a lost answer. `shown` tells
   * what is not sent, too, such as names.
   */
  isSaved?: (sent: Row, shown: Row) => Promise<boolean>
  /**
   * Afterwards the page starts anew for the next bill, closes, or gives way to a list. A new record can be handed
   * to the page that opened this one, or be shown above it by the page that knows it by the field `by`.
   */
  then: 'again' | 'close' | 'hand over' | { list: string } | { shows: string; by: string }
}

export const inserts = (path: string, then: Save['then']): Save => ({ path, done: '创建成功!', then })
export const updates = (path: string, then: Save['then'] = 'close'): Save => ({
  path,
  done: '修改成功!',
  then,
})

/** Lines of a document that are read here, not changed. */
export interface ShownTable {
  title: string
  table: string
  line: BillLine
  /** Left out where the document has none. */
  ifAny?: true
}

/** What goes with a bill, such as photos: the bill names it, and it is stored once the bill is. */
export interface Enclosed {
  /** Draws it; gets it as `enclosed`. */
  view: Component
  /** What the button says once the bill is stored, and only this is left. */
  again: string
  /** Begins with what a stored bill has; false when the bill does not say. */
  take(document: Tables): boolean
  /** Resolves when it can be named in the bill. */
  ready(): Promise<unknown>
  /** How the bill names it, as tables of its own. */
  tables(): Record<string, Row[]>
  /** Tells apart what a stored bill has, or what the page holds. */
  ids(document?: Tables): string[]
  /** Whether some of it is not stored. */
  unsaved(): boolean
  /**
   * Stores all of it, for a bill that has been saved, or what was refused then; gives the reason where some is left.
   * `safe` hears when nothing is missing any more, though some may be sent once more.
   */
  store(all: boolean, safe?: () => unknown): Promise<string | undefined>
}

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

/** How a save puts the bill's header and the lines of its tables, by their names, into its request. */
export type Body = (header: Row, tables: Record<string, Row[]>) => object

/** How codes are scanned for a bill. */
export interface ScanDefinition {
  /** The kind of bill, for servers that judge the codes by it. */
  billCode?: string
  /** The cited goods are taken over as they are, and none is scanned. */
  asCited?: boolean
  /** The header's field by which the codes are judged too. */
  counterparty?: string
  /** Names that one figure of a line may have: whichever the server uses, the line tells it under all of them. */
  figures?: readonly (readonly string[])[]
}
