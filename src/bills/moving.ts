import { carried, ifNew, ofHeader, required, type Field } from '../kit'
import { more } from './bill'
import { transferCard, workshopCard } from './cards'
import { citedNumber, project, wareHouse } from './header'
import { internalHeader, into, operationType, outOf, transfer, workshop } from './internal'
import { goods, inQuantity, isCited, outQuantity, pieces, references, stockLines } from './lines'
import { locatedIn } from './locations'

/** Bills that move goods between warehouses and production, as far as every module tells them alike. */

/** Customers' goods are moved like the firm's own, on bills that say whose they are. */
export const asEntrusted = <Bill extends { name: string }>(bill: Bill): Bill => ({
  ...bill,
  name: '受托' + bill.name,
})

/** Who fetches goods from a warehouse. */
export const collector = { dept: '领料部门', counterman: '领料员' }

/** What moves between a warehouse and production, with the operation types of `bill`. */
export const forProduction = (roles: typeof workshop, bill: string) =>
  internalHeader(roles, wareHouse, operationType(bill), ...more(project, citedNumber))

/** Nobody has applied for a new line; a stored one may have an applicant. */
const noApplicant = ifNew('', 'ApplyDeptCode', 'ApplyPersonCode', 'ProjectCode')

/** `references` name the documents that a line may cite. */
export const internalLines = (quantity: Field, references: Field[]) =>
  stockLines({
    quantity,
    pieces,
    fields: [...goods(quantity), ...noApplicant, isCited, ...references, ofHeader('InOutMainID')],
  })

/** Goods that production hands into a warehouse. */
export const deliveryIn = {
  name: '生产入库',
  status: 'DeliveryIn',
  shows: workshopCard(workshop),
  header: forProduction(workshop, 'NKDeliveryIn'),
  lines: internalLines(inQuantity, references('Ingoing')),
  checks: {
    DeptCode: required,
    CountermanCode: required,
    WareHouseCode: required,
    OperationTypeCode: required,
  },
}

/** Goods that production fetches from a warehouse. */
export const pickingOut = {
  name: '生产领料',
  status: 'PickingOut',
  shows: workshopCard(collector),
  header: forProduction(collector, 'NKPickingOut'),
  lines: internalLines(outQuantity, references('AddInOut', 'PickApprise', 'PickingApply')),
  checks: {
    DeptCode: required,
    CountermanCode: required,
    WareHouseCode: required,
    OperationTypeCode: required,
  },
}

/** Fetched goods that production gives back. */
export const pickingBack = {
  name: '生产退料',
  status: 'PickingBack',
  shows: workshopCard(workshop),
  header: forProduction(workshop, 'NKPickingBack'),
  lines: internalLines(inQuantity, references('Ingoing')),
  checks: {
    DeptCode: required,
    CountermanCode: required,
    WareHouseCode: required,
  },
}

/** Whoever moves goods thinks of both warehouses at once. */
export const bothWarehouses = {
  first: ['BillDate', 'InOutCode', 'WareHouseCode', 'AimWareHouseCode'],
} as const

/** What moves from one warehouse to another; `where` tells to which, and for what, in the order that a page sends. */
export const transferHeader = <Where extends Field[]>(...where: Where) =>
  internalHeader(transfer, outOf, ...where, ...more(citedNumber))

/** Goods that leave one warehouse for another. */
export const moveOut = {
  name: '调拨出库',
  status: 'MoveOut',
  shows: transferCard,
  header: transferHeader(into, operationType('NKMoveOut')),
  lines: internalLines(outQuantity, carried('ApplyMoveMainID', 'ApplyMoveSubID')),
  checks: {
    DeptCode: required,
    CountermanCode: required,
    WareHouseCode: required,
    AimWareHouseCode: required,
    OperationTypeCode: required,
  },
}

/** Whoever takes goods in that another warehouse has sent names the keeper, too, and may leave the kind of transfer open. */
export const arrivalChecks = {
  DeptCode: required,
  CountermanCode: required,
  PersonCode: required,
  WareHouseCode: required,
  AimWareHouseCode: required,
}

/** Goods that arrive from another warehouse, always from a transfer issue. */
export const moveIn = {
  name: '调拨入库',
  status: 'MoveIn',
  shows: transferCard,
  header: transferHeader(into, operationType('NKMoveIn')),
  ...locatedIn(into, internalLines(inQuantity, references('AddInOut'))),
  /** Whoever corrects it need not name a handler. */
  checks: {
    DeptCode: required,
    PersonCode: required,
    WareHouseCode: required,
    AimWareHouseCode: required,
    OperationTypeCode: required,
  },
}
