/*
 * Builds the pages for moved-in goods from one stockBill definition, so they share its controller
 * and tabs. The pages find each other by name: the list opens the details page, details the update
 * page, and the reference page the citing one.
 */
import { fourTabs, more } from '../bills/bill'
import { transferIssues } from '../bills/documents'
import * as by from '../bills/filters'
import { citedNumber } from '../bills/header'
import { internalHeader, into, operationType, outOf, transfer } from '../bills/internal'
import { asEntrusted, arrivalChecks, bothWarehouses, moveIn } from '../bills/moving'
import { stockBill } from '../bills/stockBill'

/** Entrusted goods that arrive from another warehouse. */
const bill = stockBill({ ...asEntrusted(moveIn), controller: '/NKMoveIn', tabs: fourTabs })

export const NKMoveIn = bill.list({
  details: 'NKMoveInDetails',
  filters: [...by.bill, by.outOf],
})

export const NKMoveInDetails = bill.details({ update: 'NKMoveInUpdate' })

/**
 * The '1' is the key under which the citing page below maps to /MoveOutCreate, so both change
 * together.
 */
export const NKMoveInReferMoveOut = bill.refer(transferIssues, 'NKMoveInCiteCreate', '1')

export const NKMoveInCiteCreate = bill.cite(
  { 1: '/MoveOutCreate' },
  {
    ...bothWarehouses,
    header: internalHeader(transfer, outOf, operationType('NKMoveIn'), into, ...more(citedNumber)),
    checks: arrivalChecks,
  },
)

export const NKMoveInUpdate = bill.update()
