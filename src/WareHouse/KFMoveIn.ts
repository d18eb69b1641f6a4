/*
 * Sets up the pages for goods that arrive from another warehouse. A transfer issue picked on the
 * refer page comes to the citing page under code 1 and is loaded from /MoveOutCreate.
 */
import { fourTabs } from '../bills/bill'
import { transferIssues } from '../bills/documents'
import * as by from '../bills/filters'
import { into, operationType } from '../bills/internal'
import { inQuantity } from '../bills/lines'
import { arrivalChecks, bothWarehouses, moveIn } from '../bills/moving'
import { headerWithCompany, movement } from './moving'

const type = operationType('KFMoveIn')

/** Goods that arrive from another warehouse, always from transfer issues. */
const bill = movement({
  ...moveIn,
  controller: '/KFMoveIn',
  tabs: fourTabs,
  header: headerWithCompany(into, type),
  quantity: inQuantity,
})

export const KFMoveIn = bill.list({
  details: 'KFMoveInDetails',
  filters: [...by.bill, by.outOf],
})

export const KFMoveInDetails = bill.details({ update: 'KFMoveInUpdate' })

export const KFMoveInReferMoveOut = bill.refer(transferIssues, 'KFMoveInCiteCreate', 1)

/**
 * The header here puts the type before the target warehouse, the reverse of the stored bill. When
 * lines come from W1 and W3, the source warehouse is left empty for somebody to choose.
 */
export const KFMoveInCiteCreate = bill.takeOver(
  { 1: '/MoveOutCreate' },
  {
    ...bothWarehouses,
    header: headerWithCompany(type, into),
    checks: arrivalChecks,
    placed: true,
  },
)

export const KFMoveInUpdate = bill.update()
