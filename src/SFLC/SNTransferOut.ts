import { about, typed } from '../kit'
import * as by from '../bills/filters'
import { workshop } from '../bills/internal'
import { forProduction, pickingBack } from '../bills/moving'
import { stockBill } from '../bills/stockBill'

/** Goods that a production centre sends to another one, by hand or from what it has received. */
const bill = stockBill({
  ...pickingBack,
  name: '中心调出',
  controller: '/SNTransferOut',
  tabs: { 待审核: '01', 已审核: '02' },
  header: forProduction(workshop, 'KFPickingBack'),
  // It goes out, and may be proposed so, but is kept as what comes in.
  lines: { ...pickingBack.lines, takes: { InQuantity: '{InQuantity|OutQuantity}' } },
})

export const SNTransferOut = bill.list({
  details: 'SNTransferOutDetails',
  filters: [...by.billOf(workshop), by.operationType('KFPickingBack'), by.wareHouse],
})

export const SNTransferOutDetails = bill.details({ update: 'SNTransferOutUpdate' })

export const SNTransferOutReferPrivate = bill.refer(
  {
    title: '选择单据调出',
    action: '/ReferPrivate',
    filters: [...by.documentOf(workshop), by.materialSort, by.task, typed('IngoingCode', '单据号')],
    id: 'IngoingMainID',
    number: 'IngoingCode',
    shows: {
      单据日期: 'BillDate',
      生产车间: about('DeptName'),
      生产中心: 'ProductLineName',
      经办人: 'PersonName',
    },
    many: true,
  },
  'SNTransferOutCiteCreate',
  1,
)

export const SNTransferOutCiteCreate = bill.takeOver({ 1: '/IngoingCreate' })

export const SNTransferOutCreate = bill.create({ draft: 'PickingBacklsshuju' })

export const SNTransferOutUpdate = bill.update()
