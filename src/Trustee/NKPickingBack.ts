import * as by from '../bills/filters'
import {
  internalHeader,
  newInternalLines,
  operationType,
  storedInternalLines,
  workshop,
  workshopCard,
} from '../bills/internal'
import { cited, inQuantity, more, project, references, twoTabs, wareHouse } from '../bills/stock'
import { stockBill } from '../bills/stockBill'
import { productionRequests } from './requests'

const type = operationType('NKPickingBack')
const headerFor = (roles: typeof workshop) => internalHeader(roles, wareHouse, type, ...more(project, cited))

/** Picked goods that production gives back, by hand or from its requests. */
const bill = stockBill({
  name: '生产退料',
  controller: '/NKPickingBack',
  status: 'PickingBack',
  tabs: twoTabs,
  shows: workshopCard,
  header: headerFor(workshop),
  lines: storedInternalLines(inQuantity, references('Ingoing')),
  checks: {
    DeptCode: '请填写生产车间',
    CountermanCode: '请填写经办人',
    WareHouseCode: '请填写仓库',
  },
})

export const NKPickingBack = bill.list({
  details: 'NKPickingBackDetails',
  filters: [...by.date, by.number, by.person, by.dept, type, by.wareHouse],
})

export const NKPickingBackDetails = bill.details({ update: 'NKPickingBackUpdate' })

export const NKPickingBackReferIngoing = bill.refer(productionRequests('NKPickingBackCiteCreate'))

export const NKPickingBackCiteCreate = bill.cite(
  { 1: '/IngoingCreate' },
  {
    header: headerFor({ ...workshop, dept: '部门' }),
    checks: { DeptCode: '请填写部门', WareHouseCode: '请填写仓库' },
  },
)

export const NKPickingBackCreate = bill.create('PickingBacklsshuju', {
  lines: newInternalLines(inQuantity, references('Ingoing')),
})

export const NKPickingBackUpdate = bill.update()
