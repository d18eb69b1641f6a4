/*
 * Sets up the scanned pages for entrusted goods issued to a customer, all drawn from one
 * configured bill. The refer page keeps the defaults for delivery notes and hands its choice to
 * the citing page, where code 2 leads to /DeliveryCreate.
 */
import { sold } from '../bills/documents'
import { entrustedScannedSale } from './sales'

/** Entrusted goods issued to a customer. */
const bill = entrustedScannedSale({
  name: '销售出库',
  controller: '/BarNKSellOut',
  status: 'SellOut',
  billCode: 'NK31',
  note: sold.deliveries,
})

export const NKSellOut = bill.list('NKSellOutDetails')
export const NKSellOutDetails = bill.details('NKSellOutCiteCreate', 'NKSellOutUpdate')
export const NKSellOutBarCreate = bill.scan()
export const NKSellOutReferDelivery = bill.refer('NKSellOutCiteCreate')
export const NKSellOutCiteCreate = bill.cite('/DeliveryCreate')
export const NKSellOutUpdate = bill.update()
