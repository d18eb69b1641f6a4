/*
 * Describes purchase plans as data for the kit: one bill tied to its controller, id and number,
 * from which a filtered list in four status tabs and a page of details are drawn. The list points
 * to the details by the string 'CGPlanningDetails', which is also the export's name, so the two
 * have to change together. No form is defined for plans; what the details offer instead is the
 * bill's submits.
 */
import { about, fromMaster, long, looked, period, typed, type PairRows } from '../kit'
import { company, unit } from '../bills/bill'
import { goodsSection, shownGoods } from '../bills/goods'
import { amounts } from '../bills/office'
import { purchase, supplyBranch } from './purchases'

/** What the purchasers make of the requisitions. Plans are made at the office. */
const bill = purchase({
  name: '采购计划',
  controller: '/CGPlanning',
  id: 'PlanningMainID',
  number: ['PlanningCode', '计划单号'],
  status: 'Planning',
})

/**
 * Every filter has its key or keys in sends, but in another order: the filters follow the screen,
 * sends follows the request.
 */
export const CGPlanning = bill.list({
  tabs: { 未提交: '01', 审批中: '02', 执行中: '03', 已到货: '04' },
  filters: [
    ...period('计划日期'),
    fromMaster('Dept', '计划部门'),
    fromMaster('Person', '计划人'),
    looked('ExecutionType', '执行方式', 'ExecutionType'),
    unit,
    company,
    supplyBranch,
    typed('PlanningCode', '计划单号'),
  ],
  sends: [
    'billDateStart',
    'billDateEnd',
    'PlanningCode',
    'BusinessTypeID',
    'CompanyID',
    'SupplyBranchCode',
    'PersonCode',
    'DeptCode',
    'ExecutionTypeCode',
  ],
  shows: {
    采购类型: about('PurchaseTypeName'),
    计划日期: 'BillDate',
    经办人: 'PersonName',
    执行方式: 'ExecutionTypeName',
  },
  more: { 采购组织: 'SupplyBranchName', 部门: 'DeptName' },
  details: 'CGPlanningDetails',
})

/** From whom, for which project. */
const purpose: PairRows = [
  { 供商编号: 'BaccCode', 项目编号: 'ProjectCode' },
  { 供应商: long('BaccName') },
  { 工程项目: long('ProjectName') },
  { 备注: long('RemarkSub') },
]

/**
 * Goods and requisition lines use the same labels for different fields: 金额 reads PurchaseMoney
 * above and NoTaxMoney below. Both end with the purpose rows, so a change there shows in both
 * tables.
 */
export const CGPlanningDetails = bill.details({
  header: [
    { 计划单号: 'PlanningCode', 公司机构: 'CompanyName' },
    { 计划日期: 'BillDate', 业务单元: 'BusinessTypeName' },
    { 部门: 'DeptName', 经办人: 'PersonName' },
    { 采购类型: 'PurchaseTypeName', 执行方式: 'ExecutionTypeName' },
    { 创建方式: 'GenerationTypeName', 采购组织: 'SupplyBranchName' },
    { 备注: long('Remark') },
  ],
  sections: [
    goodsSection('PlanningSubID', [
      { 规格型号: 'SpeciModel', 单位: 'UnitName' },
      { 货品属性: 'MaterialCharacter' },
      { 需求日期: 'RequireDate', 数量: 'Quantity' },
      { 单价: 'PurchasePrice', 金额: 'PurchaseMoney' },
      ...purpose,
    ]),
    {
      title: '关联的采购申请',
      table: 'RequisiteTable',
      always: true,
      line: shownGoods('RequisiteSubID', [
        { 规格型号: 'SpeciModel', 单位: 'UnitName' },
        { 需求日期: 'RequireDate', 数量: 'Quantity' },
        { 单价: 'NoTaxPrice', 金额: 'NoTaxMoney' },
        { 请购单号: 'RequisiteCode', 采购组织: 'SupplyBranchName' },
        ...purpose,
      ]),
    },
  ],
  sums: amounts,
  actions: bill.submits,
})
