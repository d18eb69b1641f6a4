/*
 * Sets up scanned receipts from production and the pages around them. The refer page offers
 * accepted requests, and a chosen one goes on to the cite page, which also serves corrections.
 */
import { acceptedRequests } from '../bills/acceptance'
import { threeTabs } from '../bills/bill'
import * as by from '../bills/filters'
import { workshop } from '../bills/internal'
import { deliveryIn, forProduction } from '../bills/moving'
import { scannedBill } from '../bills/scannedBill'

const controller = '/BarKFDeliveryIn'
/**
 * Built on the same controller as the bill, so the requests and the receipts made from them share
 * one address.
 */
const requests = acceptedRequests(controller)

/** Goods that production hands in: scanned, from its requests, or by accepting these. */
const bill = scannedBill({
  ...deliveryIn,
  controller,
  tabs: threeTabs,
  billCode: 'KF53',
  header: forProduction(workshop, 'KFDeliveryIn'),
})
/**
 * Shared by scan and cite, so both demand goods and a quantity; the typed update demands goods
 * alone.
 */
const somethingScanned = { needsGoods: true, needsQuantity: true } as const

export const KFDeliveryIn = bill.list({
  details: 'KFDeliveryInDetails',
  filters: [...by.billOf(workshop), by.operationType('KFDeliveryIn'), by.wareHouse],
})
export const KFDeliveryInDetails = bill.details({
  correction: 'KFDeliveryInCiteCreate',
  typed: 'KFDeliveryInUpdate',
})
export const KFDeliveryInBarCreate = bill.scan(somethingScanned)
/**
 * The '1' must stay a key of the actions in the cite page, where it picks '/IngoingCreate'.
 */
export const KFDeliveryInReferIngoing = bill.refer(
  requests.listed('KFDeliveryInReferIngoingDetails'),
  'KFDeliveryInCiteCreate',
  '1',
)
export const KFDeliveryInReferIngoingDetails = requests.details()
export const KFDeliveryInCiteCreate = bill.cite({ 1: '/IngoingCreate' }, somethingScanned)
export const KFDeliveryInUpdate = bill.update({ needsGoods: true })
