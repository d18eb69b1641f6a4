import {
  about,
  labelled,
  looked,
  pairsFrom,
  picked,
  shown,
  typed,
  type Field,
  type Filter,
  type Pairs,
} from '../kit'
import { more } from './bill'
import { applicationCard, transferCard } from './cards'
import * as by from './filters'
import { workshop } from './internal'

/** What the number of a document is called, by the word with which its key begins. */
const numbers = {
  Contract: '合同编号',
  Quote: '报价单号',
  // So whoever writes orders calls his own.
  Order: '订单号',
  SellOrder: '销售订单号',
  Delivery: '送货单号',
  Reject: '退货单号',
  Returning: '退回单号',
  PurchaseOrder: '采购订单号',
  Requisite: '采购申请单号',
  Planning: '计划单号',
  Rewinding: '到货单号',
  ReturnNotify: '退货通知单号',
  MentNotify: '换货通知单号',
  AddInOut: '出入库单号',
  Pound: '磅单号',
  EntrustContract: '受托合同编号',
  EntrustOrder: '受托订单号',
  TrustOrder: '委外订单号',
  TrustAccept: '验收通知单号',
  TrustBack: '退货通知单号',
  TrustSend: '发料通知单号',
  Ingoing: '产入申请单号',
  PickApprise: '领料申请单号',
  PickingApply: '仓库领料申请单号',
  ApplyMove: '调拨申请单号',
} as const
export type Numbered = keyof typeof numbers

/** The documents of which a bill is part, as far as it knows them. */
export const partOf = <Word extends Numbered>(...words: readonly Word[]) =>
  more(...words.map(word => shown(`${word}Code` as const, numbers[word])))

const documents = Object.entries(numbers).map(([word, label]) => shown(word + 'Code', label))
/** The documents that a line with these fields names. */
export const documentsIn = (fields: readonly Field[]) =>
  documents.filter(({ key }) => fields.some(field => field.key === key))
/** All that a bill and its lines may name, but for itself. */
export const documentsBeside = (own: string) => documents.filter(({ key }) => key !== own)

/** A document is looked for by its number, and so is what is made of it. */
export const numberOf = <Word extends Numbered>(word: Word) => typed(`${word}Code` as const, numbers[word])

/** Documents that stock bills cite, by whatever controller they are listed. */

/** Under which names a row tells its document: by the word for it, or as the bills that are made of it call it. */
export const namedAs = (...words: string[]) => ({
  id: `{${words.map(word => word + 'MainID').join('|')}}`,
  number: `{${words.map(word => word + 'Code').join('|')}}`,
})

/** What production works on; some of its requests know that only as what they refer to. */
export const taskOf = '{PRCTaskCode|ReferBillCode}'

/** Requests of production to take goods into a warehouse: receipts and picking returns cite them. */
export const productionRequests = {
  title: '选择产入申请单',
  action: '/ReferIngoing',
  filters: [...by.documentOf(workshop), by.materialSort, by.task, numberOf('Ingoing')],
  id: 'IngoingMainID',
  number: 'IngoingCode',
  shows: { 单据日期: 'BillDate', [workshop.dept]: about('DeptName'), 生产任务单号: taskOf },
}

/** Transfers that somebody has applied for. */
export const transferApplications = {
  title: '选择调拨申请单',
  action: '/ReferApplyMove',
  filters: [...by.documentOf({ dept: '申请部门' }), by.materialSort, by.outOf, numberOf('ApplyMove')],
  id: 'ApplyMoveMainID',
  number: 'ApplyMoveCode',
  shows: applicationCard,
}

/** Transfers that have left a warehouse, and are still to arrive in another. */
export const transferIssues = {
  title: '选择调拨出库单',
  action: '/ReferMoveOut',
  filters: [...by.document, by.materialSort, by.outOf, by.number, by.into],
  id: 'InOutMainID',
  number: 'InOutCode',
  shows: transferCard,
}

/** What production asks a warehouse for. */
export const pickingRequests = {
  title: '选择领料申请单',
  action: '/ReferPickApprise',
  filters: [
    ...by.document,
    by.materialSort,
    by.wareHouse,
    by.task,
    looked('PickingType', '领料类型', 'PickingType'),
    numberOf('PickApprise'),
  ],
  id: 'PickAppriseMainID',
  number: 'PickAppriseCode',
  shows: {
    单据日期: 'BillDate',
    部门: about('DeptName'),
    领料类型: 'PickingTypeName',
    生产任务单号: 'PRCTaskCode',
  },
}

export const pickingApplications = {
  title: '选择仓库领料申请',
  action: '/ReferPickingApply',
  filters: [...by.document, by.materialSort, by.wareHouse, numberOf('PickingApply')],
  id: 'PickingApplyMainID',
  number: 'PickingApplyCode',
  shows: { 单据日期: 'BillDate', 部门: about('DeptName'), 仓库: 'WareHouseName' },
}

/** Receipts whose goods production fetches at once. */
export const stockReceipts = {
  title: '选择入库单',
  action: '/ReferStockIn',
  filters: [
    picked('ApplyDept', '申请部门', 'DeptRef'),
    ...by.date,
    by.material,
    by.materialSort,
    by.wareHouse,
    by.number,
  ],
  id: 'InOutMainID',
  number: 'InOutCode',
  shows: {
    单据日期: 'BillDate',
    供应商: about('BaccName'),
    部门: labelled('DeptName'),
    仓库: 'WareHouseName',
  },
}

/** Documents that a purchase or a sale goes by; their keys begin with `word`. */
export interface Traded {
  word: string
  /** The word by which bills name them, where that is another. */
  onBills?: Numbered
  called: string
  action?: string
  /** They are found by their number, mostly among the last; what else they are found by stands in their rows, too. */
  numbered?: Filter
  also?: Filter[]
  shows?: Pairs
  /** What the department is called that has written them. */
  dept?: string
}

export const traded = (
  party: Field,
  { word, onBills, called, numbered, also = [], dept = '部门', ...differs }: Traded,
) => ({
  title: '选择' + called,
  action: '/Refer' + word,
  filters: [...by.documentOf({ dept }), ...[numbered ?? []].flat(), by.materialSort, party, ...also],
  ...(onBills ? namedAs(word, onBills) : { id: word + 'MainID', number: word + 'Code' }),
  shows: {
    单据日期: 'BillDate',
    [party.label]: about('BaccName'),
    [dept]: 'DeptName',
    ...pairsFrom(
      also.filter(({ key }) => key !== word + 'Code').map(({ label, name, key }) => [label, name ?? key]),
    ),
  },
  ...differs,
})

/** Documents know the order of which they are part by a name that says no more of it. */
const orderOf = (word: 'SellOrder' | 'PurchaseOrder') => typed('OrderCode', numbers[word])

const soldBy = <Word extends Numbered>(word: Word, called: string): Traded & { word: Word } => ({
  word,
  called,
  also: [orderOf('SellOrder'), numberOf(word)],
  dept: '销售部门',
})
/** What is issued to customers, or comes back from them, is part of these. */
export const sold = {
  orders: {
    word: 'Order',
    onBills: 'SellOrder',
    called: '销售订单',
    also: [orderOf('SellOrder')],
    dept: '销售部门',
  },
  deliveries: soldBy('Delivery', '销售送货单'),
  returns: soldBy('Reject', '销售退货单'),
} satisfies Record<string, Traded>

/** What sellers write before goods go out or come back. */
export type SalesNote = (typeof sold)['deliveries' | 'returns']

/** What is received from suppliers, or goes back to them, is part of these. */
export const bought = {
  orders: { word: 'Order', onBills: 'PurchaseOrder', called: '采购订单', also: [orderOf('PurchaseOrder')] },
  deliveries: {
    word: 'Rewinding',
    called: '采购收料单',
    numbered: numberOf('Rewinding'),
    also: [orderOf('PurchaseOrder')],
  },
  plans: {
    word: 'Planning',
    called: '采购计划',
    numbered: numberOf('Planning'),
    shows: { 单据日期: 'BillDate', 部门: 'DeptName', 采购类型: 'PurchaseTypeName' },
  },
  returns: {
    word: 'ReturnNotify',
    called: '退货通知单',
    also: [numberOf('ReturnNotify'), orderOf('PurchaseOrder')],
  },
  exchanges: {
    word: 'MentNotify',
    called: '换货通知单',
    also: [numberOf('MentNotify')],
  },
  receipts: {
    word: 'InOut',
    called: '采购入库单',
    action: '/ReferStockIn',
    also: [by.wareHouse, by.number],
  },
} satisfies Record<string, Traded>

export const receivingNotes = traded(by.customer, bought.deliveries)
export const returnNotices = (party = by.supplier) => traded(party, bought.returns)
