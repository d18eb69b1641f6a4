import type { Row } from '../answers.ts'
import type { Book } from '../bills/book.ts'
import { leftOf } from '../bills/cites.ts'
import type { BillKind, Cite, Table } from '../bills/kinds.ts'
import { attachments, contact, goods, office, purchased } from '../bills/shapes.ts'
import type { Firm } from '../bills/store.ts'
import type { Actions } from '../bills/actions.ts'
import { priceHistory, purchasePrices, supplierBalances } from '../purchaseQueries.ts'
import { prefixOf, storyOf } from '../purchases.ts'
import { stockOfGoods, stockOnHand } from '../stock.ts'
import type { Module } from './index.ts'

const bill = (
  controller: Parameters<typeof storyOf>[0],
  title: string,
  word: string,
  status: string,
  states: string,
  header: string,
): BillKind => ({
  title,
  prefix: prefixOf(controller),
  id: word + 'MainID',
  number: word + 'Code',
  status,
  states: Object.fromEntries(states.split(' ').map((state, place) => [`0${place + 1}`, state])),
  partners: 'Supplier',
  header: `${office} PurchaseTypeCode ${header}`,
  samples: storyOf(controller),
})

const files = { ...attachments, least: 0 }
const taxed: Partial<Table> = { counted: true, price: ['InTaxPrice', 'InTaxMoney'] }

/** Ticked lines are handed over with what is left of them, and come back in words of their own. */
const citing = (word: string, document: string, from: string): Cite => ({
  refer: 'Refer' + word,
  create: word + 'Create',
  from,
  lines: true,
  hands: `${document}MainID ${document}SubID MayReferQuantity`,
  origin: { id: document + 'MainID', line: document + 'SubID', number: document + 'Code' },
  measured: {},
  renames: {
    ReferQuantity: 'Quantity',
    PRUnitCode: 'UnitCode',
    PRUnitName: 'UnitName',
    PRUnitBaseRate: 'UnitBaseRate',
  },
})
const ofOrders: Cite = { ...citing('Order', 'Order', 'CGBuyOrder'), state: '03' }
const ofDeliveries = citing('Rewinding', 'Rewinding', 'CGRewinding')

/** An order tells how much of it has been delivered by now. */
const withDeliveries = ({ getOne }: Actions, book: Book, firm: Firm): Actions => ({
  getOne(body, user) {
    const answer = getOne!(body, user)
    for (const line of (answer.data as Record<string, Row[]>).SubTable!) {
      const left = leftOf(firm.book('CGRewinding'), ofOrders, book, book.find(body.id), line)
      Object.assign(line, { ENoReceiveQuantity: left, EReceiveQuantity: Number(line.Quantity) - left })
    }
    return answer
  },
})

const record = (controller: 'CGStockIn' | 'CGStockExit', title: string, status: string, states: string) => ({
  ...bill(
    controller,
    title,
    'InOut',
    status,
    states,
    `${contact} CountermanCode BaccCode BillingTypeCode PaymentTermCode WareHouseCode`,
  ),
  tables: goods('InOutSubID', 'InQuantity', { counted: true, ...purchased }),
})

/** What the firm buys, from the requisition to the goods in stock. */
export const purchase: Module = {
  id: '0621',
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
      ...bill(
        'CGRequisite',
        '采购申请',
        'Requisite',
        'Requisite',
        '未提交 审批中 订货中 已到货 已关闭',
        'SupplyBranchCode ExigenceFlag',
      ),
      road: 'shown',
      required: 'DeptCode PersonCode BusinessTypeID CompanyID PurchaseTypeCode SupplyBranchCode',
      tables: { ...goods('RequisiteSubID', 'Quantity', { counted: true }), RequisiteDocumentTable: files },
      also: () => ({ InventoryQuery: stockOfGoods }),
    },
    CGPlanning: {
      ...bill(
        'CGPlanning',
        '采购计划',
        'Planning',
        'Planning',
        '未提交 审批中 执行中 已到货',
        'ExecutionTypeCode SupplyBranchCode',
      ),
      tables: {
        ...goods('PlanningSubID', 'Quantity', { counted: true, ...purchased }),
        RequisiteTable: { id: 'RequisiteSubID' },
      },
    },
    CGBuyOrder: {
      ...bill(
        'CGBuyOrder',
        '采购订单',
        'Order',
        'Order',
        '待提交 审批中 待收货 已完成 已关闭',
        'BaccCode ContractCode BillingTypeCode',
      ),
      road: 'shown',
      tables: { ...goods('OrderSubID', 'Quantity', taxed), OrderDocumentTable: files },
      also: withDeliveries,
    },
    CGRewinding: {
      ...bill(
        'CGRewinding',
        '采购收料单',
        'Rewinding',
        'Rewinding',
        '待审核 质检中 待入库 已入库',
        'BaccCode WareHouseCode BillingTypeCode PaymentTermCode TransferWayCode SettleCode OrderCode',
      ),
      required: 'DeptCode PersonCode BusinessTypeID CompanyID BaccCode PurchaseTypeCode BillingTypeCode',
      tables: goods('RewindingSubID', 'Quantity', taxed),
      cites: [ofOrders],
    },
    CGInspect: {
      ...bill(
        'CGInspect',
        '采购质检单',
        'Inspect',
        'Inspect',
        '待审核 已审核',
        'BaccCode WareHouseCode InspectMethodCode OrderCode RewindingCode',
      ),
      required: 'DeptCode PersonCode PurchaseTypeCode',
      tables: goods('InspectSubID', 'Quantity', { counted: true }),
      cites: [
        {
          ...ofDeliveries,
          measured: { flag: 'IsInspect' },
          renames: { ...ofDeliveries.renames, CanReceiveQuantity: 'Quantity' },
        },
      ],
    },
    CGStockIn: record('CGStockIn', '采购入库单', 'StockIn', '待审核 待过账 待开票 待付款'),
    CGStockExit: record('CGStockExit', '采购退库单', 'StockExit', '待审核 待过账 待开票'),
  },
  calls: {
    '/CGInventory/getList': stockOnHand,
    '/CGBuyingPrice/getList': purchasePrices,
    '/CGBuyingPrice/getOne': priceHistory,
    '/CGSupplierBalance/getList': supplierBalances,
  },
}
