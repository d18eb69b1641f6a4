import type { Module } from '../firm.ts'
import * as outsourcing from './wareHouseBar/outsourcing.ts'
import * as production from './wareHouseBar/production.ts'
import * as sales from './wareHouseBar/sales.ts'
import * as trade from './wareHouseBar/trade.ts'
import * as transfers from './wareHouseBar/transfers.ts'

/** The firm's own stock, by scanning. */
export const wareHouseBar: Module = {
  id: '0612',
  name: '仓库扫码',
  folder: 'WareHouseBar',
  menu: { ...trade.menu, ...sales.menu, ...outsourcing.menu, ...transfers.menu, ...production.menu },
  bills: { ...trade.bills, ...sales.bills, ...outsourcing.bills, ...transfers.bills, ...production.bills },
  calls: transfers.calls,
}
