import { about, looked, typed } from '../kit'
import { more } from '../bills/bill'
import * as by from '../bills/filters'
import { citedNumber, project, wareHouse } from '../bills/header'
import { internalHeader, workshop } from '../bills/internal'
import { pickingBack } from '../bills/moving'
import { stockBill } from '../bills/stockBill'

const type = looked('OperationType', '业务类型', 'OperationType_PickingBack')

/** Goods that a production centre sends to another one, by hand or from what it has received. */
const bill = stockBill({
  ...pickingBack,
  name: '中心调出',
  controller: '/SNTransferOut',
  tabs: { 待审核: '01', 已审核: '02' },
  header: internalHeader(workshop, wareHouse, type, ...more(project, citedNumber)),
})

export const SNTransferOut = bill.list({
  details: 'SNTransferOutDetails',
  filters: [...by.billOf(workshop), type, by.wareHouse],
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
      日期: 'BillDate',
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
