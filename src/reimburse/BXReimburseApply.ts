/*
 * Declares the pages on which somebody claims back what was spent: a list, a details page, two
 * pickers and four forms. An application is written from nothing, made from paid loans or made
 * from goods received, or corrected later. All four forms spread `application`, which holds the
 * shared header, checks, effects and body, and then set their own sources and lines. Lines are of
 * two kinds: those of `written` are added and edited on pages of their own, those of `cited` come
 * from other documents and stay fixed.
 */
import {
  about,
  amount,
  byNow,
  byToday,
  byUser,
  carried,
  form,
  fromMaster,
  labelled,
  leftEmpty,
  long,
  mostly,
  photos,
  remark,
  shown,
  typed,
  userAs,
  when,
  type Body,
  type FormDefinition,
  type Needs,
  type TableDefinition,
} from '../kit'
import { files, road } from '../bills/approval'
import { company, unit } from '../bills/bill'
import {
  cost,
  expense,
  journey,
  loans,
  photosTold,
  purchases,
  spent,
  subsidy,
  whoApplies,
  type Spent,
  type SpentTable,
} from '../bills/expenses'
import { overviewOf } from '../bills/goods'
import type { Row } from '../lib/server'
import { allPriced, daysAtPrice, pricesAnew } from './allowances'
import {
  applicant,
  applicantDept,
  billDate,
  dept,
  expenseBill,
  foundBy,
  keptCompany,
  lentLoans,
  units,
} from './expenses'

/** What somebody has spent for the firm and wants back. */
const bill = expenseBill({
  name: '报销申请',
  word: 'ReimburseApply',
  numbered: '申请单号',
  status: 'Apply',
  done: ['报销申请完成!', '修改完成!'],
})

/**
 * One field for the list's filter and for the form, where `mostly` ties it to the applicant. Its
 * code is PayerCode, which `checks` demands.
 */
const payer = fromMaster('Payer', '收款人', 'Person')

export const BXReimburseApply = bill.list({
  tabs: { 待提交: '01', 待审批: '02', 待支付: '03', 已支付: '04' },
  ...foundBy(applicantDept, applicant, payer, typed('ReimburseApplyCode', '申请单号'), unit, keptCompany),
  shows: [
    whoApplies,
    { 报销金额: amount('ClaimingMoney'), 收款人: labelled('PayerName') },
    { 报销事由: long('ReimburseDescribe') },
  ],
  total: { 报销金额: 'ClaimingMoney' },
  creates: 'BXReimburseApplyCreate',
})

export const BXReimburseApplyDetails = bill.details({
  by: whoApplies,
  header: [
    { 报销金额: 'ClaimingMoney', 收款人: 'PayerName' },
    { 补助金额: 'SubsidyMoney', 费用金额: 'ExpenseMoney' },
    { 行程金额: 'JourneyMoney' },
    { 报销事由: long('ReimburseDescribe') },
  ],
  sections: [...spent(), loans, purchases, files('ApplyDocumentTable'), photosTold, road],
})

// --- what an application may be made of --------------------------------------------------------------

export const BXReimburseApplyReferLoanHandle = bill.refer({
  of: '借款支付',
  from: '/ReferLoanHandle',
  ...lentLoans,
  makes: { page: 'BXReimburseApplyCiteJKCreate', code: 1 },
})

/**
 * Both pickers lead to a form of their own, and `code` tells them apart: 1 for loans, 2 for goods
 * received. The form named here brings the matching cited table.
 */
export const BXReimburseApplyReferStockIn = bill.refer({
  of: '采购入库',
  from: '/ReferStockIn',
  id: 'InOutMainID',
  number: ['InOutCode', '入库单号'],
  ...foundBy(
    dept,
    fromMaster('Bacc', '供应商', 'Supplier'),
    fromMaster('WareHouse', '仓库'),
    unit,
    company,
    fromMaster('Person', '库管员'),
  ),
  shows: [
    { 部门: 'DeptName', 库管员: 'PersonName' },
    { 仓库: 'WareHouseName', 金额: amount(cost) },
    { 供应商: about('BaccName') },
  ],
  unfolds: overviewOf('/CGStockIn/OverviewDetail'),
  makes: { page: 'BXReimburseApplyCiteRKCreate', code: 2 },
})

// --- forms -------------------------------------------------------------------------------------------

const header = [
  ...carried('ReimburseApplyMainID'),
  billDate,
  remark('ReimburseDescribe', '报销事由', '输入'),
  applicantDept,
  applicant,
  ...mostly(applicant)(payer),
  ...carried('ApplyStatusCode'),
  ...units,
  remark('Remark', '备注', '输入'),
]

/**
 * Each code has its own message instead of the shared `required`. PayerCode is checked as well,
 * although the payer follows the applicant.
 */
const checks = {
  BillDate: '请设置单据日期！',
  DeptCode: '请设置申请部门！',
  PersonCode: '请设置申请人！',
  PayerCode: '请设置收款人！',
  BusinessTypeID: '请设置业务单元！',
  CompanyID: '请设置公司机构！',
}

/** Lines are whole records, numbered as they stand. */
const records = {
  whole: true,
  fields: [],
  place: 'ReimburseApplySubID',
  numberedAnew: true,
  closesUp: true,
} satisfies Partial<TableDefinition>

/**
 * What is picked from TableDefinition goes through `written` unchanged in its rest parameter; only
 * line, word and needs are taken apart.
 */
interface Written extends Pick<TableDefinition, 'table' | 'heading' | 'totals' | 'rules' | 'checks'> {
  /**
   * Gives the table its title and pairs, so that a line looks the same here as on the details
   * page.
   */
  line: Spent
  /** The word of the pages on which such lines are written. */
  word: string
  /**
   * What must be filled in before a line can be added, by field code, with the message to show.
   * Left out, it stays undefined and nothing is demanded.
   */
  needs?: Needs
}

/** Lines that are written on pages of their own. What those are told of the application depends on the kind. */
const written = ({ line: { title, pairs }, word, needs, ...table }: Written): TableDefinition => ({
  ...records,
  ...table,
  title,
  pairs,
  showsCount: true,
  called: '信息',
  adds: {
    label: `添加${table.heading}`,
    needs,
    // Waits for the answer of another page: the word Subsidy asks AddSubsidy. The applicant and
    // company go along because that page can't see the header. Without an answer the list is empty
    // and no line is added; otherwise the one answer becomes a list of one.
    async rows(window, _, { PersonCode, CompanyID }) {
      const line = await window.answerOf<Row>('Add' + word, { PersonCode, CompanyID })
      return line ? [line] : []
    },
    // The line is handed over under the word itself: for Evection, EditEvection gets { Evection:
    // line } with the applicant and company. The answer is passed on as it comes, without the test
    // that `rows` makes.
    edits: (window, line, { PersonCode, CompanyID }) =>
      window.answerOf<Row>('Edit' + word, { [word]: line, PersonCode, CompanyID }),
  },
})

/**
 * A function because the demand differs between forms: only the form written from nothing passes
 * `needs`, and only the subsidy table takes it. That table alone has rules and checks, since its
 * amounts depend on a price.
 */
const lines = (needs?: Needs): TableDefinition[] => [
  written({
    table: 'SubsidyTable',
    heading: '报销补助',
    line: subsidy,
    word: 'Subsidy',
    totals: { 补助: 'SubsidyMoney' },
    rules: [daysAtPrice],
    checks: allPriced,
    needs,
  }),
  written({
    table: 'ExpenseTable',
    heading: '报销费用',
    line: expense,
    word: 'Evection',
    totals: { 费用: 'ExpenseMoney' },
  }),
  written({
    table: 'JourneyTable',
    heading: '行程费用',
    line: journey,
    word: 'Journey',
    totals: { 行程: 'JourneyMoney' },
  }),
]

/** Documents behind an application bring no lines of its own, but for those `brought`; these only if there are any. */
const linesBeside = (brought?: string) =>
  lines().map(table => ({ ...table, optional: true, beginsEmpty: table.table !== brought }) as const)

/** Lines of the documents behind an application stay as they are. */
const cited = ({ table, title, line }: SpentTable): TableDefinition => ({
  ...records,
  ...line,
  table,
  heading: title,
  fixed: true,
  cited: true,
})
/** Whoever applies accounts for his own loans. */
const citedLoans: TableDefinition = { ...cited(loans), names: { PersonName: 'DutyPersonName' } }
/**
 * Built like the loans but without renamed fields. In `cited` the line is spread after `records`,
 * so its own settings win over the shared ones.
 */
const citedGoods = cited(purchases)

/**
 * The server gets `map` as it is and all tables as one JSON text. The replacer runs at every
 * depth, so PricedFor is dropped from each line wherever it stands, while other values pass
 * unchanged.
 */
const body: Body = (map, tables) => {
  // Not every form has loans or purchases. Without these defaults the missing table would be
  // undefined, and JSON.stringify would leave out its key instead of writing an empty list.
  const { SubsidyTable, ExpenseTable, JourneyTable, LoanTable = [], PurchaseTable = [] } = tables
  const { ImageDocumentTable } = tables
  const lines = { SubsidyTable, ExpenseTable, JourneyTable, LoanTable }
  const datas = { title: '', ...lines, attachments: [], PurchaseTable, ImageDocumentTable }
  // For whom an allowance is priced the application says itself.
  return {
    map,
    datas: JSON.stringify(datas, (key, value: unknown) => (key === 'PricedFor' ? undefined : value)),
  }
}

/**
 * Spread after what `bill` makes and before a form's own settings, so it overrides the first and
 * yields to the second. The effects are one per moment: prices are fetched anew when the applicant
 * or unit changes and when lines come back or are added.
 */
const application = {
  header,
  checks,
  altogether: '报销金额',
  needsLines: '报销费用明细不允许为空',
  encloses: photos(photosTold.title),
  effects: ([applicant, unit, 'lines back', 'lines added'] as const).map(moment =>
    when(moment, pricesAnew, '补助标准'),
  ),
  body,
} satisfies Partial<FormDefinition>

/**
 * Kept in a constant because the create form needs it twice: whole, and again for its `saves`, of
 * which it changes only `then`.
 */
const made = bill.makes()
/** The documents behind an application say nothing of its own id and status. */
const isNew = leftEmpty('ReimburseApplyMainID', 'ApplyStatusCode')

export const BXReimburseApplyCreate = form({
  ...made,
  ...application,
  sources: {
    ...byNow,
    ...byUser,
    ...userAs('Payer'),
    // Id and name come from the same user and must stay together, or the company shown would
    // differ from the one sent.
    CompanyID: ({ user }) => user.CompanyID,
    CompanyName: ({ user }) => user.CompanyName,
  },
  lines: lines({ CompanyID: '添加报销补助前！请先选择公司机构' }),
  saves: { ...made.saves, then: 'again' },
})

/**
 * Called without a table name, linesBeside compares each table with undefined, so all three
 * written tables begin empty and only the loans bring lines.
 */
export const BXReimburseApplyCiteJKCreate = form({
  ...bill.makes('_LoanHandleCreate'),
  ...application,
  sources: { ...byNow, ...isNew },
  lines: [...linesBeside(), citedLoans],
})

/**
 * Here ExpenseTable is the one brought: its beginsEmpty is false, while SubsidyTable and
 * JourneyTable still begin empty.
 */
export const BXReimburseApplyCiteRKCreate = form({
  ...bill.makes('_StockInCreate'),
  ...application,
  sources: { ...byToday, ...isNew },
  lines: [...linesBeside('ExpenseTable'), citedGoods],
})

/**
 * Offers all five tables, since an application may have been made in any of the three ways.
 * `header` comes after `application` so that the one with the application's number replaces the
 * shared one.
 */
export const BXReimburseApplyUpdate = form({
  ...bill.corrects,
  ...application,
  header: [shown('ReimburseApplyCode', '申请单号'), ...header],
  number: 'ReimburseApplyCode',
  sources: byNow,
  // The server may leave out what there is none of.
  lines: [...lines(), citedLoans, citedGoods].map(table => ({ ...table, optional: true })),
})
