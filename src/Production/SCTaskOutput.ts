/*
 * Declares the pages for reporting what workers made of their individual tasks: a list, the tasks
 * to report on, the details of a report, and the forms that create and correct one. Chosen tasks
 * pass their ids to the create form, which cites them from the server; a correction loads one
 * report by its id. Both forms share the report settings and the table of processes, and differ in
 * where their starting values come from and where they save.
 */
import {
  about,
  byFirstLine,
  byToday,
  byUser,
  carried,
  dated,
  form,
  fromMaster,
  inserts,
  long,
  looked,
  number,
  ofHeader,
  picked,
  refer,
  remark,
  required,
  starred,
  toggled,
  unsent,
  updates,
  yesNo,
  type FormDefinition,
  type TableDefinition,
} from '../kit'
import { makers, signed, workshopBill } from './bill'
import { days } from './filters'
import { ofTask, product, workDetails, worked } from './processes'

/** What workers have made of the processes that they were given. */

const sends = [
  'billDateStart',
  'billDateEnd',
  'ProductLineCode',
  'ProductTeamCode',
  'MaterialCode',
  'PRCTaskCode',
  'MaterialSortCode',
  'PRCOrderCode',
  'WorkCenterCode',
  'BatchNumber',
  'PersonCode',
  'ProcessCode',
  'ResourceCode',
]

/**
 * Serves the list and the details only. The query for tasks and both forms write out their own
 * paths, so a change of controller has to be made there too.
 */
const bill = workshopBill({
  name: '工序报工',
  controller: '/SCTaskOutput',
  id: 'TaskOutputMainID',
  status: 'Output',
  called: '报工{TaskOutputCode}',
  update: 'SCTaskOutputUpdate',
})

/** A row for each process of a report. */
export const SCTaskOutput = bill.list({
  tabs: { 待确认: '01', 待质检: '02', 已完工: '03' },
  filters: [...days('报工日期'), ...ofTask],
  sends,
  row: {
    ofLine: true,
    title: '工序报工—{TaskOutputCode}',
    pairs: { 报工日期: 'BillDate', ...worked('完工量', 'DeliveryQuantity') },
    more: {
      正品量: 'VerifyDeliveryQuantity',
      正品工时: 'DeliveryDuration',
      废品量: 'VerifyScrapQuantity',
      废品工时: 'ScrapDuration',
      计件工资: 'ElementMoney',
      任务工时: 'WorkDuration',
      质检员: 'VerifyerName',
      质检日期: 'VerifyDate',
      任务数量: 'IndividQuantity',
      交货日期: 'DeliveryDate',
      ...workDetails,
      ...signed,
    },
    moreLabel: '显示执行信息',
  },
  details: 'SCTaskOutputDetails',
  sums: { 正品量: 'VerifyDeliveryQuantity', 正品工时: 'DeliveryDuration', 计件工资: 'ElementMoney' },
})

export const SCTaskOutputReferIndivid = refer({
  title: '个人任务创建『工序报工』',
  path: '/SCTaskOutput/ReferIndivid',
  filters: [...days('安排日期'), ...ofTask],
  sends,
  apart: '{TaskIndividMainID},{TaskIndividSubID}',
  row: {
    title: '个人任务-{TaskIndividCode}',
    pairs: { ...worked('任务数量', 'IndividQuantity'), 交货日期: 'DeliveryDate' },
    more: { 安排日期: 'BillDate', 任务工时: 'WorkDuration', ...workDetails },
  },
  gives: '{TaskIndividMainID},{TaskIndividSubID},{TaskIndividSubID}',
  many: true,
  makes: { page: 'SCTaskOutputCreate' },
})

/**
 * The work centre belongs to the processes, so fromLines names it as a header value to be taken
 * from them. The forms do the same through byFirstLine.
 */
export const SCTaskOutputDetails = bill.details({
  fromLines: ['WorkCenterName'],
  header: {
    工序报工: 'TaskOutputCode',
    报工日期: 'BillDate',
    生产任务: 'PRCTaskCode',
    生产计划: 'PRCOrderCode',
    生产线: 'ProductLineName',
    工作中心: 'WorkCenterName',
    生产车间: 'DeptName',
    负责人: 'PersonName',
    生产班组: 'ProductTeamName',
    生产班次: 'PartyEntryName',
    任务数量: 'TaskQuantity',
    计量单位: 'UnitName',
    产品描述: about(product),
    工艺描述: long('{RoutingDescribe}（{RoutingCode}）'),
    生产批号: 'BatchNumber',
    备注: long('Remark'),
    ...makers,
  },
  sections: [
    {
      title: '工序信息',
      table: 'SubTable',
      always: true,
      line: {
        number: 'SequenceID',
        title: '工序-{ProcessName}',
        pairs: {
          单位: 'MeasureUnitName',
          任务量: 'IndividQuantity',
          交接人: 'HandoverName',
          生产工: 'PersonName',
          完工量: 'DeliveryQuantity',
          检验正品: 'VerifyDeliveryQuantity',
          完工日期: 'DeliveryDate',
          检验废品: 'VerifyScrapQuantity',
          生产设备: 'ResourceName',
          预备工序: yesNo('IsRepareBucket'),
          工序质检: yesNo('IsQualityVerify'),
          备注: long('RemarkSub'),
        },
      },
    },
  ],
})

/**
 * Each process keeps the shift, the work centre and the capacity with which it was given out. How many pieces are good is
 * the server's to say: those that this page would count might pass without an inspector.
 */
const processes: TableDefinition = {
  heading: '工序信息填写',
  numberedBy: 'SequenceID',
  title: '工序-{ProcessName}',
  pairs: { 单位: 'MeasureUnitName', 任务量: 'IndividQuantity', 检验正品: 'VerifyDeliveryQuantity' },
  place: 'TaskOutputSubID',
  fields: [
    ofHeader('TaskOutputMainID'),
    ...carried(
      'TaskOutputSubID',
      'TaskIndividMainID',
      'TaskIndividSubID',
      'TaskAssignMainID',
      'TaskAssignSubID',
    ),
    ...carried('ProductLineCode', 'PartyEntryCode', 'ROSTaskID', 'RoutingID', 'SequenceID', 'WorkCenterCode'),
    ...carried('CapacityCode'),
    ...starred(fromMaster('Resource', '生产设备')),
    ...carried('ProcessCode', 'ProcessName', 'WIPCode', 'MeasureUnitCode'),
    toggled('IsQualityVerify', '质检'),
    ...carried('IndividQuantity'),
    ...starred(picked('Handover', '交接人', 'DutyPersonRef')),
    picked('Person', '生产工', 'PersonSubRef'),
    ...starred(dated('DeliveryDate', '完工日期'), number('DeliveryQuantity', '完工量')),
    ...carried('VerifyDeliveryQuantity'),
    ...starred(number('VerifyScrapQuantity', '检验废品')),
    toggled('IsRepareBucket', '预备'),
    remark('RemarkSub', '备注'),
  ],
  checks: { PersonCode: '工序{SequenceID}的生产工未填写' },
  fixed: true,
}

/**
 * Shared by both forms. The order of the header fields is the order in which they are sent, so
 * moving one changes the request. TaskOutputMainID must stay among them because each line takes
 * its own from the header. DeptName and WorkCenterName are held for display and marked unsent. The
 * shift is looked up by ProductLineCode, which the header therefore carries. PersonCode and
 * PartyEntryCode must be filled before a save goes through.
 */
const report = {
  shows: {
    生产线: 'ProductLineName',
    工作中心: 'WorkCenterName',
    生产班组: 'ProductTeamName',
    生产车间: 'DeptName',
    生产任务: 'PRCTaskCode',
    生产计划: 'PRCOrderCode',
    产品编号: 'MatInCode',
    产品描述: long('MaterialDescribe'),
    工艺图号: 'RoutingCode',
    生产批号: 'BatchNumber',
    单位: 'UnitName',
    任务量: 'TaskQuantity',
    工艺描述: long('RoutingDescribe'),
  },
  header: [
    ...carried('TaskOutputMainID', 'TaskOutputCode'),
    dated('BillDate', '报工日期', 'never empty'),
    ...carried('DeptCode', 'ProductLineCode'),
    looked('PartyEntry', '生产班次', 'PartyEntry', ['ProductLineCode']),
    ...carried('ProductTeamCode'),
    picked('Person', '负责人', 'PersonRef'),
    ...carried('PRCTaskID', 'PRCTaskCode', 'TaskTypeCode', 'RoutingID', 'MatInCode', 'BatchNumber'),
    ...carried('UnitCode', 'UnitBaseRate', 'TaskQuantity'),
    remark('Remark', '备注'),
    ...unsent(...carried('DeptName', 'WorkCenterName')),
  ],
  lines: processes,
  checks: { PersonCode: required, PartyEntryCode: required },
} satisfies Partial<FormDefinition>

/**
 * Values that replace the served ones in both forms. The date becomes today's, and the work centre
 * is that of the first line: a header that says 他处 over a first process at 车削中心 shows 车削中心.
 */
const sources = { ...byToday, WorkCenterName: byFirstLine }

/**
 * Only a new report adds byUser, which puts the user's own department and person in place of the
 * cited ones: D9 and P9 become D01 and P01 for such a user. A correction leaves it out and so
 * keeps the people on record. The sources are spread into a new object, so the shared constant
 * stays unchanged for the update form.
 */
export const SCTaskOutputCreate = form({
  title: '工序报工『新建』',
  cites: '/SCTaskOutput/IndividCreate',
  ...report,
  sources: { ...sources, ...byUser },
  saves: inserts('/SCTaskOutput/Insert', 'close'),
})

/** A corrected report is dated anew. */
export const SCTaskOutputUpdate = form({
  title: '工序报工[修改]',
  corrects: '/SCTaskOutput/getOne',
  ...report,
  shows: { 工序报工: 'TaskOutputCode', ...report.shows },
  sources,
  saves: updates('/SCTaskOutput/Update'),
})
