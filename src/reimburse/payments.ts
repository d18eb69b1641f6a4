/*
 * Defines three lists for looking up money paid out and paid back, which differ in path, filters,
 * columns and totals. Each export hands its settings to payments, which adds the date range, the
 * order of the keys to send and the title of each row, and passes the rest on to list from the
 * kit.
 */
import { amount, list, period, typed, type Filter, type PairRows, type Totals } from '../kit'
import { company, unit } from '../bills/bill'
import { borrower, project, sort, spender } from './expenses'

/** What has been paid out and what has come back, to be looked up only. */

interface Payments {
  title: string
  path: string
  filters: Filter[]
  /** What is sent for the first and the last day once the filters are applied without them. */
  unset?: readonly [string | null, string]
  /** The keys as they are sent, where the device does not come last. */
  sends?: readonly string[]
  shows: PairRows
  number: readonly [field: string, label: string]
  sums: Totals
}

const payments = ({
  title,
  path,
  filters,
  unset = ['', ''],
  number: [number, label],
  shows,
  ...more
}: Payments) => {
  const [first, last] = period('单据日期', { key: 'BillDate' })
  // The first day starts as null and becomes the page's unset once filters are applied without it.
  // As more is spread last, a page's own sends replaces the order worked out here: last day, first
  // day, then the filters as listed.
  return list({
    title,
    path,
    status: 'Apply',
    filters: [{ ...first, start: null, unset: unset[0] }, { ...last, unset: unset[1] }, ...filters],
    sends: ['BillDateEnd', 'BillDateStart', ...filters.map(({ key }) => key)],
    row: { title: `{RowNumberID} ${label}—{${number}}`, pairs: [{ 单据日期: 'BillDate' }, ...shows] },
    ...more,
  })
}

/**
 * Each group gives two filters and then the pair for the rows.
 */
const [spendersDept, whoSpent, ofSpender] = spender
const [borrowersDept, whoBorrowed, ofBorrower] = borrower

export const BXReimbursePayment = payments({
  title: '报销支付查询',
  path: '/admin/BX_ReimburseApply_getReimbursePayment',
  filters: [
    typed('ReimburseApplyCode', '申请单号'),
    typed('ReimburseHandleCode', '支付单号'),
    spendersDept,
    whoSpent,
    unit,
    company,
  ],
  unset: ['null', 'null'],
  number: ['ReimburseHandleCode', '支付单号'],
  shows: [ofSpender, { 支付金额: amount('HandleMoney'), 申请单号: 'ReimburseApplyCode' }],
  sums: { 支付金额: 'HandleMoney' },
})

/**
 * CompanyID starts as one blank here and goes out as '' once filters are applied. The order is
 * spelled out because uuid and unitType come before the unit and company.
 */
export const BXLoanPayment = payments({
  title: '借款支付查询',
  path: '/admin/BX_LoanApply_getLoanPayment',
  filters: [
    typed('LoanHandleCode', '支付单号'),
    typed('LoanApplyCode', '申请单号'),
    borrowersDept,
    project,
    sort,
    whoBorrowed,
    unit,
    { ...company, start: ' ' },
  ],
  unset: [null, ''],
  sends: [
    'BillDateEnd',
    'BillDateStart',
    'LoanHandleCode',
    'LoanApplyCode',
    'DutyDeptCode',
    'ProjectCode',
    'ExpenseSortCode',
    'DutyPersonCode',
    'uuid',
    'unitType',
    'BusinessTypeID',
    'CompanyID',
  ],
  number: ['LoanHandleCode', '支付单号'],
  shows: [
    ofBorrower,
    { 支付金额: amount('HandleMoney'), 剩余金额: 'ERemainderMoney' },
    { 费用类别: 'ExpenseSortName', 申请单号: 'LoanApplyCode' },
    { 项目: 'ProjectName' },
  ],
  sums: { 剩余金额: 'ERemainderMoney', 支付金额: 'HandleMoney' },
})

/**
 * Without an unset of its own, a day left open is sent as ''.
 */
export const BXRepayPayment = payments({
  title: '还款收款查询',
  path: '/admin/BX_RepayApply_getRepayPayment',
  filters: [
    typed('RepayApplyCode', '申请单号'),
    typed('RepayHandleCode', '收款单号'),
    borrowersDept,
    whoBorrowed,
    unit,
    company,
  ],
  number: ['RepayHandleCode', '收款单号'],
  shows: [ofBorrower, { 收款金额: amount('HandleMoney'), 申请单号: 'RepayApplyCode' }],
  sums: { 收款金额: 'HandleMoney' },
})
