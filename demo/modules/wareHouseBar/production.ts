/*
 * Describes the scanned bills that move goods between the warehouses and production. Each stock
 * bill copies its warehouse counterpart, then takes its own prefix, the shared internal header and
 * required fields, and last what its caller passes, so the later spreads win. The two applications
 * are made by request and handed to accepts by key, so BarKFIngoing and BarKFReturning must match
 * in both places.
 */
import type { BillKind, Module } from '../../firm.ts'
import { cite, internal } from '../../bills/shapes.ts'
import { accepts, request } from '../trusteeBar/moving.ts'
import { wareHouse } from '../wareHouse.ts'

/**
 * The warehouse module spreads this menu after its siblings', so a heading that another of them
 * also used would be replaced here as a whole, not merged.
 */
export const menu: Module['menu'] = {
  扫码生产入库: {
    生产入库单: 'KFDeliveryIn',
    选择申请单入库: 'KFDeliveryInReferIngoing------',
    扫码生产入库: 'KFDeliveryInBarCreate',
  },
  扫码生产领料: {
    生产领料单: 'KFPickingOut',
    选择领料申请: 'KFPickingOutReferPickApprise',
    选择仓库领料申请: 'KFPickingOutReferPickingApply',
    选择入库单领料: 'KFPickingOutReferStockIn',
    扫码生产领料: 'KFPickingOutBarCreate',
  },
  扫码生产退料: {
    生产退料单: 'KFPickingBack',
    选择申请单退料: 'KFPickingBackReferIngoing-----',
    扫码生产退料: 'KFPickingBackBarCreate',
  },
}

/** Clients that scan tell no company: it follows from the warehouse. */
const scanned = (kind: string, prefix: string, more: Partial<BillKind>): BillKind => ({
  ...wareHouse.bills[kind]!,
  prefix,
  header: internal.header + ' OperationTypeCode',
  required: internal.required,
  ...more,
})

/** What moves between the warehouses and production. */
export const bills: Module['bills'] = {
  BarKFIngoing: request('入库申请单', 'RKK', 'KF53'),
  BarKFReturning: request('退料申请单', 'TLK', 'KF52'),

  BarKFDeliveryIn: scanned('KFDeliveryIn', 'KMR', { billCode: 'KF53', ...accepts('BarKFIngoing') }),
  // Not every page tells that codes are scanned for a return.
  BarKFPickingBack: scanned('KFPickingBack', 'KMT', accepts('BarKFReturning')),
  BarKFPickingOut: scanned('KFPickingOut', 'KML', {
    billCode: 'KF51',
    cites: [
      cite('PickApprise', 'SCPickApprise', 'PickApprise'),
      cite('PickingApply', 'BarKFPickingApply', 'PickingApply'),
      cite('StockIn', 'KFStockIn', 'AddInOut'),
    ],
  }),
}
