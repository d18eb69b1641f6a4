import type { Answer, Row } from './answers.ts'
import type { Road } from './bills/road.ts'
import type { ShortList } from './masters.ts'
import type { Package } from './packages.ts'
import type { Photos } from './photos.ts'
import type { Random } from './random.ts'

/** What the demo firm is made of. Whoever tells of a bill type, keeps bills or answers calls knows it by these words alone. */

/** All that the servers know of a module of the app. */
export interface Module {
  /** Its id and its name in the home menu. */
  id: string
  name: string
  /** The folder of its pages. */
  folder: string
  /** Its entrances by group: what each is called, and the page that it opens. */
  menu: Record<string, Record<string, string>>
  /** The controllers whose bills wait behind an entrance, where its page is not called like the one of them. */
  behind?: Record<string, string[]>
  /** Its bill types by their controllers. */
  bills: Record<string, BillKind>
  /** The names of its operation types by the code of the bill kind. */
  operations?: Record<string, string>
  /** Short lists of its own. Every field whose name ends like a list's takes its codes from there. */
  lists?: Record<string, ShortList>
  /** What stands in the fields of its sample bills whose names do not tell it. */
  texts?: Record<string, string[]>
  /** Calls that belong to no bill type. */
  calls?: Record<string, (body: Row, firm: Firm) => Answer>
  /** Codes to print and scan, by heading: each with what it stands for. */
  barcodes?: Record<string, [code: string, caption: string][]>
}

/** What bills need of the rest of the firm. */
export interface Firm {
  book(controller: string): Book
  /** Who takes the documents of a kind bit by bit, and how. */
  takers(controller: string): [Book, Cite][]
  /** What was scanned into a batch and for which kind of bill, and the end of that batch. */
  packagesIn(batch: string): Package[]
  billCodeOf(batch: string): string
  close(batch: string): void
  photos: Photos
}

export interface User {
  login: string
  /** The user's code on the ERP server. */
  code: string
  name: string
  password: string
  person: string
  /** Bills come to him without what goods cost. */
  seesNoPrices?: boolean
  favourites: Set<string>
}

export type Actions = Record<string, (body: Row, user: User) => Answer>

/** All bills of one kind, the newest first, and how they are shown. */
export interface Book {
  controller: string
  kind: BillKind
  bills: Bill[]
  /** How its controller calls what others call otherwise. */
  say<Said>(said: Said): Said
  /** The numbers of what is cited by the bills that were proposed under an id. */
  proposals: Map<string, string>
  find(id: unknown): Bill
  /** How messages call a bill. */
  titleOf(bill: Bill): string
  /** A header with its names, as lists and single bills show it. */
  headerRow(bill: Bill): Row
  /** Its lines under one name, also those that follow from its header. */
  linesOf(bill: Bill, name: string): Row[]
  tablesOf(bill: Bill): Bill['tables']
  /** Each line of its first table, alone and together with what the header tells. */
  lineRows(bill: Bill): { line: Row; row: Row }[]
  listRow(bill: Bill): Row
  goodsOf(bill: Bill): Row[]
  goodsText(line: Row): string
  /** The goods of a bill as texts, each in a row of its own. */
  goodsTexts(bill: Bill, field: string): Row[]
}

/**
 * Everything by which one bill type differs from another; it stands under the name of its controller. Fields
 * are named in one text, 'DeptCode BaccCode BillDate', and what stands in them follows from their names.
 */
export interface BillKind {
  title: string
  /** Begins every bill's number. */
  prefix: string
  /** The fields that hold a bill's id and its number. */
  id: string
  number: string
  /** The key by which the actions name the bill, where it is another. */
  actionId?: string
  /** The key by which Close names the line, where it is another than the line's own. */
  closeId?: string
  /** The kind of bill by which clients tell for what they scan; `savesOthers`: also for which other kinds. */
  billCode?: string
  savesOthers?: string
  /** The word before StatusCode. */
  status: string
  /** What a bill goes through: the codes by which it is listed, each with its name. */
  states: Record<string, string>
  /** By which words bills tell their state, where it is not by its code. */
  stateWords?: Record<string, string>
  /** The states in which others can cite a bill, else the second; with the first citation it enters the next of them. */
  open?: string
  /** What leads from one state to another; else Check from the first to the second, and Abandon back. */
  steps?: Record<string, Step>
  /** The bill goes through the hands of approvers. Where the user is one of them, its state tells how far. */
  road?: 'shown' | 'walked'

  header: string
  /** Header fields that no save sends: they follow from the product and from what the bill cites. */
  known?: string
  /** What the server works out of a bill whenever somebody looks at it; `done` goes from 0 to 1 by the state. */
  worksOut?: (header: Row, done: number, tables: Content['tables']) => Row
  /** Nothing is saved without these. */
  required?: string
  /** The tables of its lines by the names that they have in saves and answers. */
  tables?: Record<string, Table>
  /** The tables of which one must have lines. */
  about?: string
  /** The documents of which it can be made. */
  cites?: Cite[]

  /** The other side of its sample bills. */
  partners?: 'Supplier' | 'Customer'
  /** The code of its operation types, which its module lists. */
  operations?: string
  /** Fields or whole lists, such as Material, that are taken from another list than the name says. */
  choices?: Record<string, string>
  /**
   * How many sample bills there are, or which ones, the newest first; 'cited' makes them of the documents that the
   * first of its cites offered, and all others for money.
   */
  samples?: number | 'cited' | (() => Sample[])
  /** There is one document for each entry of a list. */
  each?: string
  /** Its list has a row for each line. */
  listsLines?: true
  /** Why a save is turned down, beyond what is missing or unknown. */
  refuses?: (save: Content, firm: Firm) => string | false | undefined
  /** Brings the figures of a sample bill in step. */
  agree?: (bill: Content, chances: Random) => void
  /** Further actions of its controller, which may build on the common ones. */
  also?: (common: Actions, book: Book, firm: Firm) => Actions
}

/** A sample bill that hangs together with others. What it does not tell is filled in as for any bill. */
export interface Sample {
  state: string
  /** Under which others name it; else the oldest is 1. */
  number?: number
  /** What it cites, by the keys of `Source`. */
  cites?: () => string[]
  tell: (chances: Random) => Content
}

export interface Step {
  from: string
  to: string
  /** Said of a bill in any other state. */
  refusal: string
}

export interface Table {
  /** The field that tells the lines apart. */
  id: string
  fields?: string
  /** No line is saved without these. */
  required?: string
  /** Why a line can't be kept, if it can't. */
  refuses?: (line: Row) => string | false
  /** Its fields by the other names that some saves have for them. */
  alias?: Record<string, string>
  /** What the cited line tells and no save changes. */
  fixed?: string
  /** The lines of a bill are numbered from 1, once or anew by each save; else their ids tell them from all others. */
  counted?: 'once' | 'anew'
  /** What the server works out of a line whenever somebody looks at it; `done` as for bills. */
  worksOut?: (line: Row, done: number) => Row
  /** Further figures that lists sum up. */
  sums?: string
  /** The lines are nowhere stored: they follow from the header, and from how far the bill has got, 0 to 1. */
  follows?: (header: Row, done: number) => Row[]
  /** The lines are goods, and this field tells how much of them. */
  quantity?: string
  /** The key by which a save names the goods, where it is not MatInCode. */
  goods?: string
  /** The header's field for the warehouse in which they lie, where it is not WareHouseCode. */
  lies?: string
  /** The fields of price and money that go with the goods. */
  price?: [price: string, money: string]
  /** The lines are the entries of a list, one each. */
  each?: string
  /** Sample bills have up to three lines that are no goods, and at least so many. */
  least?: number
}

/** Documents that a bill may cite, and the actions that list, unfold and take them over. */
export interface Cite {
  refer: string
  goods?: string
  create: string
  /** The controller whose documents can be cited. */
  from: string
  /** Single lines of the documents are ticked. */
  lines?: true
  /** The fields that make what a ticked row hands over, where it is more than the document's id. */
  hands?: string
  /** Where the bill remembers the id, the line and the number of what it cites. */
  origin?: { id: string; line?: string; number?: string }
  /** Each document becomes one line of this table; else its goods become lines. */
  into?: string
  /** Fields of the bill that are taken over from others of the document. */
  takes?: Record<string, string>
  /** The same for the fields of its lines. */
  lineTakes?: Record<string, string>
  /** The states in which documents can be cited, where they differ from those that the documents tell. */
  open?: string
  /** A line can be cited until nothing is left of its quantity, alone or with its document. */
  measured?: true
  /** A document can be cited until nothing is left of its money. */
  debt?: Debt
  /** Or until nothing is left to do of it; more may be done than was asked for. */
  work?: Work
  /** Also lines that have been closed. */
  closed?: true
  /** Only what has this flag can be cited. */
  flagged?: string
  /** Documents can be cited together only when they agree in this field; their quantities are added up. */
  same?: string
  /** A bill is about one document: each that is ticked has a header proposed. */
  alone?: true
  /** A document can be cited again and again. The list has tabs: never cited, cited, and done with. */
  again?: { counts: string; status: string }
  /** Fields that are not taken over, or only under other names. */
  asks?: string
  /** The client does not name the documents again: the server knows them by the id that it proposes. */
  remembered?: true
  /** The goods are taken over as they are, without being scanned. */
  asCited?: true
}

/** The fields in which a document tells its money, how much of that others have taken, and what is left. */
export interface Debt {
  money: string
  taken: string
  left: string
  /** And the field in which the lines of a bill tell how much they take. */
  by: string
}

/** The fields in which something to do tells how much it is, how much of that others do, and what is left. */
export interface Work {
  whole: string
  taken?: string
  left: string
  /** And the field in which a bill, or each of its lines, tells how much it does. */
  by: string
}

export interface Content {
  header: Row
  tables: Record<string, Row[]>
}

export interface Bill extends Content {
  id: string
  state: string
  /** The state of a sample bill at the start. */
  began?: string
  road?: Road
  /** What it cites, by the keys of `Source`. */
  cites: string[]
}

export interface Save {
  header: Row
  /** The tables of lines by name; most bills have a SubTable only. */
  tables: Record<string, Row[]>
  /** The scan batch that stands for lines. */
  batch?: string
}
