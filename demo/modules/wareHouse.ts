import type { Module } from '../firm.ts'
import * as moving from './wareHouse/moving.ts'
import * as outsourcing from './wareHouse/outsourcing.ts'
import * as trade from './wareHouse/trade.ts'

/** The firm's own stock. */
export const wareHouse: Module = {
  id: '0602',
  name: '仓库管理',
  folder: 'WareHouse',
  menu: { ...trade.menu, ...outsourcing.menu, ...moving.menu },
  operations: { ...outsourcing.operations, ...moving.operations },
  bills: { ...trade.bills, ...outsourcing.bills, ...moving.bills },
  lists: trade.lists,
  texts: trade.texts,
  calls: moving.calls,
}
