import type { BillKind, Module } from '../../firm.ts'
import { twoStates } from '../../bills/shapes.ts'
import { trustee } from '../trustee.ts'

export const menu: Module['menu'] = {
  扫码入库: {
    受托入库单: 'NKStockIn',
    选择收料单入库: 'NKStockInReferRewinding',
    扫码受托入库: 'NKStockInBarCreate',
  },
  扫码退货: {
    受托退货单: 'NKStockExit',
    选择通知单退货: 'NKStockExitReferReturnNotify',
    扫码受托退货: 'NKStockExitBarCreate',
  },
}

/** A kind of bill that is also made by hand, with two states and an operation type of its own. */
export const byScanning = (kind: keyof typeof trustee.bills, billCode: string, prefix: string): BillKind => ({
  ...trustee.bills[kind]!,
  prefix,
  billCode,
  operations: billCode,
  partners: 'Customer',
  states: twoStates,
  header: `${trustee.bills[kind]!.header} OperationTypeCode`,
})

/** Goods that customers entrust to the firm, and get back. */
export const bills: Module['bills'] = {
  BarNKStockIn: {
    ...byScanning('NKStockIn', 'NK11', 'SMR'),
    savesOthers: 'BarNKPickingOut BarNKSellOut BarNKSellExit',
    // What has been scanned costs what a purchase would.
    agree: undefined,
  },
  BarNKStockExit: {
    ...byScanning('NKStockExit', 'NK12', 'SMT'),
    // A return made by scanning tells how the goods are entrusted in place of how they are bought.
    required: 'DeptCode BaccCode WareHouseCode',
  },
}
