/*
 * Derives the pages for arriving goods from one scannedBill, and adds a typed correction built
 * separately on the same controller. Goods come in through the reference page, which passes
 * transfer issues to the citing page.
 */
import { transferIssues } from '../bills/documents'
import { asEntrusted, bothWarehouses, moveIn } from '../bills/moving'
import { scannedBill } from '../bills/scannedBill'
import { correction } from '../bills/stockBill'
import { entrustedTransferHeader, ofCustomer, transferChecks, transferFilters } from './moving'

const controller = '/BarNKMoveIn'

/** Entrusted goods that arrive from another warehouse, always from a transfer issue. */
const bill = scannedBill({
  ...ofCustomer(moveIn),
  controller,
  billCode: 'NK42',
  header: entrustedTransferHeader('NK42'),
  checks: transferChecks,
})

export const NKMoveIn = bill.list({ details: 'NKMoveInDetails', filters: transferFilters })
/**
 * The citing page doubles as the correction page; NKMoveInUpdate serves for typed bills.
 */
export const NKMoveInDetails = bill.details({ correction: 'NKMoveInCiteCreate', typed: 'NKMoveInUpdate' })
/**
 * Code '1' stands for /MoveOutCreate in the map below.
 */
export const NKMoveInReferMoveOut = bill.refer(transferIssues, 'NKMoveInCiteCreate', '1')
export const NKMoveInCiteCreate = bill.cite({ 1: '/MoveOutCreate' }, bothWarehouses)
export const NKMoveInUpdate = correction({
  ...asEntrusted(moveIn),
  controller,
})
