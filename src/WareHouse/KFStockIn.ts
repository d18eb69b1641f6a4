import { locationsFollow } from '../bills/stock'
import { byHand, byToday, byUser, constant, form, fromGoods, headerInLines, inserts } from '../kit'
import { purchaseTrade, purchaseTradeChecks, purchaseTradeLines } from './trade'

/** Goods received from a supplier. */
export const KFStockInCreate = form({
  title: '新建采购入库',
  header: purchaseTrade('RequisiteCode', 'PlanningCode', 'RewindingCode'),
  sources: { ...byToday, ...byUser, ...byHand },
  lines: {
    ...purchaseTradeLines(constant('IsReferCreate', 0), 'PurchaseOrder', 'Rewinding', 'Requisite'),
    adds: fromGoods(),
    draft: 'StockInlsshuju',
  },
  effects: locationsFollow,
  checks: purchaseTradeChecks,
  needsLines: '请选择货品',
  body: headerInLines,
  saves: inserts('/KFStockIn/Insert', 'again'),
})
