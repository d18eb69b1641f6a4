/*
 * Covers what an assembly task has put out: a list, a details page, a page to pick tasks, and
 * forms to create and update an output bill. The picked task's id is passed to the create form,
 * which shows the accepted and good quantities and leaves the scrap quantity to be typed. Both
 * forms share the header, the goods fields and the line rules. They differ in what they send for
 * PRCSimplifyOutSubID and RemarkSub: a space for a new bill, the carried values for a stored one.
 */
import {
  about,
  amount,
  carried,
  carriedWords,
  constant,
  given,
  long,
  notZero,
  number,
  ofHeader,
  orBlank,
  refer,
  remark,
  sameAs,
  shown,
  typed,
  type TableDefinition,
} from '../kit'
import { goodsSection } from '../bills/goods'
import { knownLot, proposed } from '../bills/lines'
import { madeBy, productName, signed, workshopBill } from './bill'
import * as by from './filters'
import { wanted } from './orders'
import { day, handedOver, person, requestForms, shift, store, workshop } from './requests'

const id = 'SimplifyOutMainID'
const controller = '/SCSimplifyOut'

const bill = workshopBill({
  name: '组装产出',
  controller,
  id,
  status: 'Simplify',
  called: '产出{SimplifyOutCode}',
  update: 'SCSimplifyOutUpdate',
})

export const SCSimplifyOut = bill.list({
  tabs: { 待确认: '01', 已确认: '02' },
  filters: [
    ...by.days('产出日期'),
    by.productLine,
    by.product,
    by.productSort,
    by.task,
    by.plan,
    typed('SimplifyOutCode', '产出单号'),
  ],
  sends: [
    'billDateStart',
    'billDateEnd',
    'ProductLineCode',
    'MaterialCode',
    'SimplifyOutCode',
    'MaterialSortCode',
    'PRCOrderCode',
    'PRCTaskCode',
  ],
  row: {
    title: '组装产出—{SimplifyOutCode}',
    pairs: {
      产品描述: about(productName),
      产出数量: amount('AcceptQuantity'),
      产出日期: 'BillDate',
      生产线: 'ProductLineName',
      经办人: 'PersonName',
      报废数量: 'VerifyScrapQuantity',
    },
    more: {
      正品数量: 'VerifyDeliveryQuantity',
      生产任务: 'PRCTaskCode',
      生产计划: 'PRCOrderCode',
      生产批号: 'BatchNumber',
      生产车间: 'DeptName',
      生产班次: 'PartyEntryName',
      ...signed,
    },
  },
  details: 'SCSimplifyOutDetails',
})

/**
 * The label 组装任务 reads SimplifyCode here but PRCTaskCode on the output bill, so the two names
 * can't be swapped. gives repeats one id three times: task 5 is passed on as 5,5,5.
 */
export const SCSimplifyOutReferTask = refer({
  title: '组装任务创建『组装产出』',
  path: controller + '/ReferTask',
  filters: [
    by.dept,
    by.productLine,
    by.goods,
    by.goodsSort,
    typed('SimplifyCode', '组装任务'),
    by.plan,
    by.lot,
  ],
  sends: [
    'SimplifyCode',
    'MaterialCode',
    'ProductLineCode',
    'MaterialSortCode',
    'BatchNumber',
    'PRCOrderCode',
    'DeptCode',
  ],
  id: 'SimplifyMainID',
  row: {
    title: '组装任务-{SimplifyCode}',
    pairs: {
      ...wanted('任务数量', 'TaskQuantity'),
      生产线: 'ProductLineName',
      生产批号: 'BatchNumber',
      已产出量: 'EDeliveryTaskQuantity',
    },
    more: { 任务日期: 'BillDate', 生产计划: 'PRCOrderCode', 生产车间: 'DeptName' },
  },
  gives: '{SimplifyMainID},{SimplifyMainID},{SimplifyMainID}',
  many: true,
  makes: { page: 'SCSimplifyOutCreate' },
  keepsFilters: true,
})

export const SCSimplifyOutDetails = bill.details({
  header: [
    { 组装产出: 'SimplifyOutCode' },
    { 产出日期: 'BillDate', 生产班次: 'PartyEntryName' },
    { 生产车间: 'DeptName', 经办人: 'PersonName' },
    { 生产线: 'ProductLineName', 存放位置: 'ShopStoreName' },
    { 组装任务: 'PRCTaskCode' },
    { 产品描述: productName },
    { 生产批号: 'BatchNumber', 产出数量: 'AcceptQuantity' },
    { 正品数量: 'VerifyDeliveryQuantity', 废品数量: 'VerifyScrapQuantity' },
    { 备注: long('Remark') },
    ...madeBy,
  ],
  sections: [
    goodsSection('GradingID', {
      规格型号: 'SpeciModel',
      货品属性: 'MaterialCharacter',
      单位: 'UnitName',
      数量: 'Quantity',
      批号: given('IsBatchManage', 'ProductNumber'),
      备注: long('RemarkSub'),
    }),
  ],
})

/**
 * Kept in a constant because the header uses it twice: as the remark itself and as the field that
 * RemarkSub follows.
 */
const note = remark('Remark', '备注')

const forms = requestForms({
  name: '组装产出',
  controller,
  number: 'SimplifyOutCode',
  shows: [
    { 组装任务: 'PRCTaskCode', 生产线: 'ProductLineName' },
    { 产品编号: 'MatInCode', 生产批号: 'BatchNumber' },
    { 产品描述: long('MaterialDescribe') },
  ],
  header: [
    ...carried(id),
    shown('SimplifyOutCode', '组装产出'),
    ...carried('SimplifyMainID'),
    day('产出日期'),
    workshop,
    person('经办人'),
    ...carried('ProductLineCode'),
    shift,
    ...carried('PRCTaskID', 'PRCTaskCode'),
    store,
    ...carried('MatInCode', 'BatchNumber', 'UnitCode', 'UnitBaseRate'),
    shown('AcceptQuantity', '产出数量'),
    shown('VerifyDeliveryQuantity', '正品数量'),
    number('VerifyScrapQuantity', '废品数量'),
    note,
    sameAs('RemarkSub', note),
  ],
  checks: handedOver,
})

/**
 * orBlank returns a list, which create and update each spread between fields of their own.
 */
const goods = orBlank(
  ...carried('GradingID', 'MatInCode'),
  knownLot,
  ...carried('UnitCode', 'UnitBaseRate'),
  number('Quantity', '数量'),
)
/**
 * Partial lets this piece do without fields, which create and update add after spreading it.
 * GradingID is both the place of a line and the first of the goods fields.
 */
const lines = {
  place: 'GradingID',
  numberedAnew: true,
  checks: { Quantity: notZero('产品数量未填写') },
} satisfies Partial<TableDefinition>

/**
 * No stored line exists yet, so two keys are sent as a single space, which is not the same as an
 * empty string.
 */
export const SCSimplifyOutCreate = forms.create({
  ...lines,
  takes: proposed('PU', 'Quantity'),
  fields: [ofHeader(id), constant('PRCSimplifyOutSubID', ' '), ...goods, constant('RemarkSub', ' ')],
})

/**
 * The stored PRCSimplifyOutSubID and RemarkSub are carried back here. With the field list of
 * create, a correction would replace both with a space. SimplifyMainID stands outside orBlank, so
 * that wrapper doesn't apply to it.
 */
export const SCSimplifyOutUpdate = forms.update({
  ...lines,
  fields: [
    ofHeader(id),
    ...orBlank(...carried('PRCSimplifyOutSubID')),
    ...carried('SimplifyMainID'),
    ...goods,
    ...orBlank(carriedWords('RemarkSub')),
  ],
})
