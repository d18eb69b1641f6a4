import { formatMoney, isBlank, isNumber, numberOf, sum, type Amount } from '../../lib/numbers'
import type { Row } from '../../lib/server'
import type { Line, OpenTable } from '../definitions/effects'
import type { Field, Values } from '../definitions/field'
import type { TableDefinition } from '../definitions/table'
import { asLoaded } from './record'
import { settled } from './rules'

/** The header of a form, as its tables see it. */
export interface Above {
  above: readonly Field[]
  header: Values
  /** The fields that the user has filled, with what stood there before. */
  before: Values
  isStored: boolean
}

interface Bill extends Above, Pick<OpenTable, 'rows' | 'write'> {
  lines: readonly Line[]
}

/** What has been emptied is nobody's. */
export const isTyped = (record: Row, key: string, before: Values = {}) =>
  key in before && !isBlank(record[key])

/**
 * Figures of the header that tell the same as all lines together: one follows the other until somebody has typed it.
 * Where both have been stored differing, somebody has.
 */
export const sumsAbove = (
  { makesUp = {}, fields }: TableDefinition,
  { above, header, before, lines, rows, write, isStored }: Bill,
) =>
  Object.entries(makesUp).map(([figure, key]) => {
    const amounts = () => rows().map(row => row[key] as Amount)
    const typed = fields.find(field => field.key === key && field.editor)
    /** What the lines said when the header was last held against them. */
    let last: Amount
    let isApart = false
    /** What both say, where that differs and is told at all. What has been emptied says 0. */
    function differing() {
      const [above, below] = [header[figure], sum(amounts())].map(formatMoney)
      const isTold = amounts().some(amount => isNumber(amount) || (typed && amount === ''))
      return above !== below && isTold ? [[figure, above, `合计 ${below}`]] : []
    }

    return {
      differing,
      linesCome() {
        last = sum(amounts())
        isApart =
          isStored && differing().length > 0 && above.some(({ key, editor }) => key === figure && editor)
      },
      linesChanged() {
        const now = sum(amounts())
        if (now === last) return
        last = now
        if (isTyped(header, figure, isApart ? header : before)) return
        header[figure] = now
        delete before[figure]
        isApart = false
      },
      headerChanged(changed: string) {
        const now = header[figure]!
        const [line, another] = lines
        if (changed !== figure || isApart || !isNumber(now) || !typed) return
        if (!line || another || isTyped(line.still, key, line.filled)) return
        // More than its document has open a line does not take over by itself; a credit note has less than 0 open.
        const open = isStored ? '' : (line.still[asLoaded(key)] as Amount)
        const [told, most] = [numberOf(now), numberOf(open)]
        const isTooMuch = most.lt(0) ? told.lt(most) || told.gt(0) : most.gt(0) && told.gt(most)
        write(line, { [key]: isTooMuch ? open! : settled(now, typed, line.row) })
        delete line.filled?.[key]
      },
    }
  })

export type Sums = ReturnType<typeof sumsAbove>
