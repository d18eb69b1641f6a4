import { carried, dated, grouped, looked, picked, shown, typed, type Field } from '../fields'
import { figure, isOn, kept, type LineField } from '../lines'
import type { Action, LineClose } from '../details'

/** What stock bills of every module share. */

/** What a bill can do without: one tap away, so that the goods stand near. */
export const more = <const Of extends readonly Field[]>(...fields: Of) => grouped('更多信息', ...fields)

/** The fields with which every bill's header begins. */
export const heading = [
  dated('BillDate', '单据日期'),
  ...carried('InOutMainID'),
  shown('InOutCode', '单据号'),
  ...more(shown('GenerationTypeNumber', '创建方式', 'GenerationTypeName')),
]

export const wareHouse = looked('WareHouse', '仓库', 'WareHouse')
export const project = picked('Project', '项目', 'ProjectRef')

/** The documents that a bill cites: their numbers come with them, or are noted on a bill made by hand. */
export const cited = shown('ReferBillCode', '引用单号')
export const noted = typed('ReferBillCode', '引用单号')

/** How a trade bill is paid and sent. */
export const terms = [
  looked('PaymentTerm', '付款条件', 'PaymentTerm'),
  looked('TransferWay', '运输方式', 'TransferWay'),
  looked('Settle', '结算方式', 'Settle'),
] as const

const contactKeys = [
  'ArriveAddress',
  'ContactPerson',
  'TelephoneCode',
  'MobileTeleCode',
  'PostCode',
  'PostAddress',
  'Fax',
  'Email',
] as const

export const contact = grouped(
  '联系信息',
  typed('ArriveAddress', '送货地址'),
  typed('ContactPerson', '联系人'),
  typed('TelephoneCode', '电话'),
  typed('MobileTeleCode', '手机号'),
  typed('PostCode', '邮政编码'),
  typed('PostAddress', '邮政地址'),
  typed('Fax', '传真'),
  typed('Email', 'Email'),
)

/** A bill made from a cited document has contacts of its own. */
export const noContact = Object.fromEntries(contactKeys.map(key => [key, '']))

export const contactPairs = {
  联系人: 'ContactPerson',
  电话: 'TelephoneCode',
  手机号: 'MobileTeleCode',
  传真: 'Fax',
  邮政编码: 'PostCode',
  Email: 'Email',
  送货地址: 'ArriveAddress',
  邮政地址: 'PostAddress',
}

/** So much of some goods. */
export const amountOf = (quantity: string): LineField[] => [
  ...kept(' ', 'InOutSubID', 'MatInCode', 'UnitCode', 'UnitBaseRate'),
  figure(quantity, '数量', 4, ' '),
]
export const lineRemark: LineField = { ...typed('RemarkSub', '备注'), start: '' }

/** Where the line lies: offered when the bill's warehouse keeps storage locations. */
const location: LineField = {
  ...picked('Location', '库位', 'LocationRef', { WareHouseCode: 'WareHouseCode' }),
  start: '',
  flag: 'IsExistLocation',
}

const batchNumber: LineField = {
  key: 'ProductNumber',
  label: '批号',
  editor: { by: 'picker', picker: 'ProductNumberRef', extras: { MatInCode: 'MatInCode' }, takes: 'name' },
  start: '',
  flag: 'IsBatchManage',
}

export const shelfLife: LineField[] = [
  { ...dated('ProductDate', '生产日期'), start: '', flag: 'IsGuaranteePeriod' },
  { ...dated('InvalidityDate', '失效日期'), start: '', flag: 'IsGuaranteePeriod' },
]

/** The fields with which the lines of most stock bills begin. */
export const goods = (
  quantity: string,
  pieces: LineField = figure('VisualUnitQuantity', '件数', 2, ' '),
): LineField[] => [
  ...amountOf(quantity),
  lineRemark,
  ...kept(' ', 'IsExistVisualUnit', 'VisualUnitCode', 'VisualUnitBaseRate'),
  { ...pieces, flag: 'IsExistVisualUnit' },
  location,
  batchNumber,
  ...shelfLife,
]

/** The figures of such lines that go in step. */
export const inPieces = (quantity: string) => ({
  quantity,
  pieces: 'VisualUnitQuantity',
  rate: 'UnitBaseRate',
})

/** Who applied for the line, and for which project. */
export const applicant: LineField[] = more(
  { ...picked('ApplyDept', '申请部门', 'ApplyDeptRef'), start: '' },
  { ...picked('ApplyPerson', '申请人', 'ApplyPersonRef'), start: '' },
  { ...picked('Project', '项目', 'ProjectSubRef'), start: '' },
)

/** The ids and the number of a cited document's line, for each kind of document. */
export const references = (...documents: string[]): LineField[] =>
  kept('', ...documents.flatMap(name => [`${name}MainID`, `${name}SubID`, `${name}Code`]))

/** The status codes by which lists are asked, as far as a bill has them. */
export const twoTabs = { 待提交: '01', 已提交: '02' }
export const threeTabs = { ...twoTabs, 已完成: '03' }
export const fourTabs = { ...threeTabs, 已关闭: '04' }

/** Only an empty checker, not a missing one, tells that nobody has submitted the bill. */
export const saved = (header: Record<string, unknown>) => header.Checker === ''
export const submitted = (header: Record<string, unknown>) => !saved(header)

/** A stock bill is submitted, recalled and deleted the same way everywhere. */
export const stockActions = (controller: string): Action[] => [
  {
    label: '删除',
    path: controller + '/Delete',
    when: saved,
    confirm: '确认要删除申请{InOutCode}吗？',
    done: '删除成功!',
    then: 'close',
  },
  {
    label: '提交',
    path: controller + '/Check',
    when: saved,
    confirm: '确认要提交申请{InOutCode}吗？',
    done: '提交成功!',
    then: 'close',
  },
  {
    label: '撤回',
    path: controller + '/Abandon',
    when: submitted,
    confirm: '确认要撤回申请{InOutCode}吗？',
    done: '撤回成功!',
    then: 'stay',
  },
]

export const closesLine = (controller: string): LineClose => ({
  path: controller + '/Close',
  key: 'RequisiteSubID',
  from: 'InOutSubID',
  goods: 'MaterialName',
  when: ({ ClosedownFlag }) => !isOn(ClosedownFlag),
})

/** Who made and who submitted a bill, and when. */
export const makers = {
  制单人: 'MakerName',
  制单日期: 'MakeDate',
  提交人: 'CheckerName',
  提交日期: 'CheckDate',
}
