import { carried, typed } from '../kit'
import * as by from '../bills/filters'
import { into, operationType } from '../bills/internal'
import { moveOut } from '../bills/moving'
import { fourTabs, outQuantity } from '../bills/stock'
import { applicationCard, movement, transferHeader } from './moving'

const type = operationType('KFMoveOut')

/** Goods that leave one warehouse for another, by hand or as somebody has applied for. */
const bill = movement({
  ...moveOut,
  controller: '/KFMoveOut',
  tabs: fourTabs,
  header: transferHeader(into, type),
  quantity: outQuantity,
  references: carried('ApplyMoveMainID', 'ApplyMoveSubID'),
})

export const KFMoveOut = bill.list({
  details: 'KFMoveOutDetails',
  filters: [...by.bill, by.outOf, by.into],
})

export const KFMoveOutDetails = bill.details({ update: 'KFMoveOutUpdate' })

export const KFMoveOutReferApplyMove = bill.refer({
  title: '选择调拨申请单',
  action: '/ReferApplyMove',
  filters: [...by.document, by.materialSort, by.outOf, typed('ApplyMoveCode', '调拨申请单号')],
  id: 'ApplyMoveMainID',
  number: 'ApplyMoveCode',
  shows: applicationCard,
  cites: { page: 'KFMoveOutCiteCreate' },
})

export const KFMoveOutCiteCreate = bill.takeOver(
  { 1: '/ApplyMoveCreate' },
  { header: transferHeader(type, into) },
)

export const KFMoveOutCreate = bill.create('MoveOutlsshuju')

export const KFMoveOutUpdate = bill.update()
