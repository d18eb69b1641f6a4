import * as kit from '../kit'
import { byToday, byUser, dates, inserts, looked, picked, typed } from '../kit'
import { lineRemark } from '../kit/shapes/stock'
import { citeChecks, header, lines, warehouse, whereAndWho } from './bills'

/** What one workshop has issued to another is received there by citing the issue. */

export const YZMoveInReferMoveOut = kit.refer({
  title: '选择调拨出库单',
  path: '/YZMoveIn/ReferMoveOut',
  filters: [picked('Dept', '部门', 'DeptRef'), ...dates('单据日期'), warehouse, typed('InOutCode', '单据号')],
  id: 'InOutMainID',
  row: { title: 'InOutCode', pairs: whereAndWho },
  many: true,
  cites: { page: 'YZMoveInCiteCreate', code: 1 },
})

export const YZMoveInCiteCreate = kit.form({
  title: '车间调拨入库（引用单据）',
  header: header(looked('OperationType', '业务类型', 'YZOperationType_MoveIn', 'YZ31')),
  starts: { ...byToday, ...byUser },
  loads: { '1': '/YZMoveIn/MoveOutCreate' },
  lines: lines('InQuantity', lineRemark),
  checks: citeChecks,
  saves: inserts('/YZMoveIn/Insert'),
  then: 'close',
})
