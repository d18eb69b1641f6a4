import {
  byToday,
  byUser,
  carried,
  form,
  inserts,
  long,
  looked,
  remark,
  shown,
  typed,
  updates,
  type Field,
  type ShownTable,
} from '../kit'
import { files, road } from '../bills/approval'
import {
  expense,
  journey,
  loan,
  loans,
  openPhotos,
  purchases,
  spent,
  stockIn,
  subsidy,
} from '../bills/expenses'
import { unit } from '../bills/stock'
import { codeOf } from '../lib/server'
import {
  accountNumber,
  applicant,
  applicantDept,
  bank,
  billDate,
  branch,
  dept,
  expenseBill,
  foundBy,
  inWhichUnit,
  keptCompany,
  note,
  payment,
  person,
  settle,
  units,
  whose,
} from './expenses'

/** What the firm owes somebody for one or several applications. */
const bill = expenseBill({ name: '费用报销', word: 'ClaimingExpense', status: 'Expense' })

const [dutyDept, dutyPerson] = whose('费用部门', '报销人')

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
  shows: [
    { 费用部门: 'DutyDeptName', 报销人: 'DutyPersonName' },
    { 报销金额: 'ClaimingMoney', 申请单号: 'ReimburseApplyCode' },
    { 报销事由: long('ReimburseDescribe') },
  ],
  total: { 报销金额: 'ClaimingMoney' },
  creates: 'BXClaimingExpenseReferApply',
})

export const BXClaimingExpenseDetails = bill.details({
  open: ({ CheckerName }) => !codeOf(CheckerName),
  header: [
    { 部门: 'DeptName', 经办人: 'PersonName' },
    { 费用部门: 'DutyDeptName', 报销人: 'DutyPersonName' },
    { 公司机构: 'CompanyName', 业务单元: 'BusinessTypeName' },
    { 报销金额: 'ClaimingMoney', 申请单号: 'ReimburseApplyCode' },
    { 报销事由: long('ReimburseDescribe') },
    { 备注: long('Remark') },
  ],
  sections: [
    {
      title: '支付信息',
      pairs: [
        { 补助金额: 'SubsidyMoney', 费用金额: 'ExpenseMoney' },
        { 行程金额: 'JourneyMoney', 收款人: 'DutyPayerName' },
        { 结算方式: 'SettleName', 付款账号: 'TradingAccountName' },
        { 开户银行: 'BankName' },
        { 开户支行: 'BranchBankName' },
        { 银行账号: 'BankAccountNumber' },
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

export const BXClaimingExpenseReferApply = bill.refer({
  of: '报销申请',
  from: '/ReferApply',
  id: 'ReimburseApplyMainID',
  number: 'ReimburseApplyCode',
  ...foundBy(typed('ReimburseApplyCode', '申请单号'), unit, keptCompany, applicantDept, applicant),
  shows: [
    { 申请部门: 'DeptName', 申请人: 'PersonName' },
    { 报销金额: 'ClaimingMoney', 收款人: 'PayerName' },
    { 报销事由: long('ReimburseDescribe') },
  ],
  cites: { page: 'BXClaimingExpenseCreate' },
})

// --- forms -------------------------------------------------------------------------------------------

const header = (payer: Field[], account: 'TradingAccountBank' | 'TradingAccountBank_Help') => [
  ...carried('ClaimingExpenseMainID'),
  shown('ClaimingExpenseCode', '报销单号'),
  billDate,
  dept,
  person,
  dutyDept,
  dutyPerson,
  ...payer,
  remark('ReimburseDescribe', '报销事由'),
  ...payment(settle, bank, looked('TradingAccount', '付款账号', account), branch, accountNumber),
  shown('SubsidyMoney', '补助金额'),
  shown('ExpenseMoney', '费用金额'),
  shown('JourneyMoney', '行程金额'),
  shown('ClaimingMoney', '报销金额'),
  ...carried('ReimburseApplyMainID'),
  shown('ReimburseApplyCode', '申请单号'),
  ...units,
  note,
]

const checks = {
  DeptCode: '请填写部门',
  PersonCode: '请填写经办人',
  ...inWhichUnit,
  TradingAccountCode: '请填写付款账号',
}

/** The server keeps the lines: they are told, not sent. */
const tells = (
  [
    ['出差补助', 'SubsidyTable', subsidy],
    ['出差费用', 'ExpenseTable', expense],
    ['行程费用', 'JourneyTable', journey],
    ['借款支付', 'LoanTable', loan],
    ['采购入库', 'PurchaseTable', stockIn],
  ] as const
).map(([title, table, line]): ShownTable => ({ title, table, line, ifAny: true }))

export const BXClaimingExpenseCreate = form({
  title: '费用报销『新建』',
  cites: bill.controller + '/ApplyCreate',
  header: header([shown('DutyPayerCode', '收款人', 'DutyPayerName')], 'TradingAccountBank'),
  sources: { ...byToday, ...byUser },
  tells,
  checks,
  saves: inserts(bill.controller + '_Insert', 'close'),
})

export const BXClaimingExpenseUpdate = form({
  title: '费用报销『修改』',
  corrects: bill.controller + '_QueryOne',
  header: header([], 'TradingAccountBank_Help'),
  sources: byToday,
  tells,
  checks,
  saves: updates(bill.controller + '_Update'),
})
