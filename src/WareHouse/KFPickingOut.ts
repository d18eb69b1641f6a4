/*
 * Sets up the pages for material that production fetches from a warehouse. Four refer pages lead
 * to one citing page, and the code that each passes decides which path loads the document. Citing
 * and creating share a header whose fields are ordered differently from that of a stored bill.
 */
import { carried, sentBefore } from '../kit'
import { more, threeTabs } from '../bills/bill'
import { pickingApplications, pickingRequests, stockReceipts } from '../bills/documents'
import * as by from '../bills/filters'
import { citedNumber, project } from '../bills/header'
import { internalHeader, operationType } from '../bills/internal'
import { outQuantity } from '../bills/lines'
import { collector, pickingOut } from '../bills/moving'
import { movement, wareHouseWithCompany } from './moving'

const type = operationType('KFPickingOut')
/**
 * Kept apart from the other fields because their place differs: a new bill has them inside
 * internalHeader, a stored one after it.
 */
const numbers = carried('AddInOutCode', 'PickingApplyCode', 'PickAppriseCode')

/**
 * Comes before InOutCode on a new bill and last on a stored one.
 */
const company = carried('CompanyID')
const fields = [wareHouseWithCompany, type, ...more(project, citedNumber)]

/** A new bill tells the same as a stored one, in another order. */
const newHeader = sentBefore('InOutCode', company, internalHeader(collector, ...fields, ...numbers))

/** Material that production fetches from a warehouse, by hand or for a request, an application or a receipt. */
const bill = movement({
  ...pickingOut,
  controller: '/KFPickingOut',
  tabs: threeTabs,
  header: [...internalHeader(collector, ...fields), ...numbers, ...company],
  quantity: outQuantity,
})

export const KFPickingOut = bill.list({
  details: 'KFPickingOutDetails',
  filters: [...by.billOf(collector), type, by.wareHouse],
})

export const KFPickingOutDetails = bill.details({ update: 'KFPickingOutUpdate' })

export const KFPickingOutReferPrivate = bill.refer(
  { ...pickingRequests, title: '选择专用领料申请单', action: '/ReferPrivate' },
  'KFPickingOutCiteCreate',
  1,
)

/**
 * Same documents as the private requests, but with another title and action, and code 2 instead of
 * 1.
 */
export const KFPickingOutReferPublic = bill.refer(
  { ...pickingRequests, title: '选择公用领料申请单', action: '/ReferPublic' },
  'KFPickingOutCiteCreate',
  2,
)

export const KFPickingOutReferApply = bill.refer(
  { ...pickingApplications, action: '/ReferApply' },
  'KFPickingOutCiteCreate',
  3,
)

export const KFPickingOutReferStockIn = bill.refer(stockReceipts, 'KFPickingOutCiteCreate', 4)

/**
 * The keys must agree with the codes of the refer pages above. If the lines name W1 and W2, the
 * header's warehouse is cleared until somebody chooses.
 */
export const KFPickingOutCiteCreate = bill.takeOver(
  { 1: '/PrivateCreate', 2: '/PublicCreate', 3: '/ApplyCreate', 4: '/StockInCreate' },
  { header: newHeader, placed: true },
)

export const KFPickingOutCreate = bill.create({ header: newHeader, needsGoods: true })

export const KFPickingOutUpdate = bill.update()
