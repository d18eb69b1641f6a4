/*
 * Declares the pages for returns that customers ask for. A return is made from an order or from a
 * delivery: two lists of open bills lead to one form, and a code tells it which server path to
 * load from. The new and the stored return share header, lines and checks entirely, so whatever is
 * changed there holds for both.
 */
import {
  byToday,
  byUser,
  carried,
  dated,
  form,
  inserts,
  orBlank,
  required,
  shown,
  strong,
  typed,
  updates,
} from '../kit'
import { generation } from '../bills/header'
import { lineRemark } from '../bills/lines'
import { billingType } from '../bills/tax'
import { openBills } from './open'
import { returned } from './returns'
import {
  anyWareHouse,
  contact,
  customer,
  deliveryMode,
  dept,
  howSold,
  inWhichUnit,
  note,
  ofItsOwn,
  ofOrder,
  ownDate,
  person,
  receiver,
  receivers,
  sellType,
  soldGoods,
  soldLines,
  units,
  whoSells,
} from './sales'

/** What a customer wants to send back. */
const bill = returned({ name: '销售退货', controller: '/XSReject', word: 'Reject', number: '退货单号' })

/**
 * Gives only tabs and the details page; what else the list needs is left to `returned`.
 */
export const XSReject = bill.list({
  tabs: { 待提交: '01', 待处理: '02', 已完成: '03' },
  details: 'XSRejectDetails',
})

export const XSRejectDetails = bill.details({
  header: [{ 提货方式: 'DeliveryModeName', 送货单号: 'DeliveryCode' }, { 退货原因: strong('ReturnReason') }],
  sections: [receivers],
  update: 'XSRejectUpdate',
})

/**
 * Its code 1 and the 2 of the next list must match the keys of `cites` in XSRejectCiteCreate;
 * swapped, an order would be looked up as a delivery.
 */
export const XSRejectReferOrder = openBills({
  title: '销售订单创建『销售退货』',
  path: '/XSReject/ReferOrder',
  word: 'Order',
  number: '订单号',
  makes: { page: 'XSRejectCiteCreate', code: 1 },
})

export const XSRejectReferDelivery = openBills({
  title: '销售送货创建『销售退货』',
  path: '/XSReject/ReferDelivery',
  word: 'Delivery',
  number: '送货单号',
  makes: { page: 'XSRejectCiteCreate', code: 2 },
})

// --- forms -------------------------------------------------------------------------------------------

const header = [
  ...carried('RejectMainID'),
  shown('RejectCode', '退货单号'),
  shown('OrderCode', '订单号'),
  shown('ContractCode', '合同编号'),
  shown('DeliveryCode', '送货单号'),
  ...carried('ReturnSourceCode'),
  dated('BillDate', '单据日期', 'never empty'),
  generation,
  deliveryMode,
  dept,
  person,
  customer,
  billingType,
  anyWareHouse,
  ...carried('ContractMainID'),
  sellType,
  typed('ReturnReason', '退货原因'),
  ...units,
  ...contact,
  ...receiver,
  note,
]

/**
 * The delivery ids pass through `orBlank`, since a return made from an order need not have a
 * delivery to name.
 */
const lines = soldLines('Reject', [
  ...soldGoods('Reject'),
  ...ownDate,
  lineRemark,
  ...ofOrder,
  ...orBlank(...carried('DeliveryMainID', 'DeliverySubID')),
  ...carried('DeliveryCode'),
])

/**
 * Later entries win over equal keys in the shared checks spread before them, so the message for
 * DeliveryModeCode stands last.
 */
const checks = {
  ...whoSells,
  BaccCode: required,
  WareHouseCode: required,
  ...inWhichUnit,
  ...howSold,
  DeliveryModeCode: '请填提货方式',
}

export const XSRejectCiteCreate = form({
  title: '销售退货『新建』',
  cites: { 1: '/XSReject/OrderCreate', 2: '/XSReject/DeliveryCreate' },
  header,
  sources: { ...byToday, ...byUser, ...ofItsOwn },
  lines,
  checks,
  saves: inserts('/XSReject/Insert', 'close'),
})

/**
 * Takes `byToday` alone; `byUser` and `ofItsOwn` serve new returns only.
 */
export const XSRejectUpdate = form({
  title: '销售退货『修改』',
  corrects: '/XSReject/getOne',
  header,
  sources: byToday,
  lines,
  checks,
  saves: updates('/XSReject/Update'),
})
