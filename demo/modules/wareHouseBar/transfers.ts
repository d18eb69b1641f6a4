/*
 * Adapts the warehouse's transfers and applications to scanning and adds the stock query.
 * Applications come first: BarKFMoveOut cites BarKFApplyMove, and BarKFMoveIn in turn arrives from
 * BarKFMoveOut, so these keys tie the steps together.
 */
import type { BillKind, Module } from '../../firm.ts'
import { arriving, cite, internal } from '../../bills/shapes.ts'
import { stockOnHand } from '../../stock.ts'
import { wareHouse } from '../wareHouse.ts'

export const menu: Module['menu'] = {
  扫码申请: {
    调拨申请单: 'KFApplyMove',
    扫码调拨申请: 'KFApplyMoveBarCreate',
    仓库领料申请: 'KFPickingApply',
    扫码领料申请: 'KFPickingApplyBarCreate',
  },
  扫码调拨: {
    调拨出库单: 'KFMoveOut',
    选择申请单出库: 'KFMoveOutReferApplyMove',
    扫码调拨出库: 'KFMoveOutBarCreate',
    调拨入库单: 'KFMoveIn',
    选择出库单入库: 'KFMoveInReferMoveOut',
  },
  扫码查询: { 仓库库存查询: 'KFInventory' },
}

const { KFApplyMove, KFPickingApply, KFMoveOut, KFMoveIn } = wareHouse.bills

/** Clients that scan tell no company: it follows from the warehouse. */
const transfer = {
  header: internal.header + ' OperationTypeCode AimWareHouseCode',
  required: internal.required + ' AimWareHouseCode',
}

/**
 * Serves as the required fields and, with Remark added, as the header of a picking application.
 */
const asked = 'DeptCode PersonCode WareHouseCode'

/** Each line of an application knows from which warehouse it is wanted. */
const wantedFrom = ({ header, tables }: Parameters<BillKind['agree'] & object>[0]) => {
  // Overwrites whatever the line held, so header and lines cannot differ. A bill without a
  // SubTable would throw here.
  for (const line of tables.SubTable!) line.WareHouseCode = header.WareHouseCode
}

/** What is moved to other warehouses, and what somebody applies for. */
export const bills: Module['bills'] = {
  BarKFApplyMove: { ...KFApplyMove!, prefix: 'DMS' },
  BarKFPickingApply: {
    ...KFPickingApply!,
    prefix: 'CML',
    header: asked + ' Remark',
    required: asked,
    worksOut: undefined,
    agree: wantedFrom,
    also: (common, { bills }) => ({
      Insert(body, user) {
        const made = common.Insert!(body, user)
        // Must follow the common Insert, since the bill just made is expected at the front of
        // bills. Its answer is kept and returned unchanged.
        wantedFrom(bills[0]!)
        return made
      },
    }),
  },
  BarKFMoveOut: {
    ...KFMoveOut!,
    ...transfer,
    prefix: 'KMC',
    billCode: 'KF41',
    cites: [cite('ApplyMove', 'BarKFApplyMove', 'ApplyMove')],
  },
  BarKFMoveIn: {
    ...KFMoveIn!,
    ...transfer,
    prefix: 'KMD',
    billCode: 'KF42',
    ...arriving('BarKFMoveOut'),
  },
}

/**
 * The warehouse module takes its calls from here alone; its other parts offer none.
 */
export const calls: Module['calls'] = { '/BarKFInventory/getList': stockOnHand }
