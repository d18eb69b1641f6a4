import { formatMoney, isNumber, numberOf, sum, type Amount } from '../../lib/numbers'
import type { Line, OpenTable } from '../definitions/effects'
import type { Values } from '../definitions/field'
import type { TableDefinition } from '../definitions/table'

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
    const isTyped = fields.some(field => field.key === key && field.editor)
    /** What both said last. */
    let [above, below]: Amount[] = []
    /** More than this the only line does not take over by itself. */
    let most: Amount

    return {
      come() {
        above = header[figure]
        below = sum(amounts())
        most = isStored && isSame(above, below) ? undefined : below
      },
      linesChanged() {
        const now = sum(amounts())
        if (now === below) return
        header[figure] = above = below = now
        if (isStored) most = now
      },
      headerChanged() {
        const now = header[figure]!
        if (!isNumber(now) || isSame(now, above)) return
        above = now
        const [line, another] = lines
        if (!line || another || !isTyped) return
        below = sum([most && numberOf(now).gt(numberOf(most)) ? most : now])
        write(line, { [key]: below })
      },
      /** What both say, where that differs and is told at all. */
      differing() {
        const [above, below] = [header[figure], sum(amounts())].map(formatMoney)
        return above !== below && amounts().some(isNumber) ? [{ figure, above, below }] : []
      },
    }
  })
