/*
 * Declares the list, the details and the forms of an assembly task. Submitting and withdrawing
 * build on the shared bill actions but get labels, questions and messages of their own. The
 * details show the materials and no processes, and the forms are told the same materials. The form
 * pages come from one taskForms call with the same controller and id as the bill.
 */
import { carried, long, number, starred, typed, type BillAction } from '../kit'
import { madeBy, signed, workshopBill } from './bill'
import * as by from './filters'
import { output, variant, wanted } from './orders'
import { costCenter, materials, planned, taskForms } from './tasks'

/** A product that is put together from its parts, without single processes. */

const controller = '/SCSimplifyTask'

const bill = workshopBill({
  name: '组装任务',
  controller,
  id: 'SimplifyMainID',
  status: 'Task',
  called: '任务{SimplifyCode}',
  update: 'SCSimplifyTaskUpdate',
})

export const SCSimplifyTask = bill.list({
  tabs: { 待下达: '01', 已下达: '02', 已执行: '03', 已完工: '04' },
  filters: [
    ...by.days('安排日期'),
    by.dept,
    by.productLine,
    by.product,
    by.productSort,
    typed('SimplifyCode', '组装任务'),
    by.plan,
    by.lot,
  ],
  sends: [
    'billDateStart',
    'billDateEnd',
    'ProductLineCode',
    'DeptCode',
    'MaterialCode',
    'SimplifyCode',
    'MaterialSortCode',
    'PRCOrderCode',
    'BatchNumber',
  ],
  row: {
    title: '组装任务—{SimplifyCode}',
    pairs: {
      ...wanted('任务数量', 'TaskQuantity'),
      计划日期: 'BillDate',
      交货日期: 'DeliveryDate',
      生产线: 'ProductLineName',
      生产批号: 'BatchNumber',
    },
    more: { ...output, ...variant, 生产计划: 'PRCOrderCode', 生产车间: 'DeptName', ...signed },
    moreLabel: '显示执行信息',
  },
  details: 'SCSimplifyTaskDetails',
})

/** To submit such a task is to release it. */
const releases: Record<string, Partial<BillAction>> = {
  提交: { label: '下达', confirm: '确认要下达任务{SimplifyCode}吗？', done: '下单成功!' },
  撤回: { label: '收回', confirm: '确认要收回任务{SimplifyCode}吗？', done: '收回成功!' },
}

/**
 * Actions are looked up by the label they have before the overlay: 提交 becomes 下达 with its own
 * question, while a label without an entry spreads undefined and leaves the action as it was. A
 * miss is silent, so a label changed in the bill has to be changed in releases too. map makes new
 * objects and leaves bill.actions untouched.
 */
export const SCSimplifyTaskDetails = bill.details({
  header: [
    { 组装任务: 'SimplifyCode', 安排日期: 'BillDate' },
    { 生产车间: 'DeptName', 负责人: 'PersonName' },
    { 生产线: 'ProductLineName', 成本中心: 'CostCenterName' },
    { 成本对象: 'CostObjectName', 班次: 'PartyEntryName' },
    { BOM单号: 'BOMCode', 任务类型: 'TaskTypeName' },
    { 工艺编号: 'RoutingCode', 生产批号: 'BatchNumber' },
    { 生产计划: 'PRCOrderCode' },
    ...planned('货品属性'),
    { 相关单位: long('BaccName') },
    ...madeBy,
  ],
  sections: [
    {
      title: '执行信息',
      pairs: [
        { 产出总量: 'EDeliveryTaskQuantity', 开工日期: 'ManufactureDate' },
        { 产出正品: 'EDeliveryDeliveryQuantity', 交货日期: 'DeliveryDate' },
        { 产出废品: 'EDeliveryScrapQuantity', 完工日期: 'EDeliveryDate' },
        { BOM描述: long('BOMDescribe') },
        { 工艺描述: long('RoutingDescribe') },
        { 备注: long('Remark') },
      ],
    },
    ...materials,
  ],
  actions: bill.actions.map(action => ({ ...action, ...releases[action.label] })),
})

/** Its figures are sent as they have been typed. */
const forms = taskForms({
  name: '组装任务',
  controller,
  id: 'SimplifyMainID',
  code: 'SimplifyCode',
  creates: 'SCSimplifyTaskCreate',
  plans: { many: true },
  taskType: carried('TaskTypeCode')[0],
  costCenter: starred(costCenter),
  quantity: number('TaskQuantity', '计划量'),
  scrapRate: number('ScrapRate', '废品率(系数)'),
  target: number('AimReceiptQuantity', '目标量'),
  tells: materials,
})

/**
 * taskForms is given a single field as the task type, hence the [0] on the array that carried
 * returns, but a list for the cost center. It also gets the name of the create page as a string,
 * which has to match the export.
 */
export const SCSimplifyTaskReferPRCOrder = forms.refer
export const SCSimplifyTaskCreate = forms.create
export const SCSimplifyTaskUpdate = forms.update
