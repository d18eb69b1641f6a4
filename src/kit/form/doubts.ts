import type { Amount } from '../../lib/numbers'
import { codeOf, type Row } from '../../lib/server'
import type { Values } from '../definitions/field'
import type { TableDefinition } from '../definitions/table'
import { filled } from '../show'
import type { Above, Sums } from './sums'

/** Whom the header names, where a line names another. */
const namedOtherwise = (names: Record<string, string>, header: Values, rows: readonly Row[]) =>
  Object.entries(names).flatMap(([key, inLine]) => {
    const above = codeOf(header[key])
    const other = above && rows.map(row => codeOf(row[inLine])).find(name => name && name !== above)
    return other ? [[key, above, `中的 ${other}`]] : []
  })

interface Bill extends Pick<Above, 'above' | 'header'> {
  rows(): Row[]
  sums: Sums
}

/** What looks wrong in the lines of a table, or between them and the header, but may be meant: its user says so, once. */
export function doubtsOf({ names = {}, doubts = {} }: TableDefinition, { above, header, rows, sums }: Bill) {
  const differing = () =>
    [...sums.flatMap(({ differing }) => differing()), ...namedOtherwise(names, header, rows())].map(
      ([told, one, other]) => {
        const label = above.find(({ key, name }) => key === told || name === told)?.label
        return label ? `${label} ${one} 与明细${other} 不一致，` : ''
      },
    )
  const unlikely = () =>
    Object.entries(doubts).flatMap(([key, { fails, message }]) =>
      rows().flatMap(row => (fails(row[key] as Amount, row) ? filled(message, row) + '，' : [])),
    )
  let agreed = ''
  /** What has not been said to be meant. */
  const doubtful = () => [...differing(), ...unlikely()].filter(told => !agreed.includes(told)).join('')
  return { doubtful, agree: () => void (agreed += doubtful()) }
}
