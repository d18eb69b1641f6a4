import { fromMaster, looked, period, picked, typed } from '../kit'

/** By what plans, tasks, reports and requests are found. */

/** Both days go as empty texts until they are chosen. */
export const days = (label: string) => period(label, { end: '' })

export const dept = picked('Dept', '生产车间', 'DeptRef')
export const productLine = looked('ProductLine', '生产线', 'ProductLine')
export const workCenter = looked('WorkCenter', '工作中心', 'WorkCenter')
export const planType = looked('PRCType', '生产类型', 'PRCType')
export const taskType = looked('TaskType', '任务类型', 'TaskType')

export const product = picked('Material', '产品编号', 'MaterialRef')
export const productSort = picked('MaterialSort', '产品分类', 'MaterialSortRef')
export const goods = picked('Material', '货品编号', 'MaterialRef')
export const goodsSort = picked('MaterialSort', '货品分类', 'MaterialSortRef')

export const tracking = typed('TrackingCode', '跟踪号')
export const plan = typed('PRCOrderCode', '生产计划')
export const task = typed('PRCTaskCode', '生产任务')
export const lot = typed('BatchNumber', '生产批号')

/** Lists of work choose these as the workshops call them. */
export const company = looked('Company', '公司机构', 'Company')
export const center = looked('ProductLine', '生产中心', 'ProductLine')
export const team = looked('ProductTeam', '生产班组', 'ProductTeam')
export const customer = fromMaster('Bacc', '客户', 'Customer')
export const anyGoods = [fromMaster('Material', '货品编号'), fromMaster('MaterialSort', '货品分类')]

/** How work that has been given out is found, and the reports on it. */
export const ofWork = [
  center,
  fromMaster('Dept', '生产车间'),
  fromMaster('Person', '负责人'),
  team,
  fromMaster('Material', '产品编号'),
  lot,
  task,
]
