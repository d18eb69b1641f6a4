import { transferIssues } from '../bills/documents'
import * as by from '../bills/filters'
import { internalHeader, into, operationType, outOf, transfer } from '../bills/internal'
import { arrivalChecks, bothWarehouses, moveIn } from '../bills/moving'
import { scannedBill } from '../bills/scannedBill'
import { cited, fourTabs, more } from '../bills/stock'

const type = operationType('KFMoveIn')

/** Goods that arrive from another warehouse, always from a transfer issue. */
const bill = scannedBill({
  ...moveIn,
  controller: '/BarKFMoveIn',
  tabs: fourTabs,
  billCode: 'KF42',
  header: internalHeader(transfer, outOf, into, type, ...more(cited)),
  scanned: { checks: moveIn.lines.checks },
})

export const KFMoveIn = bill.list({ details: 'KFMoveInDetails', filters: [...by.bill, by.outOf] })
export const KFMoveInDetails = bill.details({ correction: 'KFMoveInCiteCreate' })
export const KFMoveInReferMoveOut = bill.refer(transferIssues('KFMoveInCiteCreate'))
export const KFMoveInCiteCreate = bill.cite(
  { 1: '/MoveOutCreate' },
  {
    ...bothWarehouses,
    header: internalHeader(transfer, outOf, type, into, ...more(cited)),
    checks: arrivalChecks,
    withoutId: true,
  },
)
export const KFMoveInUpdate = bill.update()
