/*
 * Makes the pages for handing goods to another workshop; the quantity counted is the outgoing one,
 * and the list leads to details and creation by export name.
 */
import { outQuantity } from '../bills/lines'
import { workshopStockBill } from './bills'

/** Goods that a workshop hands to another. */
const bill = workshopStockBill({
  name: '车间调拨出库',
  controller: '/YZMoveOut',
  status: 'MoveOut',
  submitted: '02',
  quantity: outQuantity,
  operationTypes: 'YZ32',
})

export const YZMoveOut = bill.list({
  details: 'YZMoveOutDetails',
  creates: 'YZMoveOutCreate',
})
export const YZMoveOutDetails = bill.details({ update: 'YZMoveOutUpdate' })
export const YZMoveOutCreate = bill.create()
export const YZMoveOutUpdate = bill.update()
