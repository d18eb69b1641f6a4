import { carried, dated, number, ofHeader, picked, remark, shown, typed } from '../kit'
import * as by from '../bills/filters'
import { into, outOf } from '../bills/internal'
import { fourTabs, lineRemark, location, lotNumber } from '../bills/stock'
import { stockBill } from '../bills/stockBill'
import { applicationCard, applicationLines } from './moving'

const id = 'ApplyMoveMainID'
const line = 'ApplyMoveSubID'
const dept = picked('Dept', '申请部门', 'DeptRef')
const person = picked('Person', '申请人', 'PersonRef')
const quantity = number('ApplyQuantity', '数量', 4)

/** Somebody asks for goods of one warehouse in another. */
const bill = stockBill({
  name: '调拨申请',
  controller: '/KFApplyMove',
  status: 'ApplyMove',
  tabs: fourTabs,
  keys: { id, number: 'ApplyMoveCode', line },
  shows: applicationCard,
  header: [
    ...carried(id),
    shown('ApplyMoveCode', '单据号'),
    dated('BillDate', '单据日期', 'never empty'),
    dept,
    person,
    outOf,
    into,
    remark('Remark', '备注'),
  ],
  lines: applicationLines(line, quantity, [
    ...carried(line),
    ofHeader(id),
    ...carried('MatInCode', 'UnitCode', 'UnitBaseRate'),
    quantity,
    lineRemark,
    lotNumber,
    location,
  ]),
  checks: {
    DeptCode: '请填写申请部门',
    PersonCode: '请填写申请人',
    WareHouseCode: '请填写调出仓库',
    AimWareHouseCode: '请填写调入仓库',
  },
})

export const KFApplyMove = bill.list({
  details: 'KFApplyMoveDetails',
  filters: [...by.date, typed('ApplyMoveCode', '单据号'), person, dept, by.outOf],
})

export const KFApplyMoveDetails = bill.details({
  update: 'KFApplyMoveUpdate',
  codes: false,
  totals: { 完成数量: 'EMoveInQuantity', 申请数量: quantity.key, 执行数量: 'EMoveQuantity' },
})

export const KFApplyMoveCreate = bill.create('Movelsshuju')

export const KFApplyMoveUpdate = bill.update()
