import type { BillKind, Cite, Step, Table } from '../firm.ts'

export const words = (text = '') => text.split(/\s+/).filter(Boolean)

/** The states in which a cite finds its documents. */
export const openStates = ({ open, states }: BillKind, cite?: Cite) =>
  words(cite?.open ?? open ?? Object.keys(states)[1])

/** The table whose lines are goods. */
export const goodsTable = ({ tables = {} }: BillKind): [name: string, table: Table] | undefined =>
  Object.entries(tables).find(([, table]) => table.quantity)

/** Which action leads from which state to which. A saved bill is where Check can be called. */
export function stepsOf({ states, steps }: BillKind): Record<string, Step> {
  const [saved = '', submitted = ''] = Object.keys(states)
  return (
    steps ?? {
      Check: { from: saved, to: submitted, refusal: '已提交，不能重复提交' },
      Abandon: { from: submitted, to: saved, refusal: '尚未提交或已完成，不能撤回' },
    }
  )
}

/** Whether somebody has submitted a bill that is in this state. */
export function isChecked(kind: BillKind, state: string) {
  const codes = Object.keys(kind.states)
  return codes.indexOf(state) >= codes.indexOf(stepsOf(kind).Check?.to ?? codes[1]!)
}
