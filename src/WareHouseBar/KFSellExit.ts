import { sold } from '../bills/documents'
import { sales } from './sales'

/** Goods that a customer returns. */
const bill = sales({
  name: '销售退库',
  controller: '/BarKFSellExit',
  status: 'SellExit',
  actionId: 'StockInMainID',
  billCode: 'KF32',
  citing: 'KFSellExitCiteCreate',
  note: sold.returns,
})

export const KFSellExit = bill.list('KFSellExitDetails')
export const KFSellExitDetails = bill.details()
export const KFSellExitBarCreate = bill.scan()
export const KFSellExitReferOrder = bill.referOrder()
export const KFSellExitReferReject = bill.referNote()
export const KFSellExitCiteCreate = bill.cite()
export const KFSellExitUpdate = bill.update()
