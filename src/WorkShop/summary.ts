/*
 * Lists stock movements and shows one in detail. The details page names no load path: the list
 * hands it the id and the values of `all`, so a pair added there is both passed on and shown.
 */
import * as kit from '../kit'
import { carried } from '../kit'
import { filters, whereAndWho } from './bills'

/** What came into the workshops and went out of them. */

const amounts = { 入库数量: 'InQuantity', 出库数量: 'OutQuantity' }
const all = { 单据号: 'InOutCode', ...whereAndWho, ...amounts, 备注: 'Remark' }

export const YZInOutAccount = kit.list({
  title: '车间收发汇总',
  path: '/YZInOutSum/getList',
  status: 'MoveOut',
  filters: [...filters, ...carried('OperationTypeCode')],
  id: 'InOutMainID',
  row: { title: 'InOutCode', pairs: whereAndWho, figures: [amounts] },
  opens: { page: 'YZInOutSumDetails', extras: ['InOutMainID', ...Object.values(all)] },
})

export const YZInOutSumDetails = kit.details({
  title: '车间收发详情',
  id: 'InOutMainID',
  header: all,
  sections: [],
  actions: [],
})
