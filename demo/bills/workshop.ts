/*
 * Builds the settings of eight workshop bills, each laid over `stockBill` by one function.
 * `YZMoveIn` also cites `YZMoveOut`, and a ninth entry sums up the other eight.
 */
import { lists } from '../masters.ts'
import { cite, stockBill, type BillKind } from './kinds.ts'

/**
 * Own settings follow the spread, so they win over `stockBill`. A status beginning with Workshop
 * finds its submitted bills under '03', any other under '02': `WorkshopIn` gives '03', `MoveOut`
 * gives '02'.
 */
const kindOf = (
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
  tabs: { saved: '01', submitted: status.startsWith('Workshop') ? '03' : '02' },
  header: ['DeptCode', 'PersonCode', 'WareHouseCode', 'OperationTypeCode', 'Remark'],
  required: ['DeptCode', 'WareHouseCode'],
  choices: {
    WareHouseCode: lists.YZWareHouse!,
    OperationTypeCode: lists.OperationType!.filter(({ more }) => more.BillKind === operations),
  },
  quantity,
  uncoded: true,
})

const bills: Record<string, BillKind> = {
  YZBeginIn: kindOf('车间期初单', 'CQC', 'MoveOut', 'YZ01', 'InQuantity'),
  YZMoveIn: {
    ...kindOf('车间调拨入库单', 'CDR', 'MoveIn', 'YZ31', 'InQuantity'),
    // Only the receiving workshop knows where it puts the goods.
    cites: [
      { ...cite('MoveOut', 'YZMoveOut'), asks: ['WareHouseCode', 'OperationTypeCode'], remembered: true },
    ],
  },
  YZMoveOut: kindOf('车间调拨出库单', 'CDC', 'MoveOut', 'YZ32', 'OutQuantity'),
  YZOtherIn: kindOf('车间其他入库单', 'CQR', 'OtherIn', 'YZ22', 'InQuantity'),
  YZOtherOut: kindOf('车间其他出库单', 'CQT', 'OtherOut', 'YZ21', 'OutQuantity'),
  YZSellOut: kindOf('车间销售出库单', 'CXC', 'SellOut', 'YZ23', 'OutQuantity'),
  YZWorkShopIn: kindOf('车间入库单', 'CJR', 'WorkshopIn', 'YZ13', 'InQuantity'),
  YZWorkShopOut: kindOf('车间出库单', 'CJC', 'WorkshopOut', 'YZ12', 'OutQuantity'),
}

/**
 * The sum takes its kinds from the keys of `bills`, so a kind added there is summed as well. It
 * has to be a separate constant, or the sum would count itself.
 */
export const workshop: Record<string, BillKind> = {
  ...bills,
  YZInOutSum: {
    ...stockBill,
    title: '车间收发汇总',
    status: '',
    tabs: {},
    prefix: '',
    header: [],
    required: [],
    samples: 0,
    sums: Object.keys(bills),
  },
}
