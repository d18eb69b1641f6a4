/*
 * Declares the pages on which lent money is given back: a list, a details page, a picker of paid
 * loans and three forms. The usual way goes from the list to the picker and on to the create form,
 * with one line for each loan. AddRepayApply skips the picker: it starts from the open loans,
 * sends everything as one JSON text and can save with or without submitting. In each form the
 * bill's amount is made up of the amounts on its lines.
 */
import {
  amount,
  byNow,
  byToday,
  byUser,
  carried,
  form,
  leftEmpty,
  long,
  number,
  remark,
  shown,
  stepped,
  sumOf,
  typed,
  type BillLine,
  type Body,
  type Field,
  type TableDefinition,
} from '../kit'
import { road } from '../bills/approval'
import { company, unit } from '../bills/bill'
import { owed, repaid, whoMade } from '../bills/expenses'
import {
  applicant,
  applicantDept,
  billDate,
  dept,
  expenseBill,
  foundBy,
  inWhichUnit,
  lentLoans,
  person,
  units,
  whoHandles,
} from './expenses'

/** Lent money that somebody gives back. */
const bill = expenseBill({ name: '还款申请', word: 'RepayApply', numbered: '申请单号', status: 'Apply' })

/** Whoever writes it down may do so for others. */
const whose = { 借款人: 'DutyPersonName' }
/**
 * The pairs are merged by hand, since spreading `owed` alone would keep its pairs without the
 * borrower. `whose` stands first so that the borrower is shown first.
 */
const loans = { ...owed, pairs: { ...whose, ...owed.pairs } } satisfies BillLine

export const BXRepayApply = bill.list({
  tabs: { 待提交: '01', 待审批: '02', 待收款: '03', 已收款: '04' },
  ...foundBy(dept, person, typed('RepayApplyCode', '申请单号'), unit, company),
  shows: [whoMade, { 还款金额: amount('RepayMoney') }, { 还款说明: long('RepayDescribe') }],
  total: { 还款金额: 'RepayMoney' },
  creates: 'BXRepayApplyReferLoanHandle',
  opens: { page: 'BXRepayApplyDetails', made: { id: 'RepayApplyMainID' } },
})

/**
 * The lines join the borrower to the pairs of `repaid` just as `loans` does for the forms. The
 * spread of `repaid` must come first, or its own pairs would replace the merged ones.
 */
export const BXRepayApplyDetails = bill.details({
  submit: '_Check',
  header: [{ 还款说明: long('RepayDescribe') }],
  sections: [
    {
      title: '还款明细',
      table: 'SubTable',
      always: true,
      line: { ...repaid, pairs: { ...whose, ...repaid.pairs } },
    },
    road,
  ],
})

/**
 * Shares `lentLoans` with the picker of the expense application, so a change there affects both;
 * only the address and the form that follows differ.
 */
export const BXRepayApplyReferLoanHandle = bill.refer({
  of: '借款支付',
  from: '_ReferLoanHandle',
  ...lentLoans,
  makes: { page: 'BXRepayApplyCreate' },
})

// --- forms -------------------------------------------------------------------------------------------

const header = [
  ...carried('RepayApplyMainID'),
  shown('RepayApplyCode', '申请单号'),
  billDate,
  dept,
  person,
  remark('RepayDescribe', '还款说明', '编辑'),
  { ...shown('RepayMoney', '还款金额'), decimals: 2 } satisfies Field,
]
/**
 * Used by the create form alone; the update form writes its own remark with a different third
 * argument.
 */
const note = remark('Remark', '备注')

/** The bill's amount follows what is paid back on each loan. */
const lines: TableDefinition = {
  ...loans,
  heading: '还款明细',
  fixed: true,
  place: 'RepayApplySubID',
  fields: [
    ...carried('RepayApplyMainID', 'RepayApplySubID', 'LoanHandleMainID'),
    number('RepayMoney', '还款金额', 2),
  ],
  totals: { 合计: 'RepayMoney' },
  makesUp: { RepayMoney: 'RepayMoney' },
}

/**
 * Serves the create and update forms; the form in one step has no checks of its own.
 */
const checks = { ...whoHandles, ...inWhichUnit }

/**
 * Two settings must agree: `takes` fills each line with what is still owed, and the source adds up
 * the same field. Loans with 300 and 200 left start as lines of 300 and 200 and a total of 500. If
 * the user lowers the first to 100, `makesUp` brings the total to 300.
 */
export const BXRepayApplyCreate = form({
  ...bill.makes('/LoanHandleCreate'),
  header: [...header, note, ...units],
  sources: {
    ...byToday,
    ...byUser,
    ...leftEmpty('BusinessTypeID', 'BusinessTypeName', 'CompanyID', 'CompanyName'),
    RepayMoney: sumOf('ERemainderMoney'),
  },
  // Whoever pays back pays everything at first.
  lines: { ...lines, takes: { RepayMoney: 'ERemainderMoney' } },
  checks,
})

/**
 * Uses `lines` without `takes`, so the amounts entered before are kept and not raised to all that
 * is still owed.
 */
export const BXRepayApplyUpdate = form({
  ...bill.corrects,
  header: [...header, ...units, remark('Remark', '备注', '编辑')],
  lines,
  checks,
})

// --- in one step -------------------------------------------------------------------------------------

const oneText: Body = (header, { LoanTable = [] }) => ({
  data: JSON.stringify({ title: '', LoanTable, MainTable: [header] }),
})

/** All open loans at once, without choosing any first. They stay the user's, also for another applicant. */
export const AddRepayApply = form({
  ...bill.makes('_Initialize'),
  by: {},
  header: [
    shown('BillDate', '单据日期'),
    ...carried('RepayApplyMainID', 'RepayApplyCode'),
    applicant,
    shown('RepayMoney', '还款金额'),
    remark('RepayDescribe', '还款说明', '输入'),
    remark('Remark', '备注', '输入'),
    applicantDept,
  ],
  sources: {
    ...byNow,
    ...leftEmpty('RepayApplyMainID', 'RepayApplyCode', 'RepayDescribe', 'Remark'),
    RepayMoney: sumOf('RepayMoney', 'LoanTable'),
  },
  lines: {
    ...loans,
    table: 'LoanTable',
    heading: '借款',
    fixed: true,
    fields: [
      ...carried('RepayApplySubID', 'RepayApplyMainID', 'LoanHandleMainID'),
      stepped('RepayMoney', '还款金额'),
    ],
    totals: { 合计: 'RepayMoney' },
    makesUp: { RepayMoney: 'RepayMoney' },
    names: { PersonName: 'DutyPersonName' },
  },
  body: oneText,
  saves: { path: bill.controller + '_Insert', done: '还款申请保存完成!', then: 'close' },
  alsoSaves: {
    path: bill.controller + '_InsertSubmit',
    label: '保存并提交',
    done: '还款申请保存提交完成!',
    then: 'close',
  },
})
