import { formatMoney, isNumber, isZero, numberOf, sum, type Amount } from '../../lib/numbers'
import { codeOf, type Row } from '../../lib/server'
import type { Line, OpenTable } from '../definitions/effects'
import type { Values } from '../definitions/field'
import type { TableDefinition } from '../definitions/table'
import { settled } from './rules'

interface Bill extends Pick<OpenTable, 'rows' | 'write'> {
  header: Values
  lines: readonly Line[]
  /** Nobody knows how much of what it settles is still open. */
  isStored: boolean
}

const isSame = (one: Amount, other: Amount) => numberOf(one).eq(numberOf(other))

/**
 * Figures of the header that tell the same as all lines together: one follows when the other changes, and what has come
 * differing stays so until then.
 */
export const sumsAbove = (
  { makesUp = {}, fields }: TableDefinition,
  { header, lines, rows, write, isStored }: Bill,
) =>
  Object.entries(makesUp).map(([figure, key]) => {
    const amounts = () => rows().map(row => row[key] as Amount)
    const typed = fields.find(field => field.key === key && field.editor)
    /** What both said when the header was filled last. */
    let [above, below]: Amount[] = []
    /** The sum that the header has followed. */
    let last: Amount
    /** More than this the only line does not take over by itself. */
    let most: Amount

    return {
      linesCome() {
        above = header[figure]
        last = below = sum(amounts())
        most = isStored && isSame(above, below) ? undefined : below
      },
      linesChanged() {
        const now = sum(amounts())
        if (now === last) return
        last = now
        header[figure] = now === below ? above! : now
        if (isStored) most = now
      },
      headerChanged() {
        const now = header[figure]!
        if (!isNumber(now) || isSame(now, last === below ? above : last)) return
        above = now
        below = last
        const [line, another] = lines
        if (!line || another || !typed) return
        const isTooMuch = !isZero(most) && numberOf(now).gt(numberOf(most))
        last = below = sum([isTooMuch ? most : settled(now, typed, line.row)])
        write(line, { [key]: below })
      },
      /** What both say, where that differs and is told at all. What has been emptied says 0. */
      differing() {
        const [above, below] = [header[figure], sum(amounts())].map(formatMoney)
        const isTold = amounts().some(amount => isNumber(amount) || (typed && amount === ''))
        return above !== below && isTold ? [[figure, above, `合计 ${below}`]] : []
      },
    }
  })

/** Whom the header names, where a line names another. */
export const namedOtherwise = ({ names = {} }: TableDefinition, header: Values, rows: readonly Row[]) =>
  Object.entries(names).flatMap(([key, inLine]) => {
    const above = codeOf(header[key])
    const other = above && rows.map(row => codeOf(row[inLine])).find(name => name && name !== above)
    return other ? [[key, above, `中的 ${other}`]] : []
  })
