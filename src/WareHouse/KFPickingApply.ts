import {
  byFirstLine,
  byToday,
  carried,
  dated,
  headerBesideLines,
  number,
  ofHeader,
  picked,
  remark,
  sameAs,
  shown,
  typed,
  unsent,
} from '../kit'
import * as by from '../bills/filters'
import {
  lineRemark,
  location,
  lotNumber,
  more,
  project,
  shelfLife,
  threeTabs,
  unit,
  wareHouse,
} from '../bills/stock'
import { stockBill } from '../bills/stockBill'
import { applicationLines } from './moving'

const line = 'PickingApplySubID'
const person = picked('Person', '经办人', 'PersonRef')
const quantity = number('Quantity', '数量', 4)

/** Whoever needs material asks a warehouse to send it. The lines know the warehouse, the header calls it so. */
const sender = { ...wareHouse, name: 'SendWareHouseName' }

const bill = stockBill({
  name: '仓库领料申请',
  controller: '/KFPickingApply',
  status: 'PickingApply',
  tabs: threeTabs,
  keys: { id: 'PickingApplyMainID', number: 'PickingApplyCode', line },
  shows: {
    日期: 'BillDate',
    仓库: sender.name,
    业务单元: 'BusinessTypeName',
    部门: 'DeptName',
    经办人: 'PersonName',
  },
  header: [
    ...carried('PickingApplyMainID'),
    shown('PickingApplyCode', '单据号'),
    dated('BillDate', '单据日期', 'never empty'),
    ...more(shown('GenerationTypeNumber', '创建方式', 'GenerationTypeName')),
    shown('CompanyID', '公司机构', 'CompanyName'),
    unit,
    by.dept,
    person,
    ...unsent(sender),
    sameAs('SendWareHouseCode', sender),
    ...more(project),
    remark('Remark', '备注'),
  ],
  lines: applicationLines(line, quantity, [
    ...carried(line, 'MatInCode', 'UnitCode', 'UnitBaseRate'),
    quantity,
    ofHeader(wareHouse.key),
    lineRemark,
    lotNumber,
    location,
    ...shelfLife,
  ]),
  checks: {
    BusinessTypeID: '请填写业务单元',
    DeptCode: '请填写部门',
    PersonCode: '请填写经办人',
    WareHouseCode: '请填写仓库',
  },
  body: headerBesideLines,
})

export const KFPickingApply = bill.list({
  details: 'KFPickingApplyDetails',
  filters: [...by.date, typed('PickingApplyCode', '单据号'), person, by.dept],
})

export const KFPickingApplyDetails = bill.details({ update: 'KFPickingApplyUpdate', codes: false })

export const KFPickingApplyCreate = bill.create('Pickinglsshuju')

export const KFPickingApplyUpdate = bill.update({ sources: { ...byToday, WareHouseCode: byFirstLine } })
