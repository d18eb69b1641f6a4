/*
 * Makes the issue pages from the common sales setup; the delivery note configured here is also
 * what the second refer page offers.
 */
import { sold } from '../bills/documents'
import { ownScannedSale } from './sales'

/** Goods issued to a customer. */
const bill = ownScannedSale({
  name: '销售出库',
  controller: '/BarKFSellOut',
  status: 'SellOut',
  billCode: 'KF31',
  note: sold.deliveries,
})

export const KFSellOut = bill.list('KFSellOutDetails')
export const KFSellOutDetails = bill.details('KFSellOutCiteCreate', 'KFSellOutUpdate')
export const KFSellOutBarCreate = bill.scan()
export const KFSellOutReferOrder = bill.refer(sold.orders, 'KFSellOutCiteCreate', '1')
export const KFSellOutReferDelivery = bill.refer(sold.deliveries, 'KFSellOutCiteCreate', '2')
/**
 * Key 1 belongs to the order page and 2 to the delivery page, so neither may change alone.
 */
export const KFSellOutCiteCreate = bill.cite({ 1: '/OrderCreate', 2: '/DeliveryCreate' })
export const KFSellOutUpdate = bill.update()
