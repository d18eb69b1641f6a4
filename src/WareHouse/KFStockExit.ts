import { typed } from '../kit'
import * as by from '../bills/filters'
import { purchase } from './trade'

/** Goods sent back to a supplier, by hand or from orders, notices and receipts. */
const bill = purchase({
  name: '采购退货',
  controller: '/KFStockExit',
  status: 'StockExit',
  numbers: ['ReturnNotifyCode', 'PlanningCode', 'AddInOutCode', 'MentNotifyCode'],
  documents: ['AddInOut', 'MentNotify', 'ReturnNotify'],
  citing: 'KFStockExitCiteCreate',
})

export const KFStockExit = bill.list({ details: 'KFStockExitDetails', creates: 'KFStockExitCreate' })
export const KFStockExitDetails = bill.details({ update: 'KFStockExitUpdate' })

export const KFStockExitReferOrder = bill.refer({
  word: 'Order',
  called: '采购订单',
  also: [by.order],
  code: 1,
})
export const KFStockExitReferReturnNotify = bill.refer({
  word: 'ReturnNotify',
  called: '退货通知单',
  also: [typed('ReturnNotifyCode', '退货通知单号'), by.order],
  code: 2,
})
export const KFStockExitReferMentNotify = bill.refer({
  word: 'MentNotify',
  called: '换货通知单',
  also: [typed('MentNotifyCode', '换货通知单号')],
  code: 3,
})
export const KFStockExitReferStockIn = bill.refer({
  word: 'InOut',
  called: '采购入库单',
  action: '/ReferStockIn',
  also: [by.wareHouse, by.number],
  code: 4,
})

export const KFStockExitCiteCreate = bill.takeOver({
  1: '/OrderCreate',
  2: '/ReturnNotifyCreate',
  3: '/MentNotifyCreate',
  4: '/StockExitCreate',
})
export const KFStockExitCreate = bill.create('StockExitlsshuju', { without: 'MentNotify' })
export const KFStockExitUpdate = bill.update()
