/*
 * Makes the return pages from the common sales setup. Orders and return notes are offered
 * separately, then meet on one cite page.
 */
import { sold } from '../bills/documents'
import { ownScannedSale } from './sales'

/** Goods that a customer returns. */
const bill = ownScannedSale({
  name: '销售退库',
  controller: '/BarKFSellExit',
  status: 'SellExit',
  actionId: 'StockInMainID',
  billCode: 'KF32',
  note: sold.returns,
})

export const KFSellExit = bill.list('KFSellExitDetails')
export const KFSellExitDetails = bill.details('KFSellExitCiteCreate', 'KFSellExitUpdate')
export const KFSellExitBarCreate = bill.scan()
export const KFSellExitReferOrder = bill.refer(sold.orders, 'KFSellExitCiteCreate', '1')
export const KFSellExitReferReject = bill.refer(sold.returns, 'KFSellExitCiteCreate', '2')
/**
 * The keys answer the codes given above: '1' fetches from an order, '2' from a return note.
 */
export const KFSellExitCiteCreate = bill.cite({ 1: '/OrderCreate', 2: '/RejectCreate' })
export const KFSellExitUpdate = bill.update()
