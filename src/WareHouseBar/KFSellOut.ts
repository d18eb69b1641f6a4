import { sold } from '../bills/documents'
import { sales } from './sales'

/** Goods issued to a customer. */
const bill = sales({
  name: '销售出库',
  controller: '/BarKFSellOut',
  status: 'SellOut',
  billCode: 'KF31',
  citing: 'KFSellOutCiteCreate',
  note: sold.deliveries,
})

export const KFSellOut = bill.list('KFSellOutDetails')
export const KFSellOutDetails = bill.details()
export const KFSellOutBarCreate = bill.scan()
export const KFSellOutReferOrder = bill.referOrder()
export const KFSellOutReferDelivery = bill.referNote()
export const KFSellOutCiteCreate = bill.cite()
export const KFSellOutUpdate = bill.update()
