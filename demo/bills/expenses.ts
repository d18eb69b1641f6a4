import type { Row } from '../answers.ts'
import type { Actions } from './actions.ts'
import type { BillKind } from './kinds.ts'

/** What a bill of expenses or loans is handled by: the finance staff look it over, then somebody else does. */
export const lookedOverTwice: BillKind['steps'] = {
  Check: { from: '01', to: '02', refusal: '已审核，不能重复审核' },
  Abandon: { from: '02', to: '01', refusal: '尚未审核或已复审，不能撤回' },
  Close: { from: '02', to: '03', refusal: '尚未审核或已复审，不能复审' },
}

const inTheirWords = ({ getStatusDetail, getList, getOne, Check, Abandon }: Actions): Actions => ({
  StatusDetail: getStatusDetail!,
  QueryCondition: getList!,
  QueryOne: getOne!,
  submit: Check!,
  Recall: Abandon!,
})

/** A proposal tells the lines made of what is cited under the name that their table has in the bill. */
const proposing = (common: Actions, { cites = [] }: BillKind): Actions =>
  Object.fromEntries(
    cites.map(({ create, into = 'SubTable' }) => [
      create,
      (body, user) => {
        const answer = common[create]!(body, user)
        const { SubTable, ...tables } = answer.data as Record<string, Row[]>
        return { ...answer, data: { ...tables, [into]: SubTable } }
      },
    ]),
  )

/**
 * A bill of expenses or loans, to stand under 'BX_' and its word. Such controllers have words of their own for
 * what others do as well: /admin/BX_LoanApply_QueryOne is getOne elsewhere.
 */
export const expenseBill = (word: string, { also, ...kind }: Omit<BillKind, 'id' | 'number'>): BillKind => ({
  id: word + 'MainID',
  number: word + 'Code',
  ...kind,
  also(common, book, firm) {
    const own = { ...inTheirWords(common), ...proposing(common, book.kind) }
    return { ...own, ...also?.({ ...common, ...own }, book, firm) }
  },
})
