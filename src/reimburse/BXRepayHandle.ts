import {
  blankAtFirst,
  byToday,
  byUser,
  carried,
  form,
  inserts,
  leftEmpty,
  long,
  looked,
  number,
  remark,
  section,
  shown,
  typed,
  updates,
  type TableDefinition,
} from '../kit'
import { owed, repaid } from '../bills/expenses'
import { company, unit } from '../bills/stock'
import {
  bank,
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
  whose,
} from './expenses'

/** Lent money that has come back to the firm. */
const bill = expenseBill({ name: '还款收款', word: 'RepayHandle', status: 'Handle' })

const [dutyDept, dutyPerson] = whose('借款部门', '借款人')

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
    { 借款部门: 'DutyDeptName', 借款人: 'DutyPersonName' },
    { 收款金额: 'HandleMoney', 申请单号: 'RepayApplyCode' },
    { 还款说明: long('RepayDescribe') },
  ],
  total: { 收款金额: 'HandleMoney' },
  creates: 'BXRepayHandleReferApply',
})

export const BXRepayHandleDetails = bill.handled({
  header: [
    { 部门: 'DeptName', 经办人: 'PersonName' },
    { 借款部门: 'DutyDeptName', 借款人: 'DutyPersonName' },
    { 公司机构: 'CompanyName', 业务单元: 'BusinessTypeName' },
    { 收款金额: 'HandleMoney', 费用类别: 'ExpenseSortName' },
    { 还款说明: long('RepayDescribe') },
    { 备注: long('Remark') },
  ],
  sections: [
    {
      title: '执行信息',
      pairs: [
        { 申请单号: 'RepayApplyCode', 结算方式: 'SettleName' },
        { 收款账号: 'TradingAccountName', 票据号码: 'PayDraftNumber' },
        { 开户银行: 'BankName' },
      ],
    },
    { title: '还款明细', table: 'SubTable', always: true, line: repaid },
  ],
})

export const BXRepayHandleReferApply = bill.refer({
  of: '还款申请',
  from: '/ReferApply',
  id: 'RepayApplyMainID',
  number: 'RepayApplyCode',
  ...foundBy(typed('RepayApplyCode', '申请单号'), dept, person, unit, keptCompany),
  shows: [
    { 部门: 'DeptName', 经办人: 'PersonName' },
    { 还款金额: 'RepayMoney' },
    { 还款说明: long('RepayDescribe') },
  ],
  cites: { page: 'BXRepayHandleCreate' },
})

// --- forms -------------------------------------------------------------------------------------------

const receipt = section('收款信息')

const header = [
  ...carried('RepayHandleMainID'),
  shown('RepayHandleCode', '收款单号'),
  billDate,
  dept,
  person,
  ...receipt(settle, bank, looked('TradingAccount', '收款账号', 'TradingAccountBank')),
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

/** What has come back on each loan makes up the bill's amount; the lines themselves are the application's. */
const lines: TableDefinition = {
  ...owed,
  heading: '还款明细',
  optional: true,
  fixed: true,
  unsent: true,
  fields: [number('RepayMoney', '还款金额')],
  totals: { 合计: 'RepayMoney' },
  makesUp: { HandleMoney: 'RepayMoney' },
}

const checks = {
  DeptCode: '请填写部门',
  PersonCode: '请填写经办人',
  ExpenseSortCode: '请填写费用类别',
  TradingAccountCode: '请填写收款账号',
  ...inWhichUnit,
}

export const BXRepayHandleCreate = form({
  title: '还款收款『新建』',
  cites: bill.controller + '/ApplyCreate',
  header,
  sources: { ...byToday, ...byUser, ...leftEmpty('RepayDescribe') },
  lines,
  checks,
  saves: inserts(bill.controller + '_Insert', 'close'),
})

export const BXRepayHandleUpdate = form({
  title: '还款收款『修改』',
  corrects: bill.controller + '_QueryOne',
  header: [...header.slice(0, -1), { ...note, editor: { by: 'remark', title: '编辑' } }],
  sources: byToday,
  lines,
  checks,
  saves: updates(bill.controller + '_Update'),
})
