import { inQuantity } from '../bills/lines'
import { workshopStockBill } from './bills'

/** What a workshop has made, or got from a warehouse. */
const bill = workshopStockBill({
  name: '车间入库',
  controller: '/YZWorkShopIn',
  status: 'WorkshopIn',
  submitted: '03',
  quantity: inQuantity,
  // Each page offers the types of another kind of bills: so the server has them.
  operationTypes: { list: 'YZ13', create: 'YZ12', update: 'YZ01' },
})

export const YZWorkShopIn = bill.list({
  details: 'YZWorkShopInDetails',
  creates: 'YZWorkShopInCreate',
})
export const YZWorkShopInDetails = bill.details({ update: 'YZWorkShopInUpdate' })
export const YZWorkShopInCreate = bill.create({ draft: 'MoveOutlsshuju' })
export const YZWorkShopInUpdate = bill.update()
