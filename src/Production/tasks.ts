import {
  amount,
  belongingTo,
  byToday,
  byUser,
  carried,
  dated,
  form,
  inserts,
  looked,
  notZero,
  onceGiven,
  picked,
  refer,
  remark,
  required,
  shown,
  starred,
  typed,
  unsent,
  updates,
  type BillLine,
  type Field,
  type FormDefinition,
  type PairRows,
  type ReferDefinition,
  type ShownTable,
} from '../kit'
import { ofOne, productName } from './bill'
import * as by from './filters'
import { aimsAt, dates, described, made, ofProduct, recipe, unit, variant, wanted } from './orders'

/** What tasks share, whether a product goes through processes or is put together at once. */

// --- what a task uses --------------------------------------------------------------------------------

const needed: BillLine = {
  title: productName,
  pairs: [
    { 需求数量: 'RequirementQuantity', 单位: 'UnitName' },
    { 领取数量: 'PickingQuantity', 消耗数量: 'FeedQuantity' },
    { 退回数量: 'ReturnBackQuantity' },
  ],
}

const used: BillLine = {
  title: '{MatInName}（{MatInCode}）',
  pairs: [
    { 材料批号: 'ProductNumber', 单位: 'UnitName' },
    { 领取数量: 'PickingQuantity', 退回数量: 'ReturnBackQuantity' },
    { 消耗数量: 'BackflushQuantity', 报废数量: 'ScrapQuantity' },
    { 剩余数量: 'RemainingQuantity', 供应商: 'SupplierName' },
  ],
}

export const materials: ShownTable[] = [
  { title: '原料需求', table: 'FeedRequirementTable', line: needed },
  { title: '原料消耗', table: 'PickingTable', line: used },
]

/** What a task is about, and how much of it is to be made; `character` is its word for what the product is like. */
export const planned = (character: string): PairRows => [
  ...made,
  { [character]: 'MaterialCharacter', 计划量: amount('{TaskQuantity} {UnitName}') },
  { '废品率(系数)': 'ScrapRate', 目标量: 'AimReceiptQuantity' },
]

// --- a task being made -------------------------------------------------------------------------------

export const costCenter = picked('CostCenter', '成本中心', 'CostCenterRef')
/** Mostly the plan says on which line: the others are asked for when somebody wants to choose. */
const line = onceGiven(looked('ProductLine', '生产线', 'ProductLine', []))
const [shift] = belongingTo(line)(looked('PartyEntry', '班次', 'PartyEntry', ['ProductLineCode']))

interface Task {
  /** Such as 生产任务. */
  name: string
  controller: string
  /** The fields that hold its id and its number. */
  id: string
  code: string
  /** Its pages for plans, a new task and a stored one. */
  creates: string
  /** How plans are ticked. */
  plans: Pick<ReferDefinition, 'many' | 'inArray'>
  taskType: Field
  costCenter: readonly Field[]
  quantity: Field
  scrapRate: Field
  target: Field
  /** What is told of the task below its fields. */
  tells: readonly ShownTable[]
  /** What only a stored task has. */
  stored?: readonly Field[]
}

export function taskForms({ name, controller, id, code, creates, plans, tells, stored = [], ...task }: Task) {
  const { taskType, quantity, scrapRate, target } = task

  const header = (code: Field): Field[] => [
    ...carried(id),
    code,
    ...carried('GenerationTypeNumber'),
    dated('BillDate', '安排日期', 'never empty'),
    picked('Dept', '生产车间', 'DeptRef'),
    picked('Person', '计划员', 'PersonRef'),
    line,
    shift,
    picked('Bacc', '相关单位', 'SupplierRef'),
    taskType,
    ...task.costCenter,
    picked('CostObject', '成本对象', 'CostObjectRef'),
    ...starred(typed('BatchNumber', '生产批号')),
    ...unsent(shown('MaterialCode', '产品编号')),
    ...described,
    ...recipe,
    ...carried('PRCOrderCode', 'PRCOrderID'),
    remark('Remark', '备注'),
    ...carried('MatInCode'),
    unit,
    quantity,
    scrapRate,
    target,
    ...starred(...dates),
  ]

  const common = {
    header: header(...carried(code)),
    first: [
      ...[code, 'BillDate', 'DeptCode', 'PersonCode', 'TaskTypeCode', 'CostCenterCode', 'CostObjectCode'],
      ...['ProductLineCode', 'PartyEntryCode', 'BatchNumber', 'MaterialCode'],
      ...ofProduct(quantity, scrapRate, target),
    ],
    rules: [aimsAt(target, quantity, scrapRate)],
    checks: {
      DeptCode: '请填生产车间',
      PersonCode: required,
      CostObjectCode: required,
      ProductLineCode: required,
      TaskQuantity: notZero(required),
      AimReceiptQuantity: notZero(required),
    },
    tells: tells.map(table => ({ ...table, title: table.title + '信息' })),
  } satisfies Partial<FormDefinition>

  return {
    /** The plans of which a task can be made. */
    refer: refer({
      title: `生产计划创建『${name}』`,
      path: controller + '/ReferPRCOrder',
      filters: [...by.days('计划日期'), by.dept, by.planType, by.goods, by.goodsSort, by.tracking, by.plan],
      sends: [
        'PRCTypeCode',
        'billDateStart',
        'billDateEnd',
        'MaterialCode',
        'MaterialSortCode',
        'TrackingCode',
        'PRCOrderCode',
        'DeptCode',
      ],
      id: 'PRCOrderID',
      gives: '{PRCOrderID},{PRCOrderID},{PRCOrderID}',
      ...plans,
      row: {
        title: '生产计划-{PRCOrderCode}',
        pairs: {
          ...wanted('未安排量', 'ENoAssignQuantity'),
          计划日期: 'BillDate',
          交货日期: 'DeliveryDate',
          生产车间: 'DeptName',
        },
        more: {
          计划数量: 'OrderQuantity',
          ...variant,
          生产批号: 'BatchNumber',
          跟踪号: 'TrackingCode',
          生产类型: 'PRCTypeName',
          相关单位: 'BaccName',
        },
      },
      makes: { page: creates },
    }),

    create: form({
      ...common,
      title: `${name}『新建』`,
      cites: controller + '/PRCOrderCreate',
      sources: { ...byToday, ...byUser },
      effects: [ofOne('PRCOrderCode', plans => `一次只建一个任务，${plans}需另外安排。`)],
      saves: inserts(controller + '/Insert', 'close'),
    }),

    update: form({
      ...common,
      title: `${name}[修改]`,
      corrects: controller + '/getOne',
      header: [...header(shown(code, name)), ...stored],
      sources: byToday,
      saves: updates(controller + '/Update'),
    }),
  }
}
