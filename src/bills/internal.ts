import { about, ifNew, looked, ofHeader, picked, remark, type Field } from '../kit'
import { goods, heading, isCited, pieces, stockLines } from './stock'

/** Bills that move goods within the firm: quantities, and no prices. */

/** What the bill calls the department and the person for whom the goods are moved. */
interface Roles {
  dept: string
  counterman: string
}

export const workshop: Roles = { dept: '生产车间', counterman: '经办人' }
export const transfer: Roles = { dept: '部门', counterman: '经办人' }

/** `where` holds what differs: warehouses, the operation type, what is cited. */
export const internalHeader = <Where extends Field[]>({ dept, counterman }: Roles, ...where: Where) => [
  ...heading,
  picked('Dept', dept, 'DeptRef'),
  picked('Person', '库管员', 'PersonRef'),
  picked('Counterman', counterman, 'CountermanRef'),
  ...(where as Where[number][]),
  remark('Remark', '备注'),
]

/** The operation types of a bill, by its name. */
export const operationType = (bill: string) => looked('OperationType', '业务类型', 'OperationType', bill)

export const outOf = looked('WareHouse', '调出仓库', 'WareHouse')
export const into = looked('AimWareHouse', '调入仓库', 'AimWareHouse')

/** What tells a bill with production from others: by the workshop it is looked for. */
export const workshopCard = ({ dept, counterman }: Roles) => ({
  日期: 'BillDate',
  业务类型: 'OperationTypeName',
  [dept]: about('DeptName'),
  [counterman]: 'CountermanName',
  仓库: 'WareHouseName',
})
/** What tells a transfer from others: both warehouses. */
export const transferCard = {
  日期: 'BillDate',
  调出仓库: about('WareHouseName'),
  调入仓库: about('AimWareHouseName'),
  部门: 'DeptName',
  库管员: 'PersonName',
}

/** What tells a transfer that somebody has applied for from others. */
export const applicationCard = {
  日期: 'BillDate',
  调出仓库: about('WareHouseName'),
  调入仓库: about('AimWareHouseName'),
  申请部门: 'DeptName',
  申请人: 'PersonName',
}

/** Nobody has applied for a new line; a stored one may have an applicant. */
export const noApplicant = ifNew('', 'ApplyDeptCode', 'ApplyPersonCode', 'ProjectCode')

/** `references` name the documents that a line may cite. */
export const internalLines = (quantity: Field, references: Field[]) =>
  stockLines({
    quantity,
    pieces,
    fields: [...goods(quantity), ...noApplicant, isCited, ...references, ofHeader('InOutMainID')],
  })
