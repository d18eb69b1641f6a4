/*
 * Configures the shared workshop bill once and takes four pages from it; the list names the
 * details and create pages, and the details name the update page.
 */
import { outQuantity } from '../bills/lines'
import { workshopStockBill } from './bills'

/** Goods that a workshop sells from its own stock. */
const bill = workshopStockBill({
  name: '车间销售出库',
  controller: '/YZSellOut',
  status: 'SellOut',
  submitted: '02',
  quantity: outQuantity,
  operationTypes: 'YZ23',
})

export const YZSellOut = bill.list({
  details: 'YZSellOutDetails',
  creates: 'YZSellOutCreate',
})
export const YZSellOutDetails = bill.details({ update: 'YZSellOutUpdate' })
export const YZSellOutCreate = bill.create()
export const YZSellOutUpdate = bill.update()
