/*
 * Describes how the firm lends money and gets it back: an application leads to a payout, which
 * repayments and expense claims then settle. What is owed is worked out by balanceOf from the
 * payouts and the bills that cite them, and tellBalances writes it into answers on their way out.
 * The functions of type Also wrap the actions of a bill kind, calling the ones they were given and
 * adding their own step before or after. States are two-digit texts that rise as a bill goes on,
 * so they can be compared as text.
 */
import type { Actions, Bill, BillKind, Cite, Firm, Module } from '../firm.ts'
import { paged, tablesIn, text, type Answer, type Row } from '../answers.ts'
import { citedLines, openSources } from '../bills/cites.ts'
import { appliedFor, expenseBill, handled, inTurn, office, settling, spentIn } from '../bills/expenses.ts'
import { parsed } from '../bills/saves.ts'
import { matching, rowsOf } from '../bills/search.ts'
import { sumOf } from '../bills/shapes.ts'
import { itemOf, named } from '../masters.ts'
import { rounded } from '../packages.ts'
import { storyOf } from './loans/story.ts'

/**
 * Takes the actions of a bill kind, its book and the firm, and gives back the actions that are new
 * or replace others.
 */
type Also = NonNullable<BillKind['also']>

// --- what is still owed ------------------------------------------------------------------------------

/** The bills by which a loan is settled, each with its part. */
const settledBy = (firm: Firm, id: string) =>
  firm.takers('BX_LoanHandle').flatMap(([book, { into = '', debt }]) =>
    book.bills.flatMap(bill =>
      book
        .linesOf(bill, into)
        .filter(line => text(line.LoanHandleMainID) === id)
        .map(line => ({ book, bill, by: debt!.by, money: Number(line[debt!.by]) })),
    ),
  )

/** What is owed on a loan, or on all that has been paid out for an application, until the money has come. */
function balanceOf({ LoanHandleMainID, LoanApplyMainID }: Row, firm: Firm) {
  // A loan ID takes precedence and selects that one payout in whatever state it is. For an
  // application, payouts count from state 03 on, so one that has had no payout yet comes to 0.
  const loans = firm
    .book('BX_LoanHandle')
    .bills.filter(({ id, state, header }) =>
      LoanHandleMainID
        ? id === text(LoanHandleMainID)
        : state >= '03' && header.LoanApplyMainID === text(LoanApplyMainID),
    )
  // A settling bill lowers the debt only once it is in state 04. On a loan of 3000, a repayment of
  // 1000 in state 04 and another of 500 in state 03 leave 2000 owed.
  const settled = loans.flatMap(({ id }) => settledBy(firm, id)).filter(({ bill }) => bill.state === '04')
  const sum = (all: number[]) => all.reduce((sum, money) => sum + money, 0)
  // closesLoans takes nothing but 0 as paid back, so the tiny remainders of floating point sums
  // must be rounded away.
  return rounded(
    sum(loans.map(({ header }) => Number(header.HandleMoney))) - sum(settled.map(({ money }) => money)),
  )
}

/** Each row that names a loan tells what is still owed on it. */
export function tellBalances(answer: Answer, firm: Firm) {
  // An answer may carry a list in rows, named tables in data, or both; whatever is missing counts
  // as empty.
  const tables = [answer.rows, ...Object.values((answer.data ?? {}) as Record<string, Row[] | undefined>)]
  for (const row of tables.flatMap(rows => rows ?? []))
    if (row.LoanHandleMainID || row.LoanApplyMainID) row.ERemainderMoney = balanceOf(row, firm)
  // The rows were changed in place, so this is the same answer object that came in.
  return answer
}

/**
 * Balances are worked out anew at each query, so a repayment that reaches state 04 shows in the
 * next answer without any update of the loan.
 */
const withBalances: Also = ({ getList, getOne }, _, firm) => ({
  QueryCondition: (body, user) => tellBalances(getList!(body, user), firm),
  QueryOne: (body, user) => tellBalances(getOne!(body, user), firm),
})

/**
 * Loans that have been paid out are settled bit by bit: by what is paid back, and by what is claimed. What somebody
 * has applied for is offered to nobody else.
 */
export const settlesLoans = (into: string, by: string): Cite => ({
  refer: 'ReferLoanHandle',
  create: 'LoanHandleCreate',
  from: 'BX_LoanHandle',
  origin: { id: 'LoanHandleMainID' },
  into,
  debt: { money: 'HandleMoney', taken: 'ERepayMoney', left: 'ERemainderMoney', by },
  lineTakes: { [by]: 'ERemainderMoney' },
})

/** What somebody has spent settles the loans behind an application, one after the other. */
export const settledByExpenses: Also = ({ Insert, Update, QueryOne }, book, firm) => {
  // The kind must have a cite from BX_LoanHandle, such as settlesLoans makes; it is looked up
  // once, when the actions are put together.
  const cite = book.kind.cites!.find(({ from }) => from === 'BX_LoanHandle')!
  // Shares the claimed sum among the loan lines in their order and overwrites any ReimburseMoney
  // that was sent. A claim of 2500 against loans that owe 1000 and 2000 gives them 1000 and 1500,
  // and a third line would get 0.
  function settled(body: Row): Row {
    const datas = parsed(body.datas) as Record<string, Row[] | undefined>
    if (!datas.LoanTable?.length) return body
    let left = spentIn(datas).ClaimingMoney
    // Undefined for a new claim; on an update it is the claim as it was saved before.
    const own = book.bills.find(({ id }) => id === text((body.map as Row).ReimburseApplyMainID))
    const open = openSources(book, cite, firm, own)
    const LoanTable = datas.LoanTable.map(line => {
      const loan = open.find(({ document }) => document.id === text(line.LoanHandleMainID))
      // A loan that is not among the open ones counts as owing 0, so its line stays but settles
      // nothing.
      const ReimburseMoney = Math.min(left, Number(loan?.row.ERemainderMoney ?? 0))
      left = rounded(left - ReimburseMoney)
      return { ...line, ReimburseMoney }
    })
    // The tables go back into JSON text, the form in which datas came, so that the wrapped action
    // can read them as usual.
    return { ...body, datas: JSON.stringify({ ...datas, LoanTable }) }
  }
  // The shares are worked out before the wrapped Insert or Update sees the claim, so what it gets
  // to save is never the shares as they were sent.
  return {
    Insert: (body, user) => Insert!(settled(body), user),
    Update: (body, user) => Update!(settled(body), user),
    QueryOne: (body, user) => tellBalances(QueryOne!(body, user), firm),
  }
}

// --- how the bills go their way ----------------------------------------------------------------------

/** Nobody has to approve less than that. */
const SMALL = 5000

/** Small sums are approved as soon as they are submitted, and can be had back until the finance staff act. */
const approvedWhenSmall =
  (money: string, handling: string): Also =>
  ({ Check, Abandon }, { controller, kind, find }, firm) => {
    // The limit itself is included: 5000 is small, 5000.01 is not.
    const isSmall = ({ header }: Bill) => Number(header[money]) <= SMALL
    // A cite is kept as controller and ID, such as "BX_LoanApply 12". One handling bill with that
    // cite is enough, whatever its state.
    const isHandled = ({ id }: Bill) =>
      firm.book(handling).bills.some(({ cites }) => cites.includes(`${controller} ${id}`))
    // Check goes first, so a bill that it refuses by throwing is not approved. Afterwards a sum of
    // 4800 goes straight to state 03, while one of 12000 keeps the state that Check gave it.
    const submit: Actions[string] = (body, user) => {
      const answer = Check!(body, user)
      const bill = find(body[kind.id])
      if (isSmall(bill)) Object.assign(bill, { state: '03', road: undefined })
      return answer
    }
    // Both names lead to the same function, so a small sum is approved whichever of them is
    // called.
    return {
      submit,
      Check: submit,
      Recall(body, user) {
        const bill = find(body[kind.id])
        // Takes back the approval that submit gave by itself, before Abandon does the rest. Large
        // sums and bills already handled keep their state, and Abandon meets them as they are.
        if (bill.state === '03' && isSmall(bill) && !isHandled(bill)) bill.state = '02'
        return Abandon!(body, user)
      },
    }
  }

/** What the user still owes, to be paid back in one step without choosing any loans first. */
const inOneStep: Also = ({ Insert, submit }, book, firm) => {
  // The first cite of the kind is taken to be the one for loans, so settlesLoans has to stay first
  // in the cites of BX_RepayApply.
  const [loans] = book.kind.cites as [Cite]
  const save: Actions[string] = (body, user) => {
    // Without data the request is an ordinary one and goes on unchanged.
    if (!body.data) return Insert!(body, user)
    const { MainTable = [], LoanTable = [] } = parsed(body.data) as Record<string, Row[]>
    // Loans for which 0 was entered, or the field left empty, are not part of the repayment.
    const data = LoanTable.filter(({ RepayMoney }) => Number(RepayMoney) !== 0)
    // Business type and company come from the first loan that is repaid. If no line is left, both
    // are undefined and it is up to Insert to accept the bill or not.
    const { BusinessTypeID, CompanyID } = data.length
      ? firm.book('BX_LoanHandle').find(data[0]!.LoanHandleMainID).header
      : {}
    const map = { ...MainTable[0], BusinessTypeID, CompanyID }
    // Brings the request into the shape of an ordinary one: the header in map, and the lines as
    // JSON text under data in SubTable.
    return Insert!({ ...body, data: undefined, map, SubTable: JSON.stringify({ data }) }, user)
  }
  return {
    Initialize(_, { person }) {
      const { more } = itemOf('PersonCode', person)!
      // DutyPersonCode is the borrower, whereas PersonCode on a payout is whoever handled it, so
      // the user sees the loans owed and not those paid out to others.
      const own = openSources(book, loans, firm).filter(({ row }) => row.DutyPersonCode === person)
      // The lines are not saved yet, so they are numbered from 1 to have an ID.
      const LoanTable = citedLines(book, loans, own, firm.book(loans.from)).map((line, place) => ({
        ...line,
        RepayApplySubID: place + 1,
      }))
      const MainTable = [named({ PersonCode: person, DeptCode: more.DeptCode })]
      return { code: 200, data: { MainTable, LoanTable } }
    },
    Insert: save,
    // Saving comes first because submit finds the bill by its ID, which it reads from the data of
    // the answer.
    InsertSubmit(body, user) {
      const answer = save(body, user)
      return submit!(answer.data as Row, user)
    },
  }
}

/** The lines of a receipt are those of the application that it cites. */
const withApplication: Also = ({ getOne, ApplyCreate }, _, firm) => {
  const applications = () => firm.book('BX_RepayApply')
  // The lines are read from the application each time, found by the RepayApplyMainID in the first
  // header row, so that row must be there.
  const linesOf = ({ MainTable = [] }: Record<string, Row[]>) =>
    applications().linesOf(applications().find(MainTable[0]!.RepayApplyMainID), 'SubTable')
  return {
    ApplyCreate(body, user) {
      const tables = tablesIn(ApplyCreate!(body, user))
      const SubTable = linesOf(tables)
      // The first line gives the receipt its ExpenseSortCode, so the application must have at
      // least one line.
      const { ExpenseSortCode } = SubTable[0]!
      const MainTable = tables.MainTable!.map(main => named({ ...main, ExpenseSortCode }))
      return tellBalances({ code: 200, data: { MainTable, SubTable } }, firm)
    },
    QueryOne(body, user) {
      const tables = tablesIn(getOne!(body, user))
      return tellBalances({ code: 200, data: { ...tables, SubTable: linesOf(tables) } }, firm)
    },
  }
}

/** A loan tells of all that settles it, in a table for each kind of bills. */
const withWhatSettlesIt: Also = ({ QueryOne }, _, firm) => ({
  QueryOne(body, user) {
    const answer = QueryOne!(body, user)
    // Both tables are there from the start, so a loan that nothing has settled yet still answers
    // with two empty ones.
    const tables: Record<string, Row[]> = { ReimburseApplyTable: [], RepayApplyTable: [] }
    // Bills in every state are listed, though balanceOf counts those in state 04 alone. The table
    // is named after the controller, BX_RepayApply giving RepayApplyTable, so a further kind that
    // settles loans needs its entry above or the push fails.
    for (const { book, bill, by, money } of settledBy(firm, text(body.id)))
      tables[book.controller.replace('BX_', '') + 'Table']!.push({ ...book.headerRow(bill), [by]: money })
    return { ...answer, data: { ...tablesIn(answer), ...tables } }
  },
})

/** Loans on which nothing is owed any more are done with. */
export const closesLoans: Also = ({ Close }, _, firm) => ({
  Close(body, user) {
    // Close has to come first: balances count bills in state 04 alone, and a loan can only be
    // found paid back once the closing has taken effect.
    const answer = Close!(body, user)
    for (const bill of firm.book('BX_LoanHandle').bills)
      if (bill.state === '03' && !balanceOf({ LoanHandleMainID: bill.id }, firm)) bill.state = '04'
    return answer
  },
})

// --- the bills ---------------------------------------------------------------------------------------

const finance = `${office} DutyDeptCode DutyPersonCode SettleCode TradingAccountCode BankCode PayDraftNumber HandleMoney
  ExpenseSortCode Remark`
/**
 * Payouts and receipts share these required fields, and each adds the ID of the application it
 * answers.
 */
const looked = `${office} ExpenseSortCode TradingAccountCode HandleMoney`

/** Each is made of one document of the kind before it. */
const madeOf = (document: string, takes: Cite['takes']): Cite => ({
  refer: 'ReferApply',
  create: 'ApplyCreate',
  from: 'BX_' + document,
  origin: { id: document + 'MainID' },
  same: document + 'MainID',
  takes: { DutyDeptCode: 'DeptCode', DutyPersonCode: 'PersonCode', ...takes },
})

/** What has been paid out or received: nothing counts before its second review. */
const payments =
  (controller: string, word: string): Also =>
  (_, __, firm) => ({
    // The word becomes part of the name of the action: Loan gives getLoanPayment, and Repay gives
    // getRepayPayment.
    [`get${word}Payment`](body) {
      const { bills, headerRow } = firm.book(controller)
      const reviewed = bills.filter(({ state }) => state >= '03')
      return tellBalances(paged(matching(reviewed, body, rowsOf), body.page, headerRow), firm)
    },
  })

const bills: Module['bills'] = {
  BX_LoanApply: expenseBill('LoanApply', {
    title: '借款申请',
    ...storyOf('BX_LoanApply'),
    ...appliedFor('支付'),
    header: `${office} ProjectCode ExpenseSortCode LoanMoney LoanDate LoanDescribe RepayDate Remark`,
    required: `${office} ExpenseSortCode LoanMoney LoanDate RepayDate`,
    // The first condition that holds gives the refusal, and false lets the bill pass. The dates
    // are compared as text, which needs the year first and leading zeros; repaying on the day of
    // the loan is allowed.
    refuses: ({ header }) =>
      (Number(header.LoanMoney) < 0 && '借款金额不能小于0') ||
      (text(header.RepayDate) < text(header.LoanDate) && '还款日期不能早于借款日期'),
    also: inTurn(
      ({ getOne }) => ({ getOne: (body, user) => getOne!({ ...body, id: body.LoanApplyMainID }, user) }),
      withBalances,
      approvedWhenSmall('LoanMoney', 'BX_LoanHandle'),
      payments('BX_LoanHandle', 'Loan'),
    ),
  }),
  BX_LoanHandle: expenseBill('LoanHandle', {
    title: '借款支付',
    ...storyOf('BX_LoanHandle'),
    ...handled('待还款 已还款'),
    open: '03',
    header: `${finance} ProjectCode BranchBankName BankAccountNumber LoanApplyMainID LoanApplyCode LoanDescribe RepayDate`,
    known: 'LoanDate',
    required: `${looked} DutyDeptCode DutyPersonCode LoanApplyMainID RepayDate`,
    cites: [madeOf('LoanApply', { HandleMoney: 'LoanMoney' })],
    // Paying out the full sum is allowed: for an application of 3000, 3000 passes and 3000.01 is
    // refused.
    refuses({ header }, { book }) {
      const most = Number(book('BX_LoanApply').find(header.LoanApplyMainID).header.LoanMoney)
      return Number(header.HandleMoney) > most && `支付金额超过申请的${most}`
    },
    also: inTurn(withBalances, withWhatSettlesIt, settling),
  }),
  BX_RepayApply: expenseBill('RepayApply', {
    title: '还款申请',
    ...storyOf('BX_RepayApply'),
    ...appliedFor('收款'),
    header: `${office} RepayDescribe RepayMoney Remark`,
    required: `${office} RepayMoney`,
    tables: { SubTable: { id: 'RepayApplySubID', required: 'LoanHandleMainID RepayMoney', counted: 'once' } },
    cites: [settlesLoans('SubTable', 'RepayMoney')],
    // Negative lines are looked for first, as lines of 1200 and -200 would otherwise match a
    // header of 1000.
    refuses: ({ header, tables: { SubTable = [] } }) =>
      (SubTable.some(({ RepayMoney }) => Number(RepayMoney) < 0) && '还款金额不能小于0') ||
      (sumOf(SubTable, 'RepayMoney') !== Number(header.RepayMoney) && '还款金额与还款明细的合计不一致'),
    also: inTurn(
      withBalances,
      approvedWhenSmall('RepayMoney', 'BX_RepayHandle'),
      inOneStep,
      payments('BX_RepayHandle', 'Repay'),
    ),
  }),
  BX_RepayHandle: expenseBill('RepayHandle', {
    title: '还款收款',
    ...storyOf('BX_RepayHandle'),
    ...handled('已完成'),
    header: `${finance} RepayDescribe RepayApplyMainID RepayApplyCode`,
    required: `${looked} RepayApplyMainID`,
    cites: [madeOf('RepayApply', { HandleMoney: 'RepayMoney' })],
    also: inTurn(withApplication, settling, closesLoans),
  }),
}

/** What people borrow of the firm, and how it comes back. */
export const loans: Module = {
  id: '0645',
  name: '借款还款',
  folder: 'reimburse',
  menu: {
    借款: { 借款申请: 'BXLoanApply', 借款支付: 'BXLoanHandle', 借款支付查询: 'BXLoanPayment' },
    还款: {
      还款申请: 'BXRepayApply',
      一次还清借款: 'AddRepayApply',
      还款收款: 'BXRepayHandle',
      还款收款查询: 'BXRepayPayment',
    },
  },
  bills,
  texts: {
    LoanDescribe: [
      '参加青岛海瀚主轴验收，预支差旅费',
      '采购零星工具',
      '新员工入职培训场地及讲师费用，含三天食宿与往返交通，凭发票结算，余款当月退回财务部',
    ],
    RepayDescribe: ['差旅结余退回', '项目结束，余款退回', '培训费用核销后的剩余借款'],
  },
}
