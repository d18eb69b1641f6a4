/*
 * Builds the pages of a scanned bill and those of the requests it can cite, on one controller. The
 * bill mixes two definitions: it is a picking return, but its card, header and checks are those of
 * fetching goods.
 */
import { acceptedRequests } from '../bills/acceptance'
import { asEntrusted, collector, pickingBack, pickingOut } from '../bills/moving'
import { scannedBill } from '../bills/scannedBill'
import { correction } from '../bills/stockBill'
import { ofCustomer, ownProject, productionFilters, productionHeader, whose } from './moving'

const controller = '/BarNKPickingBack'
const requests = acceptedRequests(controller)

/** Entrusted goods that production gives back, by whoever had fetched them. */
const bill = scannedBill({
  ...ofCustomer({ ...pickingBack, shows: pickingOut.shows }),
  controller,
  billCode: 'NK52',
  header: productionHeader(collector, 'NK52'),
  checks: { ...pickingOut.checks, ...whose },
})

export const NKPickingBack = bill.list({
  details: 'NKPickingBackDetails',
  filters: productionFilters(collector),
})
/**
 * The citing page corrects scanned bills, the update page typed ones.
 */
export const NKPickingBackDetails = bill.details({
  correction: 'NKPickingBackCiteCreate',
  typed: 'NKPickingBackUpdate',
})
export const NKPickingBackBarCreate = bill.scan()
export const NKPickingBackReferIngoing = bill.refer(
  requests.listed('NKPickingBackReferIngoingDetails'),
  'NKPickingBackCiteCreate',
  '1',
)
export const NKPickingBackReferIngoingDetails = requests.details()
export const NKPickingBackCiteCreate = bill.cite({ 1: '/IngoingCreate' }, ownProject)
/**
 * Uses pickingBack unchanged; the card and checks borrowed from pickingOut apply to the scanned
 * bill only.
 */
export const NKPickingBackUpdate = correction({ ...asEntrusted(pickingBack), controller })
