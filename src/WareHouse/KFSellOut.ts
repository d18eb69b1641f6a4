/*
 * Sets up the pages for goods issued to a customer from the firm's own stock. The entrusting
 * contract and order are named both among the numbers and among the documents, with
 * EntrustBaccCode carried along.
 */
import { carried } from '../kit'
import { partOf, sold } from '../bills/documents'
import { ownSale } from './trade'

/** Goods issued to a customer, by hand or from orders and delivery notes. */
const bill = ownSale({
  name: '销售出库',
  controller: '/KFSellOut',
  status: 'SellOut',
  note: sold.deliveries,
  own: 'Delivery',
  numbers: [...partOf('EntrustContract', 'EntrustOrder'), ...carried('EntrustBaccCode')],
  documents: ['Delivery', 'EntrustContract', 'EntrustOrder'],
  raw: 'EntrustOrderRawID',
})

export const KFSellOut = bill.list({ details: 'KFSellOutDetails', creates: 'KFSellOutCreate' })
export const KFSellOutDetails = bill.details('KFSellOutUpdate')

export const KFSellOutReferOrder = bill.refer(sold.orders, 'KFSellOutCiteCreate', 1)
export const KFSellOutReferDelivery = bill.refer(sold.deliveries, 'KFSellOutCiteCreate', 2)

/**
 * The keys are the codes of the two refer pages: orders come with 1, delivery notes with 2.
 */
export const KFSellOutCiteCreate = bill.takeOver({ 1: '/OrderCreate', 2: '/DeliveryCreate' })
export const KFSellOutCreate = bill.create()
export const KFSellOutUpdate = bill.update()
