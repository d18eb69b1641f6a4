/*
 * Makes the scanned sales bills, whose returns cite the scanned deliveries instead of a separate
 * return note. A local `scanned` builds on `byScanning` and swaps in its own required fields and
 * cites.
 */
import type { BillKind, Module } from '../../firm.ts'
import { cite } from '../../bills/shapes.ts'
import { trustee } from '../trustee.ts'
import { byScanning } from './receipts.ts'

export const menu: Module['menu'] = {
  扫码销售: {
    销售出库单: 'NKSellOut',
    选择送货单出库: 'NKSellOutReferDelivery',
    扫码销售出库: 'NKSellOutBarCreate',
    销售退货单: 'NKSellExit',
    选择出库单退货: 'NKSellExitReferSellOut',
    扫码销售退货: 'NKSellExitBarCreate',
  },
}

const { Delivery } = trustee.bills

/** Who scans says how the goods were entrusted, not how they are sold. */
const scanned = (
  kind: keyof typeof trustee.bills,
  billCode: string,
  prefix: string,
  cited: BillKind['cites'],
): BillKind => {
  // Kept in a variable because the header and `known` below extend its values; writing those keys
  // without it would lose the operation type and the inherited document numbers.
  const told = byScanning(kind, billCode, prefix)
  return {
    ...told,
    header: told.header + ' EntrustTypeCode',
    known: told.known + ' EntrustDeliveryCode',
    required: 'DeptCode WareHouseCode BaccCode BillingTypeCode',
    cites: cited,
  }
}

/** What is sold on behalf of those who entrusted it. */
export const bills: Module['bills'] = {
  BarDelivery: { ...Delivery!, prefix: 'FHM', header: Delivery!.header + ' EntrustTypeCode' },
  BarNKSellOut: scanned('NKSellOut', 'NK31', 'SMX', [cite('Delivery', 'BarDelivery', 'Delivery')]),
  BarNKSellExit: scanned('NKSellExit', 'NK32', 'SMY', [
    { ...cite('SellOut', 'BarNKSellOut'), asks: 'OperationTypeCode' },
  ]),
}
