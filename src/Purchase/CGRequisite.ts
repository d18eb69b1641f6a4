/*
 * Lists and shows requisitions and gives the forms that write and correct them, all on one bill.
 * The two forms are built by the same header and lines functions: a new requisition passes nothing
 * in, a correction passes its stored RequisiteMainID. The order of the fields in header and lines
 * is the order of the keys in the saved request, while first gives the order on the screen. A new
 * requisition is checked more strictly than a corrected one, which may lack the dates of its
 * goods.
 */
import {
  about,
  byToday,
  byUser,
  carried,
  dated,
  flagTexts,
  form,
  fromMaster,
  inserts,
  long,
  number,
  ofHeader,
  period,
  remark,
  required,
  shown,
  starred,
  toggled,
  typed,
  unsent,
  updates,
  yesNo,
  type Field,
} from '../kit'
import { fromGoods } from '../bills/addingGoods'
import { asMade, generation, madeByHand } from '../bills/header'
import { files, road } from '../bills/approval'
import { company, itsCompany, unit } from '../bills/bill'
import { closesLine } from '../bills/decisions'
import { goodsSection, stockOf } from '../bills/goods'
import { goodsLines } from '../bills/lines'
import { amounts } from '../bills/office'
import { fillsEmptyDates } from './dates'
import { pieces, purchase, purchaseType, supplyBranch } from './purchases'

/**
 * Named by itself because the bill, the stock lookup and the closing of a line all need the same
 * path.
 */
const controller = '/CGRequisite'

/** What a department asks the purchasers to buy. */
const bill = purchase({
  name: '采购申请',
  controller,
  id: 'RequisiteMainID',
  number: ['RequisiteCode', '请购单号'],
  status: 'Requisite',
})

export const CGRequisite = bill.list({
  tabs: { 未提交: '01', 审批中: '02', 订货中: '03', 已到货: '04', 已关闭: '05' },
  filters: [
    ...period('申请日期'),
    fromMaster('Dept', '申请部门'),
    fromMaster('Person', '申请人'),
    unit,
    company,
    supplyBranch,
    purchaseType,
    fromMaster('Project', '项目名称'),
    typed('RequisiteCode', '请购单号'),
  ],
  sends: [
    'billDateStart',
    'billDateEnd',
    'BusinessTypeID',
    'CompanyID',
    'RequisiteCode',
    'PersonCode',
    'SupplyBranchCode',
    'DeptCode',
    'PurchaseTypeCode',
    'ProjectCode',
  ],
  shows: {
    部门: about('DeptName'),
    申请日期: 'BillDate',
    经办人: 'PersonName',
    紧急采购: yesNo('ExigenceFlag'),
    项目名称: 'ProjectName',
  },
  more: { 采购类型: 'PurchaseTypeName', 采购组织: 'SupplyBranchName', 项目编号: 'ProjectCode' },
  details: 'CGRequisiteDetails',
  creates: 'CGRequisiteCreate',
})

/**
 * Unlike the plan's, the goods here have a stock lookup and an action that closes a line, both
 * reached through controller.
 */
export const CGRequisiteDetails = bill.details({
  header: [
    { 请购单号: 'RequisiteCode', 公司机构: 'CompanyName' },
    { 申请日期: 'BillDate', 业务单元: 'BusinessTypeName' },
    { 部门: 'DeptName', 经办人: 'PersonName' },
    { 紧急采购: yesNo('ExigenceFlag'), 创建方式: 'GenerationTypeName' },
    { 采购类型: 'PurchaseTypeName', 采购组织: 'SupplyBranchName' },
    { 项目名称: long('ProjectName') },
    { 备注: long('Remark') },
  ],
  sections: [
    goodsSection(
      'RequisiteSubID',
      [
        { 规格型号: 'SpeciModel', 单位: 'UnitName' },
        { 货品属性: 'MaterialCharacter', 件数: 'VisualUnitQuantity' },
        { 需求日期: 'RequireDate', 数量: 'Quantity' },
        { 销售订单: 'SellOrderCode' },
        { 备注: long('RemarkSub') },
        { 转采购量: 'EPlanningQuantity', 合同数量: 'EContractQuantity', 订购数量: 'EOrderQuantity' },
        { 入库数量: 'EInOutQuantity', 关闭数量: 'ECloseQuantity' },
      ],
      {
        ofHeader: ['CompanyID'],
        looksUp: stockOf(controller),
        action: closesLine(controller, ['RequisiteSubID', 'RequisiteSubID']),
      },
    ),
    road,
    files('RequisiteDocumentTable'),
  ],
  sums: amounts,
  update: 'CGRequisiteUpdate',
})

// --- forms -------------------------------------------------------------------------------------------

/** A stored requisition says which it is. */
const header = <Key extends string>(...stored: Field<Key>[]) => [
  dated('BillDate', '申请日期', 'never empty'),
  generation,
  fromMaster('Dept', '部门'),
  fromMaster('Person', '经办人'),
  purchaseType,
  fromMaster('Project', '项目名称'),
  ...stored,
  toggled('ExigenceFlag', '紧急采购'),
  remark('Remark', '备注'),
  unit,
  itsCompany,
  supplyBranch,
]

/** For whom it is comes before what it is for. */
const first = [
  'BillDate',
  'GenerationTypeNumber',
  'DeptCode',
  'PersonCode',
  'BusinessTypeID',
  'SupplyBranchCode',
] as const

/**
 * BillDate is missing here because its field is already declared never empty. A project and a
 * remark may stay blank and are then sent as ''.
 */
const checks = {
  PurchaseTypeCode: required,
  SupplyBranchCode: required,
  DeptCode: required,
  BusinessTypeID: required,
  CompanyID: required,
  PersonCode: required,
}

/**
 * Four decimals, so an entered 10 is sent as '10.0000'. The same object is given to goodsLines as
 * the quantity and again among the fields, where it takes its place in the request.
 */
const quantity = number('Quantity', '数量', 4)
/**
 * Also handed to fillsEmptyDates, so that a date chosen on one line can fill the others.
 */
const needDate = dated('RequireDate', '需求日期')

/**
 * What is passed as stored lands right after RequisiteSubID, so a corrected line begins
 * RequisiteSubID, RequisiteMainID, MatInCode. In a new requisition RequisiteSubID is the line's
 * own number, whatever the goods came with.
 */
const lines = (...stored: Field[]) =>
  goodsLines({
    place: 'RequisiteSubID',
    numberedBy: 'RequisiteSubID',
    quantity,
    pieces,
    fields: [
      ...carried('RequisiteSubID'),
      ...stored,
      ...carried('MatInCode', 'UnitCode', 'UnitBaseRate'),
      quantity,
      needDate,
      remark('RemarkSub', '备注'),
      ...carried('SellOrderMainID', 'SellOrderSubID', 'SellOrderCode'),
      ...flagTexts(...carried('IsExistVisualUnit')),
      ...carried('VisualUnitCode', 'VisualUnitBaseRate'),
      ...starred(pieces),
    ],
    madeOf: [shown('SellOrderCode', '销售订单')],
  })
/**
 * Kept in a constant because the new form has to spread its checks once more: giving checks anew
 * replaces the whole object, and the check of the quantity would be lost.
 */
const newLines = lines()

export const CGRequisiteCreate = form({
  title: '采购申请『新建』',
  header: header(),
  first,
  sources: { ...byToday, ...byUser, ...madeByHand },
  lines: {
    ...newLines,
    checks: { ...newLines.checks, RequireDate: '第{place}条货品需求日期未填写' },
    adds: fromGoods(),
  },
  draft: 'lsshuju',
  effects: fillsEmptyDates(needDate),
  checks,
  needsLines: '请选择货品',
  saves: inserts('/CGRequisite/Insert', 'again'),
})

/**
 * The number is shown but not sent. There is no byUser here, so the stored department and person
 * are not replaced by those of whoever corrects; today fills the date if none was stored. ofHeader
 * writes the header's RequisiteMainID into each line, even if the line came without it.
 */
export const CGRequisiteUpdate = form({
  title: '采购申请[修改]',
  corrects: '/CGRequisite/getOne',
  header: [...unsent(shown('RequisiteCode', '请购单号')), ...header(...carried('RequisiteMainID'))],
  first: ['RequisiteCode', ...first],
  sources: { ...byToday, ...asMade },
  lines: lines(ofHeader('RequisiteMainID')),
  checks,
  saves: updates('/CGRequisite/Update'),
})
