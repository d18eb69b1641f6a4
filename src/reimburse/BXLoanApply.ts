/*
 * Declares the pages on which somebody asks for a loan: a list, a details page and two forms, all
 * built from one `bill`. The create form lets the applicant, department and project be chosen. The
 * update form is a function of the page's id, which it uses to load the record, and it only shows
 * those three. Both end with the fields of `loan` and use the same `checks`.
 */
import { amount, atLeast, carried, dated, form, number, remark, required, shown, typed } from '../kit'
import { road } from '../bills/approval'
import { company, unit } from '../bills/bill'
import { loanPairs, whoApplies } from '../bills/expenses'
import {
  applicant,
  applicantDept,
  billDate,
  done,
  expenseBill,
  foundBy,
  inWhichUnit,
  project,
  sort,
  units,
} from './expenses'

/** Money that somebody needs in advance. */
const bill = expenseBill({ name: '借款申请', word: 'LoanApply', numbered: '申请单号', status: 'Apply', done })

/**
 * The company filter is a copy of the shared one with two settings replaced. They must follow the
 * spread of `company`, or its own values would win.
 */
export const BXLoanApply = bill.list({
  tabs: { 待提交: '01', 待审批: '02', 待支付: '03', 已支付: '04' },
  ...foundBy(applicantDept, applicant, typed('LoanApplyCode', '申请单号'), project, sort, unit, {
    ...company,
    start: ' ',
    once: true,
  }),
  shows: [
    whoApplies,
    { 借款金额: amount('LoanMoney'), 剩余金额: 'ERemainderMoney' },
    { 借款日期: 'LoanDate', 还款日期: 'RepayDate' },
  ],
  total: { 剩余金额: 'ERemainderMoney' },
  creates: 'BXLoanApplyCreate',
})

export const BXLoanApplyDetails = bill.details({
  loadId: 'LoanApplyMainID',
  by: whoApplies,
  header: [{ 剩余金额: 'ERemainderMoney' }],
  sections: [{ title: '借款信息', pairs: [...loanPairs] }, road],
})

// --- forms -------------------------------------------------------------------------------------------

const loan = [
  number('LoanMoney', '借款金额'),
  dated('LoanDate', '借款日期'),
  remark('LoanDescribe', '借款事由', '输入'),
  dated('RepayDate', '还款日期'),
  remark('Remark', '备注', '输入'),
]

/**
 * The keys are the codes of the fields. The update form shows DeptCode and PersonCode under these
 * names too, so one set serves both forms. LoanMoney has two entries: a message for a missing
 * amount and a test with a message of its own.
 */
const checks = {
  DeptCode: required,
  PersonCode: required,
  LoanMoney: ['请填写借款金额！', atLeast(0, '请正确填写借款金额！')],
  ExpenseSortCode: required,
  ...inWhichUnit,
  LoanDate: required,
  RepayDate: required,
}

export const BXLoanApplyCreate = form({
  ...bill.makes(),
  header: [billDate, applicantDept, applicant, project, sort, ...units, ...loan],
  checks,
})

/** Who asks, and for which project, stays as it is. */
export const BXLoanApplyUpdate = form(({ id }) => ({
  ...bill.corrects,
  by: { LoanApplyMainID: id },
  header: [
    ...carried('LoanApplyMainID'),
    shown('LoanApplyCode', '申请单号'),
    billDate,
    shown('DeptCode', '申请部门', 'DeptName'),
    shown('PersonCode', '申请人', 'PersonName'),
    shown('ProjectCode', '项目', 'ProjectName'),
    ...units,
    sort,
    ...loan,
  ],
  checks,
}))
