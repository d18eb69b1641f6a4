/*
 * Lists stock movements of the workshops and opens one in a read-only details page. Both draw on
 * the same pairs, so a field added to them appears in both.
 */
import * as kit from '../kit'
import { goodsAndSize } from '../bills/goods'
import { filters, shows } from './bills'

/** What came into the workshops' stock and went out of it. */

const moved = {
  货品: kit.about(goodsAndSize),
  ...shows,
  仓库: 'WareHouseName',
  入库数量: kit.amount(kit.given('InQuantity', '{InQuantity} {UnitName}')),
  出库数量: kit.amount(kit.given('OutQuantity', '{OutQuantity} {UnitName}')),
}
/**
 * Adds the number, which the list already shows as its title, and the remark.
 */
const all = { 单据号: 'InOutCode', ...moved, 备注: 'Remark' }

export const YZInOutAccount = kit.list({
  title: '车间收发汇总',
  path: '/YZInOutSum/getList',
  status: 'MoveOut',
  filters: [...filters, ...kit.carried('OperationTypeCode')],
  row: { title: 'InOutCode', pairs: moved },
  opens: { page: 'YZInOutSumDetails', extras: ['InOutMainID'], whole: true },
})

/**
 * It names no path of its own.
 */
export const YZInOutSumDetails = kit.details({
  title: '车间收发详情',
  id: 'InOutMainID',
  header: all,
  sections: [],
  actions: [],
})
