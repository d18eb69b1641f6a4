/*
 * Builds the list, details, create and update pages of one bill kind from a single
 * `workshopStockBill` call; lines count incoming quantity, and submitted bills carry status 02.
 */
import { inQuantity } from '../bills/lines'
import { workshopStockBill } from './bills'

/** Goods that come in for no other reason known here. */
const bill = workshopStockBill({
  name: '车间其他入库',
  controller: '/YZOtherIn',
  status: 'OtherIn',
  submitted: '02',
  quantity: inQuantity,
  operationTypes: 'YZ22',
})

export const YZOtherIn = bill.list({
  details: 'YZOtherInDetails',
  creates: 'YZOtherInCreate',
})
export const YZOtherInDetails = bill.details({ update: 'YZOtherInUpdate' })
export const YZOtherInCreate = bill.create()
export const YZOtherInUpdate = bill.update()
