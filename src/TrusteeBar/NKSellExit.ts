/*
 * Sets up the scanned pages for entrusted goods that a customer returns, all drawn from one
 * configured bill. The page names passed as strings are spelled like the exports: the list leads
 * to the details, and picked documents go to the citing page.
 */
import { sold } from '../bills/documents'
import { salesCard } from '../bills/sales'
import { entrustedScannedSale } from './sales'

/** Entrusted goods that a customer returns, of what had been issued. */
const bill = entrustedScannedSale({
  name: '销售退库',
  controller: '/BarNKSellExit',
  status: 'SellExit',
  actionId: 'StockInMainID',
  billCode: 'NK32',
  note: sold.returns,
})

export const NKSellExit = bill.list('NKSellExitDetails')
export const NKSellExitDetails = bill.details('NKSellExitCiteCreate', 'NKSellExitUpdate')
export const NKSellExitBarCreate = bill.scan()
/**
 * These settings are spread over the defaults for return notes, so the title, action and keys
 * given here win. The chosen issue reaches the citing page under code 2, which stands for
 * /SellOutCreate there.
 */
export const NKSellExitReferSellOut = bill.refer('NKSellExitCiteCreate', {
  title: '选择销售出库单',
  action: '/ReferSellOut',
  id: 'InOutMainID',
  number: 'InOutCode',
  shows: { ...salesCard, 订单号: '{OrderCode|SellOrderCode}', 退货单号: 'RejectCode' },
})
export const NKSellExitCiteCreate = bill.cite('/SellOutCreate')
export const NKSellExitUpdate = bill.update()
