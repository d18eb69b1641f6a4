/*
 * Declares the pages that divide a team's task among its workers: list, details, the team tasks to
 * choose from, and the forms to create and change a document. All are built by one bill, whose
 * lines add a worker to the usual task fields. Choosing team tasks leads to the create form.
 */
import { about, amount, blankAtFirst, carried, starred } from '../kit'
import { productName } from './bill'
import * as by from './filters'
import { inShift, taskFields, taskHeader, taskLine } from './teamTasks'
import { teamwork } from './teamwork'
import { worker } from './work'

/** Processes of a team's task, each for one of its workers. */
const bill = teamwork({
  name: '个人任务',
  making: '下达',
  controller: '/SCTaskIndivid',
  status: 'Individ',
  tabs: { 未审核: '01', 已审核: '02', 已执行: '03', 已完工: '04' },
  id: 'TaskIndividMainID',
  number: 'TaskIndividCode',
  line: 'TaskIndividSubID',
  header: taskHeader,
  dayInRows: '任务日期',
  fields: [
    ...taskFields,
    ...starred(worker('Person', '生产工')),
    ...carried('TaskTeamMainID', 'TaskTeamSubID'),
  ],
})

export const SCTaskIndivid = bill.list('SCTaskIndividDetails', inShift)

export const SCTaskIndividDetails = bill.details('SCTaskIndividUpdate', taskLine({ 生产工: 'PersonName' }))

/**
 * TaskTeamMainID and TaskTeamSubID identify the chosen team task. The bill's fields carry the same
 * two names, so each worker's line keeps its link to the team's line; change them together.
 */
export const SCTaskIndividReferAssign = bill.refer({
  action: '/ReferAssign',
  filters: blankAtFirst(by.productLine, by.workCenter, by.team, ...by.anyGoods, by.plan, by.task, by.lot),
  whose: 'ProductTeamCode',
  ids: ['TaskTeamMainID', 'TaskTeamSubID'],
  title: '班组任务-{TaskTeamCode}',
  pairs: {
    工序信息: about('ProcessInfo'),
    加工信息: amount('taskInfo'),
    产品描述: productName,
    生产班组: 'ProductTeamName',
  },
  more: {
    任务日期: 'BillDate',
    生产任务: 'PRCTaskCode',
    生产计划: 'PRCOrderCode',
    生产批号: 'BatchNumber',
    加工机构: 'ProductBranchName',
    生产中心: 'ProductLineName',
    生产车间: 'DeptName',
    ...inShift,
  },
  create: 'SCTaskIndividCreate',
  keepsFilters: true,
})

export const SCTaskIndividCreate = bill.create('/AssignCreate', '个人安排信息填写', '个人任务信息填写')

export const SCTaskIndividUpdate = bill.update('TaskIndividCode', 'TaskIndividMainID')
