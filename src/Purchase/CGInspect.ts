/*
 * Covers the inspection of delivered goods, from picking what was received to looking up the
 * finished bill. The refer page lets several receiving lines be chosen and passes each on as main
 * id, line id and quantity, so ids 8 and 3 with 50 left to refer become '8,3,50'. The create form
 * cites these through RewindingCreate, splits each waiting quantity into an accepted and a
 * returned part, and inserts the result. The list and the details page share one bill descriptor
 * for reading what was saved.
 */
import {
  about,
  amount,
  atMost,
  blankAtFirst,
  byToday,
  byUser,
  carried,
  dated,
  difference,
  flagTexts,
  form,
  fromMaster,
  inserts,
  leftEmpty,
  long,
  looked,
  notZero,
  number,
  period,
  perRate,
  refer,
  remark,
  required,
  result,
  sets,
  shown,
  starred,
  typed,
  type Field,
} from '../kit'
import { company, itsCompany, unit } from '../bills/bill'
import { goodsName, goodsSection } from '../bills/goods'
import { generation } from '../bills/header'
import { proposed, unitRate } from '../bills/lines'
import { branch, material, materialSort } from '../bills/office'
import { partiesFirst, purchase, purchaseType, supplier } from './purchases'

/** How much of what has been delivered the firm accepts. */
const bill = purchase({
  name: '采购质检',
  controller: '/CGInspect',
  id: 'InspectMainID',
  number: ['InspectCode', '检验单号'],
  status: 'Inspect',
})

/**
 * Eight filters answer to nine names in sends, because the period needs a start and an end. The
 * tab codes are strings, which keeps the leading zero of '01' and '02'.
 */
export const CGInspect = bill.list({
  tabs: { 待审核: '01', 已审核: '02' },
  filters: [
    ...period('检验日期'),
    fromMaster('Dept', '检验部门'),
    fromMaster('WareHouse', '仓库'),
    supplier,
    unit,
    company,
    typed('OrderCode', '订单编号'),
    typed('InspectCode', '检验单号'),
  ],
  sends: [
    'billDateStart',
    'billDateEnd',
    'InspectCode',
    'BusinessTypeID',
    'CompanyID',
    'OrderCode',
    'DeptCode',
    'BaccCode',
    'WareHouseCode',
  ],
  shows: {
    供应商: about('BaccName'),
    检验日期: 'BillDate',
    仓库: 'WareHouseName',
    经办人: 'PersonName',
    订单编号: 'OrderCode',
  },
  more: { 检验部门: 'DeptName', 检验方法: 'InspectMethodName', 采购类型: 'PurchaseTypeName' },
  details: 'CGInspectDetails',
})

/**
 * The accepted and the returned quantity are read here as saved fields; the subtraction that links
 * them is a rule of the create form. The goods lines get no action of their own, so the bill's
 * actions apply to the whole document.
 */
export const CGInspectDetails = bill.details({
  header: [
    { 检验单号: 'InspectCode', 公司机构: 'CompanyName' },
    { 检验日期: 'BillDate', 业务单元: 'BusinessTypeName' },
    { 部门: 'DeptName', 经办人: 'PersonName' },
    { 采购类型: 'PurchaseTypeName', 创建方式: 'GenerationTypeName' },
    { 订单编号: 'OrderCode', 到货编号: 'RewindingCode' },
    { 供商编号: 'BaccCode', 仓库: 'WareHouseName' },
    { 检验方法: 'InspectMethodName' },
    { 供应商: long('BaccName') },
    { 备注: long('Remark') },
  ],
  sections: [
    goodsSection('InspectSubID', [
      { 规格型号: 'SpeciModel', 单位: 'UnitName' },
      { 货品属性: 'MaterialCharacter', 件数: 'VisualUnitQuantity' },
      { 批号: 'ProductNumber', 数量: 'Quantity' },
      { 可接收量: 'CanReceiveQuantity', 需退回量: 'MustReturnQuantity' },
      { 检验结果: 'InspectResultName' },
      { 备注: long('RemarkSub') },
    ]),
  ],
  actions: bill.submitsAndDeletes,
})

/** Lines of receiving notes that wait for their inspection. */
export const CGInspectReferRewinding = refer({
  title: '采购到货创建',
  path: '/CGInspect/ReferRewinding',
  device: false,
  filters: [
    ...period('到货日期'),
    unit,
    ...blankAtFirst(company),
    fromMaster('Dept', '采购部门'),
    fromMaster('WareHouse', '仓库'),
    material,
    materialSort,
    supplier,
    typed('OrderCode', '订单编号'),
    typed('RewindingCode', '到货单号'),
  ],
  sends: [
    'DeptCode',
    'billDateStart',
    'billDateEnd',
    'MaterialCode',
    'WareHouseCode',
    'MaterialSortCode',
    'BaccCode',
    'RewindingCode',
    'OrderCode',
    'BusinessTypeID',
    'CompanyID',
  ],
  apart: '{RewindingMainID},{RewindingSubID}',
  row: {
    title: '{RowNumberID} 到货单号-{RewindingCode}',
    pairs: {
      货品: about(goodsName),
      数量: amount('{Quantity} {UnitName}'),
      到货日期: 'BillDate',
      供应商: 'BaccName',
      规格型号: 'SpeciModel',
      仓库: 'WareHouseName',
    },
    more: {
      货品属性: 'MaterialCharacter',
      订单编号: 'OrderCode',
      部门: 'DeptName',
      业务员: 'PersonName',
      ...branch,
    },
  },
  many: true,
  gives: '{RewindingMainID},{RewindingSubID},{MayReferQuantity}',
  makes: { page: 'CGInspectCreate' },
})

// --- form --------------------------------------------------------------------------------------------

const waiting: Field = { ...shown('Quantity', '待检数量'), decimals: 4 }
/**
 * Of the three quantities on a line this is the one to be typed in; the other two are only shown.
 * The form's checks refuse zero and anything above the waiting quantity: with 100 waiting, 100
 * passes and 100.5 does not. The 4 agrees with the decimals of the other two.
 */
const accepted = number('CanReceiveQuantity', '可接收量', 4)
/**
 * Never typed, but set by the form's rule as waiting minus accepted: 100 waiting and 97.5 accepted
 * leave 2.5. The order of the two arguments there matters, and the upper limit on the accepted
 * quantity keeps the result from falling below zero.
 */
const returned: Field = { ...shown('MustReturnQuantity', '需退回量'), decimals: 4 }

/** The goods may come from several. */
const documents = [shown('RewindingCode', '到货编号'), shown('OrderCode', '订单编号')]

/**
 * Checks sit at two levels: those inside lines look at the accepted quantity of a goods line, the
 * outer ones demand purchase type, department and person, which are not among the starred header
 * fields. The main id and the inspection number start empty, while the ids of the receiving note
 * and the order travel with each line and tie it to its origin. VisualUnitQuantity is worked out
 * from the waiting quantity, so a change to the accepted quantity leaves it as it is.
 */
export const CGInspectCreate = form({
  title: '采购质检[新建]',
  cites: '/CGInspect/RewindingCreate',
  device: false,
  header: [
    dated('BillDate', '检验日期', 'never empty'),
    ...carried('InspectMainID', 'InspectCode'),
    generation,
    fromMaster('Dept', '部门'),
    fromMaster('Person', '经办人'),
    purchaseType,
    ...starred(
      supplier,
      unit,
      itsCompany,
      looked('InspectMethod', '检验方法', 'InspectMethod'),
      fromMaster('WareHouse', '仓库'),
    ),
    ...documents,
    remark('Remark', '备注'),
  ],
  first: partiesFirst,
  sources: {
    ...byToday,
    ...byUser,
    ...leftEmpty('InspectMainID', 'InspectCode', 'InspectMethodCode', 'InspectMethodName', 'Remark'),
  },
  lines: {
    title: 'MaterialName',
    pairs: [
      { 规格型号: 'SpeciModel', 单位: 'UnitName' },
      { 批号: 'ProductNumber', 待检数量: 'Quantity' },
    ],
    fields: [
      ...carried('InspectMainID', 'InspectSubID', 'MatInCode', 'UnitCode', 'UnitBaseRate'),
      waiting,
      accepted,
      returned,
      ...carried('ProductNumber'),
      ...starred(looked('InspectResult', '检验结果', 'InspectResult')),
      remark('RemarkSub', '备注'),
      ...flagTexts(...carried('IsExistVisualUnit')),
      ...carried('VisualUnitCode', 'VisualUnitBaseRate'),
      result('VisualUnitQuantity', perRate(waiting, unitRate)),
      ...carried('RewindingMainID', 'RewindingSubID', 'RewindingCode'),
      ...carried('OrderMainID', 'OrderSubID', 'OrderCode'),
    ],
    madeOf: documents,
    takes: proposed('PR', 'Quantity'),
    place: 'InspectSubID',
    numberedBy: 'InspectSubID',
    rules: [sets(returned, difference(waiting, accepted))],
    checks: { CanReceiveQuantity: [notZero(), atMost(waiting, '可接收量不可大于待检数量!')] },
    totals: { 待检数量: 'Quantity', 可接收量: 'CanReceiveQuantity' },
  },
  checks: {
    PurchaseTypeCode: required,
    DeptCode: required,
    PersonCode: required,
  },
  needsLines: '请选择货品',
  saves: inserts('/CGInspect/Insert', 'close'),
})
