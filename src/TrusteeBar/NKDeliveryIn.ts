/*
 * Builds two sets of pages on one controller: those of the scanned bill, and those that list and
 * detail the requests of production. A chosen request goes on to the citing page.
 */
import { acceptedRequests } from '../bills/acceptance'
import { workshop } from '../bills/internal'
import { asEntrusted, deliveryIn } from '../bills/moving'
import { scannedBill } from '../bills/scannedBill'
import { correction } from '../bills/stockBill'
import { ofCustomer, ownProject, productionFilters, productionHeader, whose } from './moving'

const controller = '/BarNKDeliveryIn'
const requests = acceptedRequests(controller)

/** Entrusted goods that production hands in: scanned, from its requests, or by accepting these. */
const bill = scannedBill({
  ...ofCustomer(deliveryIn),
  controller,
  billCode: 'NK53',
  header: productionHeader(workshop, 'NK53'),
  checks: { ...deliveryIn.checks, ...whose },
})

export const NKDeliveryIn = bill.list({
  details: 'NKDeliveryInDetails',
  filters: productionFilters(workshop),
})
/**
 * Two pages can correct a bill: the citing page, and the update page for what was typed.
 */
export const NKDeliveryInDetails = bill.details({
  correction: 'NKDeliveryInCiteCreate',
  typed: 'NKDeliveryInUpdate',
})
export const NKDeliveryInBarCreate = bill.scan()
export const NKDeliveryInReferIngoing = bill.refer(
  requests.listed('NKDeliveryInReferIngoingDetails'),
  'NKDeliveryInCiteCreate',
  '1',
)
export const NKDeliveryInReferIngoingDetails = requests.details()
export const NKDeliveryInCiteCreate = bill.cite({ 1: '/IngoingCreate' }, ownProject)
/**
 * Built apart from the scanned bill, without its header or its additional checks, so it needs the
 * controller again.
 */
export const NKDeliveryInUpdate = correction({ ...asEntrusted(deliveryIn), controller }, { needsGoods: true })
