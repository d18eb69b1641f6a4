/*
 * Builds the pages for issuing material to production, either by scanning or from one of three
 * kinds of document. Each refer page hands its own code to the common cite page, which uses it to
 * pick the server action. The codes and the action keys must therefore change together.
 */
import type { Filter } from '../kit'
import { threeTabs } from '../bills/bill'
import { pickingApplications, pickingRequests, stockReceipts } from '../bills/documents'
import * as by from '../bills/filters'
import { collector, forProduction, pickingOut } from '../bills/moving'
import { scannedBill } from '../bills/scannedBill'

/** Material that production fetches from a warehouse: scanned, for a request, an application or a receipt. */
const bill = scannedBill({
  ...pickingOut,
  controller: '/BarKFPickingOut',
  tabs: threeTabs,
  billCode: 'KF51',
  header: forProduction(collector, 'KFPickingOut'),
})

export const KFPickingOut = bill.list({
  details: 'KFPickingOutDetails',
  filters: [...by.billOf(collector), by.operationType('KFPickingOut'), by.wareHouse],
})
export const KFPickingOutDetails = bill.details({
  correction: 'KFPickingOutCiteCreate',
  typed: 'KFPickingOutUpdate',
})
export const KFPickingOutBarCreate = bill.scan({ needsQuantity: true })

/** Here the dates stand before all other filters, and are sent so. */
const datesFirst = <Documents extends { filters: Filter[] }>(documents: Documents) => ({
  ...documents,
  filters: [...by.date, ...documents.filters.filter(filter => !by.date.includes(filter))],
})

/**
 * Dates are recognised by identity, not by key: a copied date filter among the documents would
 * survive and stand there twice.
 */
export const KFPickingOutReferPickingApply = bill.refer(
  datesFirst(pickingApplications),
  'KFPickingOutCiteCreate',
  '1',
)
export const KFPickingOutReferStockIn = bill.refer(datesFirst(stockReceipts), 'KFPickingOutCiteCreate', '2')
export const KFPickingOutReferPickApprise = bill.refer(
  datesFirst(pickingRequests),
  'KFPickingOutCiteCreate',
  '3',
)
/**
 * A receipt chosen under code '2', for example, is fetched through '/StockInCreate'. Corrections
 * reach this page too, as details names it.
 */
export const KFPickingOutCiteCreate = bill.cite(
  { 1: '/PickingApplyCreate', 2: '/StockInCreate', 3: '/PickAppriseCreate' },
  { needsQuantity: true },
)
export const KFPickingOutUpdate = bill.update()
