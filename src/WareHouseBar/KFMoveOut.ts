import { transferApplications } from '../bills/documents'
import * as by from '../bills/filters'
import { internalHeader, into, operationType, outOf, transfer } from '../bills/internal'
import { arrivalChecks, bothWarehouses, moveOut } from '../bills/moving'
import { scannedBill } from '../bills/scannedBill'
import { cited, fourTabs, more } from '../bills/stock'

const type = operationType('KFMoveOut')

/** Goods that leave one warehouse for another, whatever is scanned or as somebody has applied for. */
const bill = scannedBill({
  ...moveOut,
  controller: '/BarKFMoveOut',
  tabs: fourTabs,
  billCode: 'KF41',
  header: internalHeader(transfer, outOf, type, into, ...more(cited)),
  scanned: { checks: moveOut.lines.checks },
})

export const KFMoveOut = bill.list({ details: 'KFMoveOutDetails', filters: [...by.bill, by.outOf, by.into] })
export const KFMoveOutDetails = bill.details({ correction: 'KFMoveOutCiteCreate' })
export const KFMoveOutBarCreate = bill.scan({ ...bothWarehouses, checks: arrivalChecks })
export const KFMoveOutReferApplyMove = bill.refer(transferApplications('KFMoveOutCiteCreate'))
export const KFMoveOutCiteCreate = bill.cite({ 1: '/ApplyMoveCreate' }, bothWarehouses)
export const KFMoveOutUpdate = bill.update({
  header: internalHeader(transfer, outOf, into, type, ...more(cited)),
})
