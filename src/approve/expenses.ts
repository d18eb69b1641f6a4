/*
 * Builds an approval list and a details page for four kinds of documents: reimbursement
 * applications, expense claims, loans and repayments. `documents` takes a kind and the pairs told
 * in its rows; the details pass through `approvalDetails`, with a header from `header` and
 * sections that are written here or shared with other pages. Both `header` and `approvalDetails`
 * must get the same kind, or the number shown would be read from another kind's field.
 */
import { amount, details, long, type PairRows, type Section } from '../kit'
import { files } from '../bills/approval'
import { madeBy } from '../bills/bill'
import {
  account,
  loanPairs,
  photosTold,
  purchases,
  repaid,
  spent,
  whoApplies,
  whoMade,
  whoSpent,
} from '../bills/expenses'
import { approvalDetails, type ApprovalKind } from './approval'
import { documents, kinds } from './kinds'

/** What people have spent for the firm, and what they borrow and pay back. */

const header = ({ code }: ApprovalKind, ...told: PairRows): PairRows => [
  { 单据号: code, 单据日期: 'BillDate' },
  ...told,
  { 公司机构: 'CompanyName', 业务单元: 'BusinessTypeName' },
  { 备注: long('Remark') },
]
/**
 * `madeBy` is added last, so a caller that passed it as well would show it twice.
 */
const assist = (...pairs: PairRows): Section => ({ title: '辅助信息', pairs: [...pairs, ...madeBy] })

/**
 * Keys keep the order in which they are written, so the spread pairs stand between the date and
 * the amount.
 */
export const PHReimburseApply = documents(kinds.ReimburseApply, {
  单据日期: 'BillDate',
  ...whoApplies,
  报销金额: amount('ClaimingMoney'),
  报销事由: long('ReimburseDescribe'),
})

/**
 * `whoApplies` feeds the rows and the header alike, here and for loan applications, so a change to
 * it alters four pages.
 */
export const PHReimburseApplyDetails = details(
  approvalDetails(kinds.ReimburseApply, {
    header: header(kinds.ReimburseApply, whoApplies),
    sections: [
      {
        title: '报销内容',
        pairs: [
          { 收款人: 'PayerName', 补助金额: 'SubsidyMoney' },
          { 费用金额: 'ExpenseMoney', 行程金额: 'JourneyMoney' },
          { 报销事由: long('ReimburseDescribe') },
        ],
      },
      ...spent(),
      purchases,
      {
        title: '事项申请',
        table: 'MatterTable',
        line: {
          title: 'MatterApplyCode',
          pairs: { 单据日期: 'BillDate', 申请人: 'PersonName', 事项说明: long('MatterApplyDescribe') },
        },
      },
      {
        title: '触发预算',
        table: 'BudgetTable',
        line: {
          title: 'BudgetName',
          pairs: { 预算金额: 'BudgetMoney', 已用金额: 'UsedMoney', 本次金额: 'ClaimingMoney' },
        },
      },
      files('ApplyDocumentTable'),
      photosTold,
    ],
  }),
)

export const PHClaimingExpense = documents(kinds.ClaimingExpense, {
  单据日期: 'BillDate',
  ...whoSpent,
  报销金额: amount('ClaimingMoney'),
  报销事由: long('ReimburseDescribe'),
})

/**
 * The header gets two rows between the date and the company: 部门 with 经办人, then `whoSpent`. `spent`
 * is given three titles here, where the application page passes none, and its result is spread
 * because it yields several sections.
 */
export const PHClaimingExpenseDetails = details(
  approvalDetails(kinds.ClaimingExpense, {
    header: header(kinds.ClaimingExpense, { 部门: 'DeptName', 经办人: 'PersonName' }, whoSpent),
    sections: [
      {
        title: '报销内容',
        pairs: [
          { 申请单号: 'ReimburseApplyCode', 收款人: 'DutyPayerName' },
          { 补助金额: 'SubsidyMoney', 费用金额: 'ExpenseMoney' },
          { 行程金额: 'JourneyMoney' },
          { 报销事由: long('ReimburseDescribe') },
        ],
      },
      assist({ 结算方式: 'SettleName', 付款账号: 'TradingAccountName' }, ...account),
      ...spent('补助信息', '费用信息', '行程信息'),
      files('ApplyDocumentTable'),
      purchases,
      photosTold,
    ],
  }),
)

export const PHLoanApply = documents(kinds.LoanApply, {
  单据日期: 'BillDate',
  ...whoApplies,
  借款金额: amount('LoanMoney'),
  还款日期: 'RepayDate',
  借款事由: long('LoanDescribe'),
})

/**
 * `madeBy` is appended directly, since `assist` would put it in a section of its own, apart from
 * the loan.
 */
export const PHLoanApplyDetails = details(
  approvalDetails(kinds.LoanApply, {
    header: header(kinds.LoanApply, whoApplies),
    sections: [{ title: '借款信息', pairs: [...loanPairs, ...madeBy] }, files('LoanApplyDocumentTable')],
  }),
)

export const PHRepayApply = documents(kinds.RepayApply, {
  单据日期: 'BillDate',
  ...whoMade,
  还款金额: amount('RepayMoney'),
  还款说明: long('RepayDescribe'),
})

/**
 * `repaid` lays out the lines of SubTable, while the amount and the explanation of the whole
 * repayment stand after them, in the section that `assist` makes.
 */
export const PHRepayApplyDetails = details(
  approvalDetails(kinds.RepayApply, {
    header: header(kinds.RepayApply, whoMade),
    sections: [
      { title: '还款明细', table: 'SubTable', line: repaid },
      assist({ 还款金额: 'RepayMoney' }, { 还款说明: long('RepayDescribe') }),
      files('RepayApplyDocumentTable'),
    ],
  }),
)
