import { acceptedRequests } from '../bills/acceptance'
import { twoTabs } from '../bills/bill'
import * as by from '../bills/filters'
import { workshop } from '../bills/internal'
import { forProduction, pickingBack } from '../bills/moving'
import { scannedBill } from '../bills/scannedBill'

const controller = '/BarKFPickingBack'
const requests = acceptedRequests(controller)

/** Picked material that production gives back: scanned, from its requests, or by accepting these. */
const bill = scannedBill({
  ...pickingBack,
  controller,
  tabs: twoTabs,
  header: forProduction(workshop, 'KFPickingBack'),
})

export const KFPickingBack = bill.list({
  details: 'KFPickingBackDetails',
  filters: [...by.billOf(workshop), by.operationType('KFPickingBack'), by.wareHouse],
})
export const KFPickingBackDetails = bill.details({
  correction: 'KFPickingBackCiteCreate',
  typed: 'KFPickingBackUpdate',
})
export const KFPickingBackBarCreate = bill.scan()
export const KFPickingBackReferIngoing = bill.refer(
  requests.listed('KFPickingBackReferIngoingDetails'),
  'KFPickingBackCiteCreate',
  '1',
)
export const KFPickingBackReferIngoingDetails = requests.details()
/** Only here the server judges the codes by the kind of bill. */
export const KFPickingBackCiteCreate = bill.cite({ 1: '/IngoingCreate' }, { billCode: 'KF52' })
export const KFPickingBackUpdate = bill.update()
