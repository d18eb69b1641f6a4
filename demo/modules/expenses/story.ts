import type { Row } from '../../answers.ts'
import type { Content, Sample } from '../../bills/kinds.ts'
import { billNumber } from '../../bills/samples.ts'
import { sumOf } from '../../bills/shapes.ts'
import { lists, type Item } from '../../masters.ts'
import { rounded } from '../../packages.ts'
import { receipts } from '../../photos.ts'
import { daysAfter, daysAgo, random } from '../../random.ts'
import { standardFor } from './standards.ts'

/**
 * The trips on which people have spent money of late. Each is applied for, claimed and paid; the documents on this
 * way name one another.
 */

/** What the number of a document begins with, and how many days after the trip it is written. */
const documents = {
  ReimburseApply: ['BXSQ', 1],
  ClaimingExpense: ['FYBX', 3],
  ReimburseHandle: ['BXZF', 5],
} satisfies Record<string, [prefix: string, later: number]>
type Document = keyof typeof documents

export const prefixOf = (document: Document) => documents[document][0]

/** How far trips have come, the latest first: the states of the documents that there are by then. */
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
].map(states => states.split(' '))
const OF_EACH = 5
const ALL = stages.length * OF_EACH

const named = (list: string, name: string) => lists[list]!.find(item => item.name === name)!.code
const workIn = (dept: string) =>
  lists.Person!.filter(({ more }) => more.DeptCode === named('Dept', dept)) as [Item, ...Item[]]

/** What a rate has added to an amount that contains it. */
const taxed = (money: number, rate: number): Row => ({
  TaxRate: rate,
  TaxMoney: rounded((money * rate) / (100 + rate)),
  NumberBills: 1,
})

type Trip = ReturnType<typeof tripOf>

function tripOf(place: number) {
  const { one, whole, likely } = random(`trip ${place}`)
  /** The oldest is 1; its documents count the same way. */
  const number = ALL - place
  const states = stages[Math.floor(place / OF_EACH)]!
  const back = daysAgo(Math.floor(place * 1.8) + documents.ReimburseHandle[1])
  const dateOf = (document: Document) => {
    const [day, today] = [daysAfter(back, documents[document][1]), daysAgo(0)]
    return day < today ? day : today
  }
  const applicant = one(lists.Person!)
  const city = one(lists.ReimburseCity!.slice(0, -1))
  const days = whole(1, 5)
  const left = daysAfter(back, 1 - days)
  const charged = {
    DutyDeptCode: applicant.more.DeptCode,
    DutyProjectCode: one(lists.Project!).code,
    RemarkSub: likely(0.2) ? one(['客户安排用餐两次，已扣除', '发票抬头已核对']) : '',
  }

  const standard = standardFor(applicant, '伙食补助', city.name)
  const SubsidyTable = [
    {
      ...{ ReimburseItemCode: named('ReimburseItem', '伙食补助'), CityCode: city.code, ...standard },
      ...{ SubsidyQuantity: days, SubsidyMoney: days * Number(standard.SubsidyPrice), NumberBills: 0 },
      ...charged,
    },
  ]
  const rooms = rounded(whole(220, 380) * days)
  const ExpenseTable = [
    {
      ...{ ReimburseItemCode: named('ReimburseItem', '住宿费'), ExpenseMoney: rooms, ExpenseDate: back },
      ...taxed(rooms, 6),
      ...charged,
    },
  ]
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

  const unit = one(lists.BusinessType!)
  const money = {
    SubsidyMoney: sumOf(SubsidyTable, 'SubsidyMoney'),
    ExpenseMoney: sumOf(ExpenseTable, 'ExpenseMoney'),
    JourneyMoney: sumOf(JourneyTable, 'JourneyMoney'),
  }
  const codeOf = (document: Document) => billNumber(documents[document][0], dateOf(document), number)
  return {
    id: String(10000 + number),
    states: Object.fromEntries(states.map((state, step) => [Object.keys(documents)[step], state])),
    dateOf,
    codeOf,
    applicant,
    clerk: one(workIn('财务部')),
    header: {
      ...{ BusinessTypeID: unit.code, ...unit.more },
      ReimburseDescribe: `赴${city.name}${one(['安装调试', '拜访客户', '参加展会', '处理主轴异响，并与客户技术部确认整改方案'])}`,
    } as Row,
    money: { ...money, ClaimingMoney: rounded(money.SubsidyMoney + money.ExpenseMoney + money.JourneyMoney) },
    tables: {
      ...{ SubsidyTable, ExpenseTable, JourneyTable },
      // Some of it had been lent for the trip, or was spent on goods that are in stock by now.
      LoanTable: likely(0.4)
        ? [{ LoanDescribe: '差旅备用金', HandleMoney: 2000, ERemainderMoney: 2000 }]
        : [],
      PurchaseTable: likely(0.4) ? [{}] : [],
      ImageMarkingTable: likely(0.4) ? [photo(codeOf('ReimburseApply'), 'hardware')] : [],
      ImageDocumentTable: receipts
        .slice(0, whole(0, 3))
        .map(receipt => photo(codeOf('ReimburseApply'), receipt)),
    } as Content['tables'],
  }
}

const photo = (code: string, receipt: string): Row => ({
  AttachmentGuid: `${code}-${receipt}`,
  FileName: receipt + '.jpg',
})

const by = ({ code, more }: Item): Row => ({ PersonCode: code, DeptCode: more.DeptCode })
const forWhom = ({ applicant: { code, more } }: Trip): Row => ({
  DutyPersonCode: code,
  DutyDeptCode: more.DeptCode,
  DutyPayerCode: code,
})

/** What the documents say, each in its own words. */
const contents: Record<Document, (trip: Trip) => Content> = {
  ReimburseApply: ({ applicant, tables }) => ({
    header: { ...by(applicant), PayerCode: applicant.code },
    tables,
  }),
  ClaimingExpense: trip => ({
    header: {
      ...by(trip.clerk),
      ...forWhom(trip),
      ...trip.money,
      ExpenseSortCode: named('ExpenseSort', '差旅费'),
      ReimburseApplyMainID: trip.id,
      ReimburseApplyCode: trip.codeOf('ReimburseApply'),
      ReferBillCode: trip.codeOf('ReimburseApply'),
    },
    tables: {},
  }),
  ReimburseHandle: trip => ({
    header: {
      ...by(trip.clerk),
      ...forWhom(trip),
      ExpenseSortCode: named('ExpenseSort', '差旅费'),
      HandleMoney: trip.money.ClaimingMoney,
    },
    tables: {
      SubTable: [
        {
          ClaimingExpenseMainID: trip.id,
          ClaimingExpenseCode: trip.codeOf('ClaimingExpense'),
          ReimburseApplyMainID: trip.id,
          ReimburseApplyCode: trip.codeOf('ReimburseApply'),
          HandleMoney: trip.money.ClaimingMoney,
        },
      ],
    },
  }),
}

let trips: Trip[] | undefined

/** All documents of one kind, the newest first; each cites the one before it. */
export const storyOf = (document: Document) => (): Sample[] => {
  trips ??= Array.from({ length: ALL }, (_, place) => tripOf(place))
  const names = Object.keys(documents) as Document[]
  const before = names[names.indexOf(document) - 1]
  return trips.flatMap(trip => {
    const state = trip.states[document]
    if (!state) return []
    function tell() {
      const { header, tables } = contents[document](trip)
      return { header: { ...trip.header, BillDate: trip.dateOf(document), ...header }, tables }
    }
    return { state, tell, cites: () => (before ? [`BX_${before} ${trip.id}`] : []) }
  })
}
