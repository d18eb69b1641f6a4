import { inQuantity } from '../bills/lines'
import { workshopStockBill } from './bills'

/** What a workshop has when its stock is counted here for the first time. */
const bill = workshopStockBill({
  name: '车间期初',
  controller: '/YZBeginIn',
  status: 'MoveOut',

  quantity: inQuantity,
  operationTypes: 'YZ01',
})

export const YZBeginIn = bill.list({
  details: 'YZBeginInDetails',
  creates: 'YZBeginInCreate',
})
export const YZBeginInDetails = bill.details({ update: 'YZBeginInUpdate' })
export const YZBeginInCreate = bill.create()
export const YZBeginInUpdate = bill.update()
