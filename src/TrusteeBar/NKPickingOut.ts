/*
 * Derives the pages for fetched goods from one scannedBill, with a typed correction built
 * separately. Goods are scanned directly, or cited from requests and applications through two
 * reference pages that share one citing page. Direct scanning replaces the path, header and checks
 * of the bill with its own, while citing keeps them.
 */
import { more, threeTabs } from '../bills/bill'
import { pickingApplications, pickingRequests } from '../bills/documents'
import { notedNumber, project, wareHouse } from '../bills/header'
import { internalHeader, operationType } from '../bills/internal'
import { asEntrusted, collector, pickingOut } from '../bills/moving'
import { scannedBill } from '../bills/scannedBill'
import { correction } from '../bills/stockBill'
import { ofCustomer, ownProject, productionFilters, productionHeader, whose } from './moving'

/**
 * Used by the bill and by the typed correction; direct scanning saves to another path.
 */
const controller = '/BarNKPickingOut'

/** Entrusted goods that production fetches from a warehouse. */
const bill = scannedBill({
  ...ofCustomer(pickingOut),
  tabs: threeTabs,
  controller,
  billCode: 'NK51',
  header: productionHeader(collector, 'NK51'),
  checks: { ...pickingOut.checks, ...whose },
})

export const NKPickingOut = bill.list({
  details: 'NKPickingOutDetails',
  filters: productionFilters(collector),
})
/**
 * Bills can be corrected on the citing page, or on the update page if typed.
 */
export const NKPickingOutDetails = bill.details({
  correction: 'NKPickingOutCiteCreate',
  typed: 'NKPickingOutUpdate',
})

/** Whatever is scanned may be anybody's. */
export const NKPickingOutBarCreate = bill.scan({
  // Such bills are saved where receipts are; what has been scanned tells them apart.
  path: '/BarNKStockIn/Insert',
  withoutId: true,
  header: internalHeader(collector, wareHouse, operationType('NKPickingOut'), ...more(project, notedNumber)),
  checks: pickingOut.checks,
  needsQuantity: true,
})

/**
 * Code '3' selects /PickAppriseCreate and the '1' of the next page /PickingApplyCreate. Both pages
 * open the same citing page, so the code is all that tells their documents apart.
 */
export const NKPickingOutReferPickApprise = bill.refer(pickingRequests, 'NKPickingOutCiteCreate', '3')
export const NKPickingOutReferPickingApply = bill.refer(pickingApplications, 'NKPickingOutCiteCreate', '1')
export const NKPickingOutCiteCreate = bill.cite(
  { 1: '/PickingApplyCreate', 2: '/StockInCreate', 3: '/PickAppriseCreate' },
  ownProject,
)
/**
 * Starts again from pickingOut, so the customer checks added to the scanned bill do not carry over
 * from it.
 */
export const NKPickingOutUpdate = correction({ ...asEntrusted(pickingOut), controller })
