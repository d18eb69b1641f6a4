/*
 * Derives the pages for fetched goods from one stockBill definition. Two reference pages, one for
 * requests and one for applications, lead to the same citing page, and the code each passes tells
 * that page which kind of document it was given.
 */
import { threeTabs } from '../bills/bill'
import { pickingApplications, pickingRequests } from '../bills/documents'
import * as by from '../bills/filters'
import { operationType } from '../bills/internal'
import { asEntrusted, collector, pickingOut } from '../bills/moving'
import { stockBill } from '../bills/stockBill'

/** Entrusted goods that production fetches from a warehouse. */
const bill = stockBill({ ...asEntrusted(pickingOut), controller: '/NKPickingOut', tabs: threeTabs })

export const NKPickingOut = bill.list({
  details: 'NKPickingOutDetails',
  filters: [...by.billOf(collector), operationType('NKPickingOut'), by.wareHouse],
})

export const NKPickingOutDetails = bill.details({ update: 'NKPickingOutUpdate' })

/**
 * Code '3' leads to /PickAppriseCreate below, while the applications pass '1' for
 * /PickingApplyCreate. Swapping them would send a document to the wrong path.
 */
export const NKPickingOutReferPickApprise = bill.refer(pickingRequests, 'NKPickingOutCiteCreate', '3')

export const NKPickingOutReferPickingApply = bill.refer(pickingApplications, 'NKPickingOutCiteCreate', '1')

export const NKPickingOutCiteCreate = bill.cite({
  1: '/PickingApplyCreate',
  2: '/StockInCreate',
  3: '/PickAppriseCreate',
})

export const NKPickingOutUpdate = bill.update()
