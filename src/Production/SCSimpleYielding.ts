/*
 * Records finished quantities of assembly tasks and corrects such reports. The assign page lets
 * several tasks be picked, but the create form reports one and names the tasks that are left over.
 * Create and update take their shared parts from report and header; the update adds the stored id
 * and code and finds the responsible person through leader. List and details come from the same
 * bill object.
 */
import {
  about,
  amount,
  atLeast,
  byToday,
  byUser,
  carried,
  dated,
  dependent,
  form,
  fromMaster,
  inserts,
  long,
  number,
  period,
  refer,
  remark,
  required,
  starred,
  typed,
  updates,
  type Field,
  type FormDefinition,
  type Source,
} from '../kit'
import { goodsName } from '../bills/goods'
import { codeOf, rowsOf, type Row } from '../lib/server'
import { madeBy, ofOne, signed, workshopBill } from './bill'
import * as by from './filters'
import { inCharge, shift, team, workshop } from './work'

/** How much of a product has been put together. */

const controller = '/SCSimpleYielding'

const bill = workshopBill({
  name: '组装报工',
  controller,
  id: 'SimpleYieldingID',
  status: 'Yielding',
  called: '任务{SimpleYieldingCode}',
  update: 'SCSimpleYieldingUpdate',
})

export const SCSimpleYielding = bill.list({
  tabs: { 未审核: '01', 已审核: '02' },
  filters: [...period('组装日期'), by.company, ...by.ofWork, typed('SimpleYieldingCode', '组装报工')],
  sends: [
    'billDateStart',
    'billDateEnd',
    'ProductLineCode',
    'ProductTeamCode',
    'MaterialCode',
    'SimpleYieldingCode',
    'PersonCode',
    'DeptCode',
    'CompanyID',
    'BatchNumber',
    'PRCTaskCode',
  ],
  row: {
    title: '{RowNumberID} 组装报工—{SimpleYieldingCode}',
    pairs: {
      产品描述: about('MaterialDescribe'),
      完工数量: amount('DeliveryQuantity'),
      处理日期: 'BillDate',
      生产中心: 'ProductLineName',
      生产班组: 'ProductTeamName',
      负责人: 'PersonName',
    },
    more: { 生产任务: 'PRCTaskCode', 公司机构: 'CompanyName', 生产车间: 'DeptName', ...signed },
  },
  details: 'SCSimpleYieldingDetails',
})

export const SCSimpleYieldingDetails = bill.details({
  header: [
    { 组装报工: 'SimpleYieldingCode', 公司机构: 'CompanyName' },
    { 报工日期: 'BillDate', 加工机构: 'ProductBranchName' },
    { 生产任务: 'PRCTaskCode', 生产中心: 'ProductLineName' },
    { 生产车间: 'DeptName', 负责人: 'PersonName' },
    { 生产班组: 'ProductTeamName', 生产班次: 'PartyEntryName' },
    { 生产批号: 'BatchNumber', 存放位置: 'ShopStoreName' },
    { 备注: long('Remark') },
    ...madeBy,
  ],
  sections: [
    {
      title: '工序信息',
      table: 'MainTable',
      line: {
        title: '产品-{MaterialDescribe}',
        pairs: [
          { 产品编码: 'MatInCode' },
          { 生产批号: 'BatchNumber', 计量单位: 'UnitName' },
          { 规格型号: 'SpeciModel', 正品数量: 'VerifyGenuineQuantity' },
          { 完工数量: 'DeliveryQuantity', 废品数量: 'VerifyScrapQuantity' },
          { 受托客户: 'BaccName' },
        ],
      },
    },
  ],
})

/**
 * apart joins two ids, so that two rows of one task stay distinct: task 7 with the parts 71 and 72
 * gives 7,71 and 7,72, where PRCTaskID alone would give 7 twice.
 */
export const SCSimpleYieldingAssign = refer({
  title: '组装报工处理',
  path: controller + '/AssignQuery',
  filters: [
    by.company,
    by.center,
    fromMaster('Process', '生产工序'),
    fromMaster('Material', '货品编号'),
    by.lot,
    by.task,
    ...carried('BaccCode'),
  ],
  sends: [
    'PRCTaskCode',
    'MaterialCode',
    'ProductLineCode',
    'ProcessCode',
    'BatchNumber',
    'CompanyID',
    'BaccCode',
  ],
  many: true,
  apart: '{PRCTaskID},{TaskIndividSubID}',
  row: {
    title: '{RowNumberID} 生产任务-{PRCTaskCode}',
    pairs: {
      产品描述: about(goodsName),
      可安排量: amount('ENoAssignQuantity'),
      安排日期: 'BillDate',
      生产中心: 'ProductLineName',
      生产班组: 'ProductTeamName',
      任务量: 'TaskQuantity',
    },
    more: {
      规格型号: 'SpeciModel',
      生产批号: 'BatchNumber',
      生产班次: 'PartyEntryName',
      责任人: 'PersonName',
      备注: 'Remark',
    },
  },
  makes: { page: 'SCSimpleYieldingCreate' },
})

/**
 * Fields that exist once a report is stored go in right after the date: create passes none, update
 * passes the id and the code. ShopStore depends on ProductLineCode, so that key has to stay in the
 * header even though it is merely carried.
 */
const header = (day: string, ...stored: Field[]) => [
  dated('BillDate', day, 'never empty'),
  ...stored,
  ...carried('CompanyID', 'ProductBranchCode'),
  ...starred(workshop, inCharge),
  ...carried('ProductLineCode'),
  shift,
  team,
  ...carried('PRCTaskID', 'PRCTaskCode', 'MatInCode', 'BatchNumber'),
  dependent('ShopStore', '存放位置', 'ProductLineCode'),
  ...carried('UnitCode'),
  ...starred(number('DeliveryQuantity', '完工数量')),
  remark('Remark', '备注'),
]

/**
 * Spread into both forms ahead of their own keys, so a key that a form writes after it wins.
 */
const report = {
  shows: {
    生产任务: 'PRCTaskCode',
    产品描述: 'MaterialDescribe',
    生产批号: 'BatchNumber',
    公司机构: 'CompanyName',
    生产中心: 'ProductLineName',
    单位: 'UnitName',
  },
  first: ['DeliveryQuantity', 'BillDate', 'DeptCode', 'PersonCode', 'ProductTeamCode'],
  checks: {
    ProductTeamCode: required,
    PartyEntryCode: required,
    ShopStoreCode: required,
    DeliveryQuantity: atLeast(0, '任务数量不正常'),
  },
} satisfies Partial<FormDefinition>

export const SCSimpleYieldingCreate = form({
  title: '组装报工[处理]',
  cites: controller + '/ROSTaskCreate',
  ...report,
  header: header('组装日期'),
  sources: { ...byToday, ...byUser, Remark: '' },
  effects: [ofOne('PRCTaskCode', tasks => `一次只报一个任务，${tasks}需另外报工。`)],
  saves: inserts(controller + '/Insert', 'close'),
})

/** A server that doesn't tell by whose code the work was led is told who corrects the report. */
const leader: Source = ({ user, document }, key) => {
  // This local report hides the module's constant of the same name: it is the first row of the
  // stored document's main table, or undefined when there is no row.
  const [report] = rowsOf(document?.MainTable)
  // PersonCode alone decides for both keys, so that code and name belong to the same person. A row
  // with P9 gives its own code and name; a row with an empty code gives the user's, even if it
  // holds a name. Spreading an absent user yields an empty object, and the result is then
  // undefined.
  const named: Row | undefined = codeOf(report?.PersonCode) ? report : { ...user }
  return named?.[key]
}

/**
 * shows must stand after the spread of report, because it replaces that key; it then takes the
 * shared pairs in again, behind the report's own code.
 */
export const SCSimpleYieldingUpdate = form({
  title: '组装报工[修改]',
  corrects: controller + '/getOne',
  ...report,
  shows: { 组装报工: 'SimpleYieldingCode', ...report.shows },
  header: header('报工日期', ...carried('SimpleYieldingID', 'SimpleYieldingCode')),
  sources: { ...byToday, PersonCode: leader, PersonName: leader },
  saves: updates(controller + '/Update'),
})
