/*
 * Sets up the list and the details page of purchase orders from one bill descriptor, which fixes
 * the controller, the id field and the order number for both. The list points to its details page
 * by the text 'CGBuyOrderDetails', which is also the name of the export, so the two have to be
 * renamed together.
 */
import { about, amount, fromMaster, long, period, typed } from '../kit'
import { files, road } from '../bills/approval'
import { company, unit } from '../bills/bill'
import { closesLine } from '../bills/decisions'
import { goodsSection } from '../bills/goods'
import { amountsAndMoney } from '../bills/office'
import { purchase, purchaseType, supplier } from './purchases'

/**
 * Kept in a constant because the bill and the closing of a single goods line both need it and must
 * name the same controller.
 */
const controller = '/CGBuyOrder'

/** What is ordered from a supplier. Orders are made at the office. */
const bill = purchase({
  name: '采购订单',
  controller,
  id: 'OrderMainID',
  number: ['OrderCode', '采购订单'],
  status: 'Order',
})

/**
 * The names in sends are written by hand, apart from the filters, so a changed filter has to be
 * followed up there. Nine filters stand against ten names, since the period takes both
 * billDateStart and billDateEnd.
 */
export const CGBuyOrder = bill.list({
  tabs: { 待提交: '01', 审批中: '02', 待收货: '03', 已完成: '04', 已关闭: '05' },
  filters: [
    ...period('订单日期'),
    fromMaster('Dept', '部门'),
    fromMaster('Person', '业务员'),
    unit,
    company,
    purchaseType,
    fromMaster('Project', '工程项目'),
    supplier,
    typed('OrderCode', '订单编号'),
  ],
  sends: [
    'billDateStart',
    'billDateEnd',
    'PersonCode',
    'OrderCode',
    'DeptCode',
    'PurchaseTypeCode',
    'BusinessTypeID',
    'CompanyID',
    'ProjectCode',
    'BaccCode',
  ],
  shows: {
    供应商: about('BaccName'),
    订单总额: amount('OrderMoney'),
    订单日期: 'BillDate',
    业务员: 'PersonName',
    采购类型: 'PurchaseTypeName',
    项目名称: 'ProjectName',
  },
  more: { 部门: 'DeptName', 供商编号: 'BaccCode', 项目编号: 'ProjectCode' },
  details: 'CGBuyOrderDetails',
})

/**
 * Labels are object keys, so one label can't occur twice in the same row object. 开票金额 may stand in
 * the header and in the goods lines because those are separate objects.
 */
export const CGBuyOrderDetails = bill.details({
  header: [
    { 订单编号: 'OrderCode', 公司机构: 'CompanyName' },
    { 订单日期: 'BillDate', 业务单元: 'BusinessTypeName' },
    { 部门: 'DeptName', 经办人: 'PersonName' },
    { 采购类型: 'PurchaseTypeName', 合同编号: 'ContractCode' },
    { 订单金额: 'OrderMoney', 申请金额: 'EApplyMoney' },
    { 开票金额: 'EInvoiceMoney', 收款金额: 'EPaymentMoney' },
    { 项目编号: 'ProjectCode', 开票类型: 'BillingTypeName' },
    { 项目名称: long('ProjectName') },
    { 供应商: long('BaccName') },
    { 备注: long('Remark') },
  ],
  sections: [
    goodsSection(
      'OrderSubID',
      [
        { 规格型号: 'SpeciModel', 单位: 'UnitName' },
        { 货品属性: 'MaterialCharacter', 件数: 'VisualUnitQuantity' },
        { 交货日期: 'DeliveryDate', 数量: 'Quantity' },
        { 申请部门: 'ApplyDeptName', 单价: 'InTaxPrice' },
        { 申请人: 'ApplyPersonName', 金额: 'InTaxMoney' },
        { 备注: long('RemarkSub') },
        { 到货数量: 'EReceiveQuantity', 入库数量: 'EStockQuantity', 待收货量: 'ENoReceiveQuantity' },
        { 开票数量: 'EInvoiceQuantity', 开票金额: 'EInvoiceMoney' },
        { 请款金额: 'EPayingApplyMoney', 付款金额: 'EPayingPaymentMoney' },
      ],
      { action: closesLine(controller, ['OrderSubID', 'OrderSubID']) },
    ),
    road,
    files('OrderDocumentTable'),
  ],
  sums: amountsAndMoney,
  actions: bill.submits,
})
