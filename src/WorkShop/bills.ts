import { dates, looked, picked, remark, type Field, type Filter } from '../kit'
import { constant, kept, ofHeader, type LineField, type LinesDefinition } from '../kit/lines'
import * as by from '../kit/shapes/filters'
import { amountOf, heading, lineRemark, shelfLife } from '../kit/shapes/stock'

/** What the bills of the workshops share. They tell how much, never what it is worth. */

/** Workshops keep their goods in warehouses of their own. */
export const wareHouse = looked('WareHouse', '仓库', 'YZWareHouse')
export const operationType = (code: string) => looked('OperationType', '业务类型', 'YZOperationType', code)

export const shows = {
  日期: 'BillDate',
  仓库: 'WareHouseName',
  业务类型: 'OperationTypeName',
  部门: 'DeptName',
  库管员: 'PersonName',
}

const [from, to] = dates('单据日期', { start: ' ' })

/** An empty start date is sent as one blank, after an apply too. */
export const filters: Filter[] = [{ ...from, unset: ' ' }, to, by.number, by.person, by.dept, wareHouse]

/** So short a header folds nothing away. */
export const header = (type: Field<'OperationTypeCode'>) => [
  ...heading.map(field => ({ ...field, group: undefined })),
  picked('Dept', '部门', 'DeptRef'),
  picked('Person', '库管员', 'PersonRef'),
  wareHouse,
  type,
  remark('Remark', '备注'),
]

const dept = { DeptCode: '请填写部门' }
const person = { PersonCode: '请填写库管员' }
const place = { WareHouseCode: '请填写仓库' }
const type = { OperationTypeCode: '请填写业务类型' }
export const checks = {
  create: { ...dept, ...place, ...type },
  cite: { ...dept, ...person, ...place },
  update: { ...dept, ...person, ...place, ...type },
}

/** Any goods may be dated here, not only those with a shelf life. */
const dated = shelfLife.map(field => ({ ...field, flag: undefined }))

const linesOf = (quantity: string, ...fields: LineField[]): LinesDefinition => ({
  number: 'InOutSubID',
  fields: [...amountOf(quantity), ...fields, ...dated, ofHeader('InOutMainID')],
  amounts: { quantity },
  totals: { 数量: quantity },
})

/** A new line has no storage location and no batch number; a stored one keeps what it has. */
export const lines = {
  create: (quantity: string) =>
    linesOf(quantity, lineRemark, constant('LocationCode', ''), constant('ProductNumber', '')),
  cite: (quantity: string) => linesOf(quantity, lineRemark),
  update: (quantity: string) =>
    linesOf(quantity, ...kept('', 'LocationCode'), lineRemark, ...kept('', 'ProductNumber')),
}
