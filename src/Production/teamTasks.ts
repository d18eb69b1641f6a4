import {
  carried,
  dated,
  ifNew,
  long,
  number,
  productAnd,
  remark,
  result,
  starred,
  type Field,
  type PairRows,
} from '../kit'
import { equipment, inCharge, shift, team, workPlace, workshop } from './work'

/** What a task tells its team or its workers. */

export const taskHeader = [
  dated('BillDate', '安排日期', 'never empty'),
  ...carried('GenerationTypeNumber', 'CompanyID', 'ProductBranchCode'),
  inCharge,
  workshop,
  team,
  ...ifNew('', 'WorkCenterCode'),
  ...carried('ProductLineCode'),
  shift,
  ...carried('PRCTaskID', 'PRCTaskCode', 'MatInCode', 'BatchNumber'),
  remark('Remark', '备注'),
]

const quantity = number('TaskQuantity', '任务量')
const [preparing, each] = carried('PrepareDuration', 'ProcessDuration')

/** How much is to be made until when, and where; the hours that it takes follow. */
export const taskFields: Field[] = [
  quantity,
  result('WorkDuration', productAnd(quantity, each, preparing)),
  preparing,
  each,
  ...starred(dated('DeliveryDate', '完工日期')),
  ...ifNew(' ', 'ProductLineCode'),
  ...starred(workPlace, equipment),
]

export const inShift = { 生产班次: 'PartyEntryName', 负责人: 'PersonName' }

/** `workers` stand beside the technique where a line has its own. */
export const taskLine = (workers = {}): PairRows => [
  { 生产中心: 'ProductLineName', 工序内容: 'ProcessContent' },
  { 作业工艺: 'TechnicsName', ...workers },
  { 备注: long('RemarkSub') },
  { 任务数量: 'TaskQuantity', 计量单位: 'MeasureUnitName' },
  { 加工工时: 'WorkDuration', 完工日期: 'DeliveryDate' },
  { 作业中心: 'BusyworkCenterName', 生产设备: 'ResourceName' },
]
