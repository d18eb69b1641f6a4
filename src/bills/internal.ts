import { looked, picked, remark, type Field } from '../kit'
import { heading } from './header'

/** Bills that move goods within the firm: quantities, and no prices. */

/** What the bill calls the department and the person for whom the goods are moved. */
export interface Roles {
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
