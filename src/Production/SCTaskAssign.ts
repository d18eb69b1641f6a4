/*
 * Declares the pages by which a team is given processes for a shift: list, details, the production
 * tasks to choose from, and the forms that create and change a document. One bill holds the
 * controller, ids, tabs and fields and builds all five pages. Choosing tasks leads to the create
 * form.
 */
import { about, amount } from '../kit'
import { productName } from './bill'
import * as by from './filters'
import { inShift, taskFields, taskHeader, taskLine } from './teamTasks'
import { teamwork } from './teamwork'

/** Processes of production tasks that a team does in one shift. */
const bill = teamwork({
  name: '班组任务',
  making: '下达',
  controller: '/SCTaskAssign',
  status: 'Assign',
  tabs: { 待确认: '01', 已确认: '02', 已派工: '03', 已完工: '04' },
  id: 'TaskTeamMainID',
  number: 'TaskTeamCode',
  line: 'TaskTeamSubID',
  header: taskHeader,
  dayInRows: '任务日期',
  fields: taskFields,
})

export const SCTaskAssign = bill.list('SCTaskAssignDetails', inShift)

export const SCTaskAssignDetails = bill.details('SCTaskAssignUpdate', taskLine())

/**
 * A production task and its process identify a row, by PRCTaskID and ROSTaskID. by.anyGoods holds
 * several filters, hence its spread among single ones.
 */
export const SCTaskAssignReferSection = bill.refer({
  action: '/ReferSection',
  filters: [by.center, by.workCenter, ...by.anyGoods, by.customer, by.plan, by.task, by.lot],
  whose: 'BaccCode',
  ids: ['PRCTaskID', 'ROSTaskID'],
  title: '生产任务-{PRCTaskCode}',
  pairs: {
    工序信息: about('ProcessInfo'),
    任务信息: amount('taskInfo'),
    产品描述: productName,
    生产中心: 'ProductLineName',
  },
  more: {
    客户: 'BaccName',
    加工机构: 'ProductBranchName',
    生产计划: 'PRCOrderCode',
    生产批号: 'BatchNumber',
  },
  create: 'SCTaskAssignCreate',
})

export const SCTaskAssignCreate = bill.create('/SectionCreate', '班组安排信息填写', '班组任务信息填写')

export const SCTaskAssignUpdate = bill.update('TaskTeamMainID', 'TaskTeamCode')
