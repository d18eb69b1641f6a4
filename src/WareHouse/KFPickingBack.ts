/*
 * Sets up the pages for picked material that production gives back. The shared pickingBack
 * settings are completed with controller, tabs, header and incoming quantity. Requests picked on
 * the refer page reach the citing page under code 1 and load from /IngoingCreate; the create page
 * starts without any.
 */
import { carried } from '../kit'
import { more, twoTabs } from '../bills/bill'
import { productionRequests } from '../bills/documents'
import * as by from '../bills/filters'
import { citedNumber, project } from '../bills/header'
import { internalHeader, operationType, workshop } from '../bills/internal'
import { inQuantity } from '../bills/lines'
import { pickingBack } from '../bills/moving'
import { movement, wareHouseWithCompany } from './moving'

/**
 * Used in the header and again as a list filter, so a search offers the same types as the bill.
 */
const type = operationType('KFPickingBack')

/** Picked material that production gives back, by hand or from its requests. */
const bill = movement({
  ...pickingBack,
  controller: '/KFPickingBack',
  tabs: twoTabs,
  header: internalHeader(
    workshop,
    wareHouseWithCompany,
    type,
    ...more(project, citedNumber),
    ...carried('CompanyID', 'IngoingMainID', 'IngoingCode'),
  ),
  quantity: inQuantity,
})

export const KFPickingBack = bill.list({
  details: 'KFPickingBackDetails',
  filters: [...by.billOf(workshop), type, by.wareHouse],
})

export const KFPickingBackDetails = bill.details({ update: 'KFPickingBackUpdate' })

export const KFPickingBackReferIngoing = bill.refer(productionRequests, 'KFPickingBackCiteCreate', 1)

export const KFPickingBackCiteCreate = bill.takeOver({ 1: '/IngoingCreate' })

export const KFPickingBackCreate = bill.create()

export const KFPickingBackUpdate = bill.update()
