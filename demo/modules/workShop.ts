/*
 * Defines the stock that workshops keep for themselves: a factory makes the bill kinds, and the
 * module joins them with menu, operations and a summary. The summary is given the keys of bills,
 * so a kind added there is summed without further change.
 */
import type { BillKind, Module } from '../firm.ts'
import { summing } from '../bills/book.ts'
import { cite, goods, stockBill, twoStates } from '../bills/shapes.ts'

/**
 * The status word also chooses the states: WorkshopIn and WorkshopOut begin with Workshop and get
 * 待提交 and 已提交, while MoveIn or OtherOut get twoStates. The test minds capitals, so WorkShop would
 * not match.
 */
const bill = (
  title: string,
  prefix: string,
  status: string,
  operations: string,
  quantity: string,
): BillKind => ({
  ...stockBill,
  title,
  prefix,
  status,
  states: status.startsWith('Workshop') ? { '01': '待提交', '03': '已提交' } : twoStates,
  header: 'DeptCode PersonCode WareHouseCode OperationTypeCode Remark',
  required: 'DeptCode WareHouseCode',
  choices: { WareHouseCode: 'YZWareHouse' },
  operations,
  tables: goods('InOutSubID', quantity),
})

/**
 * The fourth argument must be a key of the module's operations: YZ22 stands for 盘盈 and 余料入库. Kinds
 * that bring goods in count InQuantity, those that take them out OutQuantity.
 */
const bills: Record<string, BillKind> = {
  YZBeginIn: bill('车间期初单', 'CQC', 'MoveOut', 'YZ01', 'InQuantity'),
  YZMoveIn: {
    ...bill('车间调拨入库单', 'CDR', 'MoveIn', 'YZ31', 'InQuantity'),
    // Only the receiving workshop knows where it puts the goods.
    cites: [{ ...cite('MoveOut', 'YZMoveOut'), asks: 'WareHouseCode OperationTypeCode', remembered: true }],
  },
  YZMoveOut: bill('车间调拨出库单', 'CDC', 'MoveOut', 'YZ32', 'OutQuantity'),
  YZOtherIn: bill('车间其他入库单', 'CQR', 'OtherIn', 'YZ22', 'InQuantity'),
  YZOtherOut: bill('车间其他出库单', 'CQT', 'OtherOut', 'YZ21', 'OutQuantity'),
  YZSellOut: bill('车间销售出库单', 'CXC', 'SellOut', 'YZ23', 'OutQuantity'),
  YZWorkShopIn: bill('车间入库单', 'CJR', 'WorkshopIn', 'YZ13', 'InQuantity'),
  YZWorkShopOut: bill('车间出库单', 'CJC', 'WorkshopOut', 'YZ12', 'OutQuantity'),
}

/** The stock that the workshops keep themselves. */
export const workShop: Module = {
  id: '0634',
  name: '车间库存',
  folder: 'WorkShop',
  menu: {
    车间调拨: { 车间调拨出库单: 'YZMoveOut', 车间调拨入库单: 'YZMoveIn' },
    车间入库: { 车间入库单: 'YZWorkShopIn', 车间其他入库单: 'YZOtherIn', 车间期初单: 'YZBeginIn' },
    车间出库: { 车间出库单: 'YZWorkShopOut', 车间其他出库单: 'YZOtherOut', 车间销售出库单: 'YZSellOut' },
    车间查询: { 车间收发汇总: 'YZInOutAccount' },
  },
  operations: {
    YZ01: '期初结存',
    YZ12: '车间发出 返修发出',
    YZ13: '车间收货 返修收货',
    YZ21: '报废出库 盘亏',
    YZ22: '盘盈 余料入库',
    YZ23: '车间直销',
    YZ31: '调拨收货',
    YZ32: '调拨发货',
  },
  bills,
  calls: { '/YZInOutSum/getList': summing(Object.keys(bills)) },
}
