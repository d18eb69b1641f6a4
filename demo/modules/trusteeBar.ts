import type { Module } from '../firm.ts'
import { stockOnHand } from '../stock.ts'
import * as moving from './trusteeBar/moving.ts'
import * as outsourcing from './trusteeBar/outsourcing.ts'
import * as receipts from './trusteeBar/receipts.ts'
import * as sales from './trusteeBar/sales.ts'

/** The stock of goods that others have entrusted to the firm, by scanning. */
export const trusteeBar: Module = {
  id: '0611',
  name: '受托扫码',
  folder: 'TrusteeBar',
  menu: { ...receipts.menu, ...outsourcing.menu, ...moving.menu, ...sales.menu },
  bills: { ...receipts.bills, ...outsourcing.bills, ...moving.bills, ...sales.bills },
  calls: { '/BarNKInventory/getList': stockOnHand },
}
