import type { Module } from '../index.ts'
import { twoStates } from '../../bills/shapes.ts'
import { trustee } from '../trustee.ts'

export const menu: Module['menu'] = {
  扫码受托入库: {
    受托入库单: 'NKStockIn',
    选择收料单入库: 'NKStockInReferRewinding',
    扫码受托入库: 'NKStockInBarCreate',
  },
}

const { NKStockIn } = trustee.bills

/** Goods that customers entrust to the firm, and get back. */
export const bills: Module['bills'] = {
  BarNKStockIn: {
    ...NKStockIn!,
    prefix: 'STRM',
    states: twoStates,
    header: NKStockIn!.header + ' OperationTypeCode',
    billCode: 'NK11',
    savesOthers: 'BarNKPickingOut BarNKSellOut BarNKSellExit',
    operations: 'NK11',
  },
}
