import type { Actions, BillKind } from '../firm.ts'
import { tablesIn, type Row } from '../answers.ts'
import { rounded } from '../packages.ts'
import { statesNamed, sumOf } from './shapes.ts'

export const office = 'DeptCode PersonCode BusinessTypeID CompanyID'

/** What approvers agree to before money changes hands, by the word for that. */
export const appliedFor = (payment: string) => ({
  status: 'Apply',
  states: statesNamed(`待提交 待审批 待${payment} 已${payment}`),
  open: '03',
  road: 'shown' as const,
})

/** By what money changes hands: the finance staff look it over, then somebody else does. */
export const handled = (afterwards: string) => ({
  status: 'Handle',
  states: statesNamed(`待审核 待复审 ${afterwards}`),
  steps: {
    Check: { from: '01', to: '02', refusal: '已审核，不能重复审核' },
    Abandon: { from: '02', to: '01', refusal: '尚未审核或已复审，不能撤回' },
    Close: { from: '02', to: '03', refusal: '尚未审核或已复审，不能复审' },
  },
})

/** What somebody has spent, by the tables of an application. */
export function spentIn(tables: Partial<Record<string, Row[]>>) {
  const spent = (word: string) => sumOf(tables[word + 'Table'] ?? [], word + 'Money')
  const [SubsidyMoney, ExpenseMoney, JourneyMoney] = [spent('Subsidy'), spent('Expense'), spent('Journey')]
  const ClaimingMoney = rounded(SubsidyMoney + ExpenseMoney + JourneyMoney)
  return { SubsidyMoney, ExpenseMoney, JourneyMoney, ClaimingMoney }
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
        const { SubTable, ...tables } = tablesIn(answer)
        return { ...answer, data: { ...tables, [into]: SubTable } }
      },
    ]),
  )

type Also = NonNullable<BillKind['also']>

/** Further actions, each of which finds what the ones before it have made of the common ones. */
export const inTurn =
  (...also: Also[]): Also =>
  (common, book, firm) =>
    also.reduce<Actions>((own, next) => ({ ...own, ...next({ ...common, ...own }, book, firm) }), {})

/** With the second review money has changed hands: all bills that led to it are settled. */
export const settling: Also = ({ Close }, { kind, find }, firm) => ({
  Close(body, user) {
    const answer = Close!(body, user)
    const settle = (key: string) => {
      const [controller = '', id] = key.split(' ')
      if (!controller.startsWith('BX_')) return
      const bill = firm.book(controller).find(id)
      bill.state = '04'
      bill.cites.forEach(settle)
    }
    find(body[kind.id]).cites.forEach(settle)
    return answer
  },
})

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
