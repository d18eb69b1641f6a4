import * as by from '../bills/filters'
import {
  internalHeader,
  into,
  operationType,
  outOf,
  storedInternalLines,
  transfer,
  transferCard,
} from '../bills/internal'
import { cited, fourTabs, inQuantity, more, references } from '../bills/stock'
import { stockBill } from '../bills/stockBill'

const type = operationType('NKMoveIn')

/** Entrusted goods that arrive from another warehouse, always from a transfer issue. */
const bill = stockBill({
  name: '调拨入库',
  controller: '/NKMoveIn',
  status: 'MoveIn',
  tabs: fourTabs,
  shows: transferCard,
  header: internalHeader(transfer, outOf, into, type, ...more(cited)),
  lines: storedInternalLines(inQuantity, references('AddInOut')),
  checks: {
    DeptCode: '请填写部门',
    PersonCode: '请填写经办人',
    WareHouseCode: '请填写调出仓库',
    AimWareHouseCode: '请填写调入仓库',
    OperationTypeCode: '请填写业务类型',
  },
})

export const NKMoveIn = bill.list({
  details: 'NKMoveInDetails',
  filters: [...by.date, by.number, by.person, by.dept, by.outOf],
})

export const NKMoveInDetails = bill.details({ update: 'NKMoveInUpdate' })

export const NKMoveInReferMoveOut = bill.refer({
  title: '选择调拨出库单',
  action: '/ReferMoveOut',
  filters: [by.dept, ...by.date, by.material, by.materialSort, by.outOf, by.number, by.into],
  id: 'InOutMainID',
  number: 'InOutCode',
  shows: transferCard,
  cites: { page: 'NKMoveInCiteCreate', code: '1' },
})

export const NKMoveInCiteCreate = bill.cite(
  { 1: '/MoveOutCreate' },
  {
    header: internalHeader(transfer, outOf, type, into, ...more(cited)),
    checks: {
      DeptCode: '请填写部门',
      CountermanCode: '请填写经办人',
      PersonCode: '请填写库管员',
      WareHouseCode: '请填写调出仓库',
      AimWareHouseCode: '请填写调入仓库',
    },
  },
)

export const NKMoveInUpdate = bill.update()
