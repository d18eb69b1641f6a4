/*
 * Sets up the pages for goods that leave one warehouse for another. Applications picked on the
 * refer page come to the citing page under code 1; a bill can also be created without one. The
 * list filters by both warehouses.
 */
import { fourTabs } from '../bills/bill'
import { transferApplications } from '../bills/documents'
import * as by from '../bills/filters'
import { into, operationType } from '../bills/internal'
import { outQuantity } from '../bills/lines'
import { bothWarehouses, moveOut } from '../bills/moving'
import { headerWithCompany, movement } from './moving'

const type = operationType('KFMoveOut')

/** Goods that leave one warehouse for another, by hand or as somebody has applied for. */
const bill = movement({
  ...moveOut,
  controller: '/KFMoveOut',
  tabs: fourTabs,
  header: headerWithCompany(into, type),
  quantity: outQuantity,
})

export const KFMoveOut = bill.list({
  details: 'KFMoveOutDetails',
  filters: [...by.bill, by.outOf, by.into],
})

export const KFMoveOutDetails = bill.details({ update: 'KFMoveOutUpdate' })

export const KFMoveOutReferApplyMove = bill.refer(transferApplications, 'KFMoveOutCiteCreate', 1)

/**
 * Replaces the header of the bill because the citing page wants the type ahead of the target
 * warehouse.
 */
export const KFMoveOutCiteCreate = bill.takeOver(
  { 1: '/ApplyMoveCreate' },
  { ...bothWarehouses, header: headerWithCompany(type, into), placed: true },
)

export const KFMoveOutCreate = bill.create()

/**
 * A stored line keeps its net weight until its quantity changes; then the weight follows the
 * quantity.
 */
export const KFMoveOutUpdate = bill.update()
