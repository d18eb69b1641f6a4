/*
 * Records repayments that have been received and takes them through two reviews. The list leads to
 * a page that picks repayment applications, and the picked ones open the create form. The details
 * page offers the reviews, and correction for as long as nobody has checked the bill. Both forms
 * share one header, one set of lines and one set of checks, so a change to any of these reaches
 * creating and correcting alike.
 */
import {
  amount,
  blankAtFirst,
  byToday,
  byUser,
  carried,
  form,
  leftEmpty,
  long,
  looked,
  number,
  remark,
  required,
  shown,
  typed,
  under,
  type TableDefinition,
} from '../kit'
import { company, unit } from '../bills/bill'
import { repaid, whoMade } from '../bills/expenses'
import {
  borrower,
  billDate,
  days,
  dept,
  draft,
  expenseBill,
  foundBy,
  inWhichUnit,
  keptCompany,
  note,
  person,
  settle,
  sort,
  units,
  whoHandles,
} from './expenses'

/** Lent money that has come back to the firm. */
const bill = expenseBill({ name: '还款收款', word: 'RepayHandle', numbered: '收款单号', status: 'Handle' })

/**
 * The order is that of `party`: two fields, which serve as filters and as form fields, then the
 * label pairs by which a row or header tells the borrower.
 */
const [dutyDept, dutyPerson, whose] = borrower

export const BXRepayHandle = bill.list({
  tabs: { 待审核: '01', 待复审: '02', 已完成: '03' },
  filters: [
    ...days,
    typed('RepayHandleCode', '收款单号'),
    typed('RepayApplyCode', '申请单号'),
    dutyDept,
    dutyPerson,
    unit,
    ...blankAtFirst(company),
  ],
  shows: [
    whose,
    { 收款金额: amount('HandleMoney'), 申请单号: 'RepayApplyCode' },
    { 还款说明: long('RepayDescribe') },
  ],
  total: { 收款金额: 'HandleMoney' },
  creates: 'BXRepayHandleReferApply',
})

export const BXRepayHandleDetails = bill.handled({
  header: [
    whose,
    { 收款金额: 'HandleMoney', 费用类别: 'ExpenseSortName' },
    { 还款说明: long('RepayDescribe') },
  ],
  sections: [
    {
      title: '执行信息',
      pairs: [
        { 申请单号: 'RepayApplyCode', 结算方式: 'SettleName' },
        { 收款账号: 'TradingAccountName', 票据号码: 'PayDraftNumber' },
        { 收款银行: 'BankName' },
      ],
    },
    { title: '还款明细', table: 'SubTable', line: repaid },
  ],
})

export const BXRepayHandleReferApply = bill.refer({
  of: '还款申请',
  from: '/ReferApply',
  id: 'RepayApplyMainID',
  number: ['RepayApplyCode', '申请单号'],
  ...foundBy(typed('RepayApplyCode', '申请单号'), dept, person, unit, keptCompany),
  shows: [whoMade, { 还款金额: amount('RepayMoney') }, { 还款说明: long('RepayDescribe') }],
  makes: { page: 'BXRepayHandleCreate' },
})

// --- forms -------------------------------------------------------------------------------------------

const receipt = under('收款信息')

const header = [
  ...carried('RepayHandleMainID'),
  shown('RepayHandleCode', '收款单号'),
  billDate,
  dept,
  person,
  ...receipt(
    settle,
    shown('BankCode', '收款银行', 'BankName'),
    looked('TradingAccount', '收款账号', 'TradingAccount'),
  ),
  sort,
  ...receipt(draft),
  number('HandleMoney', '收款金额'),
  dutyDept,
  dutyPerson,
  remark('RepayDescribe', '还款说明', '编辑'),
  ...units,
  ...carried('RepayApplyMainID'),
  shown('RepayApplyCode', '申请单号'),
  note,
]

/** What comes back on each loan has been applied for: the lines are told, not sent. */
const lines: TableDefinition = {
  ...repaid,
  heading: '还款明细',
  optional: true,
  fixed: true,
  unsent: true,
  fields: carried('RepayMoney'),
  totals: { 合计: 'RepayMoney' },
  makesUp: { HandleMoney: 'RepayMoney' },
}

const checks = {
  ...whoHandles,
  ExpenseSortCode: required,
  TradingAccountCode: required,
  ...inWhichUnit,
}

/**
 * `sources` replaces the one that `bill.makes` brings, so the day and the user must be named again
 * beside the empty description.
 */
export const BXRepayHandleCreate = form({
  ...bill.makes('/ApplyCreate'),
  header,
  sources: { ...byToday, ...byUser, ...leftEmpty('RepayDescribe') },
  lines,
  checks,
})

/**
 * The slice drops `note` and puts an editable remark in its place, which holds only while `note`
 * stands last in `header`.
 */
export const BXRepayHandleUpdate = form({
  ...bill.corrects,
  header: [...header.slice(0, -1), remark('Remark', '备注', '编辑')],
  lines,
  checks,
})
