/*
 * Defines the bills that move the firm's own stock between warehouses and to and from production.
 * An approved request feeds an issue, and the issue feeds the arrival, linked through `cites` and
 * `arriving`. Shared bases carry the company and the direction of the quantity, and the two kinds
 * of request stand apart with keys of their own. Some fields are worked out from the warehouse
 * instead of being asked for.
 */
import type { BillKind, Module } from '../../firm.ts'
import {
  arriving,
  cite,
  elsewhere,
  fourStates,
  goods,
  internal,
  office,
  stockBill,
  threeStates,
  twoStates,
} from '../../bills/shapes.ts'
import { itemOf, named } from '../../masters.ts'
import { rounded } from '../../packages.ts'
import { stockOnHand } from '../../stock.ts'

export const menu: Module['menu'] = {
  调拨: {
    调拨申请单: 'KFApplyMove',
    新建调拨申请: 'KFApplyMoveCreate',
    调拨出库单: 'KFMoveOut',
    选择申请单出库: 'KFMoveOutReferApplyMove',
    新建调拨出库: 'KFMoveOutCreate',
    调拨入库单: 'KFMoveIn',
    选择出库单入库: 'KFMoveInReferMoveOut',
  },
  生产领料: {
    仓库领料申请: 'KFPickingApply',
    新建仓库领料申请: 'KFPickingApplyCreate',
    生产领料单: 'KFPickingOut',
    选择专用申请领料: 'KFPickingOutReferPrivate',
    选择公用申请领料: 'KFPickingOutReferPublic',
    选择仓库领料申请: 'KFPickingOutReferApply',
    选择入库单领料: 'KFPickingOutReferStockIn',
    新建生产领料: 'KFPickingOutCreate',
    生产退料单: 'KFPickingBack',
    选择申请单退料: 'KFPickingBackReferIngoing',
    新建生产退料: 'KFPickingBackCreate',
  },
  生产入库: {
    生产入库单: 'KFDeliveryIn',
    选择申请单入库: 'KFDeliveryInReferIngoing',
    新建生产入库: 'KFDeliveryInCreate',
  },
  查询: { 仓库库存查询: 'KFInventory' },
}

/**
 * Bills point at these codes through `operations`; KFMoveOut, for one, names KF41. Each text is a
 * list of names separated by spaces, so a name can't contain one.
 */
export const operations: Module['operations'] = {
  KF41: '仓间调出 借出调出',
  KF42: '仓间调入 借出收回',
  KF51: '生产领料 补料 返工领料',
  KF52: '余料退回 不良退料',
  KF53: '完工入库 返工入库 试制入库',
}

/** Each bill belongs to the company of its warehouse. */
const moving = {
  ...stockBill,
  ...internal,
  header: internal.header + ' OperationTypeCode CompanyID',
  required: internal.required + ' CompanyID',
}
/**
 * Base for goods that come in, which includes what production hands back. Both CompanyID and the
 * internal fields are required here.
 */
const inward = { ...moving, tables: goods('InOutSubID', 'InQuantity') }
const outward = { ...moving, tables: goods('InOutSubID', 'OutQuantity') }
/**
 * Spread after `inward` or `outward` so that its longer header wins. `elsewhere` is shared with
 * the transfer request, so a request and the bills that follow it are put through the same step.
 */
const transfer = {
  states: fourStates,
  header: moving.header + ' AimWareHouseCode',
  agree: elsewhere,
}

/**
 * Gives undefined when no warehouse has the code, instead of failing. A warehouse that is found
 * must have `more`, since just the lookup itself is guarded.
 */
const companyOf = (warehouse: unknown) => itemOf('WareHouseCode', warehouse)?.more.CompanyID

/** What moves between the warehouses, and between them and production. */
export const bills: Record<string, BillKind> = {
  KFApplyMove: {
    title: '调拨申请单',
    prefix: 'DBS',
    id: 'ApplyMoveMainID',
    number: 'ApplyMoveCode',
    closeId: 'RequisiteSubID',
    status: 'ApplyMove',
    states: fourStates,
    header: 'DeptCode PersonCode WareHouseCode AimWareHouseCode Remark',
    required: 'DeptCode PersonCode WareHouseCode AimWareHouseCode',
    // The header has no CompanyID, so it is derived from the warehouse the goods leave, not from
    // the one they are bound for.
    worksOut: ({ WareHouseCode }) => ({ CompanyID: companyOf(WareHouseCode) }),
    agree: elsewhere,
    tables: goods('ApplyMoveSubID', 'ApplyQuantity', {
      // `done` is the share already carried out. With ApplyQuantity 80 and `done` 0.5, 40 has been
      // moved out and 0 has arrived; at 1 both are 80. Arrival is thus all or nothing, while the
      // outgoing amount grows step by step.
      worksOut: ({ ApplyQuantity }, done) => ({
        EMoveQuantity: rounded(Number(ApplyQuantity) * done),
        EMoveInQuantity: done < 1 ? 0 : ApplyQuantity,
      }),
    }),
  },
  KFMoveOut: {
    ...outward,
    ...transfer,
    title: '调拨出库单',
    prefix: 'KDC',
    status: 'MoveOut',
    operations: 'KF41',
    cites: [cite('ApplyMove', 'KFApplyMove', 'ApplyMove')],
  },
  KFMoveIn: {
    ...inward,
    ...transfer,
    title: '调拨入库单',
    prefix: 'KDR',
    status: 'MoveIn',
    operations: 'KF42',
    ...arriving('KFMoveOut'),
  },

  KFPickingApply: {
    title: '仓库领料申请',
    prefix: 'CLL',
    id: 'PickingApplyMainID',
    number: 'PickingApplyCode',
    closeId: 'RequisiteSubID',
    status: 'PickingApply',
    states: threeStates,
    header: `${office} SendWareHouseCode`,
    required: 'BusinessTypeID CompanyID DeptCode PersonCode SendWareHouseCode',
    // Whoever cites it gets the goods from there.
    worksOut: ({ SendWareHouseCode }) => named({ WareHouseCode: SendWareHouseCode }),
    tables: goods('PickingApplySubID', 'Quantity', { required: 'WareHouseCode' }),
    // The header decides: whatever warehouse a line had is overwritten with the sending one. The
    // lines require WareHouseCode, and this fills it in, so the two can't disagree within a
    // request.
    agree: ({ header, tables }) =>
      tables.SubTable!.forEach(line => (line.WareHouseCode = header.SendWareHouseCode)),
  },
  KFPickingOut: {
    ...outward,
    title: '生产领料单',
    prefix: 'KCL',
    status: 'PickingOut',
    operations: 'KF51',
    cites: [
      { ...cite('Private', 'SCPickApprise', 'PickApprise'), flagged: 'IsPrivate' },
      { ...cite('Public', 'SCPickApprise', 'PickApprise'), flagged: 'IsPublic' },
      cite('Apply', 'KFPickingApply', 'PickingApply'),
      cite('StockIn', 'KFStockIn', 'AddInOut'),
    ],
  },
  KFPickingBack: {
    ...inward,
    title: '生产退料单',
    prefix: 'KCT',
    status: 'PickingBack',
    states: twoStates,
    operations: 'KF52',
    cites: [cite('Ingoing', 'SCDeliveryOut', 'Ingoing')],
  },
  KFDeliveryIn: {
    ...inward,
    title: '生产入库单',
    prefix: 'KCR',
    status: 'DeliveryIn',
    operations: 'KF53',
    cites: [cite('Ingoing', 'SCDeliveryOut', 'Ingoing')],
  },
}

/**
 * The same handler answers for the entrusted stock in the trustee modules, so a change to it shows
 * in all of these lists.
 */
export const calls: Module['calls'] = { '/KFInventory/getList': stockOnHand }
