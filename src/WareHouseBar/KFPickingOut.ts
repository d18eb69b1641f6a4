import { pickingApplications, pickingRequests, stockReceipts } from '../bills/documents'
import * as by from '../bills/filters'
import { collector, forProduction, pickingOut } from '../bills/moving'
import { scannedBill } from '../bills/scannedBill'
import { threeTabs } from '../bills/stock'

/** Material that production fetches from a warehouse: scanned, for a request, an application or a receipt. */
const bill = scannedBill({
  ...pickingOut,
  controller: '/BarKFPickingOut',
  tabs: threeTabs,
  billCode: 'KF51',
  header: forProduction(collector, 'KFPickingOut'),
})
const counted = { scanned: { checks: pickingOut.lines.checks } }

export const KFPickingOut = bill.list({
  details: 'KFPickingOutDetails',
  filters: [...by.billOf(collector), by.operationType('KFPickingOut'), by.wareHouse],
})
export const KFPickingOutDetails = bill.details({ correction: 'KFPickingOutCiteCreate' })
export const KFPickingOutBarCreate = bill.scan(counted)

/** Here the dates are sent before all other filters. */
const documents = (told: Parameters<typeof bill.refer>[0]) =>
  bill.refer({ ...told, filters: [...new Set([...by.date, ...told.filters])] })

export const KFPickingOutReferPickingApply = documents(pickingApplications('KFPickingOutCiteCreate'))
export const KFPickingOutReferStockIn = documents(stockReceipts('KFPickingOutCiteCreate'))
export const KFPickingOutReferPickApprise = documents(pickingRequests('KFPickingOutCiteCreate'))
export const KFPickingOutCiteCreate = bill.cite(
  { 1: '/PickingApplyCreate', 2: '/StockInCreate', 3: '/PickAppriseCreate' },
  counted,
)
export const KFPickingOutUpdate = bill.update()
