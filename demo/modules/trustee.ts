/*
 * Describes the stock held for others as one plain object: its menu, its operation types, its
 * kinds of bill and the call that lists the stock. Small builders make the documents that bills
 * cite, and shared bases such as `receipt`, `sale`, `inward` and `outward` are spread into the
 * stock bills, which add their own title, prefix and status. In all these spreads the later key
 * wins, so their order is part of each definition. The scanning modules take kinds from
 * `trustee.bills` by key and spread them again, so a change to a base here reaches the scanned
 * bills as well.
 */
import type { BillKind, Module } from '../firm.ts'
import {
  arriving,
  cite,
  fourStates,
  goods,
  internal,
  purchase,
  purchased,
  sales,
  sold,
  stockBill,
  threeStates,
  twoStates,
} from '../bills/shapes.ts'
import { stockOnHand } from '../stock.ts'

/** A document that the bills below cite; its own pages belong to other modules. */
const paper = (
  kind: Pick<BillKind, 'header' | 'required' | 'partners'>,
  name: string,
  title: string,
  prefix: string,
  more: string,
): BillKind => ({
  ...kind,
  title,
  prefix,
  id: name + 'MainID',
  number: name + 'Code',
  status: name,
  states: threeStates,
  header: `${kind.header} ${more}`,
  tables: goods(name + 'SubID', 'Quantity'),
})

/**
 * The trade gives the header, required fields and partners, and `name` gives all the keys. With
 * sales and 'Delivery', the id is DeliveryMainID, the number DeliveryCode, the status Delivery and
 * the line key DeliverySubID, with amounts in Quantity. The two codes are added after the trade's
 * own header fields, not in place of them.
 */
const notice = (trade: typeof purchase | typeof sales, name: string, title: string, prefix: string) =>
  paper(trade, name, title, prefix, 'OrderCode OriginalInvoice')
/** What has been agreed with an outside processor; it is looked for by its number under another name. */
const agreement = (word: string, title: string, prefix: string): BillKind => ({
  ...paper(purchase, word, title, prefix, 'OrderCode OriginalInvoice ContractCode TrustSendCode'),
  // The computed key picks the document's own number, whatever `word` is. For 'TrustSend', a row
  // with TrustSendCode 'F1' and OrderCode 'A7' yields InvoiceCode 'F1' and TrustOrderCode 'A7'.
  // `word` must therefore be the same one that `paper` builds the number field from, or
  // InvoiceCode comes out undefined.
  worksOut: ({ [word + 'Code']: InvoiceCode, OrderCode }) => ({ InvoiceCode, TrustOrderCode: OrderCode }),
})
/**
 * Takes its header, required fields and partners from `internal`, where `notice` takes them from a
 * trade. The keys follow `name` in the same way, so 'Ingoing' has IngoingMainID, IngoingCode and
 * IngoingSubID. The scanning module spreads both requests made here into kinds of its own, which
 * keep these keys even though they are stored under other names.
 */
const request = (name: string, title: string, prefix: string) =>
  paper(internal, name, title, prefix, 'PRCTaskCode PickingTypeCode')

/**
 * `purchase` comes after `stockBill`, so its value holds wherever both have a key, and the two
 * keys written here override both. All three outsourcing bills count in InQuantity, the issue to a
 * processor included; code that reads amounts must not expect OutQuantity there.
 */
const outsourcing = {
  ...stockBill,
  ...purchase,
  known: 'OperationTypeCode ContractCode TrustOrderCode TrustSendCode TrustAcceptCode TrustBackCode',
  tables: goods('InOutSubID', 'InQuantity', purchased),
}
/**
 * The header is put together from `purchase.header` because a key written here replaces the spread
 * one whole: leaving that part out would drop all the purchase fields. Receipts and returns to the
 * customer share this base, so both count in InQuantity. `byScanning` later replaces the four
 * states with two.
 */
const receipt = {
  ...stockBill,
  ...purchase,
  states: fourStates,
  header: purchase.header + ' EntrustTypeCode',
  known: 'ContractCode PurchaseOrderCode RewindingCode ReturnNotifyCode MentNotifyCode AddInOutCode',
  tables: goods('InOutSubID', 'InQuantity', purchased),
}
/**
 * Deliveries and the returns of sold goods share this base, so a return also counts in
 * OutQuantity. `known` lists the numbers of documents of both directions, separated by spaces, and
 * each bill narrows down by `cites` what it can really be made from.
 */
const sale = {
  ...stockBill,
  ...sales,
  states: fourStates,
  known: 'ContractCode SellOrderCode DeliveryCode RejectCode',
  tables: goods('InOutSubID', 'OutQuantity', sold),
}
/**
 * `inward` and `outward` start from this, and `transfer` reads its header, so a field added here
 * reaches production bills and transfers alike.
 */
const moving = { ...stockBill, ...internal, header: internal.header + ' OperationTypeCode' }
/**
 * For what enters a warehouse: finished goods, material handed back by production and the arriving
 * side of a transfer. Amounts are in InQuantity.
 */
const inward = { ...moving, tables: goods('InOutSubID', 'InQuantity') }
/**
 * For what leaves a warehouse: material for production and the sending side of a transfer. Amounts
 * are in OutQuantity.
 */
const outward = { ...moving, tables: goods('InOutSubID', 'OutQuantity') }
/**
 * Must be spread after `inward` or `outward`, since its header is theirs plus the target warehouse
 * and has to replace it. It has no tables, so the direction of the quantity stays with the base.
 * On the receiving side, `arriving` is spread later still and wins over both.
 */
const transfer = { states: fourStates, header: moving.header + ' AimWareHouseCode' }

/** The stock of goods that others have entrusted to the firm. */
export const trustee: Module = {
  id: '0601',
  name: '受托库存',
  folder: 'Trustee',
  menu: {
    受托入库: {
      受托入库单: 'NKStockIn',
      选择收料单入库: 'NKStockInReferRewinding',
      新建受托入库: 'NKStockInCreate',
    },
    受托退货: {
      受托退货单: 'NKStockExit',
      选择通知单退货: 'NKStockExitReferReturnNotify',
      新建受托退货: 'NKStockExitCreate',
    },
    生产: {
      生产入库单: 'NKDeliveryIn',
      选择申请单入库: 'NKDeliveryInReferIngoing',
      新建生产入库: 'NKDeliveryInCreate',
      生产领料单: 'NKPickingOut',
      选择申请单领料: 'NKPickingOutReferPickApprise',
      选择仓库领料申请: 'NKPickingOutReferPickingApply',
      生产退料单: 'NKPickingBack',
      选择申请单退料: 'NKPickingBackReferIngoing',
      新建生产退料: 'NKPickingBackCreate',
    },
    调拨: {
      调拨出库单: 'NKMoveOut',
      新建调拨出库: 'NKMoveOutCreate',
      调拨入库单: 'NKMoveIn',
      选择出库单入库: 'NKMoveInReferMoveOut',
    },
    销售: {
      销售出库单: 'NKSellOut',
      选择送货单出库: 'NKSellOutReferDelivery',
      新建销售出库: 'NKSellOutCreate',
      销售退货单: 'NKSellExit',
      选择退货单退货: 'NKSellExitReferSellOut',
      新建销售退货: 'NKSellExitCreate',
    },
    查询: { 受托库存查询: 'NKInventory' },
    委外发料: {
      委外发料单: 'NKDelegateOut',
      选择通知单发料: 'NKDelegateOutReferTrustSend',
      新建委外发料: 'NKDelegateOutCreate',
    },
    委外收货: {
      委外收货单: 'NKDelegateDeliver',
      选择验收单收货: 'NKDelegateDeliverReferTrustAccept',
      新建委外收货: 'NKDelegateDeliverCreate',
    },
    委外退货: {
      委外退货单: 'NKDelegateExit',
      选择通知单退货: 'NKDelegateExitReferTrustBack',
      新建委外退货: 'NKDelegateExitCreate',
    },
  },
  operations: {
    NK11: '来料入库 客供件入库',
    NK12: '来料退回 客供件退回',
    NK31: '代销出库 代发出库',
    NK32: '代销退货 代发退货',
    NK41: '仓间调出 车间调出',
    NK42: '仓间调入 车间调入',
    NK51: '生产领料 补料 返工领料',
    NK52: '余料退回 不良退料',
    NK53: '完工入库 返工入库 试制入库',
    NKS1: '委外发料 委外补料',
    NKS2: '委外退货 委外返修',
    NKS3: '委外完工入库 委外余料收回',
  },
  bills: {
    TrustAccept: agreement('TrustAccept', '委外验收单', 'WYS'),
    TrustBack: agreement('TrustBack', '委外退货通知单', 'WTH'),
    TrustSend: agreement('TrustSend', '委外发料通知单', 'WFL'),
    Rewinding: notice(purchase, 'Rewinding', '采购收料单', 'SLD'),
    ReturnNotify: notice(purchase, 'ReturnNotify', '退货通知单', 'THT'),
    MentNotify: notice(purchase, 'MentNotify', '换货通知单', 'HHT'),
    Delivery: notice(sales, 'Delivery', '销售送货单', 'FHD'),
    Reject: notice(sales, 'Reject', '销售退货单', 'XTD'),
    Ingoing: request('Ingoing', '产入申请单', 'RKS'),
    PickApprise: request('PickApprise', '领料申请单', 'LLS'),

    NKDelegateDeliver: {
      ...outsourcing,
      title: '委外收货单',
      prefix: 'WWR',
      status: 'DelegateDeliver',
      operations: 'NKS3',
      cites: [cite('TrustAccept')],
      samples: 900,
    },
    NKDelegateExit: {
      ...outsourcing,
      title: '委外退货单',
      prefix: 'WWT',
      status: 'DelegateExit',
      operations: 'NKS2',
      cites: [cite('TrustBack')],
    },
    NKDelegateOut: {
      ...outsourcing,
      title: '委外发料单',
      prefix: 'WWF',
      status: 'DelegateOut',
      operations: 'NKS1',
      cites: [cite('TrustSend')],
    },

    NKStockIn: {
      ...receipt,
      title: '受托入库单',
      prefix: 'STR',
      status: 'StockIn',
      // A receipt made by hand tells how the goods are entrusted in place of how they are bought.
      required: 'DeptCode BaccCode WareHouseCode',
      cites: [cite('Rewinding', 'Rewinding', 'Rewinding')],
      // Only what a customer has entrusted without a note is weighed.
      agree({ header, tables }) {
        // Read once from the header, since it holds for the whole bill. The lines are changed in
        // place: each loses its InTaxPrice, but the net weight is set just for bills made by hand.
        // There a line with InQuantity 40 gets NetWeightQuantity 40, while a line of a bill made
        // from a note keeps whatever weight it had. The scanned receipt switches this step off by
        // setting `agree` to undefined.
        const byHand = header.GenerationTypeNumber === 'ManuallyCreate'
        for (const line of tables.SubTable!) {
          delete line.InTaxPrice
          if (byHand) line.NetWeightQuantity = line.InQuantity
        }
      },
    },
    NKStockExit: {
      ...receipt,
      title: '受托退货单',
      prefix: 'STT',
      status: 'StockExit',
      cites: [cite('ReturnNotify', 'ReturnNotify', 'ReturnNotify')],
    },

    NKDeliveryIn: {
      ...inward,
      title: '生产入库单',
      prefix: 'SCR',
      status: 'DeliveryIn',
      operations: 'NK53',
      cites: [cite('Ingoing', 'Ingoing', 'Ingoing')],
    },
    NKPickingOut: {
      ...outward,
      title: '生产领料单',
      prefix: 'SCL',
      status: 'PickingOut',
      operations: 'NK51',
      cites: [
        cite('PickApprise', 'PickApprise', 'PickApprise'),
        cite('PickingApply', 'KFPickingApply', 'PickingApply'),
      ],
    },
    NKPickingBack: {
      ...inward,
      title: '生产退料单',
      prefix: 'SCT',
      status: 'PickingBack',
      states: twoStates,
      operations: 'NK52',
      cites: [cite('Ingoing', 'Ingoing', 'Ingoing')],
    },

    NKMoveOut: {
      ...outward,
      ...transfer,
      title: '调拨出库单',
      prefix: 'DBC',
      status: 'MoveOut',
      operations: 'NK41',
    },
    NKMoveIn: {
      ...inward,
      ...transfer,
      title: '调拨入库单',
      prefix: 'DBR',
      status: 'MoveIn',
      operations: 'NK42',
      ...arriving('NKMoveOut'),
    },

    NKSellOut: {
      ...sale,
      title: '销售出库单',
      prefix: 'XSC',
      status: 'SellOut',
      cites: [{ ...cite('Delivery', 'Delivery', 'Delivery'), asCited: true }],
    },
    NKSellExit: {
      ...sale,
      title: '销售退库单',
      prefix: 'XST',
      status: 'SellExit',
      actionId: 'StockInMainID',
      cites: [{ ...cite('Reject', 'Reject', 'Reject'), refer: 'ReferSellOut', asCited: true }],
    },
  },
  calls: { '/NKInventory/getList': stockOnHand },
}
