/*
 * Makes up business trips and tells each through three documents: the application, the claim and
 * the payment. A trip is drawn once, with its person, days, costs and sums, and the contents of
 * all three documents are read from that one trip, which keeps their amounts and people in
 * agreement. Loans and stock receipts come from the stories of other modules, and daily allowances
 * from the firm's standards. The result is a single function, storyOf, for the bills to spread in.
 */
import type { Content } from '../../firm.ts'
import { text, type Row } from '../../answers.ts'
import { spentIn } from '../../bills/expenses.ts'
import { by, tell, workIn, type Course } from '../../bills/story.ts'
import { lists } from '../../masters.ts'
import { rounded } from '../../packages.ts'
import { receipts } from '../../photos.ts'
import { daysAfter, random } from '../../random.ts'
import { lentBefore } from '../loans/story.ts'
import { stockedBefore } from '../purchase/story.ts'
import { standardFor } from './standards.ts'

/** The trips on which people have spent money of late. Each is applied for on the day after, claimed and paid. */
const documents = {
  BX_ReimburseApply: ['BXSQ', 0],
  BX_ClaimingExpense: ['FYBX', 2, 'BX_ReimburseApply'],
  BX_ReimburseHandle: ['BXZF', 4, 'BX_ClaimingExpense'],
} as const
type Document = keyof typeof documents

/**
 * Each entry holds the states of one trip's documents, in the order of `documents`: '03 03 01' has
 * the payment in state '01'. An entry with fewer states stops at an earlier document.
 */
const stages = [
  '01',
  '02',
  '03',
  '03',
  '03 01',
  '03 02',
  '03 03',
  '03 03',
  '03 03 01',
  '03 03 02',
  '04 04 03',
  '04 04 03',
]

/**
 * The name must be in the list; a misspelt one throws at once.
 */
const named = (list: string, name: string) => lists[list]!.find(item => item.name === name)!.code

/** What a rate has added to an amount that contains it. */
const taxed = (money: number, rate: number): Row => ({
  TaxRate: rate,
  TaxMoney: rounded((money * rate) / (100 + rate)),
  NumberBills: 1,
})

/**
 * Derived from tripOf, so a field added there is at once known to the contents below.
 */
type Trip = ReturnType<typeof tripOf>

function tripOf(course: Course<Document>, place: number) {
  const { one, whole, likely } = random(`trip ${place}`)
  const application = course.codeOf('BX_ReimburseApply')
  // The trip ends the day before the application is dated.
  const back = daysAfter(course.dateOf('BX_ReimburseApply'), -1)
  // The last city in the list is never drawn.
  const city = one(lists.ReimburseCity!.slice(0, -1))
  const days = whole(1, 5)
  // Both end days count: 3 days that end on the 10th begin on the 8th.
  const left = daysAfter(back, 1 - days)
  const loan = likely(0.3) ? lentBefore(left) : undefined
  // With a loan, the borrower has to be the traveller, or the application would settle somebody
  // else's loan.
  const applicant = loan?.borrower ?? one(lists.Person!)
  const charged = {
    DutyDeptCode: applicant.more.DeptCode,
    DutyProjectCode: one(lists.Project!).code,
    RemarkSub: likely(0.2) ? one(['客户安排用餐两次，已扣除', '发票抬头已核对']) : '',
  }

  /** So much a day: what the firm has fixed, or what it has cost up to a limit. */
  const allowance = (item: string, cost?: number) => {
    const standard = standardFor(applicant, item, city.name)
    // With a cost, the limit caps it: 350 against 320 gives 320. Without one, the fixed price
    // holds, such as 100 for meals, or 120 in a dear city.
    const price = cost ? Math.min(cost, Number(standard.LimitSubsidyPrice)) : Number(standard.SubsidyPrice)
    return {
      ...{ ReimburseItemCode: named('ReimburseItem', item), CityCode: city.code, ...standard },
      ...{ SubsidyQuantity: days, SubsidyPrice: price, SubsidyMoney: days * price, NumberBills: 0 },
      ...charged,
    }
  }
  const SubsidyTable = [allowance('伙食补助'), allowance('住宿费', whole(220, 380))]
  // Local rides cost 45 a day, so 3 days make 135, of which about 3.93 is tax at 3%.
  const rides = 45 * days
  const ExpenseTable = [
    {
      ...{ ReimburseItemCode: named('ReimburseItem', '市内交通'), ExpenseMoney: rides, ExpenseDate: back },
      ...taxed(rides, 3),
      ...charged,
    },
  ]
  // Between 30 and 900, in steps of 0.1, and the same there and back.
  const fare = whole(300, 9000) / 10
  const ends = [
    [left, '昆山', city.name],
    [back, city.name, '昆山'],
  ] as const
  const JourneyTable = ends.map(([day, StartingPoint, TerminalPoint]) => ({
    ReimburseItemCode: named('ReimburseItem', '城际交通'),
    TrafficTypeCode: one(lists.TrafficType!).code,
    ...{ StartingTime: day, [likely(0.5) ? 'TerminalTime' : 'TerminalDate']: day },
    ...{ StartingPoint, TerminalPoint, JourneyMoney: fare, ...taxed(fare, 9), ...charged },
  }))

  // Only goods stocked before the return are taken; without them the trip cites nothing and
  // PurchaseTable is empty.
  const goods = likely(0.4) ? stockedBefore(back) : undefined
  const unit = one(lists.BusinessType!)
  // Purchases and loans are left out of the sum. It has to be known before the tables are put
  // together, as the loan line settles all of ClaimingMoney.
  const money = spentIn({ SubsidyTable, ExpenseTable, JourneyTable })
  return {
    ...course,
    applicant,
    clerk: one(workIn('财务部')),
    header: {
      ...{ BusinessTypeID: unit.code, ...unit.more },
      ReimburseDescribe: `赴${city.name}${one(['安装调试', '拜访客户', '参加展会', '处理主轴异响，并与客户技术部确认整改方案'])}`,
    } as Row,
    money,
    cites: goods && [`CGStockIn ${text(goods.InOutMainID)}`],
    tables: {
      ...{ SubsidyTable, ExpenseTable, JourneyTable },
      // Some of it had been lent, or was spent on goods that are in stock by now.
      LoanTable: loan ? [{ ...loan.line, ReimburseMoney: money.ClaimingMoney }] : [],
      PurchaseTable: goods ? [goods] : [],
      ImageMarkingTable: likely(0.4) ? [photo(application, 'hardware')] : [],
      ImageDocumentTable: receipts.slice(0, whole(0, 3)).map(receipt => photo(application, receipt)),
    } as Content['tables'],
  }
}

const photo = (code: string, receipt: string): Row => ({
  AttachmentGuid: `${code}-${receipt}`,
  FileName: receipt + '.jpg',
})

/** Who has paid for a trip gets the money. */
const settledWith = ({ clerk, applicant }: Trip): Row => ({
  ...by(clerk),
  ...by(applicant, 'Duty'),
  DutyPayerCode: applicant.code,
  ExpenseSortCode: named('ExpenseSort', '差旅费'),
})
const applied = ({ id, codeOf }: Trip): Row => ({
  ReimburseApplyMainID: id,
  ReimburseApplyCode: codeOf('BX_ReimburseApply'),
})

/** What the documents say, each in its own words. */
const contents: Record<Document, (trip: Trip) => Content> = {
  BX_ReimburseApply: ({ applicant, tables }) => ({
    header: { ...by(applicant), PayerCode: applicant.code },
    tables,
  }),
  // The tables stay empty because a claim shows those of its applications when it is opened.
  BX_ClaimingExpense: trip => ({
    header: { ...settledWith(trip), ...trip.money, ...applied(trip) },
    tables: {},
  }),
  BX_ReimburseHandle(trip) {
    // The header and its single line both carry the claimed sum, so the payment covers the claim
    // in full.
    const HandleMoney = trip.money.ClaimingMoney
    const ClaimingExpenseCode = trip.codeOf('BX_ClaimingExpense')
    const line = { ClaimingExpenseMainID: trip.id, ClaimingExpenseCode, ...applied(trip), HandleMoney }
    return { header: { ...settledWith(trip), HandleMoney }, tables: { SubTable: [line] } }
  },
}

/**
 * `documents` gives the order and `stages` the states, tripOf draws the facts, and contentOf words
 * them for one document.
 */
export const { storyOf } = tell({
  documents,
  stages,
  ofEach: 5,
  dealOf: tripOf,
  contentOf: (document, trip) => contents[document](trip),
})
