/*
 * Declares the pages for requests to take finished products into stock. A new request starts on
 * the reference page, where several production tasks can be picked, and goes on to the create
 * form; an existing one goes from the list to its details and from there to the update form. List
 * and details come from one workshop bill, while both forms share one header and one description
 * of their lines. The pages refer to each other by name, as strings.
 */
import {
  about,
  amount,
  carried,
  long,
  notZero,
  ofHeader,
  orBlank,
  refer,
  remark,
  shown,
  starred,
  typed,
} from '../kit'
import { goodsSection } from '../bills/goods'
import { knownLot, outQuantity, proposed, shelfLife } from '../bills/lines'
import { confirmed, madeBy, productName, workshopBill } from './bill'
import * as by from './filters'
import {
  day,
  handedOver,
  ofBatch,
  person,
  requestForms,
  shift,
  store,
  tasks,
  workshop,
  type RequestLines,
} from './requests'

/**
 * Ties the lines to their request: the form's header carries this key, and each line takes it from
 * there through ofHeader.
 */
const id = 'IngoingMainID'
const controller = '/SCDeliveryOut'

/**
 * The update form is given by the name under which it is exported at the end, so renaming one
 * means renaming the other.
 */
const bill = workshopBill({
  name: '产入申请',
  controller,
  id,
  status: 'Delivery',
  called: '申请{IngoingCode}',
  update: 'SCDeliveryOutUpdate',
})

/** A row for each line of a request. */
export const SCDeliveryOut = bill.list({
  tabs: { 待提交: '01', 待入库: '02', 已执行: '03', 已入库: '04' },
  filters: [
    ...by.days('申请日期'),
    by.dept,
    by.productLine,
    by.product,
    by.productSort,
    typed('IngoingCode', '申请单号'),
    by.task,
    by.plan,
    by.lot,
  ],
  sends: [
    'billDateStart',
    'billDateEnd',
    'ProductLineCode',
    'IngoingCode',
    'MaterialCode',
    'PRCTaskCode',
    'MaterialSortCode',
    'PRCOrderCode',
    'BatchNumber',
    'DeptCode',
  ],
  row: {
    ofLine: true,
    title: '产入申请—{IngoingCode}',
    pairs: {
      产品描述: about(productName),
      完工数量: amount('OutQuantity'),
      申请日期: 'BillDate',
      生产线: 'ProductLineName',
      经办人: 'PersonName',
      已入库量: 'EMoveInQuantity',
    },
    more: {
      生产任务: 'PRCTaskCode',
      生产计划: 'PRCOrderCode',
      生产批号: 'BatchNumber',
      生产车间: 'DeptName',
      生产班次: 'PartyEntryName',
      ...confirmed,
    },
  },
  details: 'SCDeliveryOutDetails',
})

/**
 * One task can appear in several rows, so a row is told apart by task, product and product number
 * together. What it hands over begins with the same three and adds the quantity that may still be
 * requested: task 7, product A1, number 2 and 50 left give 7,A1,2,50.
 */
export const SCDeliveryOutReferTask = refer({
  title: '完工通知创建『产入申请』',
  path: controller + '/ReferTask',
  filters: tasks,
  sends: [
    'ProductLineCode',
    'MaterialCode',
    'PRCTaskCode',
    'MaterialSortCode',
    'PRCOrderCode',
    'TaskTypeCode',
    'BatchNumber',
    'DeptCode',
  ],
  apart: '{PRCTaskID},{MatInCode},{ProductNumber}',
  row: {
    title: '生产任务-{PRCTaskCode}',
    pairs: {
      产品描述: about(productName),
      待入库量: amount('{MayReferQuantity} {UnitName}'),
      生产线: 'ProductLineName',
      存放位置: 'ShopStoreName',
      生产批号: 'BatchNumber',
      完工数量: 'Quantity',
    },
    more: {
      已申请量: 'ApplyQuantity',
      直接消耗: 'DirectQuantity',
      已入库量: 'OutQuantity',
      剩余数量: 'SurplusQuantity',
      生产计划: 'PRCOrderCode',
      生产车间: 'DeptName',
      任务类型: 'TaskTypeName',
      相关单位: 'BaccName',
    },
  },
  gives: '{PRCTaskID},{MatInCode},{ProductNumber},{MayReferQuantity}',
  many: true,
  makes: { page: 'SCDeliveryOutCreate' },
})

/**
 * The total is summed over SubTable by OutQuantity, the same field that each line shows as 数量, so
 * the two agree.
 */
export const SCDeliveryOutDetails = bill.details({
  header: [
    { 产入申请: 'IngoingCode' },
    { 申请日期: 'BillDate', 存放位置: 'ShopStoreName' },
    { 生产车间: 'DeptName', 经办人: 'PersonName' },
    { 生产线: 'ProductLineName', 生产班次: 'PartyEntryName' },
    { 生产任务: long('ReferBillCode') },
    { 备注: long('Remark') },
    ...madeBy,
  ],
  sections: [
    goodsSection(
      'IngoingSubID',
      {
        规格型号: 'SpeciModel',
        货品属性: 'MaterialCharacter',
        单位: 'UnitName',
        数量: 'OutQuantity',
        ...ofBatch,
        已入库量: 'EMoveInQuantity',
        备注: long('RemarkSub'),
      },
      { title: '{MaterialName}-{MaterialCode}' },
    ),
  ],
  totals: { table: 'SubTable', of: { 数量: 'OutQuantity' } },
})

/**
 * ReferBillCode and ProductLineCode are carried without a label, so the user reads them through
 * the pairs in shows: the task as it is, the production line by its name.
 */
const forms = requestForms({
  name: '产入申请',
  controller,
  number: 'IngoingCode',
  shows: [{ 生产线: 'ProductLineName' }, { 生产任务: long('ReferBillCode') }],
  header: [
    ...carried(id),
    shown('IngoingCode', '产入申请'),
    day('申请日期'),
    workshop,
    person('经办人'),
    store,
    ...carried('ReferBillCode', 'ProductLineCode'),
    shift,
    remark('Remark', '备注'),
  ],
  checks: handedOver,
})

/**
 * Used by both forms. Each line carries its own PRCTaskID, because one request can gather lines
 * from several tasks and the header could not tell which line came from which.
 */
const lines: RequestLines = {
  numberedBy: 'IngoingSubID',
  place: 'IngoingSubID',
  fields: [
    ofHeader(id),
    ...carried('IngoingSubID', 'MatInCode'),
    ...orBlank(...starred(knownLot, ...shelfLife)),
    ...carried('UnitCode', 'UnitBaseRate'),
    outQuantity,
    remark('RemarkSub', '备注'),
    ...carried('PRCTaskID'),
  ],
  checks: { OutQuantity: notZero() },
  totals: { 数量: 'OutQuantity' },
}

/**
 * Only a new request takes proposed quantities. The lines are spread into a new object, so the
 * update form, which gets the original, stays without proposals.
 */
export const SCDeliveryOutCreate = forms.create({ ...lines, takes: proposed('PU', 'OutQuantity') })
export const SCDeliveryOutUpdate = forms.update(lines)
