/*
 * Builds the pages on which a reported process is inspected: a list, a picker of reports, a
 * details page and two forms. The picker hands the ids of the ticked reports to the create form,
 * while rows still waiting for inspection open in the correction form. List and details draw
 * controller, id, status and actions from the one `bill`, whose `lasts` drops the delete action.
 * Both forms start the good quantity from `whatIsGood` and have a rule that derives it as pieces
 * made less pieces scrapped.
 */
import {
  amount,
  blankAtFirst,
  byUser,
  carried,
  dated,
  difference,
  form,
  fromMaster,
  fromNought,
  inCents,
  inserts,
  long,
  mapAndLines,
  number,
  ofHeader,
  period,
  refer,
  remark,
  sets,
  show,
  shown,
  today,
  typed,
  under,
  updates,
  userAs,
  type Source,
  type TableDefinition,
} from '../kit'
import { minus } from '../lib/numbers'
import { rowsOf, textOf } from '../lib/server'
import { confirmed, makers, workshopBill } from './bill'
import * as by from './filters'
import {
  alone,
  machine,
  ofTask,
  ownWork,
  ownWorkDetails,
  processContent,
  processName,
  product,
  workDetails,
  workDone,
  worked,
} from './processes'

/** What an inspector finds of a process that has been reported. */

const bill = workshopBill({
  name: '工序质检',
  controller: '/SCTaskVerify',
  id: 'TaskVerifyID',
  status: 'Verify',
  called: '质检{TaskVerifyCode}',
  update: 'SCTaskVerifyUpdate',
  lasts: true,
})

/** A check that has been corrected calls its good pieces otherwise than a new one. */
const goodPieces = '{VerifyGenuineQuantity|VerifyDeliveryQuantity}'

/** What still has to be checked is opened to be filled in. */
export const SCTaskVerify = bill.list({
  tabs: { 待质检: '01', 未审核: '02', 已审核: '03' },
  filters: [
    ...period('单据日期'),
    ...blankAtFirst(by.company),
    ...alone('负责人'),
    fromMaster('Verifyer', '质检员', 'Person'),
    machine,
    by.lot,
    by.task,
    typed('TaskVerifyCode', '质检单号'),
  ],
  row: {
    title: '{RowNumberID}  工序质检—{TaskVerifyCode}',
    pairs: {
      完工数量: amount('{DeliveryQuantity} {MeasureUnitName}'),
      单据日期: 'BillDate',
      ...ownWork,
      废品数量: 'VerifyScrapQuantity',
    },
    more: {
      质检员: 'VerifyerName',
      质检日期: 'VerifyDate',
      正品数量: goodPieces,
      作业工艺: 'TechnicsName',
      ...ownWorkDetails,
      ...confirmed,
    },
    moreLabel: '显示执行信息',
  },
  // The code compared here is the one `tabs` gives to 待质检, so the two must change together. Such a
  // row skips the details and goes to the correction form with its TaskVerifyID; rows of the other
  // tabs open to be read, and corrected from there while unsubmitted.
  opens: tab =>
    tab === '01'
      ? { page: 'SCTaskVerifyUpdate', extras: [], made: { id: 'TaskVerifyID' } }
      : { page: 'SCTaskVerifyDetails', extras: ['TaskVerifyID'] },
})

/**
 * A row is told apart by two ids, but gives three: main id 7 and sub id 3 make `7,3` in `apart`
 * and `7,3,3` in `gives`, with the sub id repeated.
 */
export const SCTaskVerifyReferOutput = refer({
  title: '工序报工创建『工序质检』',
  path: '/SCTaskVerify/ReferOutput',
  filters: [...period('报工日期'), ...ofTask],
  apart: '{TaskOutputMainID},{TaskOutputSubID}',
  row: {
    title: '{RowNumberID}  工序报工-{TaskOutputCode}',
    pairs: { 报工日期: 'BillDate', ...worked('完工数量', 'DeliveryQuantity') },
    more: { 任务数量: 'IndividQuantity', 交货日期: 'DeliveryDate', ...workDetails },
  },
  gives: '{TaskOutputMainID},{TaskOutputSubID},{TaskOutputSubID}',
  many: true,
  makes: { page: 'SCTaskVerifyCreate' },
})

/**
 * The actions and the way to the correction form are not named here, because `workshopBill` adds
 * them; an `actions` or `edit` given here would replace its own.
 */
export const SCTaskVerifyDetails = bill.details({
  header: {
    质检单号: 'TaskVerifyCode',
    报工日期: 'BillDate',
    加工机构: 'ProductBranchName',
    生产中心: 'ProductLineName',
    生产车间: 'DeptName',
    作业中心: 'BusyworkCenterName',
    生产任务: 'PRCTaskCode',
    生产批号: 'BatchNumber',
    生产班组: 'ProductTeamName',
    生产班次: 'PartyEntryName',
    产品描述: product,
    备注: long('Remark'),
    ...makers,
  },
  sections: [
    {
      title: '工序信息',
      pairs: {
        工序名称: processName,
        作业工艺: 'TechnicsName',
        工序内容: processContent,
        负责人: 'PersonName',
        作业人员: 'PersonAnyName',
        设备名称: 'ResourceName',
        质检员: 'VerifyerName',
        质检日期: 'VerifyDate',
        计量单位: 'MeasureUnitName',
        完工数量: 'DeliveryQuantity',
        正品数量: goodPieces,
        废品数量: 'VerifyScrapQuantity',
        废品原因: 'ScrapVerifyTypeName',
        质检描述: long('ScrapVerifyDescribe'),
        客户: 'BaccName',
      },
    },
    {
      title: '报废信息',
      table: 'SubTable',
      line: {
        number: 'TaskVerifyResultID',
        title: 'ScrapVerifyTypeName',
        pairs: {
          报废数量: 'ScrapVerifyQuantity',
          报废描述: long('ScrapVerifyDescribe'),
          备注: long('RemarkSub'),
        },
      },
    },
  ],
})

/**
 * Both forms spread this list into their headers, so a field added or dropped here changes
 * creating and correcting alike.
 */
const work = [
  ...carried('WorkCenterCode', 'CapacityCode', 'ResourceCode', 'ProcessCode', 'ProcessName'),
  ...carried('ProductLineCode', 'PartyEntryCode', 'WIPCode', 'MeasureUnitCode'),
]
/**
 * Kept apart from `work` because both forms place these after the quantities, with other fields in
 * between.
 */
const reported = [
  ...carried('WorkDuration', 'DeliveryDuration', 'ScrapDuration', 'TaskOutputMainID', 'TaskOutputSubID'),
  ...carried('ROSTaskID', 'ROSDeliveryID', 'ROSVerifyID'),
]

/**
 * The create form applies this to two groups that carried fields separate, so both stand under the
 * same heading.
 */
const process = under('工序信息填写')

/** What the server does not tell at all has been made, and not scrapped. */
const whatIsGood: Source = ({ document }, key) => {
  const [check = {}] = rowsOf(document?.MainTable)
  // `key` is VerifyDeliveryQuantity when creating and VerifyGenuineQuantity when correcting, so
  // the field's own figure comes first and `goodPieces` looks under either name. An empty text
  // falls through to the next choice, but the text `0` does not: a check without one good piece
  // keeps its nought.
  const told = textOf(check[key]) || show(goodPieces, check)
  // Reached when neither name held a figure: 10 pieces made and 2 scrapped start the form with 8
  // good ones.
  return told || minus(textOf(check.DeliveryQuantity), textOf(check.VerifyScrapQuantity))
}

/**
 * These fields are constants because the header and the rule of the create form both need them:
 * with 20 made, entering 3 as scrap sets the good ones to 17.
 */
const made = shown('DeliveryQuantity', '完工量')
const good = shown('VerifyDeliveryQuantity', '正品量')
const scrapped = number('VerifyScrapQuantity', '废品量')

/** How much was scrapped for which reason; what the header calls scrap is counted apart. */
const scrap: TableDefinition = {
  heading: '工序质检报废信息填写',
  numberedBy: 'TaskVerifyResultID',
  title: '报废原因-{ScrapVerifyTypeName}',
  fields: [
    ofHeader('TaskVerifyID'),
    ...carried('TaskVerifyResultID', 'ScrapVerifyTypeCode'),
    number('ScrapVerifyQuantity', '报废数量'),
    remark('ScrapVerifyDescribe', '报废描述'),
    remark('RemarkSub', '备注'),
  ],
  begins: { ScrapVerifyQuantity: 0 },
  checks: { ScrapVerifyQuantity: '报废信息第{TaskVerifyResultID}条报废数量未填写' },
  fixed: true,
}

/** The server expects the goods of lower grades, too; nobody enters them here. */
const grades: TableDefinition = {
  heading: '工序质检等级产品信息填写',
  table: 'GradingTable',
  optional: true,
  beginsEmpty: true,
  title: '',
  fields: [],
}

/** An inspector splits what a process has made into good pieces and scrap. */
export const SCTaskVerifyCreate = form({
  title: '工序质检『新建』',
  cites: '/SCTaskVerify/OutputCreate',
  shows: {
    生产线: 'ProductLineName',
    工作中心: 'WorkCenterName',
    生产班次: 'PartyEntryName',
    生产任务: 'PRCTaskCode',
    生产计划: 'PRCOrderCode',
    产品编号: 'MatInCode',
    生产批号: 'BatchNumber',
    工艺图号: 'RoutingCode',
    序号: 'SequenceID',
    生产工序: 'ProcessName',
    生产设备: 'ResourceName',
    计量单位: 'MeasureUnitName',
    产品描述: long('MaterialDescribe'),
    工艺描述: long('RoutingDescribe'),
  },
  header: [
    ...carried('TaskVerifyID', 'TaskVerifyCode'),
    dated('BillDate', '单据日期', 'never empty'),
    shown('DeptCode', '生产车间', 'DeptName'),
    ...process(shown('PersonCode', '生产工', 'PersonName')),
    ...carried('PRCTaskID', 'TaskTypeCode', 'MatInCode', 'BatchNumber', 'RoutingID', 'SequenceID'),
    ...work,
    ...process(
      made,
      fromMaster('Verifyer', '质检员'),
      dated('VerifyDate', '质检日期', 'never empty'),
      good,
      scrapped,
    ),
    ...reported,
    remark('Remark', '备注'),
  ],
  sources: { ...byUser, BillDate: today, VerifyDate: today, VerifyDeliveryQuantity: whatIsGood },
  rules: [sets(good, difference(made, scrapped))],
  lines: [scrap, grades],
  checks: { VerifyerCode: '请填写质检人员' },
  body: mapAndLines,
  saves: inserts('/SCTaskVerify/Insert', 'close'),
})

const delivered = shown('DeliveryQuantity', '加工数量')
/**
 * Correcting stores the good pieces under another key than creating does, which is why this form
 * has its own three fields and its own rule.
 */
const genuine = fromNought(inCents(shown('VerifyGenuineQuantity', '正品数量')))
/**
 * `delivered` is the upper limit here: of 10 pieces at most 10 can be scrapped, so the difference
 * that fills `genuine` ends at 0 and not below.
 */
const rejected = fromNought(inCents(number('VerifyScrapQuantity', '废品数量')), delivered)

/** Whoever corrects a check has made it, today. There is no more scrap than pieces. */
export const SCTaskVerifyUpdate = form({
  title: '工序质检[修改]',
  corrects: '/SCTaskVerify/getOne',
  shows: {
    工序质检: 'TaskVerifyCode',
    报工日期: 'BillDate',
    ...workDone,
    生产班次: 'PartyEntryName',
    生产班组: 'ProductTeamName',
    负责人: 'PersonName',
    生产设备: 'ResourceName',
    客户: 'BaccName',
    作业人员: 'PersonAnyName',
    计量单位: 'MeasureUnitName',
  },
  header: [
    ...carried('TaskVerifyID', 'TaskVerifyCode', 'BillDate', 'DeptCode', 'PersonCode'),
    ...carried('PRCTaskID', 'TaskTypeCode', 'MatInCode', 'BatchNumber', 'RoutingID'),
    ...work,
    delivered,
    fromMaster('Verifyer', '质检员'),
    dated('VerifyDate', '质检日期', 'never empty'),
    rejected,
    ...reported,
    remark('Remark', '备注'),
    genuine,
    fromMaster('ScrapVerifyType', '废品原因'),
    typed('ScrapVerifyDescribe', '质检描述'),
  ],
  sources: { ...userAs('Verifyer'), VerifyDate: today, VerifyGenuineQuantity: whatIsGood },
  rules: [sets(genuine, difference(delivered, rejected))],
  checks: { VerifyerCode: '请填写质检人员' },
  saves: updates('/SCTaskVerify/Update'),
})
