import { carried } from '../kit'
import * as by from '../bills/filters'
import {
  internalHeader,
  into,
  newInternalLines,
  operationType,
  outOf,
  storedInternalLines,
  transfer,
  transferCard,
} from '../bills/internal'
import { cited, fourTabs, more, outQuantity } from '../bills/stock'
import { stockBill } from '../bills/stockBill'

const application = carried('ApplyMoveMainID', 'ApplyMoveSubID')

/** Entrusted goods that leave one warehouse for another. */
const bill = stockBill({
  name: '调拨出库',
  controller: '/NKMoveOut',
  status: 'MoveOut',
  tabs: fourTabs,
  shows: transferCard,
  header: internalHeader(transfer, outOf, into, operationType('NKMoveOut'), ...more(cited)),
  lines: storedInternalLines(outQuantity, application),
  checks: {
    DeptCode: '请填写部门',
    CountermanCode: '请填写经办人',
    WareHouseCode: '请填写调出仓库',
    AimWareHouseCode: '请填写调入仓库',
    OperationTypeCode: '请填写业务类型',
  },
})

export const NKMoveOut = bill.list({
  details: 'NKMoveOutDetails',
  filters: [...by.date, by.number, by.person, by.dept, by.outOf, by.into],
})

export const NKMoveOutDetails = bill.details({ update: 'NKMoveOutUpdate' })

export const NKMoveOutCreate = bill.create('MoveOutlsshuju', {
  lines: newInternalLines(outQuantity, application),
})

export const NKMoveOutUpdate = bill.update()
