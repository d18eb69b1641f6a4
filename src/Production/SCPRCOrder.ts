/*
 * Declares the pages on which production plans are listed, released, viewed, made and corrected. A
 * plan is entered by hand or made from one of three kinds of demand: planned requirements, sales
 * orders or products that run short. The three demand pages all lead to the same citing form and
 * pass a number by which it chooses the server action that fills it. All three forms spread one
 * common plan and override only what differs, so a change to its checks reaches each of them.
 */
import {
  after,
  amount,
  belongingTo,
  blankAtFirst,
  byToday,
  byUser,
  carried,
  dated,
  form,
  inserts,
  list,
  long,
  looked,
  notZero,
  number,
  picked,
  refer,
  remark,
  required,
  shown,
  typed,
  updates,
  type Field,
  type FormDefinition,
  type ReferDefinition,
} from '../kit'
import { oneOfGoods } from '../bills/addingGoods'
import { pagesOf } from '../bills/bill'
import { generation, madeByHand } from '../bills/header'
import { madeBy, signed } from './bill'
import * as by from './filters'
import {
  aimsAt,
  dates,
  described,
  isNew,
  made,
  ofProduct,
  output,
  recipe,
  release,
  unit,
  variant,
  wanted,
} from './orders'

/** What is to be made: for customers, for other products, or for the stock. */

const controller = '/SCPRCOrder'

// --- plans that there are ----------------------------------------------------------------------------

const filters = [by.dept, by.planType, by.product, by.productSort, by.tracking, by.plan]
/**
 * Shared by the plan list and the release list, so a key added here goes to the server actions of
 * both.
 */
const sends = [
  'billDateStart',
  'billDateEnd',
  'PRCTypeCode',
  'DeptCode',
  'MaterialCode',
  'TrackingCode',
  'MaterialSortCode',
  'PRCOrderCode',
]

/**
 * Makes the plan list and the details page. The release list has a path and row actions of its own
 * and is built with the plain list instead.
 */
const bill = pagesOf({ name: '生产计划', controller, id: 'PRCOrderID', status: 'Order' })

/**
 * The page named under creates is the form for plans made by hand; plans that answer a demand
 * begin on the reference pages further down.
 */
export const SCPRCOrder = bill.list({
  tabs: { 待审核: '01', 待下达: '02', 已下达: '03', 已执行: '04', 已完工: '05' },
  filters: [...by.days('计划日期'), ...filters],
  sends,
  row: {
    title: '生产计划—{PRCOrderCode}',
    badge: 'OrderStatusName',
    pairs: {
      ...wanted('计划数量', 'OrderQuantity'),
      计划日期: 'BillDate',
      交货日期: 'DeliveryDate',
      生产车间: 'DeptName',
      相关单位: 'BaccName',
    },
    more: {
      已安排量: 'ETaskQuantity',
      ...output,
      ...variant,
      生产批号: 'BatchNumber',
      跟踪号: 'TrackingCode',
      生产类型: 'PRCTypeName',
      ...signed,
    },
    moreLabel: '显示执行信息',
  },
  details: 'SCPRCOrderDetails',
  creates: 'SCPRCOrderCreate',
})

/**
 * The period is taken apart because the release list alters only its first day, setting start and
 * unset to null. It works on a copy, and the plan list above calls by.days for a pair of its own,
 * so its first day keeps the usual start.
 */
const [from, until] = by.days('计划日期')

/** Plans that wait for their release, once their material is there. */
export const SCPRCOrderRelease = list({
  title: '生产计划下达记录',
  path: controller + '/ReleaseQuery',
  filters: [{ ...from, start: null, unset: null }, until, ...filters],
  sends,
  id: 'PRCOrderID',
  row: {
    title: '生产计划—{PRCOrderCode}',
    pairs: {
      ...wanted('计划数量', 'OrderQuantity'),
      计划日期: 'BillDate',
      生产车间: 'DeptName',
      相关单位: 'BaccName',
    },
    more: { ...variant, 生产批号: 'BatchNumber', 跟踪号: 'TrackingCode', 生产类型: 'PRCTypeName' },
    unfolds: {
      label: '齐套检查',
      path: controller + '/CompletelyCheck',
      key: 'PRCOrderID',
      allWell: '原料齐全',
    },
  },
  rowActions: [
    {
      label: '下达',
      path: controller + '/Release',
      confirm: '确认要下达计划{PRCOrderCode}吗？',
      done: '下达成功!',
    },
  ],
})

/**
 * What was planned and what has been carried out stand in separate sections; apart from the
 * status, the fields of the second begin with E. Releasing and editing both go by OrderStatusCode,
 * so a change of status alters which of them is offered.
 */
export const SCPRCOrderDetails = bill.details({
  header: [
    { 生产计划: 'PRCOrderCode', 计划日期: 'BillDate' },
    { 部门: 'DeptName', 经办人: 'PersonName' },
    { 生产类型: 'PRCTypeName', 创建方式: 'GenerationTypeName' },
    { 成本对象: 'CostObjectName', 生产批号: 'BatchNumber' },
    { BOM单号: 'BOMCode', 工艺编号: 'RoutingCode' },
    { 计划量: amount('{OrderQuantity} {UnitName}') },
    { 相关单位: long('BaccName') },
    ...madeBy,
  ],
  sections: [
    {
      title: '产品信息',
      pairs: [
        ...made,
        { 货品属性: 'MaterialCharacter', 目标量: 'AimReceiptQuantity' },
        { 开工日期: 'ManufactureDate', 计划量: 'OrderQuantity' },
        { 交货日期: 'DeliveryDate', '废品率(系数)': 'ScrapRate' },
        { BOM描述: long('BOMDescribe') },
        { 工艺描述: long('RoutingDescribe') },
        { 备注: long('Remark') },
      ],
    },
    {
      title: '执行信息',
      pairs: [
        { 已安排量: 'ETaskQuantity', 待安排量: 'ENoAssignQuantity' },
        { 产出总量: 'EDeliveryTaskQuantity', 产出正品: 'EDeliveryDeliveryQuantity' },
        { 产出废品: 'EDeliveryScrapQuantity', 生产工时: 'EWorkDuration' },
        { 工资工时: 'EBillingDuration', 有效工时: 'EValidityDuration' },
        { 实际开工日期: 'EManufactureDate', 实际完工日期: 'EDeliveryDate' },
        { 状态: 'OrderStatusName' },
      ],
    },
  ],
  actions: release({
    controller,
    status: 'OrderStatusCode',
    number: 'PRCOrderCode',
    staysAfter: '审核',
  }),
  edit: { page: 'SCPRCOrderUpdate', when: isNew('OrderStatusCode') },
})

// --- what a plan can be made of ----------------------------------------------------------------------

type Demand = Omit<ReferDefinition, 'title' | 'path' | 'makes'> & {
  /**
   * Begins the title of the page: 生产需求 gives 生产需求创建『生产计划』.
   */
  name: string
  /** The action that lists it, and the code by which the form knows it. */
  action: string
  /**
   * Has to be one of the keys under cites in SCPRCOrderCiteCreate; 2, for example, leads there to
   * /SellOrderCreate.
   */
  code: number
}

/**
 * Fills in what the three demand pages share. The type leaves out title, path and makes, so that a
 * page cannot replace them, although its own settings are spread last; keepsFilters, by contrast,
 * can still be overridden.
 */
const demand = ({ name, action, code, ...told }: Demand) =>
  refer({
    title: `${name}创建『生产计划』`,
    path: controller + action,
    makes: { page: 'SCPRCOrderCiteCreate', code },
    keepsFilters: true,
    ...told,
  })

/**
 * Each kind of demand hands over three values joined by commas. This one has a single id to give
 * and repeats it, so PlanOrderID 15 becomes 15,15,15. It is also the one kind that sets many,
 * letting several requirements be picked for plans at once.
 */
export const SCPRCOrderReferPlanOrder = demand({
  name: '生产需求',
  action: '/ReferPlanOrder',
  code: 1,
  many: true,
  filters: [
    ...by.days('建议日期'),
    looked('RequirementType', '需求类型', 'RequirementType'),
    by.goods,
    by.goodsSort,
    by.tracking,
    typed('PlanOrderCode', '生产需求'),
  ],
  sends: [
    'RequirementTypeCode',
    'billDateStart',
    'billDateEnd',
    'MaterialCode',
    'MaterialSortCode',
    'TrackingCode',
    'PlanOrderCode',
  ],
  id: 'PlanOrderID',
  gives: '{PlanOrderID},{PlanOrderID},{PlanOrderID}',
  row: {
    title: '生产需求-{PlanOrderCode}',
    pairs: {
      ...wanted('需求数量', 'OrderQuantity'),
      建议下达日期: 'AssignDate',
      需求类型: 'RequirementTypeName',
    },
    more: {
      开工日期: 'ManufactureDate',
      交货日期: 'DeliveryDate',
      ...variant,
      跟踪号: 'TrackingCode',
    },
  },
})

export const SCPRCOrderReferSellOrder = demand({
  name: '销售缺口',
  action: '/ReferSellOrder',
  code: 2,
  inArray: true,
  filters: [
    ...by.days('订货日期'),
    picked('Dept', '销售部门', 'DeptRef'),
    picked('Person', '销售员', 'PersonRef'),
    by.product,
    by.productSort,
  ],
  sends: ['DeptCode', 'billDateStart', 'billDateEnd', 'MaterialCode', 'PersonCode', 'MaterialSortCode'],
  apart: '{OrderMainID},{OrderSubID}',
  gives: '{OrderMainID},{OrderSubID},{RabbetStockQuantity}',
  row: {
    title: '销售订单-{OrderCode}',
    pairs: {
      ...wanted('数量', 'RabbetStockQuantity'),
      客户: 'BaccName',
      交货日期: 'DeliveryDate',
    },
    more: { 订货日期: 'BillDate', ...variant, 销售部门: 'DeptName', 销售员: 'PersonName' },
  },
})

/**
 * No order stands behind this demand, so a row hands over the product, its unit and the gap in
 * place of ids. Product A1 in unit KG with a gap of 40 gives A1,KG,40.
 */
export const SCPRCOrderReferProduct = demand({
  name: '生产缺口',
  action: '/ReferProduct',
  code: 3,
  inArray: true,
  filters: blankAtFirst(by.product, by.productSort),
  gives: '{MatInCode},{UnitCode},{RabbetStockQuantity}',
  row: {
    title: '生产产品{MaterialName}（{MaterialCode}）',
    pairs: {
      缺口量: amount('{RabbetStockQuantity} {UnitName}'),
      规格型号: 'SpeciModel',
      需求总量: 'SellOrderQuantity',
      现有库存: 'InventoryQuantity',
    },
    more: {
      在生产量: 'PRCOrderQuantity',
      安全库存: 'SafetyStockQuantity',
      在采购量: 'ROCOrderQuantity',
      货品属性: 'MaterialCharacter',
    },
  },
})

// --- a plan being made -------------------------------------------------------------------------------

const product = oneOfGoods(
  '产品编号',
  'MaterialName',
  'SpeciModel',
  'MaterialCharacter',
  'UnitName',
  'UnitCode',
)
/**
 * This field and the two after it are constants because the same objects serve three times: in the
 * header, in the list of first fields and in the rule that relates them.
 */
const quantity = number('OrderQuantity', '计划量', 4)
const scrapRate = number('ScrapRate', '废品率(系数)', 2)
/**
 * Tied to the planned quantity and the scrap rate by the aimsAt rule of the plan, so the three
 * should be changed together.
 */
const target = number('AimReceiptQuantity', '目标量', 4)

/**
 * A function, because only the field for the plan's number differs between forms: new plans merely
 * carry it, while the update form shows it. The type parameter keeps the exact type of the field
 * passed in instead of widening it to Field.
 */
const header = <Code extends Field>(code: Code) => [
  ...carried('PRCOrderID'),
  code,
  generation,
  dated('BillDate', '计划日期', 'never empty'),
  picked('Dept', '部门', 'DeptRef'),
  picked('Person', '经办人', 'PersonRef'),
  looked('PRCType', '生产类型', 'PRCType'),
  picked('CostObject', '成本对象', 'CostObjectRef'),
  picked('Bacc', '相关单位', 'SupplierRef'),
  product,
  ...after(product)(
    ...described,
    unit,
    quantity,
    scrapRate,
    target,
    ...dates,
    ...belongingTo(product)(...recipe),
  ),
  typed('BatchNumber', '生产批号'),
  ...carried('SellOrderMainID', 'SellOrderSubID', 'SellOrderCode'),
  remark('Remark', '备注'),
]

/**
 * The common part of the three forms. Using satisfies checks its shape but keeps the precise type,
 * so sources is known to be there when a form spreads it again. Planned and target quantity must
 * be filled in and differ from zero; the other checks only ask for a value. Since carried returns
 * an array even for one key, its first element is taken for the header.
 */
const plan = {
  header: header(carried('PRCOrderCode')[0]),
  first: [
    ...(['PRCOrderCode', 'BillDate', 'GenerationTypeNumber', 'DeptCode', 'PersonCode'] as const),
    ...(['PRCTypeCode', 'CostObjectCode', 'BatchNumber', 'MatInCode'] as const),
    ...ofProduct(quantity, scrapRate, target),
  ],
  rules: [aimsAt(target, quantity, scrapRate)],
  checks: {
    DeptCode: required,
    PersonCode: required,
    PRCTypeCode: required,
    CostObjectCode: required,
    MatInCode: '请填写产品',
    OrderQuantity: notZero(required),
    AimReceiptQuantity: notZero(required),
    ManufactureDate: required,
    DeliveryDate: required,
  },
  sources: { ...byToday, ...byUser },
  saves: inserts(controller + '/Insert', 'again'),
} satisfies Partial<FormDefinition>

/**
 * Giving sources here replaces the whole object from the plan, so the plan's own are spread in
 * again; without that, the defaults for date and user would be lost.
 */
export const SCPRCOrderCreate = form({
  ...plan,
  title: '手工创建计划',
  sources: { ...plan.sources, ...madeByHand },
})

/** After each save the server proposes what is still lacking, if anything. */
export const SCPRCOrderCiteCreate = form({
  ...plan,
  title: '生产计划『新建』',
  cites: {
    1: controller + '/PlanOrderRelease',
    2: controller + '/SellOrderCreate',
    3: controller + '/ProductCreate',
  },
})

/**
 * Loads the saved plan first and then replaces the header, the sources and the save action of the
 * common plan. The header also carries MakeDate and Maker, so that the form keeps who made the
 * plan and when. Its sources leave out byUser, so the current user is not proposed for a plan that
 * has its own people.
 */
export const SCPRCOrderUpdate = form({
  ...plan,
  title: '生产计划[修改]',
  corrects: controller + '/getOne',
  header: [...header(shown('PRCOrderCode', '生产计划')), ...carried('MakeDate', 'Maker')],
  sources: byToday,
  saves: updates(controller + '/Update'),
})
