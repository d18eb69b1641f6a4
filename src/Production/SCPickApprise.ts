/*
 * Handles requests for material: a list and details of them, a page that picks the production task
 * to ask for, and forms to create and update a request. The picked task's id goes on to the create
 * form, and both forms use the same header and the same line table. Their one effect runs on the
 * choice of a warehouse in a line and copies that place to the other lines with the same goods.
 * Header and lines both name the request's id, through one constant.
 */
import {
  about,
  amount,
  carried,
  given,
  long,
  looked,
  notZero,
  number,
  ofHeader,
  orBlank,
  refer,
  remark,
  required,
  shown,
  starred,
  trimmed,
  typed,
  when,
} from '../kit'
import { goodsSection } from '../bills/goods'
import { knownLot, shelfLife } from '../bills/lines'
import { lookups } from '../lib/lookups'
import { codeOf } from '../lib/server'
import { toast } from '../lib/tips'
import { confirmed, madeBy, productName, workshopBill } from './bill'
import * as by from './filters'
import { day, ofBatch, person, requestForms, shift, tasks, workshop, type RequestLines } from './requests'

const id = 'PickAppriseMainID'
const controller = '/SCPickApprise'

/**
 * The list's filter and the form's field share this lookup under different labels, 领料类型 in the one
 * and 申请类型 in the other.
 */
const kind = (label: string) => looked('PickingType', label, 'PickingType')

const bill = workshopBill({
  name: '领料申请',
  controller,
  id,
  status: 'Apprise',
  called: '申请{PickAppriseCode}',
  update: 'SCPickAppriseUpdate',
})

export const SCPickApprise = bill.list({
  tabs: { 待提交: '01', 待出库: '02', 已执行: '03', 已出库: '04' },
  filters: [
    ...by.days('申请日期'),
    by.dept,
    by.productLine,
    by.taskType,
    kind('领料类型'),
    by.product,
    by.productSort,
    typed('PickAppriseCode', '申请单号'),
    by.task,
    by.plan,
    by.lot,
  ],
  row: {
    title: '领料申请—{PickAppriseCode}',
    pairs: {
      产品描述: about(productName),
      申请日期: 'BillDate',
      生产类型: 'PickingTypeName',
      生产线: 'ProductLineName',
      生产人: 'PersonName',
    },
    more: {
      生产任务: 'PRCTaskCode',
      生产计划: 'PRCOrderCode',
      任务类型: 'TaskTypeName',
      生产批号: 'BatchNumber',
      ...confirmed,
    },
  },
  details: 'SCPickAppriseDetails',
})

/** Material is asked for again and again: the tabs tell how far a task has got it. */
export const SCPickAppriseReferTask = refer({
  title: '生产任务创建『领料申请』',
  path: controller + '/ReferTask',
  counts: controller + '/TaskStatus',
  status: 'Picking',
  tabs: { 未领料: '01', 已执行: '02', 已领料: '03' },
  filters: tasks,
  id: 'PRCTaskID',
  row: {
    title: '生产任务-{PRCTaskCode}',
    badge: 'TaskStatusName',
    pairs: {
      产品描述: about(productName),
      任务数量: amount('{TaskQuantity} {UnitName}'),
      开工日期: 'ManufactureDate',
      生产线: 'ProductLineName',
      任务类型: 'TaskTypeName',
    },
    more: {
      生产批号: 'BatchNumber',
      计划日期: 'BillDate',
      交货日期: 'DeliveryDate',
      完工日期: 'DeliveryDate',
      生产车间: 'DeptName',
      生产计划: 'PRCOrderCode',
      相关单位: 'BaccName',
    },
  },
  gives: '{PRCTaskID},{PRCTaskID},{PRCTaskID}',
  inArray: true,
  makes: { page: 'SCPickAppriseCreate' },
})

export const SCPickAppriseDetails = bill.details({
  header: [
    { 领料申请: 'PickAppriseCode' },
    { 申请日期: 'BillDate', 申请人: 'PersonName' },
    { 生产任务: 'PRCTaskCode' },
    { 生产计划: 'PRCOrderCode' },
    { 任务类型: 'TaskTypeName', 申请类型: 'PickingTypeName' },
    { 生产车间: 'DeptName', 生产线: 'ProductLineName' },
    { 产品描述: long(productName) },
    { 生产批号: 'BatchNumber', 生产班次: 'PartyEntryName' },
    { 备注: long('Remark') },
    ...madeBy,
  ],
  sections: [
    goodsSection('PickAppriseSubID', {
      规格型号: 'SpeciModel',
      货品属性: 'MaterialCharacter',
      单位: 'UnitName',
      数量: 'Quantity',
      ...ofBatch,
      仓库: 'WareHouseName',
      货位: 'LocationName',
      领取数量: 'EPickQuantity',
      领出数量: 'EOutQuantity',
      领取时间: 'EOutDrawTime',
      备注: long('RemarkSub'),
    }),
  ],
})

/** Where the goods of a line lie: the location and the lot come with the warehouse. */
const wareHouse = looked('WareHouse', '仓库', 'AppriseWareHouses', ['MatInCode', 'UnitCode'])

/**
 * The also list is read once, when the module loads. The exclamation mark quiets the type check
 * and nothing more: if the lookup lost its also list, spreading undefined into an array would
 * throw at load.
 */
const there = ['WareHouseCode', ...lookups.AppriseWareHouses.also!]

/** What is fetched somewhere is fetched there for every line of the same goods. */
const sameGoodsFromThere = when(wareHouse, ({ tables: [goods] }, [chosen]) => {
  const { row } = chosen!
  // A null or undefined value becomes an empty string, so that the copy passes on the emptiness
  // too. With warehouse W1 and a null location, place holds W1 and ''.
  const place = Object.fromEntries(there.map(key => [key, row[key] ?? '']))
  // The lot is blanked in the copy when the chosen line isn't offered one. This has to follow the
  // building of place, which may have set ProductNumber from the row.
  if (!goods!.offers(knownLot, chosen!)) place.ProductNumber = ''
  // The chosen line is left out by identity, not by content, so a second line with equal values
  // still counts.
  const same = goods!.lines.filter(
    line => line !== chosen && codeOf(line.row.MatInCode) === codeOf(row.MatInCode),
  )
  // This must be worked out before the writes below, which are meant to make the rows agree. If W1
  // is chosen, a line without a warehouse is filled silently, while one that had W2 raises the
  // message. The message comes once, however many lines lay elsewhere.
  const layElsewhere = same.some(
    ({ row }) => codeOf(row.WareHouseCode) && there.some(key => codeOf(row[key]) !== codeOf(place[key])),
  )
  if (layElsewhere) toast('同一货品的其他行也改从这里领取')
  for (const line of same) goods!.write(line, place)
})

const forms = requestForms({
  name: '领料申请',
  controller,
  number: 'PickAppriseCode',
  shows: [
    { 生产线: 'ProductLineName', 任务类型: 'TaskTypeName' },
    { 生产任务: 'PRCTaskCode', 生产计划: 'PRCOrderCode' },
    { 产品编号: 'MatInCode', 生产批号: 'BatchNumber' },
    { 产品描述: long('MaterialDescribe') },
  ],
  header: [
    ...carried(id),
    shown('PickAppriseCode', '领料申请'),
    day('申请日期'),
    workshop,
    person('申请人'),
    ...carried('PRCTaskID', 'PRCTaskCode', 'TaskTypeCode', 'ProductLineCode'),
    trimmed(shift),
    ...carried('MatInCode', 'BatchNumber'),
    kind('申请类型'),
    remark('Remark', '备注'),
  ],
  checks: {
    PickingTypeCode: required,
    PersonCode: required,
    PartyEntryCode: required,
  },
  effects: [sameGoodsFromThere],
})

/**
 * Create and update are both given this one table, so a change to its fields or checks reaches new
 * and stored requests alike.
 */
const lines: RequestLines = {
  pairs: { 货位: given('IsExistLocation', 'LocationName') },
  fields: [
    ofHeader(id),
    ...orBlank(
      ...carried('PickAppriseSubID'),
      ...starred(wareHouse),
      ...carried('MatInCode'),
      ...starred(knownLot),
      ...carried('LocationCode'),
      ...starred(...shelfLife),
      ...carried('UnitCode', 'UnitBaseRate'),
    ),
    number('Quantity', '数量', 4),
    remark('RemarkSub', '备注'),
  ],
  place: 'PickAppriseSubID',
  numberedAnew: true,
  checks: { Quantity: notZero() },
  totals: { 数量: 'Quantity' },
}

export const SCPickAppriseCreate = forms.create(lines)
export const SCPickAppriseUpdate = forms.update(lines)
