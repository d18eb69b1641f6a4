/*
 * Provides the pages for receiving a transfer in a workshop. Manual receipts come from the common
 * workshop bill, while those citing an issue are put together here from a refer page and a form.
 */
import * as kit from '../kit'
import { byToday, byUser, inserts, looked } from '../kit'
import * as by from '../bills/filters'
import { inQuantity } from '../bills/lines'
import { checks, header, lines, ownWareHouse, shows, workshopStockBill } from './bills'

/** Goods that another workshop has handed over: received by hand, or by citing its issue. */
const bill = workshopStockBill({
  name: '车间调拨入库',
  controller: '/YZMoveIn',
  status: 'MoveIn',
  submitted: '02',
  quantity: inQuantity,
  operationTypes: 'YZ31',
})

export const YZMoveIn = bill.list({
  details: 'YZMoveInDetails',
  creates: { 选择出库单: 'YZMoveInReferMoveOut', 新建: 'YZMoveInCreate' },
})
export const YZMoveInDetails = bill.details({ update: 'YZMoveInUpdate' })
export const YZMoveInCreate = bill.create()
export const YZMoveInUpdate = bill.update()

/**
 * Several issues may be chosen at once. Code 1 leads to the action under the same key in the form
 * below.
 */
export const YZMoveInReferMoveOut = kit.refer({
  title: '选择调拨出库单',
  path: '/YZMoveIn/ReferMoveOut',
  filters: [by.dept, ...by.date, ownWareHouse, by.number],
  id: 'InOutMainID',
  row: { title: 'InOutCode', pairs: shows },
  many: true,
  makes: { page: 'YZMoveInCiteCreate', code: 1 },
})

/**
 * This form does not derive from the bill above, so a change to its controller, operation type or
 * quantity must be repeated here.
 */
export const YZMoveInCiteCreate = kit.form({
  title: '车间调拨入库（引用单据）',
  header: header(looked('OperationType', '业务类型', 'YZOperationType_MoveIn', 'YZ31')),
  sources: { ...byToday, ...byUser },
  cites: { 1: '/YZMoveIn/MoveOutCreate' },
  lines: lines.cite(inQuantity),
  checks: checks.cite,
  saves: inserts('/YZMoveIn/Insert', 'close'),
})
