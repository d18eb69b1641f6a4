/*
 * Sets up the pages for goods sent back to a supplier. Orders, return notices, exchange notices
 * and receipts each have a refer page, and these lead to one citing page.
 */
import { bought, partOf } from '../bills/documents'
import { ownPurchase } from './trade'

/** Goods sent back to a supplier, by hand or from orders, notices and receipts. */
const bill = ownPurchase({
  name: '采购退库',
  controller: '/KFStockExit',
  status: 'StockExit',
  numbers: partOf('ReturnNotify', 'Planning', 'AddInOut', 'MentNotify'),
  documents: ['AddInOut', 'MentNotify', 'ReturnNotify'],
})

export const KFStockExit = bill.list({ details: 'KFStockExitDetails', creates: 'KFStockExitCreate' })
export const KFStockExitDetails = bill.details({ update: 'KFStockExitUpdate' })

export const KFStockExitReferOrder = bill.refer(bought.orders, 'KFStockExitCiteCreate', 1)
export const KFStockExitReferReturnNotify = bill.refer(bought.returns, 'KFStockExitCiteCreate', 2)
export const KFStockExitReferMentNotify = bill.refer(bought.exchanges, 'KFStockExitCiteCreate', 3)
export const KFStockExitReferStockIn = bill.refer(bought.receipts, 'KFStockExitCiteCreate', 4)

/**
 * The keys repeat the codes of the refer pages, so a return notice, passed on with 2, loads from
 * /ReturnNotifyCreate.
 */
export const KFStockExitCiteCreate = bill.takeOver({
  1: '/OrderCreate',
  2: '/ReturnNotifyCreate',
  3: '/MentNotifyCreate',
  4: '/StockExitCreate',
})
/**
 * A bill made by hand leaves out MentNotify, which the bill otherwise has among its documents.
 */
export const KFStockExitCreate = bill.create({ without: 'MentNotify' })
export const KFStockExitUpdate = bill.update()
