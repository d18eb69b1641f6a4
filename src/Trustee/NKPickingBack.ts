import { required } from '../kit'
import * as by from '../bills/filters'
import { productionRequests } from '../bills/documents'
import { internalHeader, operationType, workshop } from '../bills/internal'
import { asEntrusted, pickingBack } from '../bills/moving'
import { cited, more, project, twoTabs, wareHouse } from '../bills/stock'
import { stockBill } from '../bills/stockBill'

const type = operationType('NKPickingBack')

/** Entrusted goods that production gives back, by hand or from its requests. */
const bill = stockBill({ ...asEntrusted(pickingBack), controller: '/NKPickingBack', tabs: twoTabs })

export const NKPickingBack = bill.list({
  details: 'NKPickingBackDetails',
  filters: [...by.billOf(workshop), type, by.wareHouse],
})

export const NKPickingBackDetails = bill.details({ update: 'NKPickingBackUpdate' })

export const NKPickingBackReferIngoing = bill.refer(productionRequests, 'NKPickingBackCiteCreate', '1')

export const NKPickingBackCiteCreate = bill.cite(
  { 1: '/IngoingCreate' },
  {
    header: internalHeader({ ...workshop, dept: '部门' }, wareHouse, type, ...more(project, cited)),
    checks: { DeptCode: required, WareHouseCode: required },
  },
)

export const NKPickingBackCreate = bill.create('PickingBacklsshuju')

export const NKPickingBackUpdate = bill.update()
