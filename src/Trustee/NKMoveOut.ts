/*
 * Derives the list, details, create and update pages of moved-out goods from one stockBill
 * definition. The list names the details page and details names the update page, so these strings
 * must match the exported names.
 */
import { fourTabs } from '../bills/bill'
import * as by from '../bills/filters'
import { asEntrusted, moveOut } from '../bills/moving'
import { stockBill } from '../bills/stockBill'

/** Entrusted goods that leave one warehouse for another. */
const bill = stockBill({ ...asEntrusted(moveOut), controller: '/NKMoveOut', tabs: fourTabs })

export const NKMoveOut = bill.list({
  details: 'NKMoveOutDetails',
  filters: [...by.bill, by.outOf, by.into],
})

export const NKMoveOutDetails = bill.details({ update: 'NKMoveOutUpdate' })

export const NKMoveOutCreate = bill.create()

export const NKMoveOutUpdate = bill.update()
