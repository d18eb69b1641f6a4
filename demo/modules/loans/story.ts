import type { Content } from '../../firm.ts'
import type { Row } from '../../answers.ts'
import { by, tell, workIn, type Course } from '../../bills/story.ts'
import { texts } from '../../data.ts'
import { lists } from '../../masters.ts'
import { rounded } from '../../packages.ts'
import { daysAfter, random } from '../../random.ts'

/** What people have borrowed of late, from the application to the money that has come back. */
const documents = {
  BX_LoanApply: ['JKSQ', 0],
  BX_LoanHandle: ['JKZF', 2, 'BX_LoanApply'],
  BX_RepayApply: ['HKSQ', 18],
  BX_RepayHandle: ['HKSK', 19, 'BX_RepayApply'],
} as const
type Document = keyof typeof documents

const stages = [
  '01',
  '02',
  '03',
  '03 01',
  '03 02',
  '04 03',
  '04 03',
  '04 03 01',
  '04 03 02',
  '04 03 03',
  '04 03 03 01',
  '04 03 03 02',
  '04 03 04 03',
  '04 04 04 03',
]
const OF_EACH = 4

type Loan = ReturnType<typeof loanOf>

function loanOf(course: Course<Document>, place: number) {
  const { one, whole, likely } = random(`loan ${place}`)
  const { states, dateOf } = course
  // The user of the demo has loans of her own in every state.
  const borrowers = lists.Person!.filter(({ name }) => (name === '王芳') === (place % OF_EACH === 1))
  const unit = one(lists.BusinessType!)
  // Only large sums wait for an approver.
  const waits = [states.BX_LoanApply, states.BX_RepayApply].includes('02')
  const LoanMoney = one([...(waits ? [] : [600, 1500, 2000, 3000, 4800]), 12000, 28600.5])
  const LoanDate = dateOf('BX_LoanHandle')
  const paidBackInFull = states.BX_LoanHandle === '04'
  return {
    ...course,
    borrower: one(borrowers),
    cashier: one(workIn('财务部')),
    repaid: paidBackInFull ? LoanMoney : rounded((LoanMoney * whole(5, 8)) / 10),
    header: {
      BusinessTypeID: unit.code,
      ...unit.more,
      ProjectCode: likely(0.6) ? one(lists.Project!).code : '',
      ExpenseSortCode: one(lists.ExpenseSort!).code,
      LoanDescribe: one(texts.LoanDescribe!),
      RepayDescribe: one(texts.RepayDescribe!),
      ...{ LoanMoney, LoanDate, RepayDate: daysAfter(LoanDate, one([30, 60, 90])) },
    } as Row,
  }
}

const paidOut = (loan: Loan): Row => ({
  ...loan.header,
  ...by(loan.cashier),
  ...by(loan.borrower, 'Duty'),
  HandleMoney: loan.header.LoanMoney,
  LoanApplyMainID: loan.id,
  LoanApplyCode: loan.codeOf('BX_LoanApply'),
})

/** A loan, as a line of what settles it. */
const owed = (loan: Loan): Row => ({
  ...paidOut(loan),
  LoanHandleMainID: loan.id,
  LoanHandleCode: loan.codeOf('BX_LoanHandle'),
})

/** What the documents say, each in its own words. */
const contents: Record<Document, (loan: Loan) => Content> = {
  BX_LoanApply: ({ borrower }) => ({ header: by(borrower), tables: {} }),
  BX_LoanHandle: loan => ({ header: paidOut(loan), tables: {} }),
  BX_RepayApply(loan) {
    const RepayMoney = loan.repaid
    return {
      header: { ...by(loan.borrower), RepayMoney },
      tables: { SubTable: [{ ...owed(loan), RepayMoney }] },
    }
  },
  BX_RepayHandle: ({ id, codeOf, borrower, cashier, repaid }) => ({
    header: {
      ...by(cashier),
      ...by(borrower, 'Duty'),
      HandleMoney: repaid,
      RepayApplyMainID: id,
      RepayApplyCode: codeOf('BX_RepayApply'),
    },
    tables: {},
  }),
}

const told = tell({
  documents,
  stages,
  ofEach: OF_EACH,
  dealOf: loanOf,
  contentOf: (document, loan) => contents[document](loan),
})
export const { storyOf } = told

const claimed = new Set<Loan>()

/** What a trip costs at most. */
const TRIP = 4500

/** A loan that somebody had by a day, and of which enough was left for a trip. */
export function lentBefore(day: string) {
  const loan = told
    .deals()
    .find(
      loan =>
        loan.states.BX_LoanHandle === '03' &&
        loan.dateOf('BX_LoanHandle') <= day &&
        Number(loan.header.LoanMoney) - loan.repaid > TRIP &&
        !claimed.has(loan),
    )
  if (!loan) return undefined
  claimed.add(loan)
  return { borrower: loan.borrower, line: { ...owed(loan), BillDate: loan.dateOf('BX_LoanHandle') } as Row }
}
