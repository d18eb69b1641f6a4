import {
  about,
  belongingTo,
  carried,
  constant,
  labelled,
  looked,
  ofHeader,
  period,
  picked,
  remark,
  required,
  shown,
  type Field,
  type Filter,
} from '../kit'
import * as by from '../bills/filters'
import { heading } from '../bills/header'
import { amountOf, forAllGoods, goodsLine, lineRemark, shelfLife, stockLines } from '../bills/lines'
import { stockBill } from '../bills/stockBill'

/** What the bills of the workshops share. They tell how much, never what it is worth. */

/** Workshops keep their goods in warehouses of their own. */
export const ownWareHouse = looked('WareHouse', '仓库', 'YZWareHouse')
export const ownOperationType = (code: string) => looked('OperationType', '业务类型', 'YZOperationType', code)

export const shows = {
  单据日期: 'BillDate',
  仓库: about('WareHouseName'),
  业务类型: 'OperationTypeName',
  部门: 'DeptName',
  库管员: 'PersonName',
}

const [from, to] = period('单据日期', { start: ' ' })

/** An empty start date is sent as one blank, after an apply too. */
export const filters: Filter[] = [{ ...from, unset: ' ' }, to, by.number, by.person, by.dept, ownWareHouse]

/** So short a header folds nothing away. */
export const header = (type: Field<'OperationTypeCode'>) => [
  ...heading.map(field => ({ ...field, group: undefined })),
  picked('Dept', '部门', 'DeptRef'),
  picked('Person', '库管员', 'PersonRef'),
  ownWareHouse,
  type,
  remark('Remark', '备注'),
]

const dept = { DeptCode: required }
const person = { PersonCode: required }
const place = { WareHouseCode: required }
const type = { OperationTypeCode: required }
export const checks = {
  create: { ...dept, ...place, ...type },
  cite: { ...dept, ...person, ...place },
  update: { ...dept, ...person, ...place, ...type },
}

/** Any goods may be dated here, not only those with a shelf life. */
const dated = shelfLife.map(forAllGoods)

/** Nobody types a lot here, but the same goods may stand there twice. */
const linesOf = (quantity: Field, ...fields: Field[]) => ({
  ...stockLines({
    quantity,
    fields: [...amountOf(quantity), ...fields, ...dated, ofHeader('InOutMainID')],
  }),
  about: [...goodsLine.about, 'ProductNumber'],
})

/** A new line has no storage location and no batch number; a stored one keeps what it has. */
export const lines = {
  create: (quantity: Field) =>
    linesOf(quantity, lineRemark, constant('LocationCode', ''), constant('ProductNumber', '')),
  cite: (quantity: Field) => linesOf(quantity, lineRemark),
  update: (quantity: Field) =>
    linesOf(
      quantity,
      ...belongingTo(ownWareHouse)(...carried('LocationCode')),
      lineRemark,
      ...carried('ProductNumber'),
    ),
}

interface WorkshopStockBill {
  name: string
  controller: string
  /** The word of the status. */
  status: string
  /** The status code of submitted bills; without one, all bills stand in one list. */
  submitted?: '02' | '03'
  quantity: Field
  /** The code of the operation types that are offered. */
  operationTypes: string | Record<'list' | 'create' | 'update', string>
}

export function workshopStockBill({ submitted, quantity, operationTypes, ...bill }: WorkshopStockBill) {
  const typeOn = (page: 'list' | 'create' | 'update') =>
    ownOperationType(typeof operationTypes === 'string' ? operationTypes : operationTypes[page])
  const pages = stockBill({
    ...bill,
    tabs: submitted && { 待提交: '01', 已提交: submitted },
    // Where all stand in one list, it must tell which are submitted.
    shows: submitted ? shows : { ...shows, 提交人: labelled('CheckerName') },
    header: header(typeOn('update')),
    lines: lines.update(quantity),
    checks: checks.update,
    // Nobody chooses a storage location here.
    effects: [],
  })
  return {
    ...pages,
    list: (list: Omit<Parameters<typeof pages.list>[0], 'filters'>) =>
      pages.list({ filters: [...filters, typeOn('list')], ...list }),
    details: (details: Parameters<typeof pages.details>[0]) =>
      pages.details({ ofLines: [shown('LocationCode', '货位', 'LocationName')], ...details }),
    create: (differs?: { draft: string }) =>
      pages.create({
        ...differs,
        header: header(typeOn('create')),
        lines: lines.create(quantity),
        checks: checks.create,
      }),
  }
}
