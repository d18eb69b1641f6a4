/*
 * Declares the pages on which a loan is paid out: a list, a details page, a picker of loan
 * applications and two forms. The list leads to the picker and the picker to the create form, so a
 * payment begins with an application. Both forms are put together from the same groups, `code`,
 * `paid`, `loan` and `units`, and the update form adds the payment's own id.
 */
import {
  amount,
  atLeast,
  carried,
  dated,
  form,
  long,
  looked,
  number,
  remark,
  required,
  shown,
  strong,
  typed,
  unsent,
} from '../kit'
import { unit } from '../bills/bill'
import { account, whoApplies } from '../bills/expenses'
import {
  accountOf,
  applicant,
  applicantDept,
  bank,
  billDate,
  borrower,
  dept,
  done,
  draft,
  expenseBill,
  foundBy,
  inWhichUnit,
  keptCompany,
  payment,
  person,
  project,
  settle,
  sort,
  units,
  whoHandles,
} from './expenses'

/** A loan that the finance staff pay out. */
const bill = expenseBill({
  name: '借款支付',
  word: 'LoanHandle',
  numbered: '支付单号',
  status: 'Handle',
  done,
})

/**
 * Unpacked by position, so the order within `borrower` matters: department, person, then the row
 * of pairs that opens both the list entry and the details.
 */
const [dutyDept, dutyPerson, whose] = borrower

export const BXLoanHandle = bill.list({
  tabs: { 待审核: '01', 待复审: '02', 待还款: '03', 已还款: '04' },
  ...foundBy(
    typed('LoanHandleCode', '支付单号'),
    typed('LoanApplyCode', '申请单号'),
    dutyDept,
    project,
    sort,
    unit,
    keptCompany,
    dutyPerson,
  ),
  shows: [
    whose,
    { 支付金额: amount('HandleMoney'), 剩余金额: 'ERemainderMoney' },
    { 还款日期: 'RepayDate', 项目: 'ProjectName' },
  ],
  total: { 剩余金额: 'ERemainderMoney' },
  creates: 'BXLoanHandleReferApply',
})

/**
 * The two later sections read tables of the record: the claims in ReimburseApplyTable and the
 * repayments in RepayApplyTable. Each entry is headed by the code of its document.
 */
export const BXLoanHandleDetails = bill.handled({
  header: [
    whose,
    { 支付金额: 'HandleMoney', 剩余金额: 'ERemainderMoney' },
    { 费用类别: 'ExpenseSortName', 还款日期: 'RepayDate' },
    { 项目: 'ProjectName' },
    { 借款事由: long('LoanDescribe') },
  ],
  sections: [
    {
      title: '支付信息',
      pairs: [
        { 申请单号: 'LoanApplyCode', 结算方式: 'SettleName' },
        { 付款账户: 'TradingAccountName', 票据号码: 'PayDraftNumber' },
        ...account,
      ],
    },
    {
      title: '报销信息',
      table: 'ReimburseApplyTable',
      line: {
        title: 'ReimburseApplyCode',
        pairs: [
          { 单据日期: 'BillDate', 报销金额: strong('ClaimingMoney') },
          { 报销事由: long('ReimburseDescribe') },
        ],
      },
    },
    {
      title: '还款信息',
      table: 'RepayApplyTable',
      line: {
        title: 'RepayApplyCode',
        pairs: [{ 单据日期: 'BillDate', 还款金额: strong('RepayMoney') }],
      },
    },
  ],
})

export const BXLoanHandleReferApply = bill.refer({
  of: '借款申请',
  from: '/ReferApply',
  id: 'LoanApplyMainID',
  number: ['LoanApplyCode', '申请单号'],
  ...foundBy(typed('LoanApplyCode', '申请单号'), applicantDept, project, sort, unit, keptCompany, applicant),
  shows: [
    whoApplies,
    { 借款金额: amount('LoanMoney'), 借款日期: 'LoanDate' },
    { 借款事由: long('LoanDescribe') },
  ],
  makes: { page: 'BXLoanHandleCreate' },
})

// --- forms -------------------------------------------------------------------------------------------

const code = unsent(shown('LoanHandleCode', '支付单号'))

/**
 * The first payment group says how and from which account the money leaves; the second takes its
 * account fields from dutyPerson. The borrower is the one paid here, so there is no payee field as
 * there is on a claim.
 */
const paid = [
  billDate,
  dept,
  person,
  project,
  sort,
  ...payment(settle, bank, looked('TradingAccount', '付款账户', 'TradingAccount_Help'), draft),
  number('HandleMoney', '支付金额'),
  dutyDept,
  dutyPerson,
  ...payment(...accountOf(dutyPerson)),
]
/**
 * LoanApplyMainID is carried along unseen to tie the payment to its application, while
 * LoanApplyCode is what the user sees of it.
 */
const loan = [
  ...carried('LoanApplyMainID'),
  shown('LoanApplyCode', '申请单号'),
  remark('LoanDescribe', '借款事由', '输入'),
  dated('RepayDate', '还款日期'),
  remark('Remark', '备注', '输入'),
]

/**
 * The keys must match the codes of the fields in `paid`, `loan` and `units`. HandleMoney has one
 * message for a missing amount and another for an amount that fails the test.
 */
const checks = {
  ...whoHandles,
  ...inWhichUnit,
  DutyDeptCode: required,
  DutyPersonCode: required,
  HandleMoney: ['请填写支付金额！', atLeast(0, '请正确填写支付金额！')],
  ExpenseSortCode: required,
  RepayDate: required,
  TradingAccountCode: required,
}

export const BXLoanHandleCreate = form({
  ...bill.makes('/ApplyCreate'),
  header: [...code, ...paid, ...units, ...loan],
  checks,
})

/**
 * Only a correction carries LoanHandleMainID, as a new payment has no id yet.
 */
export const BXLoanHandleUpdate = form({
  ...bill.corrects,
  header: [...carried('LoanHandleMainID'), ...code, ...paid, ...loan, ...units],
  checks,
})
