import { computed, ref, shallowReactive, toRaw } from 'vue'
import { formatnumber, isNumber } from '../../lib/numbers'
import type { Row } from '../../lib/server'
import { confirmYes, toast } from '../../lib/tips'
import type { PageWindow } from '../../lib/windows'
import { scannedLines } from '../scan/lines'
import { faultIn } from './checks'
import { missing } from '../chooser'
import type { Line, Turn } from '../definitions/effects'
import type { Field, Values } from '../definitions/field'
import type { TableDefinition } from '../definitions/table'
import { doubtsOf } from './doubts'
import { formLines, type FormOfLines } from './line'
import { asLoaded, differs, offers, sent, sourcesOf } from './record'
import { fieldsIn, show, valueFor } from '../show'
import { sumsAbove, type Above } from './sums'
import { totalsOf } from '../totals'
import type { Unsaved } from './unsaved'

let lastKey = 0
export const newLine = (still: Row, byHand = true): Line => ({
  key: ++lastKey,
  get row() {
    return shallowReactive(still as Values)
  },
  still,
  byHand,
})

/** The form on which a table stands. */
interface Surroundings extends Above, FormOfLines {
  window: PageWindow
  /** Lines have been added by hand. */
  added: (lines: readonly Line[]) => void
  /** A line has been taken out. */
  removed: () => void
  /** Where its lines stand until they are saved, if anywhere. */
  unsaved?: Unsaved
  /** The lines that the server has made of scanned codes; they stand in for the table's own. */
  scanned?: () => Row[]
}

/** The lines of one table of a form. */
export function lineTable(
  definition: TableDefinition,
  { window, choosing, chosen, added, removed, during, unsaved, scanned, ...bill }: Surroundings,
) {
  const { header, isStored } = bill
  const { fields, checks = {}, place, takes = {}, begins, adds, table = 'SubTable' } = definition
  const { called = '货品' } = definition
  const lines = shallowReactive<Line[]>([])
  const kept = fields.flatMap(sourcesOf)
  const rounded = fields.filter(({ editor, decimals }) => editor && decimals === 2)
  const rows = (): Row[] => scanned?.() ?? toRaw(lines).map(({ still }) => still)
  const form = { header, choosing, chosen, during }
  const { enter, fillLine, turn, ...filling } = formLines(definition, form, touched)
  const sums = sumsAbove(definition, { ...bill, lines, rows, write: fillLine })
  const { doubtful, agree } = doubtsOf(definition, { ...bill, rows, sums })

  /** Counts the changes of the lines. Sums follow it, for watching each figure of a long bill takes long. */
  const changes = ref(0)
  /** How many lines nobody has put here by hand. */
  let given = 0
  /** How often others have taken the place of all lines. */
  let renewals = 0
  function touched(pause?: number) {
    changes.value++
    for (const { linesChanged } of sums) linesChanged()
    unsaved?.changed(pause)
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
    void codes?.begin()
  }

  function append(rows: readonly Row[]) {
    if (!rows.length) return
    put(rows)
    renumber()
    touched(0)
    added(lines.slice(-rows.length))
  }
  function drop(line: Line) {
    const place = lines.indexOf(line)
    if (place >= 0) lines.splice(place, 1)
    if (definition.closesUp) renumber()
    touched()
    removed()
  }
  const codes =
    adds?.scans &&
    scannedLines(adds.scans, {
      lines,
      append,
      told(line) {
        touched()
        added([line])
      },
      drop,
      isOpen: window.asNow(),
    })
  /** A line that is written anew counts as added. */
  async function rewrite(line: Line) {
    if (!adds?.edits) return
    const row = await window.expects(adds.edits(window, line.still, header))
    const place = lines.indexOf(line)
    if (!row || place < 0) return
    lines.splice(place, 1)
    append([row])
  }

  /** The lines of a document; their money and pieces as they will be sent. */
  function loaded(rows: readonly Row[]) {
    const taken = rows.map(row => {
      const former = kept.map(key => [asLoaded(key), row[key]])
      const renamed = Object.entries(takes).map(([field, from]) => [field, valueFor(fieldsIn(from), row)])
      return { ...row, ...Object.fromEntries([...renamed, ...former]), ...begins } as Values
    })
    for (const line of taken)
      for (const { key, decimals } of rounded)
        if (isNumber(line[key])) line[key] = formatnumber(line[key], decimals!)
    return taken
  }

  return {
    definition,
    name: table,
    lines,
    codes,
    /** Lines that are left unsaved come back. */
    comesBack: !!unsaved,
    rows,
    sums,
    doubtful,
    agree,
    put,
    /** Takes over the lines of a document, once the header has its values: they are compared. */
    take(rows: readonly Row[]) {
      if (definition.beginsEmpty) return
      put(loaded(rows), false)
      for (const { linesCome } of sums) linesCome()
      if (isStored) agree()
    },
    loaded,
    renumber,
    /** Puts other lines in the place of those that are there. */
    renew(rows: readonly Row[]) {
      renewals++
      lines.splice(0)
      put(rows, false)
      renumber()
      touched()
    },
    ...filling,
    write: enter,
    /** Another one stands in a field of the header, for all lines or for those. */
    turn: (other: Turn, those: readonly Line[] = toRaw(lines)) => turn(those, other),
    /** A line of which nothing is known yet offers nothing. */
    offers: (field: Field, line: Line) => !line.row.waits && offers(field, line.row, header),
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
      !unsaved?.isKept() &&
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

    /** Lets the user get further lines; gives those that have come. */
    async add(): Promise<Line[]> {
      if (!adds) return []
      const lacking = missing(adds.needs, header)
      if (lacking) {
        toast(lacking)
        return []
      }
      const [before, round] = [lines.length, renewals]
      const come = await window.expects((codes ?? adds).rows!(window, rows(), header))
      // A table that has been emptied meanwhile stays so.
      if (round === renewals) append(come)
      return lines.slice(before)
    },
    edit: (line: Line) => during(rewrite(line)),
    /** The ERP system's own word: takes a line out, once the user has agreed. */
    async delect(line: Line) {
      if (await confirmYes(`是否要删除第${numberOf(lines.indexOf(line))}行${called}？`)) drop(line)
    },
  }
}

export type Table = ReturnType<typeof lineTable>
