import { stockQuery } from '../bills/inventory'

/** What is in stock of entrusted goods. */
export const NKInventory = stockQuery('受托库存查询', '/BarNKInventory')
