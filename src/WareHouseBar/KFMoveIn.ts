/*
 * Builds the pages for receiving a transfer. There is no scan page: a new receipt starts from a
 * transfer issue and continues on the cite page.
 */
import { fourTabs } from '../bills/bill'
import { transferIssues } from '../bills/documents'
import * as by from '../bills/filters'
import { arrivalChecks, bothWarehouses, moveIn, transferHeader } from '../bills/moving'
import { scannedBill } from '../bills/scannedBill'

const type = by.operationType('KFMoveIn')

/** Goods that arrive from another warehouse, always from a transfer issue. */
const bill = scannedBill({
  ...moveIn,
  controller: '/BarKFMoveIn',
  tabs: fourTabs,
  billCode: 'KF42',
  header: transferHeader(type, by.into),
})

export const KFMoveIn = bill.list({ details: 'KFMoveInDetails', filters: [...by.bill, by.outOf] })
export const KFMoveInDetails = bill.details({ correction: 'KFMoveInCiteCreate', typed: 'KFMoveInUpdate' })
/**
 * Code '1' selects '/MoveOutCreate' among the actions of the cite page.
 */
export const KFMoveInReferMoveOut = bill.refer(transferIssues, 'KFMoveInCiteCreate', '1')
export const KFMoveInCiteCreate = bill.cite(
  { 1: '/MoveOutCreate' },
  {
    ...bothWarehouses,
    checks: arrivalChecks,
    needsQuantity: true,
    withoutId: true,
  },
)
/**
 * The typed form puts the receiving warehouse before the operation type, the reverse of the shared
 * header.
 */
export const KFMoveInUpdate = bill.update({ header: transferHeader(by.into, type) })
