import { about, amount, fromMaster, long, picked, typedOr, type Pairs } from '../kit'
import { productName } from './bill'
import { pick } from '../lib/pickers'
import * as by from './filters'

/** What tasks, reports and checks tell of the process that somebody works on. */

export const product = long(productName)
export const processName = '（{ProcessCode}）{ProcessName}'
export const processContent = long('（{ProcessNumber}）{ProcessContent}')

/** What a form tells of the work that is reported or checked. */
export const workDone: Pairs = {
  加工机构: 'ProductBranchName',
  生产中心: 'ProductLineName',
  作业中心: 'BusyworkCenterName',
  生产车间: 'DeptName',
  生产任务: 'PRCTaskCode',
  产品编号: 'MatInCode',
  产品描述: long('MaterialDescribe'),
  生产批号: 'BatchNumber',
  工序编号: 'ProcessCode',
  工序名称: 'ProcessName',
  工序内容: long('ProcessContent'),
  作业工艺: 'TechnicsName',
}

/** In a row stand out what is worked on and how much of it; then who does it, for which product and at which machine. */
export const worked = (label: string, quantity: string): Pairs => ({
  生产工序: about(processName),
  [label]: amount(`{${quantity}} {MeasureUnitName}`),
  生产工: 'PersonName',
  产品描述: productName,
  生产设备: 'ResourceName',
})
/** Where such work belongs. */
export const workDetails = {
  生产任务: 'PRCTaskCode',
  工序序号: 'SequenceID',
  生产批号: 'BatchNumber',
  生产计划: 'PRCOrderCode',
  生产线: 'ProductLineName',
  工作中心: 'WorkCenterName',
  生产班组: 'ProductTeamName',
  生产班次: 'PartyEntryName',
}

/** The same of a process that stands on a bill of its own. */
export const ownWork: Pairs = {
  工序名称: about(processName),
  作业人员: 'PersonAnyName',
  产品描述: productName,
  设备名称: 'ResourceName',
}
export const ownWorkDetails: Pairs = {
  工序内容: processContent,
  生产任务: 'PRCTaskCode',
  生产批号: 'BatchNumber',
  生产中心: 'ProductLineName',
  生产班组: 'ProductTeamName',
  生产班次: 'PartyEntryName',
  负责人: 'PersonName',
  设备编号: 'ResourceCode',
  客户: 'BaccName',
  备注: long('Remark'),
}

export const machine = fromMaster('Resource', '生产设备')

/** Who knows the number of a process types it. */
const process = typedOr('ProcessCode', '生产工序', {
  label: '选择',
  text: async window => (await pick(window, 'ProcessRef', { title: '生产工序' }))?.code,
})

/** By which the processes of a task are found while they wait for their report, and after it. */
export const ofTask = [
  by.productLine,
  by.workCenter,
  by.team,
  fromMaster('Person', '生产工'),
  fromMaster('Material', '产品编号'),
  fromMaster('MaterialSort', '产品分类'),
  process,
  machine,
  by.task,
  by.plan,
  by.lot,
]

/** By which a process is found that stands on a bill of its own; `person` is what the bill calls the worker. */
export const alone = (person: string) => [
  by.center,
  fromMaster('Dept', '生产车间'),
  fromMaster('Person', person),
  picked('ProductTeam', '生产班组', 'ProductTeamRef'),
  fromMaster('Material', '产品编号'),
  fromMaster('Process', '生产工序'),
]
