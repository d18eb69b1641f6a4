import { typed } from '../kit'
import * as by from '../bills/filters'
import { sale } from './trade'

const note = typed('DeliveryCode', '发货单号')

/** Goods issued to a customer, by hand or from orders and delivery notes. */
const bill = sale({
  name: '销售出库',
  controller: '/KFSellOut',
  status: 'SellOut',
  note,
  numbers: ['DeliveryCode', 'EntrustContractCode', 'EntrustOrderCode', 'EntrustBaccCode'],
  documents: ['Delivery', 'EntrustContract', 'EntrustOrder'],
  citing: 'KFSellOutCiteCreate',
  raw: 'EntrustOrderRawID',
})

export const KFSellOut = bill.list({ details: 'KFSellOutDetails', creates: 'KFSellOutCreate' })
export const KFSellOutDetails = bill.details({ update: 'KFSellOutUpdate' })

export const KFSellOutReferOrder = bill.refer({
  word: 'Order',
  called: '销售订单',
  also: [by.order],
  code: 1,
})
export const KFSellOutReferDelivery = bill.refer({
  word: 'Delivery',
  called: '发货单',
  also: [by.order, note],
  code: 2,
})

export const KFSellOutCiteCreate = bill.takeOver({ 1: '/OrderCreate', 2: '/DeliveryCreate' })
export const KFSellOutCreate = bill.create('SellOutlsshuju')
export const KFSellOutUpdate = bill.update()
