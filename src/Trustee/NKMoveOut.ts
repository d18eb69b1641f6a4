import { carried } from '../kit'
import * as by from '../bills/filters'
import { newInternalLines } from '../bills/internal'
import { asEntrusted, moveOut } from '../bills/moving'
import { fourTabs, outQuantity } from '../bills/stock'
import { stockBill } from '../bills/stockBill'

/** Entrusted goods that leave one warehouse for another. */
const bill = stockBill({ ...asEntrusted(moveOut), controller: '/NKMoveOut', tabs: fourTabs })

export const NKMoveOut = bill.list({
  details: 'NKMoveOutDetails',
  filters: [...by.bill, by.outOf, by.into],
})

export const NKMoveOutDetails = bill.details({ update: 'NKMoveOutUpdate' })

export const NKMoveOutCreate = bill.create('MoveOutlsshuju', {
  lines: newInternalLines(outQuantity, carried('ApplyMoveMainID', 'ApplyMoveSubID')),
})

export const NKMoveOutUpdate = bill.update()
