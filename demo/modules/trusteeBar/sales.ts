import type { BillKind } from '../../bills/kinds.ts'
import { cite, twoStates } from '../../bills/shapes.ts'
import type { Module } from '../index.ts'
import { trustee } from '../trustee.ts'

export const menu: Module['menu'] = {
  扫码销售: {
    销售出库单: 'NKSellOut',
    选择发货单出库: 'NKSellOutReferDelivery',
    扫码销售出库: 'NKSellOutBarCreate',
    销售退货单: 'NKSellExit',
    选择出库单退货: 'NKSellExitReferSellOut',
    扫码销售退货: 'NKSellExitBarCreate',
  },
}

const { NKSellOut, NKSellExit, Delivery } = trustee.bills

/** Who scans says how the goods were entrusted, not how they are sold. */
const scanned = (kind: BillKind | undefined, billCode: string, more: Partial<BillKind>): BillKind => ({
  ...kind!,
  prefix: kind!.prefix + 'M',
  states: twoStates,
  header: kind!.header + ' EntrustTypeCode EntrustDeliveryCode OperationTypeCode',
  required: 'DeptCode WareHouseCode BaccCode BillingTypeCode',
  billCode,
  operations: billCode,
  ...more,
})

/** What is sold on behalf of those who entrusted it. */
export const bills: Module['bills'] = {
  BarDelivery: { ...Delivery!, prefix: 'FHM', header: Delivery!.header + ' EntrustTypeCode' },
  BarNKSellOut: scanned(NKSellOut, 'NK31', { cites: [cite('Delivery', 'BarDelivery', 'Delivery')] }),
  BarNKSellExit: scanned(NKSellExit, 'NK32', {
    cites: [{ ...cite('SellOut', 'BarNKSellOut'), asks: 'OperationTypeCode' }],
  }),
}
