/*
 * Derives four pages from one shared bill definition with outgoing quantities; submitted bills
 * carry 03, and only the create page is given a draft, under the word `MoveOutlsshuju`.
 */
import { outQuantity } from '../bills/lines'
import { workshopStockBill } from './bills'

/** What a workshop uses up, or gives to a warehouse. */
const bill = workshopStockBill({
  name: '车间出库',
  controller: '/YZWorkShopOut',
  status: 'WorkshopOut',
  submitted: '03',
  quantity: outQuantity,
  operationTypes: 'YZ12',
})

export const YZWorkShopOut = bill.list({
  details: 'YZWorkShopOutDetails',
  creates: 'YZWorkShopOutCreate',
})
export const YZWorkShopOutDetails = bill.details({ update: 'YZWorkShopOutUpdate' })
export const YZWorkShopOutCreate = bill.create({ draft: 'MoveOutlsshuju' })
export const YZWorkShopOutUpdate = bill.update()
