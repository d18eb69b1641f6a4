/*
 * Sets up the pages for goods that production hands into a warehouse. The shared deliveryIn
 * settings are completed with controller, tabs, header and quantity, and movement turns them into
 * the bill that the pages come from. Requests picked on the refer page reach the citing page under
 * code 1, which loads them from /IngoingCreate.
 */
import { carried } from '../kit'
import { more, threeTabs } from '../bills/bill'
import { productionRequests } from '../bills/documents'
import * as by from '../bills/filters'
import { citedNumber, project } from '../bills/header'
import { internalHeader, operationType, workshop } from '../bills/internal'
import { inQuantity, references } from '../bills/lines'
import { deliveryIn } from '../bills/moving'
import { movement, wareHouseWithCompany } from './moving'

/**
 * The same field serves the header and the list filter, so both offer the same operation types.
 */
const type = operationType('KFDeliveryIn')

/** Goods that production hands into a warehouse, by hand or from its requests. */
const bill = movement({
  ...deliveryIn,
  controller: '/KFDeliveryIn',
  tabs: threeTabs,
  header: [
    ...internalHeader(workshop, wareHouseWithCompany, type, ...more(project, citedNumber)),
    ...carried('CompanyID', 'IngoingMainID', 'IngoingCode', 'AloneShiftMainID', 'AloneShiftCode'),
  ],
  quantity: inQuantity,
  // Only some lines come from a shift of their own.
  besides: references('AloneShift').map(field => ({ ...field, ifMissing: null })),
})

export const KFDeliveryIn = bill.list({
  details: 'KFDeliveryInDetails',
  filters: [...by.billOf(workshop), type, by.wareHouse],
})

export const KFDeliveryInDetails = bill.details({ update: 'KFDeliveryInUpdate' })

export const KFDeliveryInReferIngoing = bill.refer(productionRequests, 'KFDeliveryInCiteCreate', 1)

/**
 * needsGoods is an option of the page and not of the bill, so citing, creating and updating each
 * have to ask for it.
 */
export const KFDeliveryInCiteCreate = bill.takeOver({ 1: '/IngoingCreate' }, { needsGoods: true })

export const KFDeliveryInCreate = bill.create({ needsGoods: true })

export const KFDeliveryInUpdate = bill.update({ needsGoods: true })
