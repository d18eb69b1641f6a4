/*
 * Derives four pages from one shared bill definition, so list, details, create and update agree on
 * controller, outgoing quantity and the one operation type code YZ21.
 */
import { outQuantity } from '../bills/lines'
import { workshopStockBill } from './bills'

/** Goods that go out for no other reason known here. */
const bill = workshopStockBill({
  name: '车间其他出库',
  controller: '/YZOtherOut',
  status: 'OtherOut',
  submitted: '02',
  quantity: outQuantity,
  operationTypes: 'YZ21',
})

export const YZOtherOut = bill.list({
  details: 'YZOtherOutDetails',
  creates: 'YZOtherOutCreate',
})
export const YZOtherOutDetails = bill.details({ update: 'YZOtherOutUpdate' })
export const YZOtherOutCreate = bill.create()
export const YZOtherOutUpdate = bill.update()
