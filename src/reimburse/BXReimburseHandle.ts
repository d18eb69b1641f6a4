/*
 * Declares the pages on which claims are paid out: a list, a details page, a picker of claims and
 * two forms. The list leads to the picker and the picker to the create form, which receives the
 * chosen claims as lines. Those lines are fixed, and `claim` describes them both in the forms and
 * in the details. The forms share `header`, `lines` and `checks`, and both send their content
 * through mapAndLines.
 */
import {
  amount,
  byFirstLine,
  byToday,
  byUser,
  carried,
  form,
  labelled,
  long,
  looked,
  mapAndLines,
  number,
  orBlank,
  required,
  shown,
  strong,
  sumOf,
  typed,
  unsent,
  type BillLine,
  type Field,
  type TableDefinition,
} from '../kit'
import { company, unit } from '../bills/bill'
import { account } from '../bills/expenses'
import {
  accountOf,
  bank,
  billDate,
  days,
  dept,
  draft,
  expenseBill,
  foundBy,
  inWhichUnit,
  note,
  payee,
  payment,
  person,
  samePayee,
  settle,
  sort,
  spender,
  units,
  whoHandles,
} from './expenses'

/** What the finance staff pay out for expense claims. */
const bill = expenseBill({
  name: '报销支付',
  word: 'ReimburseHandle',
  numbered: '支付单号',
  status: 'Handle',
})

/**
 * Unpacked by position from `spender`. The two fields serve as filters of the list and the picker
 * and as form fields; the row opens each entry and the details.
 */
const [dutyDept, dutyPerson, whose] = spender

/**
 * The filters are listed directly, beginning with the spread `days`, where the picker below gets
 * its own from foundBy.
 */
export const BXReimburseHandle = bill.list({
  tabs: { 待审核: '01', 待复审: '02', 已完成: '03' },
  filters: [
    ...days,
    typed('ReimburseHandleCode', '支付单号'),
    typed('ReimburseApplyCode', '申请单号'),
    dutyDept,
    dutyPerson,
    unit,
    company,
  ],
  shows: [
    whose,
    { 支付金额: amount('HandleMoney'), 费用类别: 'ExpenseSortName' },
    { 部门: labelled('DeptName'), 经办人: labelled('PersonName') },
  ],
  total: { 支付金额: 'HandleMoney' },
  creates: 'BXReimburseHandleReferExpense',
})

/** A claim that is being paid. */
const claim = {
  title: 'ClaimingExpenseCode',
  pairs: { 申请单号: 'ReimburseApplyCode', 支付金额: strong('HandleMoney') },
} satisfies BillLine

/**
 * The claims are read from SubTable of the record. They use the same `claim` as the forms, so a
 * change there shows in both places.
 */
export const BXReimburseHandleDetails = bill.handled({
  header: [whose, { 支付金额: 'HandleMoney', 费用类别: 'ExpenseSortName' }],
  sections: [
    {
      title: '支付信息',
      pairs: [
        { 结算方式: 'SettleName', 收款人: 'DutyPayerName' },
        { 付款账号: 'TradingAccountName', 票据号码: 'PayDraftNumber' },
        ...account,
      ],
    },
    { title: '报销单', table: 'SubTable', always: true, line: claim },
  ],
})

/**
 * The id and number named here are those of the claim, not of the payment; the id returns in
 * `lines` as a carried field that ties each line to its claim.
 */
export const BXReimburseHandleReferExpense = bill.refer({
  of: '费用报销',
  from: '/ReferExpense',
  id: 'ClaimingExpenseMainID',
  number: ['ClaimingExpenseCode', '报销单号'],
  ...foundBy(
    typed('ClaimingExpenseCode', '报销单号'),
    dutyDept,
    typed('ReimburseApplyCode', '申请单号'),
    dutyPerson,
  ),
  shows: [
    whose,
    { 报销金额: amount('ClaimingMoney'), 申请单号: 'ReimburseApplyCode' },
    { 报销事由: long('ReimburseDescribe') },
  ],
  makes: { page: 'BXReimburseHandleCreate' },
})

// --- forms -------------------------------------------------------------------------------------------

const header = (paid: Field) => [
  ...carried('ReimburseHandleMainID'),
  shown('ReimburseHandleCode', '支付单号'),
  billDate,
  dept,
  person,
  ...payment(settle, bank, looked('TradingAccount', '付款账号', 'TradingAccount'), draft),
  sort,
  number('HandleMoney', '支付金额'),
  dutyDept,
  dutyPerson,
  paid,
  ...payment(...accountOf(paid)),
  ...units,
  note,
  ...unsent(shown('ReimburseApplyCode', '申请单号')),
]

/** Each claim is paid as it stands. */
const lines: TableDefinition = {
  ...claim,
  heading: '报销单',
  fixed: true,
  place: 'ReimburseHandleSubID',
  fields: [
    ...carried('ReimburseHandleMainID', 'ReimburseHandleSubID', 'ClaimingExpenseMainID'),
    ...carried('ClaimingExpenseCode'),
    ...orBlank(...carried('ReimburseApplyMainID')),
    ...carried('ReimburseApplyCode'),
    ...orBlank(...carried('HandleMoney')),
  ],
  totals: { 合计: 'HandleMoney' },
  makesUp: { HandleMoney: 'HandleMoney' },
}

/**
 * One set for both forms. The expense sort is demanded here because `header` lets the user choose
 * it, whatever the claims say.
 */
const checks = {
  ...whoHandles,
  ExpenseSortCode: required,
  ...inWhichUnit,
}

/**
 * The amount starts as the sum of the lines: claims of 120 and 80 give 200. The application's
 * number can't be added up, so it is taken from the first line. Both sources follow the spreads
 * and win over equal keys in them.
 */
export const BXReimburseHandleCreate = form({
  ...bill.makes('/ExpenseCreate'),
  header: header(payee),
  sources: { ...byToday, ...byUser, HandleMoney: sumOf('HandleMoney'), ReimburseApplyCode: byFirstLine },
  lines,
  checks,
  body: mapAndLines,
})

/**
 * Unlike a new payment, this one has no source for HandleMoney and none from the user, so what was
 * recorded is not replaced by a fresh sum or by whoever corrects it.
 */
export const BXReimburseHandleUpdate = form({
  ...bill.corrects,
  header: header(samePayee),
  sources: { ...byToday, ReimburseApplyCode: byFirstLine },
  lines,
  checks,
  body: mapAndLines,
})
