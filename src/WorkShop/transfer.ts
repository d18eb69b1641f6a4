/*
 * Offers a list of outgoing transfers to tick, and the form that receives them. The ticked ids go
 * to the form with code 1, which selects the path in `loads`; what is loaded there is saved as a
 * new bill, and the form closes.
 */
import * as kit from '../kit'
import { byToday, byUser, inserts, looked } from '../kit'
import * as by from '../kit/shapes/filters'
import { checks, header, lines, shows, wareHouse } from './bills'

/** What one workshop has issued to another is received there by citing the issue. */

export const YZMoveInReferMoveOut = kit.refer({
  title: '选择调拨出库单',
  path: '/YZMoveIn/ReferMoveOut',
  filters: [by.dept, ...by.dates, wareHouse, by.number],
  id: 'InOutMainID',
  row: { title: 'InOutCode', pairs: shows },
  many: true,
  cites: { page: 'YZMoveInCiteCreate', code: 1 },
})

export const YZMoveInCiteCreate = kit.form({
  title: '车间调拨入库（引用单据）',
  header: header(looked('OperationType', '业务类型', 'YZOperationType_MoveIn', 'YZ31')),
  starts: { ...byToday, ...byUser },
  loads: { 1: '/YZMoveIn/MoveOutCreate' },
  lines: lines.cite('InQuantity'),
  checks: checks.cite,
  saves: inserts('/YZMoveIn/Insert'),
  then: 'close',
})
