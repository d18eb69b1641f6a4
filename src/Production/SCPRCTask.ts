/*
 * Declares the pages of a production task: a list with tabs and filters, a details page, and the
 * forms that refer to a plan, create a task and update one. List and details come from one object
 * and the three forms from one call, both given the same controller path and record id. The list
 * leads to the details by page name, and the details lead on to the update form when isNew accepts
 * TaskStatusCode. The tables of processes are built once and handed both to the details and to the
 * forms.
 */
import { carried, long, number, shown, yesNo, type BillLine, type ShownTable } from '../kit'
import { pagesOf } from '../bills/bill'
import { madeBy, signed } from './bill'
import * as by from './filters'
import { isNew, output, release, wanted } from './orders'
import { costCenter, materials, planned, taskForms } from './tasks'

/** A product that goes through the processes of a production line. */

const controller = '/SCPRCTask'

const bill = pagesOf({ name: '生产任务', controller, id: 'PRCTaskID', status: 'Task' })

/**
 * Tab and row labels are object keys, so they keep the order in which they are written, with the
 * labels of a spread standing where the spread stands. A label written twice would keep its first
 * place but take the later value, which matters when a label is added next to output or signed.
 */
export const SCPRCTask = bill.list({
  tabs: { 待审核: '01', 待下达: '02', 已下达: '03', 已执行: '04', 已完工: '05' },
  filters: [
    ...by.days('安排日期'),
    by.dept,
    by.productLine,
    by.taskType,
    by.product,
    by.productSort,
    by.task,
    by.plan,
    by.lot,
  ],
  sends: [
    'billDateStart',
    'billDateEnd',
    'ProductLineCode',
    'DeptCode',
    'MaterialCode',
    'PRCTaskCode',
    'MaterialSortCode',
    'PRCOrderCode',
    'TaskTypeCode',
    'BatchNumber',
  ],
  row: {
    title: '生产任务—{PRCTaskCode}',
    badge: 'TaskStatusName',
    pairs: {
      ...wanted('任务数量', 'TaskQuantity'),
      计划日期: 'BillDate',
      交货日期: 'DeliveryDate',
      生产线: 'ProductLineName',
      任务类型: 'TaskTypeName',
      生产批号: 'BatchNumber',
    },
    more: {
      ...output,
      规格型号: 'SpeciModel',
      产品属性: 'MaterialCharacter',
      生产计划: 'PRCOrderCode',
      生产车间: 'DeptName',
      相关单位: 'BaccName',
      ...signed,
    },
    moreLabel: '显示执行信息',
  },
  details: 'SCPRCTaskDetails',
})

/**
 * Both tables below spread this in, so that a line is numbered and titled alike in the two.
 * satisfies checks the names against BillLine without widening the type.
 */
const process = { number: 'SequenceID', title: '工序-{ProcessName}' } satisfies Partial<BillLine>

/** The processes of a task: how far each is, and what one has handed to the next. */
const processes: ShownTable[] = [
  {
    title: '工序执行',
    table: 'ROSRequirementTable',
    line: {
      ...process,
      pairs: [
        { 单位: 'MeasureUnitName', 计划数量: 'TaskQuantity' },
        { 安排数量: 'AssignQuantity', 现存数量: 'ExtantQuantity' },
        { 正品量: 'VerifyDeliveryQuantity', 正品工时: 'DeliveryDuration' },
        { 废品量: 'VerifyScrapQuantity', 废品工时: 'ScrapDuration' },
        { 消耗数量: 'FeedQuantity', 消耗工时: 'WorkDuration' },
        { 质检: yesNo('IsQualityVerify'), 委外: yesNo('IsExecCommission') },
        { 末道工序: yesNo('IsDestinationOutput') },
      ],
    },
  },
  {
    title: '工序周转',
    table: 'ProcessTaskTable',
    line: {
      ...process,
      pairs: [
        { 单位: 'MeasureUnitName', 加工量: 'TaskQuantity' },
        { 正品量: 'EVerifyDeliveryQuantity', 废品量: 'EVerifyScrapQuantity' },
        { 生产工: 'EPersonName', 质检员: 'EVerifyerName' },
        { 完工日期: 'EDeliveryDate' },
      ],
    },
  },
]

export const SCPRCTaskDetails = bill.details({
  header: [
    { 生产任务: 'PRCTaskCode', 安排日期: 'BillDate' },
    { 生产车间: 'DeptName', 计划员: 'PersonName' },
    { 生产计划: 'PRCOrderCode', 任务类型: 'TaskTypeName' },
    { 成本中心: 'CostCenterName', 成本对象: 'CostObjectName' },
    { 生产线: 'ProductLineName', 班次: 'PartyEntryName' },
    { 生产批号: 'BatchNumber', BOM单号: 'BOMCode' },
    { 工艺编号: 'RoutingCode' },
    ...planned('产品属性'),
    { 开工日期: 'ManufactureDate', 交货日期: 'DeliveryDate' },
    { 相关单位: long('BaccName') },
    ...madeBy,
  ],
  sections: [
    {
      title: '执行信息',
      pairs: [
        { 产出总量: 'EDeliveryTaskQuantity', 状态: 'TaskStatusName' },
        { 产出正品: 'EDeliveryDeliveryQuantity', 生产工时: 'EWorkDuration' },
        { 产出废品: 'EDeliveryScrapQuantity', 有效工时: 'EValidityDuration' },
        { 实际开工日期: 'EManufactureDate', 实际完工日期: 'EDeliveryDate' },
        { BOM描述: long('BOMDescribe') },
        { 工艺描述: long('RoutingDescribe') },
        { 备注: long('Remark') },
      ],
    },
    ...materials,
    ...processes,
  ],
  actions: release({ controller, status: 'TaskStatusCode', number: 'PRCTaskCode', staysAfter: '弃审' }),
  edit: { page: 'SCPRCTaskUpdate', when: isNew('TaskStatusCode') },
})

/**
 * tells takes the same tables, in the same order, as the details page puts below 执行信息, so a table
 * added to processes is passed to both. creates holds the name of an export below as a string;
 * rename the two together.
 */
const forms = taskForms({
  name: '生产任务',
  controller,
  id: 'PRCTaskID',
  code: 'PRCTaskCode',
  creates: 'SCPRCTaskCreate',
  plans: { inArray: true },
  taskType: shown('TaskTypeCode', '任务类型', 'TaskTypeName'),
  costCenter: [costCenter],
  quantity: number('TaskQuantity', '计划量', 4),
  scrapRate: number('ScrapRate', '废品率(系数)', 2),
  target: number('AimReceiptQuantity', '目标量', 4),
  tells: [...materials, ...processes],
  stored: carried('MakeDate', 'Maker'),
})

export const SCPRCTaskReferPRCOrder = forms.refer
export const SCPRCTaskCreate = forms.create
export const SCPRCTaskUpdate = forms.update
