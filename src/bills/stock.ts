import {
  about,
  byRate,
  carried,
  dated,
  folded,
  given,
  leftEmpty,
  looked,
  notZero,
  number,
  orBlank,
  perRate,
  picked,
  product,
  sets,
  shown,
  typed,
  when,
  type BillAction,
  type BillLine,
  type Field,
  type LineAction,
  type LineLookUp,
  type PairRows,
  type Rule,
  type Section,
  type TableDefinition,
} from '../kit'
import { codeOf, isOn } from '../lib/server'

/** What stock bills of every module share. */

const FURTHER = '更多信息'
/** What a bill can do without: one tap away, so that the goods stand near. */
export const more = folded(FURTHER)
/** What belongs together, such as the contacts, stands under a heading of its own wherever the bill is shown. */
export const ownHeading = ({ group }: Field) => (group === FURTHER ? undefined : group)

/** The fields with which every bill's header begins. */
export const heading = [
  dated('BillDate', '单据日期', 'never empty'),
  ...carried('InOutMainID'),
  shown('InOutCode', '单据号'),
  ...more(shown('GenerationTypeNumber', '创建方式', 'GenerationTypeName')),
]

/** A business unit brings its company along. */
export const unit = looked('BusinessType', '业务单元', 'BusinessType')
export const company = looked('Company', '公司机构', 'Company')
/** The unit's company, where no other can be chosen. */
export const itsCompany = shown('CompanyID', '公司机构', 'CompanyName')
/** A document may tell the unit alone. */
export const companyFollows = when('loaded', async ({ values, choicesOf }) => {
  if (codeOf(values.CompanyID) || !codeOf(values.BusinessTypeID)) return
  const units = await choicesOf(unit.key).catch(() => [])
  Object.assign(values, units.find(({ code }) => codeOf(code) === codeOf(values.BusinessTypeID))?.also)
})
export const wareHouse = looked('WareHouse', '仓库', 'WareHouse')
export const project = picked('Project', '项目', 'ProjectRef')

/** The operation types of a kind of entrusted bill, such as NK11. */
export const operationOf = (billCode: string) =>
  looked('OperationType', '业务类型', 'NKOperationType', billCode)

/** The documents that a bill cites: their numbers come with them, or are noted on a bill made by hand. */
export const cited: Field<'ReferBillCode'> = { ...shown('ReferBillCode', '引用单号'), repeats: true }
export const noted = typed('ReferBillCode', '引用单号')

/** How a trade bill is paid and sent. */
export const terms = [
  looked('PaymentTerm', '付款条件', 'PaymentTerm'),
  looked('TransferWay', '运输方式', 'TransferWay'),
  looked('Settle', '结算方式', 'Settle'),
] as const

/** How somebody can be reached; the fields' keys begin with `whose`. */
export const reach = <Whose extends string>(whose: Whose) => [
  typed(`${whose}ContactPerson`, '联系人'),
  typed(`${whose}TelephoneCode`, '电话'),
  typed(`${whose}MobileTeleCode`, '手机号'),
  typed(`${whose}PostCode`, '邮政编码'),
  typed(`${whose}PostAddress`, '邮政地址'),
  typed(`${whose}Fax`, '传真'),
  typed(`${whose}Email`, 'Email'),
]

const contactAt = <Key extends string>(address: Field<Key>) => folded('联系信息')(address, ...reach(''))
export const contact = contactAt(typed('ArriveAddress', '送货地址'))
/** Scanned bills know where somebody sits, not where the goods go. */
export const officeContact = contactAt(typed('ContactAddress', '联系地址'))

/** A bill made from a cited document has contacts of its own. */
export const noContact = leftEmpty(...contact.map(({ key }) => key))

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

/** How the other party is reached, where a page has a part for that alone. */
export const contactRows = [
  { 联系人: 'ContactPerson', 电话: 'TelephoneCode' },
  { 手机号码: 'MobileTeleCode', 邮政编码: 'PostCode' },
  { 传真: 'Fax', Email: 'Email' },
] as const

/** What tells a bill with another party from others: by that it is looked for. */
export const partyCard = (party: string, { name = 'BaccName', dept = '部门' } = {}) => ({
  日期: 'BillDate',
  [party]: about(name),
  [dept]: 'DeptName',
  库管员: 'PersonName',
  仓库: 'WareHouseName',
})

// --- lines -------------------------------------------------------------------------------------------

/** The main quantity of a line: what comes in or goes out. */
export const inQuantity = number('InQuantity', '数量', 4)
export const outQuantity = number('OutQuantity', '数量', 4)

export const unitRate = number('UnitBaseRate', '单位换算率', 4)

/** So much of some goods. */
export const amountOf = (quantity: Field): Field[] => [
  ...orBlank(...carried('InOutSubID', 'MatInCode', 'UnitCode', 'UnitBaseRate')),
  quantity,
]

/** What a line can mostly do without. */
export const seldom = <Key extends string>(field: Field<Key>): Field<Key> => ({ ...field, folded: true })
export const lineRemark = seldom(typed('RemarkSub', '备注'))

/** Goods that are not counted in pieces offer none. */
export const pieces: Field = {
  ...number('VisualUnitQuantity', '件数', 2),
  flag: 'IsExistVisualUnit',
  ifMissing: ' ',
}

/** Where the line lies: offered when the bill's warehouse keeps storage locations. */
export const location: Field = {
  ...picked('Location', '货位', 'LocationRef', { WareHouseCode: 'WareHouseCode' }),
  flag: 'IsExistLocation',
  flagOfHeader: true,
}

const lots = {
  by: 'picker',
  picker: 'ProductNumberRef',
  extras: { MatInCode: 'MatInCode' },
  takes: 'name',
} as const
/** One of the lots that there are of the goods. */
export const knownLot: Field = { key: 'ProductNumber', label: '批号', editor: lots, flag: 'IsBatchManage' }
/** What comes in may be a new lot. */
export const lotNumber: Field = { ...knownLot, editor: { ...lots, typed: true } }

export const shelfLife: Field[] = [
  { ...dated('ProductDate', '生产日期'), flag: 'IsGuaranteePeriod' },
  { ...dated('InvalidityDate', '失效日期'), flag: 'IsGuaranteePeriod' },
]

/** Where the goods of a shown line lie and how long they keep, as far as that is noted. */
export const placeAndDates: PairRows = [
  { 货位: given('IsExistLocation', 'LocationName') },
  {
    生产日期: given('IsGuaranteePeriod', 'ProductDate'),
    失效日期: given('IsGuaranteePeriod', 'InvalidityDate'),
  },
]

/** Offered for all goods, whatever is known of them. */
export const forAllGoods = (field: Field): Field =>
  field.flagOfHeader ? field : { ...field, flag: undefined }

/** The fields with which the lines of most stock bills begin. */
export const goods = (quantity: Field, inPieces = pieces): Field[] => [
  ...amountOf(quantity),
  lineRemark,
  ...orBlank(...carried('IsExistVisualUnit', 'VisualUnitCode', 'VisualUnitBaseRate')),
  inPieces,
  location,
  lotNumber,
  ...shelfLife,
]

export const goodsName = '{MaterialName}（{MaterialCode}）'

/** Goods as a bill shows them, numbered by one of their fields. */
export const shownGoods = (number: string, pairs: BillLine['pairs']): BillLine => ({
  number,
  title: goodsName,
  pairs,
})

/** All goods of a bill; `more` is what can be done with a line, or be looked up of it. */
export const goodsSection = (
  number: string,
  pairs: BillLine['pairs'],
  { action, ...more }: Partial<BillLine> & { action?: LineAction } = {},
): Section => ({
  title: '货品信息',
  table: 'SubTable',
  always: true,
  line: { ...shownGoods(number, pairs), ...more },
  action,
})

/** How goods are called on a line. */
export const goodsLine = {
  title: 'MaterialName',
  about: ['MaterialCode', 'SpeciModel', 'MaterialCharacter', 'UnitName'],
}

/**
 * Whatever the bill, the server may count what has been scanned as it counts receipts, issues or applications, and
 * value it as a purchase or a sale.
 */
export const scannedFigures = [
  ['InQuantity', 'OutQuantity', 'Quantity', 'ApplyQuantity'],
  ['PurchasePrice', 'InTaxPrice'],
  ['PurchaseMoney', 'InTaxMoney'],
]

/** What the server calls the quantity and the unit of goods while it proposes them: proposed('PU', 'OutQuantity'). */
export const proposed = (unit: 'PR' | 'PU', quantity: string) => ({
  [quantity]: 'ReferQuantity',
  UnitCode: unit + 'UnitCode',
  UnitName: unit + 'UnitName',
  UnitBaseRate: unit + 'UnitBaseRate',
})

/** Quantity and pieces follow from one another. */
const inStep = (quantity: Field, pieces: Field, rate = unitRate): Rule[] => [
  sets(pieces, perRate(quantity, rate)),
  sets(quantity, byRate(pieces, rate)),
]

interface StockLines extends Pick<TableDefinition, 'fields' | 'totals'> {
  quantity: Field
  pieces?: Field
  /** The price, and the money that it makes. */
  prices?: readonly [price: Field, money: Field]
}

/** The lines of a stock bill, summed up; without a quantity nothing moves. */
export const stockLines = ({ quantity, pieces, prices, ...table }: StockLines): TableDefinition => ({
  ...goodsLine,
  totals: {
    数量: quantity.key,
    ...(pieces && { 件数: pieces.key }),
    ...(prices && { 金额: [prices[1].key, 2] }),
  },
  ...table,
  place: 'InOutSubID',
  amount: `{${quantity.key}} {UnitName}`,
  first: [quantity, ...(pieces ? [pieces] : []), ...(prices ?? []), lotNumber, ...shelfLife],
  rules: [
    ...(pieces ? inStep(quantity, pieces) : []),
    ...(prices ? [sets(prices[1], product(quantity, prices[0]), ...(pieces ? [pieces] : []))] : []),
  ],
  checks: { [quantity.key]: notZero() },
})

/**
 * A storage location belongs to its warehouse. Lines note which that is, for unsaved ones come back without the
 * bill's header.
 */
export const locationsFollow = [
  when(location, ({ values }, lines) => {
    for (const { row } of lines) row.LocationWareHouse = values.WareHouseCode ?? ''
  }),
  when(wareHouse, ({ values, tables }) => {
    for (const table of tables)
      for (const line of table.lines) {
        // The line of a cited document may know itself from which warehouse it is wanted.
        const { LocationCode, WareHouseCode, LocationWareHouse = WareHouseCode } = line.row
        if (LocationCode && codeOf(LocationWareHouse) !== codeOf(values.WareHouseCode))
          table.write(line, { LocationCode: '', LocationName: '' })
      }
  }),
]

/** Cited documents may want their goods from several warehouses: a bill gets them out of one. */
export const locationsFit = when('loaded', ({ values, tables }) => {
  const known = codeOf(values.WareHouseCode)
  for (const table of tables)
    for (const line of table.lines) {
      const wantedFrom = codeOf(line.row.WareHouseCode)
      if (known && wantedFrom && wantedFrom !== known)
        table.write(line, { LocationCode: '', LocationName: '' })
    }
})

/** Whether the bill's warehouse keeps storage locations; a bill may know only the warehouse's code. */
export const locationsKnown = when('loaded', async ({ values, documentHeader, choicesOf }) => {
  const { IsExistLocation } = documentHeader()
  const warehouses = IsExistLocation === undefined ? await choicesOf(wareHouse.key) : []
  const found = warehouses.find(({ code }) => codeOf(code) === codeOf(values.WareHouseCode))
  values.IsExistLocation = Number(isOn(IsExistLocation ?? found?.also?.IsExistLocation))
})

/** What bills with lines in storage locations do by themselves. */
export const keepsLocations = [locationsKnown, ...locationsFollow]

export const lineProject: Field[] = more(picked('Project', '项目', 'ProjectSubRef'))
/** Who applied for the line. */
export const whoApplied: Field[] = more(
  picked('ApplyDept', '申请部门', 'ApplyDeptRef'),
  picked('ApplyPerson', '申请人', 'ApplyPersonRef'),
)
/** Who applied for the line, and for which project. */
export const applicant: Field[] = [...whoApplied, ...lineProject]

/** The ids and the number of a cited document's line, for each kind of document. */
export const references = (...documents: string[]): Field[] =>
  carried(...documents.flatMap(name => [`${name}MainID`, `${name}SubID`, `${name}Code`]))

/** What somebody puts on a bill by hand cites nothing. */
export const isCited: Field = { key: 'IsReferCreate', label: '', ifByHand: 0 }

/** The status codes by which lists are asked, as far as a bill has them. */
export const twoTabs = { 待提交: '01', 已提交: '02' }
export const threeTabs = { ...twoTabs, 已完成: '03' }
export const fourTabs = { ...threeTabs, 已关闭: '04' }

/** Only an empty checker, not a missing one, tells that nobody has submitted the bill. */
export const unsubmitted = ({ Checker }: Record<string, unknown>) =>
  typeof Checker === 'string' && !Checker.trim()

interface Differences {
  /** How its users say that they let it go; `verb` is said of that in questions and answers. */
  submit?: string
  verb?: string
  /** The actions that delete, submit and recall it. */
  paths?: readonly [string, string, string]
  /** Whether it can still be changed. */
  open?: BillAction['when']
  /** Whether it can be had back, where that is not whenever it can't be changed. */
  recalled?: BillAction['when']
}

/** A bill is submitted, recalled and deleted the same way everywhere; `called` is what it is asked about as. */
export const decisions = (
  controller: string,
  called: string,
  {
    submit = '提交',
    verb = '提交',
    paths = ['/Delete', '/Check', '/Abandon'],
    open = unsubmitted,
    recalled = header => !open(header),
  }: Differences = {},
): BillAction[] => [
  {
    label: '删除',
    kind: 'delete',
    path: controller + paths[0],
    when: open,
    confirm: `确认要删除${called}吗？`,
    done: '删除成功!',
    then: 'close',
  },
  {
    label: submit,
    path: controller + paths[1],
    when: open,
    confirm: `确认要${verb}${called}吗？`,
    done: `${verb}成功!`,
    then: 'close',
  },
  {
    label: '撤回',
    kind: 'undo',
    path: controller + paths[2],
    when: recalled,
    confirm: `确认要撤回${called}吗？`,
    done: '撤回成功!',
    then: 'stay',
  },
]
export const stockActions = (controller: string, number = 'InOutCode') =>
  decisions(controller, `申请{${number}}`)

/** Ends a line that will not be fulfilled. */
export const closesLine = (
  controller: string,
  names: LineAction['names'] = ['RequisiteSubID', 'InOutSubID'],
): LineAction => ({
  label: '关闭',
  path: controller + '/Close',
  confirm: '确认要关闭货品{MaterialName}吗？',
  done: '关闭成功!',
  names,
  when: ({ ClosedownFlag }) => !isOn(ClosedownFlag),
})

/** What lies in which warehouse of a line's goods. */
export const stockOf = (controller: string): LineLookUp => ({
  label: '库存信息',
  path: controller + '/InventoryQuery',
  by: ['MatInCode', 'CompanyID'],
  table: 'InventorylTable',
  text: '仓库 {WareHouseName}-{WareHouseCode}，当前库存 {NowQuantity}{UnitName}',
  none: '暂无库存',
})

/** Who made and who submitted a bill, and when. */
export const madeBy = [
  { 制单人: 'MakerName', 制单日期: 'MakeDate' },
  { 提交人: 'CheckerName', 提交日期: 'CheckDate' },
] as const
export const makers = { ...madeBy[0], ...madeBy[1] }
