import type { Row } from '../../answers.ts'
import type { Content, Sample } from '../../bills/kinds.ts'
import { billNumber } from '../../bills/samples.ts'
import { texts } from '../../data.ts'
import { lists } from '../../masters.ts'
import { rounded } from '../../packages.ts'
import { daysAfter, daysAgo, random } from '../../random.ts'

/** What people have borrowed of late, from the application to the money that has come back. */

/** What the number of a document begins with, and how many days after the application it is written. */
const documents = {
  BX_LoanApply: ['JKSQ', 0],
  BX_LoanHandle: ['JKZF', 2],
  BX_RepayApply: ['HKSQ', 18],
  BX_RepayHandle: ['HKSK', 19],
} satisfies Record<string, [prefix: string, later: number]>
export type Document = keyof typeof documents

export const prefixOf = (document: Document) => documents[document][0]

/** How far loans have come, the latest first: the states of the documents that there are by then. */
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
].map(states => states.split(' '))
const OF_EACH = 4
const ALL = stages.length * OF_EACH

type Loan = ReturnType<typeof loanOf>

function loanOf(place: number) {
  const { one, whole, likely } = random(`loan ${place}`)
  /** The oldest is 1; its documents count the same way. */
  const number = ALL - place
  const states = stages[Math.floor(place / OF_EACH)]!
  const stateOf = (document: Document) => states[Object.keys(documents).indexOf(document)]
  const dateOf = (document: Document) => daysAgo(Math.max(0, place * 2 - documents[document][1]))
  // The user of the demo has loans of her own in every state.
  const borrowers = lists.Person!.filter(({ name }) => (name === '王芳') === (place % OF_EACH === 1))
  const finance = lists.Dept!.find(({ name }) => name === '财务部')!
  const unit = one(lists.BusinessType!)
  // Only large sums wait for an approver.
  const waits = [stateOf('BX_LoanApply'), stateOf('BX_RepayApply')].includes('02')
  const LoanMoney = one([...(waits ? [] : [600, 1500, 2000, 3000, 4800]), 12000, 28600.5])
  const LoanDate = dateOf('BX_LoanHandle')
  const paidBackInFull = stateOf('BX_LoanHandle') === '04'
  return {
    id: String(10000 + number),
    stateOf,
    dateOf,
    codeOf: (document: Document) => billNumber(prefixOf(document), dateOf(document), number),
    borrower: one(borrowers),
    cashier: one(lists.Person!.filter(({ more }) => more.DeptCode === finance.code)),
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

const by = ({ code, more }: Loan['borrower'], whose = ''): Row => ({
  [whose + 'PersonCode']: code,
  [whose + 'DeptCode']: more.DeptCode,
})

const paidOut = (loan: Loan): Row => ({
  ...loan.header,
  ...by(loan.cashier),
  ...by(loan.borrower, 'Duty'),
  HandleMoney: loan.header.LoanMoney,
  LoanApplyMainID: loan.id,
  LoanApplyCode: loan.codeOf('BX_LoanApply'),
})

/** What the documents say, each in its own words. */
const contents: Record<Document, (loan: Loan) => Content> = {
  BX_LoanApply: loan => ({ header: { ...loan.header, ...by(loan.borrower) }, tables: {} }),
  BX_LoanHandle: loan => ({ header: paidOut(loan), tables: {} }),
  BX_RepayApply(loan) {
    const RepayMoney = loan.repaid
    const cited = { LoanHandleMainID: loan.id, LoanHandleCode: loan.codeOf('BX_LoanHandle') }
    return {
      header: { ...loan.header, ...by(loan.borrower), RepayMoney },
      tables: { SubTable: [{ ...paidOut(loan), ...cited, RepayMoney }] },
    }
  },
  BX_RepayHandle: loan => ({
    header: {
      ...loan.header,
      ...by(loan.cashier),
      ...by(loan.borrower, 'Duty'),
      HandleMoney: loan.repaid,
      RepayApplyMainID: loan.id,
      RepayApplyCode: loan.codeOf('BX_RepayApply'),
    },
    tables: {},
  }),
}

let told: Loan[] | undefined
const allLoans = () => (told ??= Array.from({ length: ALL }, (_, place) => loanOf(place)))

const claimed = new Set<Loan>()

/** What a trip costs at most. */
const TRIP = 4500

/** A loan that somebody had by a day, and of which enough was left for a trip. */
export function lentBefore(day: string) {
  const loan = allLoans().find(
    loan =>
      loan.stateOf('BX_LoanHandle') === '03' &&
      loan.dateOf('BX_LoanHandle') <= day &&
      Number(loan.header.LoanMoney) - loan.repaid > TRIP &&
      !claimed.has(loan),
  )
  if (!loan) return undefined
  claimed.add(loan)
  const line: Row = {
    ...paidOut(loan),
    LoanHandleMainID: loan.id,
    LoanHandleCode: loan.codeOf('BX_LoanHandle'),
    BillDate: loan.dateOf('BX_LoanHandle'),
  }
  return { borrower: loan.borrower, line }
}

/** All documents of one kind, the newest first; `cited` is what each of them was made of. */
export const storyOf = (document: Document, cited?: Document) => (): Sample[] => {
  return allLoans().flatMap(loan => {
    const state = loan.stateOf(document)
    if (!state) return []
    function tell() {
      const { header, tables } = contents[document](loan)
      return { header: { BillDate: loan.dateOf(document), ...header }, tables }
    }
    return { state, cites: () => (cited ? [`${cited} ${loan.id}`] : []), tell }
  })
}
