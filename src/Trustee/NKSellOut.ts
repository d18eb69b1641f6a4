import { sold } from '../bills/documents'
import { entrustedSale } from './sales'

/** Entrusted goods issued to a customer, by hand or from delivery notes. */
const bill = entrustedSale({
  name: '销售出库',
  controller: '/NKSellOut',
  status: 'SellOut',
  note: sold.deliveries,
})

export const NKSellOut = bill.list('NKSellOutDetails')
export const NKSellOutDetails = bill.details({ update: 'NKSellOutUpdate' })
export const NKSellOutReferDelivery = bill.refer('NKSellOutCiteCreate')
export const NKSellOutCiteCreate = bill.cite()
export const NKSellOutCreate = bill.create()
export const NKSellOutUpdate = bill.update()
