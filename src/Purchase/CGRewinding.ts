/*
 * Follows a delivery from the choice of order lines to the saved receiving note. Each ticked line
 * becomes a string of order, line and quantity, and the cite form posts these strings to
 * OrderCreate. The answer fills header and lines, except for what the note must say for itself,
 * and saving leads back to the list. A correction shares the header, the lines and the effects,
 * but loads the note through getOne and checks less.
 */
import {
  about,
  amount,
  byToday,
  byUser,
  carried,
  dated,
  flagTexts,
  form,
  fromMaster,
  inserts,
  leftEmpty,
  long,
  number,
  period,
  refer,
  remark,
  required,
  shown,
  starred,
  toggled,
  typed,
  updates,
  yesNo,
} from '../kit'
import { company, itsCompany, more, unit } from '../bills/bill'
import { goodsName, goodsSection } from '../bills/goods'
import { asMade, generation, paymentTerm, settle, transferWay } from '../bills/header'
import { proposed, goodsLines } from '../bills/lines'
import { amountsAndMoney, branch, material, materialSort } from '../bills/office'
import { billingType, taxedAsInvoiced, taxRate } from '../bills/tax'
import { agreed, partiesFirst, pieces, purchase, purchaseType, supplier } from './purchases'

/** What a supplier has delivered of an order. */
const bill = purchase({
  name: '采购收料',
  controller: '/CGRewinding',
  id: 'RewindingMainID',
  number: ['RewindingCode', '到货单号'],
  status: 'Rewinding',
})

/**
 * No page for creating is named here: a new note starts from the order lines ticked in
 * CGRewindingReferOrder, which opens CGRewindingCiteCreate.
 */
export const CGRewinding = bill.list({
  tabs: { 待审核: '01', 质检中: '02', 待入库: '03', 已入库: '04' },
  filters: [
    ...period('到货日期'),
    fromMaster('Dept', '部门'),
    unit,
    company,
    fromMaster('WareHouse', '仓库'),
    typed('BaccCode', '供商编号'),
    typed('OrderCode', '订单编号'),
    typed('RewindingCode', '到货单号'),
  ],
  sends: [
    'billDateStart',
    'billDateEnd',
    'OrderCode',
    'BaccCode',
    'BusinessTypeID',
    'CompanyID',
    'DeptCode',
    'WareHouseCode',
    'RewindingCode',
  ],
  shows: {
    供应商: about('BaccName'),
    到货日期: 'BillDate',
    仓库: 'WareHouseName',
    业务员: 'PersonName',
    订单编号: 'OrderCode',
  },
  more: { 部门: 'DeptName', 采购类型: 'PurchaseTypeName' },
  details: 'CGRewindingDetails',
})

/**
 * 单价 and 金额 read InTaxPrice and InTaxMoney, the same fields that the forms below edit, so what is
 * shown can be compared with what was entered.
 */
export const CGRewindingDetails = bill.details({
  header: [
    { 到货单号: 'RewindingCode', 公司机构: 'CompanyName' },
    { 到货日期: 'BillDate', 业务单元: 'BusinessTypeName' },
    { 部门: 'DeptName', 经办人: 'PersonName' },
    { 采购类型: 'PurchaseTypeName', 仓库: 'WareHouseName' },
    { 订单编号: 'OrderCode' },
    { 开票类型: 'BillingTypeName', 运输方式: 'TransferWayName' },
    { 供商编号: 'BaccCode', 结算方式: 'SettleName' },
    { 创建方式: 'GenerationTypeName', 付款条件: 'PaymentTermName' },
    { 供应商: long('BaccName') },
    { 备注: long('Remark') },
  ],
  sections: [
    goodsSection('RewindingSubID', [
      { 规格型号: 'SpeciModel', 单位: 'UnitName' },
      { 货品属性: 'MaterialCharacter', 件数: 'VisualUnitQuantity' },
      { 批号: 'ProductNumber', 数量: 'Quantity' },
      { 检验: yesNo('IsInspect'), 单价: 'InTaxPrice' },
      { 申请部门: 'ApplyDeptName', 金额: 'InTaxMoney' },
      { 申请人: 'ApplyPersonName', '税率(%)': 'TaxRate' },
      { 项目名称: 'ProjectName' },
      { 备注: long('RemarkSub') },
      { 可入库量: 'ECanReceiveQuantity', 已入库量: 'EReceiveQuantity' },
      { 需退回量: 'EMustReturnQuantity', 已退回量: 'EReturnQuantity' },
    ]),
  ],
  sums: amountsAndMoney,
  update: 'CGRewindingUpdate',
})

/** Lines of orders that the supplier has still to deliver. */
export const CGRewindingReferOrder = refer({
  title: '采购订单创建『采购到货』',
  path: '/CGRewinding/ReferOrder',
  filters: [
    ...period('订货日期'),
    fromMaster('Dept', '采购部门'),
    material,
    materialSort,
    unit,
    company,
    supplier,
    typed('OrderCode', '订单编号'),
    ...carried('PersonCode'),
  ],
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
    'OrderCode',
  ],
  apart: '{OrderMainID},{OrderSubID}',
  row: {
    title: '{RowNumberID} 采购订单-{OrderCode}',
    pairs: {
      产品名称: about(goodsName),
      数量: amount('{MayReferQuantity} {UnitName}'),
      供应商: 'BaccName',
      规格型号: 'SpeciModel',
      交货日期: 'DeliveryDate',
    },
    more: { 订单日期: 'BillDate', 业务员: 'PersonName', 采购部门: 'DeptName', ...branch },
  },
  many: true,
  gives: '{OrderMainID},{OrderSubID},{MayReferQuantity}',
  keepsFilters: true,
  makes: { page: 'CGRewindingCiteCreate' },
})

// --- forms -------------------------------------------------------------------------------------------

const header = [
  dated('BillDate', '到货日期', 'never empty'),
  ...carried('RewindingMainID'),
  shown('RewindingCode', '到货单号'),
  ...more(generation),
  fromMaster('Dept', '部门'),
  fromMaster('Person', '经办人'),
  purchaseType,
  supplier,
  ...more(transferWay, ...agreed(settle, paymentTerm)),
  ...starred(fromMaster('WareHouse', '仓库')),
  billingType,
  ...carried('OrderCode'),
  remark('Remark', '备注'),
  unit,
  itsCompany,
]

/** What the orders say of these is not what the delivery is like. */
const ofItsOwn = leftEmpty(
  ...['RewindingMainID', 'RewindingCode', 'OrderCode', 'Remark'],
  ...['BillingTypeCode', 'BillingTypeName', 'WareHouseCode', 'WareHouseName'],
)

/** A note that is corrected may lack its warehouse, as it may have been stored without one. */
const storedChecks = {
  PurchaseTypeCode: required,
  BillingTypeCode: required,
  DeptCode: required,
  BusinessTypeID: required,
  CompanyID: required,
  PersonCode: required,
  BaccCode: required,
}
/**
 * The warehouse of the order is dropped by ofItsOwn, so a new note has none until the user picks
 * one. Being added last, it is checked after BillingTypeCode: with both empty, the user is first
 * asked for the billing type.
 */
const checks = { ...storedChecks, WareHouseCode: required }

/**
 * This object, the price and the money are each used twice in lines, once for their part in the
 * reckoning and once as a field. Separate copies would have to be kept alike by hand.
 */
const quantity = number('Quantity', '数量', 4)
/**
 * agreed gives back an array even for a single field, hence the destructuring.
 */
const [price] = agreed(number('InTaxPrice', '单价', 4))
/**
 * Two decimals against the four of quantity and price: 10 at 2.5 is sent as '25.00'.
 */
const money = number('InTaxMoney', '金额', 2)

/**
 * Quantity, pieces and money move together. With a rate of 3 and a price of 2.5, entering 2 pieces
 * makes the quantity 6.0000 and the money 15.00. The order of the fields is that of the request,
 * with money and tax rate before the price. OrderCode is kept on each line, as lines of different
 * orders can meet in one note and the header's own is left empty.
 */
const lines = goodsLines({
  place: 'RewindingSubID',
  numberedBy: 'RewindingSubID',
  quantity,
  pieces,
  prices: [price, money],
  fields: [
    ...carried('RewindingMainID', 'RewindingSubID', 'MatInCode', 'UnitCode', 'UnitBaseRate'),
    ...starred(quantity, money, taxRate, price, typed('ProductNumber', '批号')),
    remark('RemarkSub', '备注'),
    ...carried('ApplyDeptCode', 'ApplyPersonCode', 'ProjectCode'),
    ...flagTexts(...carried('IsExistVisualUnit')),
    ...carried('VisualUnitCode', 'VisualUnitBaseRate'),
    ...starred(pieces),
    ...flagTexts(toggled('IsInspect', '检验'), ...carried('IsReferCreate')),
    ...carried('OrderMainID', 'OrderSubID', 'OrderCode'),
  ],
  madeOf: [shown('OrderCode', '订单编号')],
})
/**
 * Made once from lines and given to both forms, which spread that same object and change none of
 * its fields.
 */
const effects = taxedAsInvoiced(lines)
const applicant = { 申请部门: 'ApplyDeptName', 申请人: 'ApplyPersonName' }

/** The list shows the note that has been saved. */
const then = { list: 'CGRewinding' }

/**
 * The sources win over what the orders say: an order of department D9 with a remark becomes a note
 * of the user's department without one. proposed('PR', 'Quantity') makes the lines read their unit
 * from the PR fields and their quantity from ReferQuantity, so a row with UnitCode 99, PRUnitCode
 * 02, Quantity 99 and ReferQuantity 10 becomes 10 of unit 02.
 */
export const CGRewindingCiteCreate = form({
  title: '采购收料『新建』',
  cites: '/CGRewinding/OrderCreate',
  header,
  first: partiesFirst,
  sources: { ...byToday, ...byUser, ...ofItsOwn },
  lines: {
    ...lines,
    takes: proposed('PR', 'Quantity'),
    pairs: { ...applicant, 工程项目: 'ProjectName' },
  },
  effects,
  checks,
  saves: inserts('/CGRewinding/Insert', then),
})

/**
 * Neither today nor the user is a source, so stored date, department and person stay as they are.
 * The empty checks replace those of lines, which lets a stored quantity of 0 through, and without
 * takes the unit is read from UnitCode itself.
 */
export const CGRewindingUpdate = form({
  title: '采购收料[修改]',
  corrects: '/CGRewinding/getOne',
  header,
  first: ['RewindingCode', ...partiesFirst],
  sources: asMade,
  lines: { ...lines, pairs: { ...applicant, 引用: yesNo('IsReferCreate') }, checks: {} },
  effects,
  checks: storedChecks,
  saves: updates('/CGRewinding/Update', then),
})
