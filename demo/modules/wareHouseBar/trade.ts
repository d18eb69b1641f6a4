/*
 * Builds the purchase bills for goods coming in and going back on one shared base, which holds the
 * known document codes, the required fields and the line table. Each bill adds its title, prefix,
 * status word and the documents it cites. Where open is set it names the status a cited document
 * must have: orders are cited with 03 for a receipt and with 04 for a return.
 */
import type { Cite, Module } from '../../firm.ts'
import { recordedAs } from '../../bills/records.ts'
import { cite, fourStates, goods, purchase, purchased, stockBill } from '../../bills/shapes.ts'

/**
 * A page with Refer in its name ends in the word its bill cites: KFStockInReferPlanning goes with
 * the cite of Planning. A new source therefore needs both an entry here and a cite below.
 */
export const menu: Module['menu'] = {
  扫码采购入库: {
    采购入库单: 'KFStockIn',
    选择订单入库: 'KFStockInReferOrder',
    选择收料单入库: 'KFStockInReferRewinding',
    选择计划入库: 'KFStockInReferPlanning',
    扫码采购入库: 'KFStockInBarCreate',
  },
  扫码采购退库: {
    采购退库单: 'KFStockExit',
    选择入库单退货: 'KFStockExitReferStockIn',
    选择订单退货: 'KFStockExitReferOrder',
    选择退货通知退货: 'KFStockExitReferReturnNotify',
    选择换货通知退货: 'KFStockExitReferMentNotify',
    扫码采购退库: 'KFStockExitBarCreate',
  },
}

/** How a purchase is invoiced is told once its invoice comes. */
const buying = {
  ...stockBill,
  ...purchase,
  states: fourStates,
  known:
    'ContractCode PurchaseOrderCode PlanningCode RewindingCode ReturnNotifyCode MentNotifyCode AddInOutCode',
  required: 'DeptCode BaccCode PurchaseTypeCode WareHouseCode',
  tables: goods('InOutSubID', 'InQuantity', purchased),
}

/** Goods are still to come for some orders, and can go back when they have come. */
const orders = (open: string): Cite => ({ ...cite('Order', 'CGBuyOrder', 'PurchaseOrder'), open })

/** What suppliers deliver, and what they get back. */
export const bills: Module['bills'] = {
  BarKFStockIn: {
    ...buying,
    also: recordedAs('CGStockIn'),
    title: '采购入库单',
    prefix: 'BGR',
    status: 'StockIn',
    billCode: 'KF11',
    cites: [
      { ...cite('Rewinding', 'CGRewinding', 'Rewinding'), open: '03' },
      orders('03'),
      { ...cite('Planning', 'CGPlanning'), open: '03' },
    ],
  },
  BarKFStockExit: {
    ...buying,
    also: recordedAs('CGStockExit'),
    title: '采购退库单',
    prefix: 'BGT',
    status: 'StockExit',
    billCode: 'KF12',
    cites: [
      cite('ReturnNotify', 'ReturnNotify', 'ReturnNotify'),
      cite('MentNotify', 'MentNotify', 'MentNotify'),
      orders('04'),
      cite('StockIn', 'BarKFStockIn', 'AddInOut'),
    ],
  },
}
