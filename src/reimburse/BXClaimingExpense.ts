/*
 * Declares the pages for expense claims through one `bill` that expenseBill makes: a list, a
 * details page, a picker of applications and two forms. A claim starts from the list, whose
 * `creates` names the picker, and the picker's `makes` names the create form. The list and the
 * details share `card`, so a claim looks the same in both. The forms share `header`, `checks` and
 * `tells` and differ in the lookup of the paying account and in the payee field.
 */
import {
  amount,
  carried,
  form,
  labelled,
  long,
  looked,
  remark,
  required,
  shown,
  typed,
  type Field,
  type PairRows,
} from '../kit'
import { files, road } from '../bills/approval'
import { unit } from '../bills/bill'
import { account, loans, openPhotos, purchases, spent, whoApplies } from '../bills/expenses'
import {
  accountOf,
  applicant,
  applicantDept,
  bank,
  billDate,
  dept,
  expenseBill,
  foundBy,
  inWhichUnit,
  keptCompany,
  note,
  payee,
  payment,
  person,
  samePayee,
  settle,
  spender,
  unchecked,
  units,
  whoHandles,
} from './expenses'

/** What the firm owes somebody for one or several applications. */
const bill = expenseBill({
  name: '费用报销',
  word: 'ClaimingExpense',
  numbered: '报销单号',
  status: 'Expense',
})

/**
 * Taken from `spender` by position: two fields that serve both as filters and as form fields, then
 * the row that opens the card. Reordering `spender` would swap them here.
 */
const [dutyDept, dutyPerson, whose] = spender

/** What tells a claim from others. */
const card: PairRows = [
  whose,
  { 报销金额: amount('ClaimingMoney'), 申请单号: 'ReimburseApplyCode' },
  { 报销事由: long('ReimburseDescribe') },
]

export const BXClaimingExpense = bill.list({
  tabs: { 待提交: '01', 待审批: '02', 待支付: '03', 已支付: '04' },
  ...foundBy(
    typed('ReimburseApplyCode', '申请单号'),
    typed('ClaimingExpenseCode', '报销单号'),
    dutyDept,
    dutyPerson,
    unit,
    keptCompany,
  ),
  shows: card,
  total: { 报销金额: 'ClaimingMoney' },
  creates: 'BXClaimingExpenseReferApply',
})

export const BXClaimingExpenseDetails = bill.details({
  open: unchecked,
  header: card,
  sections: [
    {
      title: '支付信息',
      pairs: [
        { 补助金额: 'SubsidyMoney', 费用金额: 'ExpenseMoney' },
        { 行程金额: 'JourneyMoney', 收款人: 'DutyPayerName' },
        { 结算方式: 'SettleName', 付款账号: 'TradingAccountName' },
        ...account,
      ],
    },
    ...spent(),
    loans,
    purchases,
    files('ApplyDocumentTable'),
    openPhotos,
    road,
  ],
})

/**
 * `makes` leads on to the create form by its name, so the export and this string must change
 * together.
 */
export const BXClaimingExpenseReferApply = bill.refer({
  of: '报销申请',
  from: '/ReferApply',
  id: 'ReimburseApplyMainID',
  number: ['ReimburseApplyCode', '申请单号'],
  ...foundBy(typed('ReimburseApplyCode', '申请单号'), unit, keptCompany, applicantDept, applicant),
  shows: [
    whoApplies,
    { 报销金额: amount('ClaimingMoney'), 收款人: labelled('PayerName') },
    { 报销事由: long('ReimburseDescribe') },
  ],
  makes: { page: 'BXClaimingExpenseCreate' },
})

// --- forms -------------------------------------------------------------------------------------------

const header = (account: 'TradingAccount' | 'TradingAccount_Help', paid: Field) => [
  ...carried('ClaimingExpenseMainID'),
  shown('ClaimingExpenseCode', '报销单号'),
  billDate,
  dept,
  person,
  dutyDept,
  dutyPerson,
  paid,
  remark('ReimburseDescribe', '报销事由'),
  ...payment(settle, bank, looked('TradingAccount', '付款账号', account), ...accountOf(paid)),
  shown('SubsidyMoney', '补助金额'),
  shown('ExpenseMoney', '费用金额'),
  shown('JourneyMoney', '行程金额'),
  shown('ClaimingMoney', '报销金额'),
  ...carried('ReimburseApplyMainID'),
  shown('ReimburseApplyCode', '申请单号'),
  ...units,
  note,
]

/**
 * TradingAccountCode belongs to the paying account that `header` looks up. Standing after the
 * spreads, it wins over an equal key in them.
 */
const checks = {
  ...whoHandles,
  ...inWhichUnit,
  TradingAccountCode: required,
}

/** The server keeps the lines: they are told, not sent. */
const tells = [...spent(), loans, purchases].map(told => ({ ...told, ifAny: true }) as const)

/**
 * `header` uses the payee twice: as a field of its own and as that from which accountOf derives
 * the account fields, so both follow the same person.
 */
export const BXClaimingExpenseCreate = form({
  ...bill.makes('/ApplyCreate'),
  header: header('TradingAccount', payee),
  tells,
  checks,
})

export const BXClaimingExpenseUpdate = form({
  ...bill.corrects,
  header: header('TradingAccount_Help', samePayee),
  tells,
  checks,
})
