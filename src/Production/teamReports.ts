import {
  about,
  amount,
  atMost,
  carried,
  dated,
  difference,
  flagTexts,
  long,
  mostly,
  number,
  remark,
  result,
  starred,
  yesNo,
  type Field,
  type PairRows,
} from '../kit'
import { productName } from './bill'
import * as by from './filters'
import type { Processes, Teamwork } from './teamwork'
import { equipment, inCharge, shift, team, workPlace, workshop } from './work'

/** What teams and workers report of their tasks. */

export const reported = { 未审核: '01', 已审核: '02', 待质检: '03', 已质检: '04' }

const header = [
  dated('BillDate', '报工日期', 'never empty'),
  ...carried('CompanyID', 'ProductBranchCode', 'PRCTaskID', 'PRCTaskCode', 'MatInCode', 'BatchNumber'),
  inCharge,
  workshop,
  team,
  ...carried('ProductLineCode'),
  shift,
  remark('Remark', '备注'),
]

const made = number('DeliveryQuantity', '完工数量')
const [good] = mostly(made)(number('VerifyGenuineQuantity', '产出正品'))

/** Who has made how much of a task, and where. What is not made yet is no scrap. */
export const reportFields = (...workers: Field[]): Field[] => [
  ...carried('TaskQuantity', 'ProductLineCode'),
  ...starred(workPlace, equipment),
  ...workers,
  made,
  ...starred(dated('DeliveryDate', '完工日期')),
  ...carried('VerifyerCode', 'VerifyDate'),
  good,
  result('VerifyScrapQuantity', difference(made, good)),
  ...carried('WorkDuration', 'GenuineDuration', 'ScrapDuration'),
  ...flagTexts(...carried('IsQualityVerify', 'IsRepareBucket')),
  ...carried('TaskTeamMainID', 'TaskTeamSubID'),
]

/** How much was assigned: a report may be about a part of it. */
const assigned = { 任务数量: 'TaskQuantity' }

export const report = {
  making: '处理',
  status: 'Yielding',
  tabs: reported,
  header,
  tells: assigned,
  // That takes scrap back, as repaired pieces do. Mostly one of the two has been left as it was.
  doubts: {
    VerifyGenuineQuantity: atMost(
      made,
      '生产任务{PRCTaskCode}{ProcessName}的产出正品 {VerifyGenuineQuantity} 大于完工数量 {DeliveryQuantity}',
    ),
  },
} satisfies Partial<Teamwork>

export const reportLine = (checked: string, workers: PairRows[number]): PairRows => [
  { 工序序号: 'ProcessNumber', 生产中心: 'ProductLineName' },
  { 工序内容: 'ProcessContent', 作业工艺: 'TechnicsName' },
  { 作业中心: 'BusyworkCenterName', 生产设备: 'ResourceName' },
  { 备注: long('RemarkSub') },
  { ...assigned, 计量单位: 'MeasureUnitName' },
  { 完工数量: 'DeliveryQuantity', 完工日期: 'DeliveryDate' },
  { 产出正品: 'VerifyGenuineQuantity', 产出废品: 'VerifyScrapQuantity' },
  { [checked]: yesNo('IsQualityVerify') },
  workers,
]

/** Processes of tasks that wait for a report. */
export const unreported: Pick<Processes, 'action' | 'filters' | 'whose' | 'pairs' | 'more'> = {
  action: '/ReferSection',
  filters: [by.productLine, by.workCenter, ...by.anyGoods, by.customer, by.plan, by.task, by.lot],
  whose: 'BaccCode',
  pairs: {
    工序信息: about('ProcessInfo'),
    加工信息: amount('生产工:{PersonName},{taskInfo}'),
    产品描述: productName,
    生产班组: 'ProductTeamName',
  },
  more: {
    任务日期: 'BillDate',
    加工机构: 'ProductBranchName',
    生产中心: 'ProductLineName',
    生产车间: 'DeptName',
    生产班次: 'PartyEntryName',
    生产批号: 'BatchNumber',
    生产计划: 'PRCOrderCode',
  },
}
