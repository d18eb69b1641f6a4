/*
 * Makes the page that queries warehouse stock under its own controller.
 */
import { stockQuery } from '../bills/inventory'

export const KFInventory = stockQuery('仓库库存查询', '/BarKFInventory')
