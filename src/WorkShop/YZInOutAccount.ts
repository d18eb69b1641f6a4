import * as kit from '../kit'
import { filters, shows } from './bills'

/** What came into the workshops' stock and went out of it. */

const moved = { ...shows, 入库数量: kit.amount('InQuantity'), 出库数量: kit.amount('OutQuantity') }
const all = { 单据号: 'InOutCode', ...moved, 备注: 'Remark' }

export const YZInOutAccount = kit.list({
  title: '车间收发汇总',
  path: '/YZInOutSum/getList',
  status: 'MoveOut',
  filters: [...filters, ...kit.carried('OperationTypeCode')],
  row: { title: 'InOutCode', pairs: moved },
  opens: { page: 'YZInOutSumDetails', extras: ['InOutMainID'], whole: true },
})

export const YZInOutSumDetails = kit.details({
  title: '车间收发详情',
  id: 'InOutMainID',
  header: all,
  sections: [],
  actions: [],
})
