/*
 * Declares the pages for reporting one process at a time: a list of reports, the work still open
 * for reporting, the details of a report, and the forms that create and correct one. A row of the
 * pending query leads to the create form, which cites the task from the server; the details lead
 * to the update form through the page named in the bill. Both forms spread the same report
 * settings and reuse the same field objects, so a change to either reaches both. Pages name one
 * another by strings equal to the export names, so rename an export and its strings together.
 */
import {
  amount,
  byToday,
  carried,
  dated,
  dependent,
  form,
  fromMaster,
  fromNought,
  inCents,
  inserts,
  leftEmpty,
  long,
  looked,
  number,
  outlasting,
  period,
  refer,
  remark,
  required,
  sets,
  shown,
  total,
  typed,
  updates,
  type FormDefinition,
} from '../kit'
import { reported } from './teamReports'
import { makers, signed, workshopBill } from './bill'
import * as by from './filters'
import { bringingPeople } from './people'
import { alone, machine, ownWork, ownWorkDetails, processContent, product, workDone } from './processes'
import { inCharge } from './work'

/** A process of a task that is reported by itself, by a team or at a machine. */

const bill = workshopBill({
  name: '单序报工',
  controller: '/SCSingleYielding',
  id: 'SingleYieldingID',
  status: 'Yielding',
  called: '报工{SingleYieldingCode}',
  update: 'SCSingleYieldingUpdate',
  staysOpen: true,
})

/**
 * The label is the key of each pair and the record's field is the value. If a spread group such as
 * ownWork repeats a label already written, the later value wins but the label keeps its earlier
 * place.
 */
export const SCSingleYielding = bill.list({
  tabs: reported,
  filters: [
    ...period('报工日期'),
    by.company,
    ...alone('操作工'),
    machine,
    by.lot,
    by.task,
    typed('SingleYieldingCode', '报工单号'),
  ],
  row: {
    title: '{RowNumberID}  单序报工—{SingleYieldingCode}',
    pairs: {
      正品数量: amount('VerifyGenuineQuantity'),
      报工日期: 'BillDate',
      ...ownWork,
      废品数量: 'VerifyScrapQuantity',
    },
    more: {
      正品工时: 'GenuineDuration',
      废品工时: 'ScrapDuration',
      生产路线: 'BOMOfRoutingDescribe',
      ...ownWorkDetails,
      ...signed,
    },
  },
  details: 'SCSingleYieldingDetails',
})

/** What is still to be reported. */
export const SCSingleYieldingPending = refer({
  title: '单序报工处理',
  path: '/SCSingleYielding/PendingQuery',
  filters: [
    looked('ProductBranch', '加工机构', 'ProductBranch'),
    by.center,
    fromMaster('Process', '生产工序'),
    fromMaster('Material', '产品编号'),
    by.customer,
    machine,
    by.lot,
    by.task,
    typed('Remark', '备注'),
  ],
  sends: [
    'PRCTaskCode',
    'MaterialCode',
    'ProductLineCode',
    'ProcessCode',
    'BatchNumber',
    'ProductBranchCode',
    'BaccCode',
    'ResourceCode',
    'Remark',
  ],
  apart: '{ROSTaskID},{TaskIndividSubID}',
  row: {
    title: '{RowNumberID}  工序({ProcessCode}){ProcessName}',
    pairs: {
      可报工量: amount('ReportableQuantity'),
      产品描述: '{MatInName}（{MatInCode}）',
      作业中心: 'BusyworkCenterName',
      生产批号: 'BatchNumber',
      交付时间: 'DeliveryDate',
    },
    more: {
      生产任务: 'PRCTaskCode',
      工序内容: '{ProcessNumber}（{ProcessContent}）',
      生产中心: 'ProductLineName',
      任务总量: 'TaskQuantity',
      待确认量: 'ReviewQuantity',
      待质检量: 'VerifyQuantity',
      已报工量: 'EDeliveryQuantity',
      下达日期: 'AccreditDate',
      设备编号: 'ResourceCode',
      设备名称: 'ResourceName',
      客户: 'BaccName',
      生产路线: 'BOMOfRoutingDescribe',
      备注: long('Remark'),
    },
  },
  inArray: true,
  keepsFilters: true,
  makes: { page: 'SCSingleYieldingCreate' },
})

/**
 * The record's own details stand in the header, while quantities, hours and equipment go to the
 * one section below. That section has pairs and no table, because a report covers a single
 * process.
 */
export const SCSingleYieldingDetails = bill.details({
  header: {
    单序报工: 'SingleYieldingCode',
    报工日期: 'BillDate',
    加工机构: 'ProductBranchName',
    公司机构: 'CompanyName',
    生产车间: 'DeptName',
    生产中心: 'ProductLineName',
    生产任务: 'PRCTaskCode',
    作业中心: 'BusyworkCenterName',
    生产批号: 'BatchNumber',
    生产班次: 'PartyEntryName',
    生产班组: 'ProductTeamName',
    负责人: 'PersonName',
    产品描述: product,
    备注: long('Remark'),
    ...makers,
  },
  sections: [
    {
      title: '工序信息',
      pairs: {
        作业工艺: 'TechnicsName',
        工序内容: processContent,
        加工数量: 'DeliveryQuantity',
        正品数量: 'VerifyGenuineQuantity',
        废品数量: 'VerifyScrapQuantity',
        正品工时: 'GenuineDuration',
        废品工时: 'ScrapDuration',
        作业人员: 'PersonAnyName',
        设备编号: 'ResourceCode',
        设备名称: 'ResourceName',
        客户: 'BaccName',
        生产路线: 'BOMOfRoutingDescribe',
      },
    },
  ],
})

/**
 * Team and equipment both depend on ProductLineCode. Each form therefore carries that code in its
 * header ahead of them, and dropping it there would leave both without the value they depend on.
 */
const team = dependent('ProductTeam', '生产班组', 'ProductLineCode')
const equipment = dependent('Resource', '生产设备', 'ProductLineCode')
/**
 * The result is taken apart by position: inCharge comes back as the leader and PartyEntryCode as
 * the shift. Changing the order of the arguments would silently swap the two in both forms.
 */
const [leader, shift] = outlasting(team)(inCharge, shown('PartyEntryCode', '生产班次', 'PartyEntryName'))
/**
 * The five places become Person1 to Person5, labelled 生产工1 to 生产工5. Team and equipment are both
 * named here because the effects of either can bring people. The create form also empties the key
 * and name of each worker, falling back to the key where a field has no name.
 */
const workers = outlasting(
  team,
  equipment,
)(...[1, 2, 3, 4, 5].map(place => fromMaster(`Person${place}`, `生产工${place}`)))

/**
 * This quantity is shown, not typed: the rule in the report sets it to the total of good and
 * scrapped pieces.
 */
const made = fromNought(inCents(shown('DeliveryQuantity', '加工数量')))
const good = fromNought(number('VerifyGenuineQuantity', '正品数量'))
/**
 * Shared by both forms, which treat emptiness differently: creation starts it at '0' through its
 * sources, while the correction spreads it into a copy with ifEmpty 0 and leaves this object as it
 * is.
 */
const scrapped = fromNought(number('VerifyScrapQuantity', '废品数量'))

/**
 * What both forms have in common. With 8 good and 2 scrapped pieces the rule sets the quantity
 * made to 10. Choosing a team asks the server for its workers, leader and shift; choosing
 * equipment asks for workers only. The fields used here are constants, so they must be declared
 * above it. Using satisfies checks the shape yet keeps the exact type for the forms that spread
 * it.
 */
const report = {
  shows: {
    公司机构: 'CompanyName',
    ...workDone,
    计量单位: 'MeasureUnitName',
    可报工量: 'TaskQuantity',
  },
  // A team brings its leader and its shift along.
  first: [
    ...(['VerifyGenuineQuantity', 'VerifyScrapQuantity', 'DeliveryQuantity', 'BillDate'] as const),
    ...(['ProductTeamCode', 'PartyEntryCode', 'PersonCode', 'ResourceCode'] as const),
  ],
  rules: [sets(made, total(good, scrapped))],
  effects: bringingPeople(
    workers,
    [team, '/SCSingleYielding/getProductTeam', leader, shift],
    [equipment, '/SCSingleYielding/getResource'],
  ),
  checks: { PersonCode: required },
} satisfies Partial<FormDefinition>

/** The task tells who reports; nobody is at work on it yet, and nothing is scrapped. */
export const SCSingleYieldingCreate = form({
  title: '单序报工[处理]',
  cites: '/SCSingleYielding/ROSTaskCreate',
  headerIn: ['MainTable', 'ReturnTable'],
  ...report,
  header: [
    dated('BillDate', '报工日期', 'never empty'),
    remark('Remark', '备注'),
    ...carried('CompanyID', 'ProductBranchCode', 'DeptCode'),
    leader,
    ...carried('ProductLineCode'),
    shift,
    team,
    ...carried('ROSTaskID', 'PRCTaskID', 'SequenceID', 'TaskQuantity', 'BusyworkCenterCode'),
    equipment,
    made,
    good,
    scrapped,
    ...workers,
  ],
  sources: {
    ...byToday,
    ...leftEmpty(...workers.flatMap(({ key, name = key }) => [key, name])),
    VerifyScrapQuantity: '0',
  },
  saves: inserts('/SCSingleYielding/Insert', 'close'),
})

/**
 * Here shows must follow the spread of report, or the shared one would replace it and the report's
 * number would be lost. In the same way done comes after updates, so that its message wins. Unlike
 * creation, this form carries the report's own id and code as well as VerifyerCode, and it has no
 * sources to replace what getOne returns.
 */
export const SCSingleYieldingUpdate = form({
  title: '单序报工[修改]',
  corrects: '/SCSingleYielding/getOne',
  ...report,
  shows: { 单序报工: 'SingleYieldingCode', ...report.shows },
  header: [
    dated('BillDate', '报工日期', 'never empty'),
    ...carried('SingleYieldingID', 'SingleYieldingCode', 'CompanyID', 'ProductBranchCode', 'DeptCode'),
    leader,
    ...carried('ProductLineCode'),
    shift,
    team,
    ...carried('BusyworkCenterCode'),
    equipment,
    made,
    good,
    { ...scrapped, ifEmpty: 0 },
    ...carried('VerifyerCode'),
    remark('Remark', '备注'),
    ...workers,
  ],
  saves: { ...updates('/SCSingleYielding/Update'), done: '保存成功!' },
})
