/*
 * Describes the purchasing module: its menu, its bills from requisition to stock records, and the
 * calls for its queries. Orders are cited by receipts and receipts by inspections, and the same
 * cite that creates a receipt also serves to count what an order has received. Checking a receipt
 * or an inspection moves the receipt on towards the warehouse. Bill kinds are put together from
 * `storyOf` and `bill`, with their own keys last so that these win.
 */
import type { Actions, BillKind, Book, Cite, Firm, Module, Table } from '../firm.ts'
import { tablesIn, text } from '../answers.ts'
import { citedOf } from '../bills/cites.ts'
import { foundByTrader } from '../bills/records.ts'
import {
  attachments,
  contact,
  goods,
  office,
  purchased,
  restOfLines,
  statesNamed,
  unitAs,
} from '../bills/shapes.ts'
import { rounded } from '../packages.ts'
import { stockOfGoods, stockOnHand } from '../stock.ts'
import { priceHistory, purchasePrices, supplierBalances } from './purchase/queries.ts'
import { storyOf } from './purchase/story.ts'

/**
 * Derives the key fields from one word: 'Order' gives OrderMainID and OrderCode. The prefix is
 * left out of the type because it has to come from `storyOf`, which is spread beside it.
 */
const bill = (
  title: string,
  word: string,
  status: string,
  states: string,
  header: string,
): Omit<BillKind, 'prefix'> => ({
  title,
  id: word + 'MainID',
  number: word + 'Code',
  status,
  states: statesNamed(states),
  partners: 'Supplier',
  header: `${office} PurchaseTypeCode ${header}`,
})

const files = { ...attachments, least: 0 }
/**
 * Orders and receipts share this, so both price their lines by the same pair of fields.
 */
const taxed: Partial<Table> = { counted: 'once', price: ['InTaxPrice', 'InTaxMoney'] }

/** Ticked lines come back with what is left of them, and with the unit, in words of their own. */
const inOwnWords: Partial<Cite> = {
  lineTakes: { ReferQuantity: 'MayReferQuantity', ...unitAs('PR') },
  asks: 'Quantity UnitCode UnitName UnitBaseRate',
}
/**
 * Used twice, to create receipts from orders and to count deliveries in `withDeliveries`; one
 * definition keeps both to the same ids and quantities.
 */
const ofOrders = restOfLines('Order', 'CGBuyOrder', inOwnWords)
/**
 * The inspection spreads this and then its `lineTakes` once more, because a nested object is
 * replaced and not merged; without that the unit and ReferQuantity would be lost.
 */
const ofDeliveries = restOfLines('Rewinding', 'CGRewinding', inOwnWords)

/** An order tells how much of it has been delivered by now. */
const withDeliveries = ({ getOne }: Actions, _: Book, firm: Firm): Actions => ({
  // The received amounts are worked out on each reading and added to the answer, so they follow
  // the receipts without the order being written to.
  getOne(body, user) {
    const answer = getOne!(body, user)
    // Prepared once before the loop and then asked for each line by order id and line id.
    const cited = citedOf(firm.book('CGRewinding'), ofOrders)
    for (const line of tablesIn(answer).SubTable!) {
      const EReceiveQuantity = cited(body.id, line.OrderSubID)
      // An order line of 100 with 30 received leaves 70. Rounding to four digits removes binary
      // remainders, such as 0.3 - 0.1 giving 0.19999999999999998. A receipt above the order gives
      // a negative rest.
      const ENoReceiveQuantity = rounded(Number(line.Quantity) - EReceiveQuantity, 4)
      Object.assign(line, { EReceiveQuantity, ENoReceiveQuantity })
    }
    return answer
  },
})

/** Goods go on to the warehouse once they have been inspected; those that need no inspection do so at once. */
const inspected = ({ Check }: Actions, { find }: Book, firm: Firm): Actions => ({
  // The common check runs first, so if it throws, no receipt changes its state.
  Check(body, user) {
    const answer = Check!(body, user)
    // Collects the receipts behind the inspected lines; one may appear several times, which does
    // no harm as the list is only searched.
    const cited = find(body.InspectMainID).tables.SubTable!.map(({ RewindingMainID }) =>
      text(RewindingMainID),
    )
    // Only receipts in state '02' move to '03'. One in any other state is left alone, so a receipt
    // already further on is not set back. One cited line is enough to move the whole receipt.
    for (const note of firm.book('CGRewinding').bills)
      if (note.state === '02' && cited.includes(note.id)) note.state = '03'
    return answer
  },
})
/**
 * Skips the inspection state for receipts that need none, after the common check has set its own
 * state.
 */
const delivered = ({ Check }: Actions, { find }: Book): Actions => ({
  Check(body, user) {
    const answer = Check!(body, user)
    const note = find(body.RewindingMainID)
    // Empty, '0' and 'false' all mean no inspection, as the flag may come as text, number or
    // boolean. A single line with another value, such as '1', holds the whole receipt back; a
    // receipt without lines moves on.
    if (!note.tables.SubTable!.some(({ IsInspect }) => !['', '0', 'false'].includes(text(IsInspect))))
      note.state = '03'
    return answer
  },
})

/**
 * Receipts into stock and returns share the word 'InOut', so both use InOutMainID, InOutCode and
 * InOutSubID and count in InQuantity; they differ in title, states and a few known fields.
 */
const record = (
  controller: 'CGStockIn' | 'CGStockExit',
  title: string,
  status: string,
  states: string,
  known: string,
) => ({
  known: `PurchaseOrderCode PayingPurchaseMoney ${known}`,
  ...storyOf(controller),
  ...bill(
    title,
    'InOut',
    status,
    states,
    `${contact} CountermanCode BaccCode BillingTypeCode PaymentTermCode WareHouseCode`,
  ),
  tables: goods('InOutSubID', 'InQuantity', { counted: 'once', ...purchased, sums: 'InTaxMoney' }),
  also: foundByTrader,
})

/** What the firm buys, from the requisition to the goods in stock. */
export const purchase: Module = {
  id: '0604',
  name: '采购管理',
  folder: 'Purchase',
  menu: {
    申请与订货: { 采购申请: 'CGRequisite', 采购计划: 'CGPlanning', 采购订单: 'CGBuyOrder' },
    收料与质检: {
      选择订单收料: 'CGRewindingReferOrder',
      采购收料: 'CGRewinding',
      选择到货质检: 'CGInspectReferRewinding',
      采购质检: 'CGInspect',
    },
    入库与退库: { 采购入库记录: 'CGStockIn', 采购退库记录: 'CGStockExit' },
    采购查询: {
      货品库存: 'CGInventory',
      采购价格: 'CGBuyingPrice',
      供应商余额: 'CGSupplierBalance',
    },
  },
  bills: {
    CGRequisite: {
      ...storyOf('CGRequisite'),
      ...bill(
        '采购申请',
        'Requisite',
        'Requisite',
        '未提交 审批中 订货中 已到货 已关闭',
        'SupplyBranchCode ExigenceFlag',
      ),
      road: 'shown',
      required: 'DeptCode PersonCode BusinessTypeID CompanyID PurchaseTypeCode SupplyBranchCode',
      tables: { ...goods('RequisiteSubID', 'Quantity', { counted: 'once' }), RequisiteDocumentTable: files },
      // Adds a stock query to the requisition without needing the common actions, so the factory
      // takes no arguments.
      also: () => ({ InventoryQuery: stockOfGoods }),
    },
    CGPlanning: {
      ...storyOf('CGPlanning'),
      ...bill(
        '采购计划',
        'Planning',
        'Planning',
        '未提交 审批中 执行中 已到货',
        'ExecutionTypeCode SupplyBranchCode',
      ),
      tables: {
        ...goods('PlanningSubID', 'Quantity', { counted: 'once', ...purchased }),
        RequisiteTable: { id: 'RequisiteSubID', counted: 'once' },
      },
    },
    CGBuyOrder: {
      ...storyOf('CGBuyOrder'),
      ...bill(
        '采购订单',
        'Order',
        'Order',
        '待提交 审批中 待收货 已完成 已关闭',
        'BaccCode ContractCode BillingTypeCode',
      ),
      open: '03',
      known: 'OrderMoney EInvoiceMoney EApplyMoney EPaymentMoney',
      road: 'shown',
      tables: { ...goods('OrderSubID', 'Quantity', taxed), OrderDocumentTable: files },
      also: withDeliveries,
    },
    CGRewinding: {
      ...storyOf('CGRewinding'),
      ...bill(
        '采购收料单',
        'Rewinding',
        'Rewinding',
        '待审核 质检中 待入库 已入库',
        'BaccCode WareHouseCode BillingTypeCode PaymentTermCode TransferWayCode SettleCode OrderCode',
      ),
      required: 'DeptCode PersonCode BusinessTypeID CompanyID BaccCode PurchaseTypeCode BillingTypeCode',
      tables: goods('RewindingSubID', 'Quantity', taxed),
      cites: [ofOrders],
      also: delivered,
    },
    CGInspect: {
      ...storyOf('CGInspect'),
      ...bill(
        '采购质检单',
        'Inspect',
        'Inspect',
        '待审核 已审核',
        'BaccCode WareHouseCode InspectMethodCode OrderCode RewindingCode',
      ),
      required: 'DeptCode PersonCode PurchaseTypeCode',
      tables: goods('InspectSubID', 'Quantity', { counted: 'once' }),
      cites: [
        {
          ...ofDeliveries,
          flagged: 'IsInspect',
          lineTakes: { ...ofDeliveries.lineTakes, CanReceiveQuantity: 'MayReferQuantity' },
        },
      ],
      also: inspected,
    },
    CGStockIn: record(
      'CGStockIn',
      '采购入库单',
      'StockIn',
      '待审核 待过账 待开票 待付款',
      'RewindingCode EPayingPurchaseMoney EPayingInvoiceMoney EPayingApplyMoney EPayingPaymentMoney',
    ),
    CGStockExit: record('CGStockExit', '采购退库单', 'StockExit', '待审核 待过账 待开票', 'ReturnNotifyCode'),
  },
  calls: {
    '/CGInventory/getList': stockOnHand,
    '/CGBuyingPrice/getList': purchasePrices,
    '/CGBuyingPrice/getOne': priceHistory,
    '/CGSupplierBalance/getList': supplierBalances,
  },
}
