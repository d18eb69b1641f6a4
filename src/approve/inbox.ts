import { about, amount, list, long } from '../kit'
import { urgent } from '../bills/approval'
import { rowsOf, textOf, type Tables } from '../lib/server'
import { approves, recalls, type ApprovalKind } from './approval'
import { kinds } from './kinds'

const gathered: ApprovalKind[] = Object.values(kinds).filter(({ table }) => table)

/** The documents of all kinds, each with what is known of its kind. Nothing waits only where every kind says so. */
function gathers(tables: Tables) {
  const rows = gathered.flatMap(({ table = '', id, code, whose = '', ...kind }) =>
    rowsOf(tables[table]).map(row => ({
      ...row,
      ...kind,
      key: id,
      id: row[id],
      code: row[code],
      PersonName: row[whose + 'PersonName'],
      DeptName: row[whose + 'DeptName'],
    })),
  )
  return rows.length || gathered.every(({ table = '' }) => tables[table] !== undefined) ? rows : undefined
}

/** The fields in which people say what they need money or a project for. */
const reasons = ['Reimburse', 'Loan', 'Repay', 'Market', 'Engine', 'Develop'].map(word => word + 'Describe')

/** Everything that waits for the approver, of eighteen kinds. */
export const PHSynthesis = list({
  title: '综合审批',
  path: '/PHSynthesis/getAll',
  gathers,
  filters: [],
  id: 'id',
  apart: '{name} {id}',
  row: {
    title: 'code',
    badge: 'name',
    pairs: {
      经办人: about('PersonName'),
      订单金额: amount('OrderMoney'),
      合同金额: amount('EContractMoney'),
      申请金额: amount('ApplyMoney'),
      借款金额: amount('LoanMoney'),
      报销金额: amount('ClaimingMoney'),
      还款金额: amount('RepayMoney'),
      紧急: urgent,
      对方单位: 'BaccName',
      单据日期: 'BillDate',
      部门: 'DeptName',
      项目名称: 'ProjectName',
      事由: long(`{${reasons.join('|')}}`),
    },
  },
  opens: (_, { details, key }) => ({ page: textOf(details), made: { [textOf(key)]: 'id' } }),
  rowsActions: {
    '': [recalls('{controller}', 'code'), approves('{controller}', 'code')],
  },
})
