/*
 * Defines three bills that follow one another: an application, a claim that cites applications,
 * and a payment that cites claims. Each is described by its fields, tables and citations, and its
 * `also` hook wraps the common actions with what is special to it. Applications take in stock
 * receipts, loans and photos; a claim has no spending lines of its own but gathers those of the
 * applications it cites. The money goes the same way: reckoned from the application's tables,
 * taken over by the claim, and from there by the payment as HandleMoney.
 */
import type { Actions, Bill, BillKind, Book, Firm, Module, Table, User } from '../firm.ts'
import { Refusal, tablesIn, text, type Answer, type Row } from '../answers.ts'
import { appliedFor, expenseBill, handled, inTurn, office, settling, spentIn } from '../bills/expenses.ts'
import { search } from '../bills/search.ts'
import { attachments } from '../bills/shapes.ts'
import { itemOf, lists, named } from '../masters.ts'
import { rounded } from '../packages.ts'
import type { Photos } from '../photos.ts'
import { askedStandard, beyondStandard } from './expenses/standards.ts'
import { storyOf } from './expenses/story.ts'
import { closesLoans, settledByExpenses, settlesLoans, tellBalances } from './loans.ts'

const duty = 'DutyDeptCode DutyPersonCode DutyPayerCode'
const bank = 'SettleCode BankCode TradingAccountCode BranchBankName BankAccountNumber'
/**
 * The claim has these four fields under the same names as the application, so they are taken over
 * one to one.
 */
const money = 'SubsidyMoney ExpenseMoney JourneyMoney ClaimingMoney'
/**
 * Maps each field to itself: 'A B' becomes { A: 'A', B: 'B' }, the form that `takes` expects for
 * fields whose name doesn't change.
 */
const same = (fields: string) => Object.fromEntries(fields.split(' ').map(field => [field, field]))

// --- applications ------------------------------------------------------------------------------------

/** Lines are numbered as they stand. */
const records = (required = ''): Table => ({ id: 'ReimburseApplySubID', counted: 'anew', required })
/**
 * What every line of subsidy, expense and journey must say: the item, and the project and
 * department that bear the cost.
 */
const charged = 'ReimburseItemCode DutyProjectCode DutyDeptCode'

/** What an application is made up of, as its own page and those of its claims show it. */
const tablesOf = ({ tables }: Pick<Bill, 'tables'>, photos: Photos) => ({
  ...tables,
  ImageMarkingTable: photos.among(tables.ImageMarkingTable),
  ImageNoMarkingTable: photos.among(tables.ImageDocumentTable),
})

/** An employee who has paid for goods gets the money back, and applies for himself. */
const paidByHand = (answer: Answer, { person }: User): Answer => {
  // An answer without purchases gives an empty ExpenseTable.
  const { MainTable, PurchaseTable = [] } = tablesIn(answer)
  // The user has to be in the list of persons, since the department and the payer are read from
  // that entry.
  const { code, more } = itemOf('PersonCode', person)!
  // The first project in the list bears the cost of goods that were bought for no project.
  const [forStock] = lists.Project!
  const ExpenseTable = PurchaseTable.map(({ PayingPurchaseMoney, BillDate, ProjectCode }) => {
    const paid = Number(PayingPurchaseMoney)
    return named({
      ...{ ReimburseItemCode: '06', ExpenseMoney: paid, ExpenseDate: BillDate, NumberBills: 1 },
      ...{ TaxRate: 13, TaxMoney: rounded((paid * 13) / 113) },
      ...{ DutyDeptCode: more.DeptCode, DutyProjectCode: text(ProjectCode) || forStock!.code, RemarkSub: '' },
    })
  })
  // Person and payer are the same here, and they replace what the common action had put into the
  // main table.
  const header = named({ DeptCode: more.DeptCode, PersonCode: code, PayerCode: code })
  return { ...answer, data: { MainTable: [{ ...MainTable![0], ...header }], PurchaseTable, ExpenseTable } }
}

/** Photos are kept apart from the application, which names them before they come. */
function photographed({ QueryOne, StockInCreate }: Actions, { bills }: Book, { photos }: Firm): Actions {
  // These requests carry their arguments as JSON in the string `datas`; an empty one counts as an
  // empty object, so that the checks below can answer for the missing fields.
  const about = ({ datas }: Row) => JSON.parse(text(datas) || '{}') as Row
  return {
    QueryOne(body, user) {
      // The common answer is kept, but its tables pass through tablesOf, which fills both image
      // tables from the photo store. Lines of ImageDocumentTable come back a second time as
      // ImageNoMarkingTable.
      const answer = QueryOne!(body, user)
      return { ...answer, data: tablesOf({ tables: tablesIn(answer) }, photos) }
    },
    // The common action copies the stock receipts first; the expense lines are then made from its
    // PurchaseTable.
    StockInCreate: (body, user) => paidByHand(StockInCreate!(body, user), user),
    PriceOperation: body => ({ code: 200, data: [askedStandard(body)] }),
    Getphoto2(body) {
      const id = text(about(body).FileCode)
      const photo = photos.find(id)
      if (!photo) throw new Refusal('图片不存在或已被删除')
      const FileData = photo.toString('base64')
      return { code: 200, data: { AttachmentReturnTable: [{ FileCode: id, FileData }] } }
    },
    UpPhoto2(body) {
      const { FileCode, FileData } = about(body)
      // Only ImageDocumentTable is searched, so a photo is accepted once some application has a
      // line with its FileCode as AttachmentGuid. The application must therefore be saved before
      // its photos are sent.
      const isNamed = ({ tables }: Bill) =>
        tables.ImageDocumentTable?.some(({ AttachmentGuid }) => AttachmentGuid === FileCode)
      if (!bills.some(isNamed)) throw new Refusal('没有单据引用此图片')
      photos.put(text(FileCode), FileData)
      return { code: 200 }
    },
    Deletephoto2(body) {
      photos.drop(text(about(body).FileCode))
      return { code: 200 }
    },
  }
}

/**
 * Cites two kinds of things: stock receipts, which go to PurchaseTable, and loans, which go to
 * LoanTable and hand their person on as applicant and payer. Subsidy lines are also checked
 * against the firm's standard.
 */
const application = expenseBill('ReimburseApply', {
  title: '报销申请',
  ...storyOf('BX_ReimburseApply'),
  ...appliedFor('支付'),
  header: `${office} PayerCode ReimburseDescribe Remark`,
  required: `${office} PayerCode`,
  tables: {
    SubsidyTable: { ...records(`${charged} CityCode SubsidyQuantity`), refuses: beyondStandard },
    ExpenseTable: records(`${charged} ExpenseMoney`),
    JourneyTable: records(`${charged} TrafficTypeCode JourneyMoney`),
    LoanTable: records(),
    PurchaseTable: {
      ...records(),
      fields: 'InOutCode BillDate WareHouseCode BaccCode PayingPurchaseMoney Remark',
    },
    ApplyDocumentTable: { ...attachments, least: 0 },
    ImageMarkingTable: { id: 'AttachmentGuid' },
    ImageDocumentTable: { id: 'AttachmentGuid', required: 'AttachmentGuid FileName' },
  },
  about: 'SubsidyTable ExpenseTable JourneyTable',
  cites: [
    {
      refer: 'ReferStockIn',
      create: 'StockInCreate',
      from: 'CGStockIn',
      origin: { id: 'InOutMainID' },
      into: 'PurchaseTable',
    },
    {
      ...settlesLoans('LoanTable', 'ReimburseMoney'),
      same: 'DutyPersonCode',
      takes: { DeptCode: 'DutyDeptCode', PersonCode: 'DutyPersonCode', PayerCode: 'DutyPersonCode' },
    },
  ],
  // The sums come from the tables and not from the user. The sort is spread last and so is '01'
  // whatever spentIn returns.
  worksOut: (_, __, tables) => ({ ...spentIn(tables), ExpenseSortCode: '01' }),
  also: inTurn(photographed, settledByExpenses),
})

// --- claims ------------------------------------------------------------------------------------------

/** A claim is about all that stands on its applications. */
function withApplications({ QueryOne, ApplyCreate }: Actions, { find }: Book, firm: Firm): Actions {
  // Joins tables of the same name: two applications with two and one expense lines give one
  // ExpenseTable of three, in the order of the applications. Without applications the result is
  // empty.
  function spentOn(applications: Bill[]) {
    const spent: Record<string, Row[]> = {}
    for (const application of applications)
      for (const [name, rows] of Object.entries(tablesOf(application, firm.photos)))
        spent[name] = [...(spent[name] ?? []), ...rows.map(named)]
    return spent
  }
  // Looked up at each request and not when the actions are built.
  const applications = () => firm.book('BX_ReimburseApply')
  return {
    QueryOne(body, user) {
      const answer = QueryOne!(body, user)
      // A citation is a kind and an id with a space between, as in 'BX_ReimburseApply 17', so the
      // second word finds the application.
      const cited = find(body.id).cites.map(key => applications().find(key.split(' ')[1]))
      // The claim's own tables are spread last and win over those of the applications, above all
      // MainTable, which would otherwise be an application's.
      return tellBalances({ ...answer, data: { ...spentOn(cited), ...tablesIn(answer) } }, firm)
    },
    ApplyCreate(body, user) {
      const answer = ApplyCreate!(body, user)
      const { MainTable } = tablesIn(answer)
      // The id may be one or a list; flat() makes a list of both.
      const cited = [body.id].flat().map(applications().find)
      const paidTo = named({ SettleCode: '01', BranchBankName: '中国工商银行昆山支行' })
      // A new claim starts with this way of payment and bank branch, whatever the common action
      // had filled in.
      const data = { ...spentOn(cited), MainTable: [{ ...MainTable![0], ...paidTo }] }
      return tellBalances({ ...answer, data }, firm)
    },
  }
}

/**
 * In `takes`, the claim's field stands left and the application's right: the applicant becomes the
 * duty person, while PersonCode remains free for whoever writes the claim. ReimburseApplyCode is
 * required, so there is no claim without an application.
 */
const claim = expenseBill('ClaimingExpense', {
  title: '费用报销单',
  ...storyOf('BX_ClaimingExpense'),
  ...appliedFor('支付'),
  status: 'Expense',
  header: `${office} ${duty} ${bank} ${money} ReimburseDescribe Remark ReimburseApplyMainID ReimburseApplyCode`,
  known: 'ExpenseSortCode',
  required: `${office} TradingAccountCode ReimburseApplyCode ClaimingMoney`,
  cites: [
    {
      refer: 'ReferApply',
      create: 'ApplyCreate',
      from: 'BX_ReimburseApply',
      remembered: true,
      same: 'PayerCode',
      takes: {
        ...same(money),
        DutyDeptCode: 'DeptCode',
        DutyPersonCode: 'PersonCode',
        DutyPayerCode: 'PayerCode',
      },
      asks: 'DeptCode PersonCode',
    },
  ],
  also: withApplications,
})

// --- payments ----------------------------------------------------------------------------------------

const payment = expenseBill('ReimburseHandle', {
  title: '报销支付单',
  ...storyOf('BX_ReimburseHandle'),
  ...handled('已完成'),
  header: `${office} ${duty} ${bank} PayDraftNumber ExpenseSortCode HandleMoney Remark`,
  required: `${office} ExpenseSortCode HandleMoney`,
  tables: {
    SubTable: { id: 'ReimburseHandleSubID', required: 'ClaimingExpenseMainID HandleMoney', counted: 'anew' },
  },
  about: 'SubTable',
  cites: [
    {
      refer: 'ReferExpense',
      create: 'ExpenseCreate',
      from: 'BX_ClaimingExpense',
      origin: { id: 'ClaimingExpenseMainID' },
      into: 'SubTable',
      same: 'DutyPayerCode',
      takes: { HandleMoney: 'ClaimingMoney' },
      lineTakes: { HandleMoney: 'ClaimingMoney' },
      asks: 'DeptCode PersonCode',
    },
  ],
  also: inTurn(settling, closesLoans),
})

/** Each claim that has been paid. */
function payments(body: Row, { book }: Firm): Answer {
  const { bills, lineRows } = book('BX_ReimburseHandle')
  // Only payments in state '03' count. A payment can cover several claims and gives a row for each
  // of its lines, which the search then narrows by the request.
  const paid = bills.filter(({ state }) => state === '03')
  return search(
    paid.flatMap(lineRows).map(({ row }) => row),
    body,
  )
}

/** What people spend for the firm, and get back. */
export const expenses: Module = {
  id: '0616',
  name: '费用报销',
  folder: 'reimburse',
  menu: {
    报销申请: {
      报销申请: 'BXReimburseApply',
      借款报销: 'BXReimburseApplyReferLoanHandle',
      采购入库报销: 'BXReimburseApplyReferStockIn',
    },
    报销与支付: {
      费用报销: 'BXClaimingExpense',
      报销支付: 'BXReimburseHandle',
      报销支付查询: 'BXReimbursePayment',
    },
  },
  bills: {
    BX_ReimburseApply: application,
    BX_ClaimingExpense: claim,
    BX_ReimburseHandle: payment,
  } satisfies Record<string, BillKind>,
  calls: { '/admin/BX_ReimburseApply_getReimbursePayment': payments },
}
