/*
 * Declares the pages for deliveries: the list, the details, the choice of order lines to deliver,
 * and the forms for a new and a stored note. A new note starts from chosen order lines, a
 * correction from the stored document. Both forms share most of the header, the lines, the effects
 * and the checks, so a change to one of these constants reaches both.
 */
import {
  byToday,
  byUser,
  carried,
  dated,
  form,
  ifNew,
  inserts,
  required,
  shown,
  typed,
  unsent,
  updates,
  type Source,
} from '../kit'
import { more } from '../bills/bill'
import { generation, transferWay } from '../bills/header'
import { lineRemark } from '../bills/lines'
import { billingType, taxedAsInvoiced } from '../bills/tax'
import { codeOf, rowsOf } from '../lib/server'
import { openLines } from './open'
import {
  anyWareHouse,
  contact,
  customer,
  deliveryMode,
  dept,
  drivenBy,
  driver,
  foundBy,
  howPaid,
  howSent,
  howSold,
  inWhichUnit,
  note,
  ofItsOwn,
  ofOrder,
  ownDate,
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

/** What is to be sent to a customer of his orders. */
const bill = sale({ name: '销售送货', controller: '/XSDelivery', word: 'Delivery', number: '送货单号' })

/**
 * The keys of the typed filters, DeliveryCode and OrderCode, stand in `sends` as well; a further
 * filter needs its key in both places.
 */
export const XSDelivery = bill.list({
  tabs: { 待提交: '01', 待出库: '02', 已完成: '03' },
  filters: foundBy(typed('DeliveryCode', '送货单号'), typed('OrderCode', '订单号')),
  sends: [
    'billDateStart',
    'billDateEnd',
    'BaccCode',
    'DeptCode',
    'BusinessTypeID',
    'CompanyID',
    'PersonCode',
    'DeliveryCode',
    'OrderCode',
  ],
  shows: { 仓库: 'WareHouseName', 订单号: 'OrderCode' },
  details: 'XSDeliveryDetails',
})

export const XSDeliveryDetails = bill.details({
  header: [
    { 销售类型: 'SellTypeName', 开票类型: 'BillingTypeName' },
    { 提货方式: 'DeliveryModeName', 仓库: 'WareHouseName' },
    { 订单号: 'OrderCode', 付款条件: 'PaymentTermName' },
    { 合同编号: 'ContractCode' },
    howSent,
    ...drivenBy,
  ],
  stockBy: ['MatInCode', 'CompanyID'],
  sections: [receivers],
  update: 'XSDeliveryUpdate',
})

/**
 * The code 1 picks the entry 1 in `cites` of XSDeliveryCreate, so the two numbers must agree.
 */
export const XSDeliveryReferOrder = openLines({
  title: '销售订单创建『销售送货』',
  path: '/XSDelivery/ReferOrder',
  word: 'Order',
  number: '订单号',
  due: { 交货日期: 'DeliveryDate' },
  sends: [
    'DeptCode',
    'billDateStart',
    'billDateEnd',
    'MaterialCode',
    'BusinessTypeID',
    'CompanyID',
    'MaterialSortCode',
    'BaccCode',
    'OrderCode',
  ],
  makes: { page: 'XSDeliveryCreate', code: 1 },
})

// --- forms -------------------------------------------------------------------------------------------

const head = [
  shown('DeliveryCode', '送货单号'),
  dated('BillDate', '单据日期', 'never empty'),
  generation,
  deliveryMode,
  dept,
  person,
  customer,
  billingType,
  anyWareHouse,
  shown('ContractCode', '合同编号'),
  ...carried('ContractMainID'),
  ...more(...howPaid, transferWay),
  sellType,
  ...units,
  ...contact,
]
/**
 * Kept apart from `head` because both forms place DeliveryMainID between the two: unsent for a new
 * note, sent for a stored one.
 */
const order = shown('OrderCode', '订单号')

const lines = soldLines('Delivery', [
  ...soldGoods('Delivery'),
  ...ownDate,
  lineRemark,
  ...ifNew('', 'ProjectCode'),
  ...ofOrder,
])
/**
 * Built from the finished `lines`, so fields must be added to them above and not in one of the
 * forms.
 */
const effects = taxedAsInvoiced(lines)

/**
 * Both forms spread these last, so an entry here wins over one with the same key in the shared
 * checks before it.
 */
const checks = {
  ...howSold,
  DeliveryModeCode: '请填提货方式',
}

export const XSDeliveryCreate = form({
  title: '销售送货『新建』',
  cites: { 1: '/XSDelivery/OrderCreate' },
  header: [order, ...unsent(...carried('DeliveryMainID')), ...head, ...receiver, ...driver, note],
  sources: { ...byToday, ...byUser, ...ofItsOwn },
  lines,
  effects,
  checks: { ...whoSells, BaccCode: required, WareHouseCode: required, ...inWhichUnit, ...checks },
  saves: inserts('/XSDelivery/Insert', 'close'),
})

/** Where a stored note tells no project, it is that of its first goods. */
const itsProject: Source = ({ document }) =>
  document?.MainTable?.[0]?.ProjectCode ?? (codeOf(rowsOf(document?.SubTable)[0]?.ProjectCode) || ' ')

/**
 * ProjectCode is shown nowhere in the header but still goes out with the save. Its source uses
 * `??`, so a stored '' is kept and only a missing value falls back to the first line's project, or
 * to a single blank if that is empty too.
 */
export const XSDeliveryUpdate = form({
  title: '销售送货『修改』',
  corrects: '/XSDelivery/getOne',
  header: [
    order,
    ...carried('DeliveryMainID'),
    ...head,
    ...carried('ProjectCode'),
    ...receiver,
    note,
    ...driver,
  ],
  sources: { ...byToday, ProjectCode: itsProject },
  lines,
  effects,
  checks: { ...whoSells, WareHouseCode: required, BaccCode: required, ...inWhichUnit, ...checks },
  saves: updates('/XSDelivery/Update'),
})
