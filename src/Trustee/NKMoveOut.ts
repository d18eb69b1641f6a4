import { kept } from '../kit/lines'
import * as by from '../kit/shapes/filters'
import {
  internalHeader,
  into,
  newInternalLines,
  operationType,
  outOf,
  storedInternalLines,
  transfer,
  transferCard,
} from '../kit/shapes/internal'
import { cited, fourTabs, more } from '../kit/shapes/stock'
import { stockBill } from '../kit/shapes/stockBill'

const application = kept('', 'ApplyMoveMainID', 'ApplyMoveSubID')

/** Entrusted goods that leave one warehouse for another. */
const bill = stockBill({
  name: '调拨出库',
  controller: '/NKMoveOut',
  status: 'MoveOut',
  tabs: fourTabs,
  shows: transferCard,
  header: internalHeader(transfer, outOf, into, operationType('NKMoveOut'), ...more(cited)),
  lines: storedInternalLines('OutQuantity', application),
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
  filters: [...by.dates, by.number, by.person, by.dept, by.outOf, by.into],
})

export const NKMoveOutDetails = bill.details({ update: 'NKMoveOutUpdate' })

export const NKMoveOutCreate = bill.create('MoveOutlsshuju', {
  lines: newInternalLines('OutQuantity', application),
})

export const NKMoveOutUpdate = bill.update()
