import { computed, ref, shallowReactive, toRaw } from 'vue'
import { formatnumber, isNumber, sum, type Amount } from '../../lib/numbers'
import { codeOf, type Row } from '../../lib/server'
import { confirmYes, toast } from '../../lib/tips'
import type { PageWindow } from '../../lib/windows'
import { faultIn, left, whileTyping, type Checks } from './checks'
import { missing, type Chooser } from '../chooser'
import { lineDraft } from './draft'
import type { Field, Needs, Values } from '../fields'
import { differs, offers, sent } from './record'
import { asTyped, change, type Rule } from './rules'
import { show, type PairRows, type Pairs, type Shown } from '../show'
import { totalsOf, type Totals } from '../totals'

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

let lastKey = 0
export const newLine = (still: Row, byHand = true): Line => ({
  key: ++lastKey,
  get row() {
    return shallowReactive(still as Values)
  },
  still,
  byHand,
})

/** Where the user gets new lines from. */
export interface LineSource {
  label: string
  needs?: Needs
  /** The rows to add to those that are `present`. */
  rows(window: PageWindow, present: readonly Row[], header: Row): Promise<Row[]>
  /** Lets the user write a line anew; undefined where it stays as it was. */
  edits?(window: PageWindow, row: Row, header: Row): Promise<Row | undefined>
}

/** A table of lines on a form: what it shows, what can be done with it, and how it is sent. */
export interface TableDefinition {
  /** Under this name a document holds the lines, and a save sends them; SubTable where nothing is said. */
  table?: string
  /** A document without that table has no such lines; any other names it, if only to say that there are none. */
  optional?: true
  /** It begins without lines, whatever the document has. */
  beginsEmpty?: boolean
  /** Its lines are told, not sent. */
  unsent?: true
  /** Each line is sent with all that it came with. */
  whole?: true
  /** Lines of the documents that the bill cites: it needs some of its own besides. */
  cited?: true
  /** Stands above the lines where a form has several tables. */
  heading?: string
  /** Their number stands beside it. */
  showsCount?: true
  /** What the user is asked about when a line is taken out. */
  called?: string
  /** What a line is called, what is told beside it, and how much it is. */
  title: Shown
  about?: readonly Shown[]
  amount?: Shown
  pairs?: Pairs | PairRows
  fields: readonly Field[]
  /** Fields that stand first in a line, though others are sent before them. */
  first?: readonly Field[]
  /** How the figures of a line follow from one another. */
  rules?: readonly Rule[]
  checks?: Checks
  /** Each line is checked whole before the next one; else all lines are, check by check. */
  oneByOne?: true
  totals?: Totals
  /** Figures of the header that become the sum of a field when a line changes. */
  makesUp?: Record<string, string>
  /** Fields that the cited document knows under other names. */
  takes?: Record<string, string>
  /** What every line begins with, whatever the document says. */
  begins?: Values
  /** The field by which a line is numbered on the screen, where that is not its place. */
  numberedBy?: string
  /** The field that is sent with the line's place. */
  place?: string
  /** The lines of a stored bill are numbered anew, too. */
  numberedAnew?: true
  /** The places are counted anew when a line is taken out. */
  closesUp?: true
  /** Without it no lines are added. */
  adds?: LineSource
  /** No line can be taken out. */
  fixed?: true
  /** The word under which unsaved lines are kept. */
  draft?: string
}

/** The form on which a table stands. */
interface Surroundings {
  header: Values
  window: PageWindow
  choosing: Chooser
  /** Something has been chosen in a line. */
  chosen: (field: Field, line: Line, anew: boolean) => void
  /** A line has been taken out. */
  removed: () => void
  /** The lines that the server has made of scanned codes; they stand in for the table's own. */
  scanned?: () => Row[]
}

/** The lines of one table of a form. */
export function lineTable(
  definition: TableDefinition,
  { header, window, choosing, chosen, removed, scanned }: Surroundings,
) {
  const { fields, rules = [], checks = {}, place, takes = {}, begins, adds, table = 'SubTable' } = definition
  const { makesUp = {}, called = '货品' } = definition
  const lines = shallowReactive<Line[]>([])
  /** What the header tells of a line changes with the header. */
  const own = fields.filter(({ ofHeader }) => !ofHeader).map(({ key }) => key)
  const rounded = fields.filter(({ editor, decimals }) => editor && decimals === 2)
  const rows = (): Row[] => scanned?.() ?? toRaw(lines).map(({ still }) => still)
  const draft = definition.draft ? lineDraft(definition.draft, window.path, rows) : undefined

  /** Counts the changes of the lines. Sums follow it, for watching each figure of a long bill takes long. */
  const changes = ref(0)
  /** How many lines nobody has put here by hand. */
  let given = 0
  function touched() {
    changes.value++
    for (const [figure, field] of Object.entries(makesUp))
      header[figure] = sum(rows().map(row => row[field] as Amount))
    draft?.changed()
  }

  /** By which number the user knows a line. */
  const numberOf = (place: number) =>
    definition.numberedBy ? show(definition.numberedBy, rows()[place]!) : place + 1
  const renumber = () => place && lines.forEach((line, count) => (line.row[place] = count + 1))
  function put(rows: readonly Row[], byHand = true) {
    const added = rows.map(row => newLine(row, byHand))
    const last = added.pop()
    // Whoever watches the lines is told once, not for each of hundreds.
    toRaw(lines).push(...added)
    if (last) lines.push(last)
    if (!byHand) given = lines.length
    changes.value++
  }

  /** What a choice for a line depends on: the line's own fields first, then the bill's. */
  const around = ({ row }: Line): Values => ({
    ...row,
    ...header,
    ...Object.fromEntries(own.map(key => [key, row[key] ?? ''])),
  })

  const note = (line: Line, { key }: Field) =>
    (line.filled = { [key]: line.still[key] as Amount, ...line.filled } as Values)

  /** Writes into a line; the figures that follow from it are brought in step. */
  function write(line: Line, given: Values, following = rules) {
    change(line.row, given, following, field => offers(field, line.row, header))
    touched()
  }

  return {
    definition,
    name: table,
    lines,
    rows,
    draft,
    put,
    /** Takes over the lines of a document; its money and pieces as they will be sent. */
    take(rows: readonly Row[]) {
      if (definition.beginsEmpty) return
      const taken = rows.map(row => {
        const renamed = Object.entries(takes).map(([field, from]) => [field, row[from]])
        return { ...row, ...Object.fromEntries(renamed), ...begins } as Values
      })
      for (const line of taken)
        for (const { key, decimals } of rounded)
          if (isNumber(line[key])) line[key] = formatnumber(line[key], decimals!)
      put(taken, false)
    },
    renumber,
    /** Puts other lines in the place of those that are there. */
    renew(rows: readonly Row[]) {
      lines.splice(0)
      put(rows, false)
      renumber()
      touched()
    },
    write,
    offers: (field: Field, line: Line) => offers(field, line.row, header),
    totals: computed(() => {
      void changes.value
      return totalsOf(definition.totals ?? {}, rows(), field => {
        const flagged = fields.find(({ key, flag }) => key === field && flag)
        return flagged ? row => offers(flagged, row, header) : undefined
      })
    }),
    /** Whether somebody has changed lines that are not kept. */
    unsaved: () =>
      changes.value > 0 &&
      !draft?.isKept() &&
      (lines.length !== given ||
        toRaw(lines).some(({ byHand, still, filled }) => byHand || differs(still, filled))),
    fault() {
      const { oneByOne } = definition
      const fault = faultIn(fields, checks, rows() as Values[], { numberOf, oneByOne })
      return fault && { ...fault, line: lines[fault.place] }
    },
    sent(map: Row, isNew: boolean) {
      const around = { ...header, ...map }
      return toRaw(lines).map(({ still, byHand }) =>
        definition.whole ? still : sent(fields, still, around, byHand, isNew || byHand),
      )
    },

    /** The user typed into a line. */
    type(line: Line, field: Field, value: string | number) {
      note(line, field)
      write(line, { [field.key]: asTyped(value, field, line.row) }, whileTyping(rules, checks, field))
    },
    /** The user is done with a field: a number is put in order as it will be sent. */
    leave(line: Line, field: Field) {
      const { value, refused, following } = left(rules, checks, field, line.row)
      write(line, { [field.key]: value }, following)
      toast(refused)
    },
    async fill(line: Line, field: Field) {
      const choice = await choosing.fill(field, around(line))
      if (!choice) return
      const before = codeOf(line.row[field.key])
      note(line, field)
      write(line, choice)
      chosen(field, line, codeOf(choice[field.key]) !== before)
    },
    /** Lets the user get further lines; gives those that have come. */
    async add(): Promise<Line[]> {
      if (!adds) return []
      const lacking = missing(adds.needs, header)
      if (lacking) {
        toast(lacking)
        return []
      }
      const added = await adds.rows(window, rows(), header)
      if (!added.length) return []
      put(added)
      renumber()
      touched()
      return lines.slice(-added.length)
    },
    /** A line that is written anew comes last. */
    async edit(line: Line) {
      const row = await adds?.edits?.(window, line.still, header)
      const place = lines.indexOf(line)
      if (!row || place < 0) return
      lines.splice(place, 1)
      put([row])
      renumber()
      touched()
    },
    /** The ERP system's own word: takes a line out, once the user has agreed. */
    async delect(line: Line) {
      if (!(await confirmYes(`是否要删除第${numberOf(lines.indexOf(line))}行${called}？`))) return
      const place = lines.indexOf(line)
      if (place >= 0) lines.splice(place, 1)
      if (definition.closesUp) renumber()
      touched()
      removed()
    },
  }
}

export type Table = ReturnType<typeof lineTable>
