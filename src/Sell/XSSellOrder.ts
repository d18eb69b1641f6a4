/*
 * Declares the pages for sales orders. An order is entered by hand, made from lines of a quotation
 * or a contract, or corrected once stored, and each way has its own form. All three build on the
 * same lines, effects and checks, and their headers are put together from common pieces. The two
 * lists of open lines lead to the cited form, with a code that tells it where to load from.
 */
import {
  byToday,
  byUser,
  carried,
  dated,
  form,
  fromMaster,
  inserts,
  orBlank,
  required,
  shown,
  typed,
  unsent,
  updates,
  withDecimals,
} from '../kit'
import { fromGoods } from '../bills/addingGoods'
import { files, road } from '../bills/approval'
import { more } from '../bills/bill'
import { generation, madeByHand, transferWay } from '../bills/header'
import { lineRemark } from '../bills/lines'
import { billingType, taxedAsInvoiced } from '../bills/tax'
import { openLines } from './open'
import {
  contact,
  contactAddress,
  customer,
  deliveryMode,
  dept,
  foundBy,
  goodsPairs,
  howPaid,
  howSent,
  howSold,
  inWhichUnit,
  note,
  ofItsOwn,
  person,
  receiver,
  receivers,
  sale,
  sellType,
  soldGoods,
  soldLines,
  units,
  whoSells,
} from './sales'

/** What a customer orders. */
const bill = sale({
  name: '销售订单',
  controller: '/XSSellOrder',
  word: 'Order',
  number: '订单号',
  closes: 'OrderSubID',
})
/**
 * Serves as a filter of the list and as a field of the forms; its value goes by the key
 * ProjectCode, as in `sends`.
 */
const project = fromMaster('Project', '项目')

/** How the price of cited goods came about. */
const offered = { 售价: 'SellingPrice', '优惠率(%)': 'DiscountRate' }

export const XSSellOrder = bill.list({
  tabs: { 待提交: '01', 审批中: '02', 待发货: '03', 已完成: '04', 已关闭: '05' },
  filters: foundBy(typed('OrderCode', '订单号'), sellType, project),
  sends: [
    'billDateStart',
    'billDateEnd',
    'PersonCode',
    'BusinessTypeID',
    'CompanyID',
    'ProjectCode',
    'OrderCode',
    'DeptCode',
    'SellTypeCode',
    'BaccCode',
  ],
  shows: { 销售类型: 'SellTypeName', 项目: 'ProjectName' },
  details: 'XSSellOrderDetails',
  creates: 'XSSellOrderCreate',
})

export const XSSellOrderDetails = bill.details({
  header: [
    { 销售类型: 'SellTypeName', 开票类型: 'BillingTypeName' },
    { 提货方式: 'DeliveryModeName', 付款条件: 'PaymentTermName' },
    howSent,
    { 合同编号: 'ContractCode', 报价单号: 'QuoteCode' },
    { 项目: 'ProjectName' },
  ],
  lines: [...goodsPairs, offered, { 交货日期: 'DeliveryDate' }],
  stockBy: ['MatInCode', 'CompanyID'],
  sections: [receivers, road, files('OrderDocumentTable')],
  update: 'XSSellOrderUpdate',
})

/**
 * Code 1 stands for a quotation and code 2, in the next list, for a contract; `cites` in
 * XSSellOrderCiteCreate has to use the same numbers.
 */
export const XSSellOrderReferQuote = openLines({
  title: '销售报价创建『销售订单』',
  path: '/XSSellOrder/ReferQuote',
  word: 'Quote',
  number: '报价单号',
  also: [person],
  sends: [
    'DeptCode',
    'billDateStart',
    'billDateEnd',
    'MaterialCode',
    'PersonCode',
    'BusinessTypeID',
    'CompanyID',
    'MaterialSortCode',
    'BaccCode',
    'QuoteCode',
  ],
  makes: { page: 'XSSellOrderCiteCreate', code: 1 },
})

export const XSSellOrderReferContract = openLines({
  title: '销售合同创建『销售订单』',
  path: '/XSSellOrder/ReferContract',
  word: 'Contract',
  number: '合同编号',
  also: [person],
  sends: [
    'DeptCode',
    'billDateStart',
    'billDateEnd',
    'MaterialCode',
    'BusinessTypeID',
    'CompanyID',
    'PersonCode',
    'MaterialSortCode',
    'BaccCode',
    'ContractCode',
  ],
  makes: { page: 'XSSellOrderCiteCreate', code: 2 },
})

// --- forms -------------------------------------------------------------------------------------------

const [contactPerson, ...ways] = contact

const beginning = [
  shown('OrderCode', '订单号'),
  dated('BillDate', '单据日期', 'never empty'),
  generation,
  deliveryMode,
  dept,
  person,
  customer,
  billingType,
  ...more(project),
  shown('ContractCode', '合同编号'),
  ...carried('ContractMainID'),
  ...more(...howPaid, transferWay),
  sellType,
  ...units,
]
/**
 * Follows the contact person and the address, which are left out of both pieces because the forms
 * order them differently: new orders put the person first, a correction the address.
 */
const end = [...ways, ...receiver, note, shown('QuoteCode', '报价单号')]

/**
 * Used by both forms for new orders. OrderMainID is held but not sent here, whereas the correction
 * sends it to say which order is meant.
 */
const newHeader = [...unsent(...carried('OrderMainID')), ...beginning, contactPerson!, contactAddress, ...end]

/**
 * One object for all three forms, so an order made from a quotation is held to the same demands as
 * one entered by hand.
 */
const checks = {
  ...whoSells,
  BaccCode: required,
  ...inWhichUnit,
  ...howSold,
  DeliveryModeCode: '请填提货方式',
}

/**
 * The discount has two decimals and the selling price four. Both are only carried along, not
 * entered, and like the warehouse and the quotation ids they pass through `orBlank`, as an order
 * entered by hand has no quotation behind it.
 */
const sold = soldLines('Order', [
  ...soldGoods(
    'Order',
    ...orBlank(
      ...withDecimals(2, ...carried('DiscountRate')),
      ...withDecimals(4, ...carried('SellingPrice')),
    ),
  ),
  dated('DeliveryDate', '交货日期'),
  ...orBlank(...carried('WareHouseCode')),
  lineRemark,
  ...orBlank(...carried('QuoteMainID', 'QuoteSubID')),
  ...carried(
    'QuoteCode',
    'ContractCode',
    'ContractMainID',
    'ContractSubID',
    'ContractTypeCode',
    'ContractModeCode',
  ),
])
/**
 * `pairs` comes after the spread, so it replaces any that `soldLines` may have set.
 */
const lines = { ...sold, pairs: offered }
/**
 * Made from the common lines before XSSellOrderCreate adds to its own copy; that copy keeps the
 * same fields, so the effects fit it too.
 */
const effects = taxedAsInvoiced(lines)

/**
 * The one form here where goods are added by hand, hence `adds`, the message for an order without
 * goods, and a draft. The extra settings go on a copy, so the other two forms do not get them.
 */
export const XSSellOrderCreate = form({
  title: '新建销售订单',
  header: newHeader,
  sources: { ...byToday, ...byUser, ...madeByHand },
  lines: { ...lines, adds: fromGoods({ again: true }), closesUp: true },
  draft: 'SellOrderlsshuju',
  effects,
  checks,
  needsLines: '请选择货品',
  saves: inserts('/XSSellOrder/Insert', 'again'),
})

/**
 * Its lines come from the cited quotation or contract, so it uses the common lines without a way
 * to add goods.
 */
export const XSSellOrderCiteCreate = form({
  title: '销售订单『新建』',
  cites: { 1: '/XSSellOrder/QuoteCreate', 2: '/XSSellOrder/ContractCreate' },
  header: newHeader,
  sources: { ...byToday, ...byUser, ...ofItsOwn },
  lines,
  effects,
  checks,
  saves: inserts('/XSSellOrder/Insert', 'close'),
})

/**
 * Names no `sources`, unlike the forms for new orders, and puts the address before the contact
 * person.
 */
export const XSSellOrderUpdate = form({
  title: '销售订单『修改』',
  corrects: '/XSSellOrder/getOne',
  device: 'for the save',
  header: [...carried('OrderMainID'), ...beginning, contactAddress, contactPerson!, ...end],
  lines,
  effects,
  checks,
  saves: updates('/XSSellOrder/Update'),
})
