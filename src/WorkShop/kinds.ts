import { inQuantity, outQuantity } from '../bills/stock'
import type { Field } from '../kit'

/** A kind of workshop bill, by the few values in which its pages differ from those of the others. */
export type Kind = [
  name: string,
  quantity: Field,
  /** The word of the list's status key. */
  status: string,
  /** The status code of submitted bills; without one, all bills stand in one list. */
  submitted: '02' | '03' | '',
  /** The word under which a new bill keeps its unsaved lines. */
  draft: string,
  /** The code of the operation types that the list offers, a new bill and a stored one. */
  types: string,
  newTypes?: string,
  storedTypes?: string,
]

/** Each kind under the word that its controller and its pages bear. */
export const kinds: Record<string, Kind> = {
  YZBeginIn: ['车间期初', inQuantity, 'MoveOut', '', 'MoveOutlsshuju', 'YZ01'],
  YZMoveIn: ['车间调拨入库', inQuantity, 'MoveIn', '02', 'MoveInlsshuju', 'YZ31'],
  YZMoveOut: ['车间调拨出库', outQuantity, 'MoveOut', '02', 'MoveOutlsshuju', 'YZ32'],
  YZOtherIn: ['车间其他入库', inQuantity, 'OtherIn', '02', 'OtherInlsshuju', 'YZ22'],
  YZOtherOut: ['车间其他出库', outQuantity, 'OtherOut', '02', 'OtherOutlsshuju', 'YZ21'],
  YZSellOut: ['车间销售出库', outQuantity, 'SellOut', '02', 'SellOutlsshuju', 'YZ23'],
  YZWorkShopIn: ['车间入库', inQuantity, 'WorkshopIn', '03', 'MoveOutlsshuju', 'YZ13', 'YZ12', 'YZ01'],
  YZWorkShopOut: ['车间出库', outQuantity, 'WorkshopOut', '03', 'MoveOutlsshuju', 'YZ12'],
}
