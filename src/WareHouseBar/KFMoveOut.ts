import { fourTabs } from '../bills/bill'
import { transferApplications } from '../bills/documents'
import * as by from '../bills/filters'
import { arrivalChecks, bothWarehouses, moveOut, transferHeader } from '../bills/moving'
import { scannedBill } from '../bills/scannedBill'

const type = by.operationType('KFMoveOut')

/** Goods that leave one warehouse for another, whatever is scanned or as somebody has applied for. */
const bill = scannedBill({
  ...moveOut,
  controller: '/BarKFMoveOut',
  tabs: fourTabs,
  billCode: 'KF41',
  header: transferHeader(type, by.into),
})
const scanned = { ...bothWarehouses, needsQuantity: true } as const

export const KFMoveOut = bill.list({ details: 'KFMoveOutDetails', filters: [...by.bill, by.outOf, by.into] })
export const KFMoveOutDetails = bill.details({ correction: 'KFMoveOutCiteCreate', typed: 'KFMoveOutUpdate' })
/** Checked like an arrival on purpose: it needs a keeper, and may leave the kind of transfer open. */
export const KFMoveOutBarCreate = bill.scan({ ...scanned, checks: arrivalChecks })
export const KFMoveOutReferApplyMove = bill.refer(transferApplications, 'KFMoveOutCiteCreate', '1')
export const KFMoveOutCiteCreate = bill.cite({ 1: '/ApplyMoveCreate' }, scanned)
export const KFMoveOutUpdate = bill.update({ header: transferHeader(by.into, type) })
