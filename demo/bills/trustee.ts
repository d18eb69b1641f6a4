/*
 * Builds the record of warehouse bill kinds together with the papers they cite, as plain data put
 * together once when the module loads. Common bases are spread first and each entry then adds or
 * replaces properties, so the order within a literal decides which value holds. Header lists are
 * the exception: they are extended by copying the base's list, as a spread alone would replace it.
 * The lists of operation types and warehouses must be filled before this module loads, since
 * moving reads them straight away.
 */
import { lists } from '../masters.ts'
import { cite, fourTabs, purchase, sales, stockBill, threeTabs, type BillKind } from './kinds.ts'

/**
 * Serves both the papers that production writes and the bills made by moving, so a field added
 * here appears in all of them.
 */
const workshop = {
  header: ['DeptCode', 'PersonCode', 'CountermanCode', 'WareHouseCode', 'ProjectCode', 'Remark'],
  required: ['DeptCode', 'WareHouseCode'],
}

/** A document that bills cite; it has no pages of its own here. */
const paper = (
  kind: Pick<BillKind, 'header' | 'required' | 'partners' | 'price'>,
  name: string,
  title: string,
  prefix: string,
  ...header: string[]
): BillKind => ({
  ...kind,
  title,
  prefix,
  id: name + 'MainID',
  number: name + 'Code',
  lineId: name + 'SubID',
  status: name,
  tabs: threeTabs,
  header: [...kind.header, ...header],
  quantity: 'Quantity',
  samples: 70,
})

/** What the trade departments announce to the warehouse. */
const notice = (trade: typeof purchase | typeof sales, name: string, title: string, prefix: string) =>
  paper(trade, name, title, prefix, 'OrderCode', 'OriginalInvoice')

/** What production asks of it. */
const request = (name: string, title: string, prefix: string, ...header: string[]) =>
  paper(workshop, name, title, prefix, 'PRCTaskCode', ...header)

/** The operation types of a bill are those of its kind's code. */
const moving = (code: string, ...header: string[]) => ({
  ...stockBill,
  ...workshop,
  header: [...workshop.header, 'OperationTypeCode', ...header],
  choices: {
    OperationTypeCode: lists.OperationType!.filter(({ more }) => more.BillKind === code),
    AimWareHouseCode: lists.WareHouse!,
  },
})

/**
 * The key and the name can differ: TrustAccept, TrustBack and TrustSend are all named Invoice, so
 * they share InvoiceMainID, InvoiceCode and InvoiceSubID and are told apart by key and prefix. For
 * the others both are the same, so Ingoing has IngoingMainID. Bills cite by key, so renaming one
 * here means changing the cites below.
 */
const documents: Record<string, BillKind> = {
  TrustAccept: notice(purchase, 'Invoice', '委外验收单', 'WYS'),
  TrustBack: notice(purchase, 'Invoice', '委外退货通知单', 'WTH'),
  TrustSend: notice(purchase, 'Invoice', '委外发料通知单', 'WFL'),
  Rewinding: notice(purchase, 'Rewinding', '收料单', 'SLD'),
  ReturnNotify: notice(purchase, 'ReturnNotify', '退货通知单', 'THT'),
  Delivery: notice(sales, 'Delivery', '发货单', 'FHD'),
  Reject: notice(sales, 'Reject', '销售退货单', 'XTD'),
  Ingoing: request('Ingoing', '入库申请单', 'RKS'),
  PickApprise: request('PickApprise', '领料申请单', 'LLS', 'PickingTypeCode'),
  PickingApply: request('PickingApply', '仓库领料单', 'CLL'),
}

/**
 * The header must come after the spread of purchase, whose own list would otherwise win and drop
 * TrustSendCode.
 */
const outsourcing = {
  ...stockBill,
  ...purchase,
  header: [...purchase.header, 'TrustSendCode'],
  quantity: 'InQuantity',
}

/**
 * Like outsourcing, but tabs are set after both spreads, so that fourTabs holds whatever the bases
 * bring.
 */
const receipt = {
  ...stockBill,
  ...purchase,
  tabs: fourTabs,
  header: [...purchase.header, 'PurchaseOrderCode'],
  quantity: 'InQuantity',
}

/**
 * Both sales bills start from this and differ in their number prefix, status and the paper they
 * cite.
 */
const sale = {
  ...stockBill,
  ...sales,
  tabs: fourTabs,
  header: [...sales.header, 'SellOrderCode'],
  quantity: 'OutQuantity',
}

/**
 * The papers stand in the same record as the bills, so a cited key can be looked up beside the
 * bill that cites it; NKMoveIn cites another bill this way, NKMoveOut. Entries override their base
 * where they differ: NKStockIn shortens required, NKPickingBack has tabs for 01 and 02 only, and
 * NKSellExit replaces the refer that cite returns. The code passed to moving selects choices: NK53
 * leaves the operation types whose BillKind is NK53.
 */
export const trustee: Record<string, BillKind> = {
  ...documents,

  NKDelegateDeliver: {
    ...outsourcing,
    title: '委外收货单',
    status: 'DelegateDeliver',
    prefix: 'WWR',
    cites: [cite('TrustAccept')],
    samples: 900,
  },
  NKDelegateExit: {
    ...outsourcing,
    title: '委外退货单',
    status: 'DelegateExit',
    prefix: 'WWT',
    cites: [cite('TrustBack')],
  },
  NKDelegateOut: {
    ...outsourcing,
    title: '委外发料单',
    status: 'DelegateOut',
    prefix: 'WWF',
    cites: [cite('TrustSend')],
  },

  NKStockIn: {
    ...receipt,
    title: '受托入库单',
    status: 'StockIn',
    prefix: 'STR',
    // A receipt made by hand tells how the goods are entrusted in place of how they are bought.
    required: ['DeptCode', 'BaccCode', 'WareHouseCode'],
    cites: [cite('Rewinding', 'Rewinding', 'Rewinding')],
  },
  NKStockExit: {
    ...receipt,
    title: '受托退货单',
    status: 'StockExit',
    prefix: 'STT',
    cites: [cite('ReturnNotify', 'ReturnNotify', 'ReturnNotify')],
  },

  NKDeliveryIn: {
    ...moving('NK53'),
    title: '生产入库单',
    status: 'DeliveryIn',
    prefix: 'SCR',
    quantity: 'InQuantity',
    cites: [cite('Ingoing', 'Ingoing', 'Ingoing')],
  },
  NKPickingOut: {
    ...moving('NK51'),
    title: '生产领料单',
    status: 'PickingOut',
    prefix: 'SCL',
    quantity: 'OutQuantity',
    cites: [
      cite('PickApprise', 'PickApprise', 'PickApprise'),
      cite('PickingApply', 'PickingApply', 'PickingApply'),
    ],
  },
  NKPickingBack: {
    ...moving('NK52'),
    title: '生产退料单',
    status: 'PickingBack',
    tabs: { saved: '01', submitted: '02' },
    prefix: 'SCT',
    quantity: 'InQuantity',
    cites: [cite('Ingoing', 'Ingoing', 'Ingoing')],
  },

  NKMoveOut: {
    ...moving('NK41', 'AimWareHouseCode'),
    title: '调拨出库单',
    status: 'MoveOut',
    tabs: fourTabs,
    prefix: 'DBC',
    quantity: 'OutQuantity',
  },
  NKMoveIn: {
    ...moving('NK42', 'AimWareHouseCode'),
    title: '调拨入库单',
    status: 'MoveIn',
    tabs: fourTabs,
    prefix: 'DBR',
    quantity: 'InQuantity',
    cites: [{ ...cite('MoveOut', 'NKMoveOut', 'AddInOut'), asks: ['OperationTypeCode'] }],
  },

  NKSellOut: {
    ...sale,
    title: '销售出库单',
    status: 'SellOut',
    prefix: 'XSC',
    cites: [{ ...cite('Delivery', 'Delivery', 'Delivery'), asCited: true }],
  },
  NKSellExit: {
    ...sale,
    title: '销售退货单',
    actionId: 'StockInMainID',
    status: 'SellExit',
    prefix: 'XST',
    cites: [{ ...cite('Reject', 'Reject', 'Reject'), refer: 'ReferSellOut', asCited: true }],
  },
}
