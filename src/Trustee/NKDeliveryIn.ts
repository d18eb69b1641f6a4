/*
 * Builds the pages for entrusted goods handed in from production on one stockBill, so that they
 * share controller, tabs and header. A bill is begun either with create or from a request, by way
 * of the refer page and then cite.
 */
import { more, threeTabs } from '../bills/bill'
import { productionRequests } from '../bills/documents'
import * as by from '../bills/filters'
import { notedNumber, project, wareHouse } from '../bills/header'
import { internalHeader, operationType, workshop } from '../bills/internal'
import { asEntrusted, deliveryIn } from '../bills/moving'
import { stockBill } from '../bills/stockBill'

/**
 * One field serves both the header and the list's filters.
 */
const type = operationType('NKDeliveryIn')

/** Entrusted goods that production hands in, by hand or from its requests. */
const bill = stockBill({
  ...asEntrusted(deliveryIn),
  controller: '/NKDeliveryIn',
  tabs: threeTabs,
  header: internalHeader(workshop, wareHouse, type, ...more(project, notedNumber)),
})

export const NKDeliveryIn = bill.list({
  details: 'NKDeliveryInDetails',
  filters: [...by.billOf(workshop), type, by.wareHouse],
})

export const NKDeliveryInDetails = bill.details({ update: 'NKDeliveryInUpdate' })

/**
 * The '1' is the key under which cite below holds /IngoingCreate; change both together.
 */
export const NKDeliveryInReferIngoing = bill.refer(productionRequests, 'NKDeliveryInCiteCreate', '1')

export const NKDeliveryInCiteCreate = bill.cite({ 1: '/IngoingCreate' })

export const NKDeliveryInCreate = bill.create({ needsGoods: true })

export const NKDeliveryInUpdate = bill.update({ needsGoods: true })
