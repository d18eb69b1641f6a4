import { text, type Row } from './answers.ts'
import * as data from './data.ts'
import { random } from './random.ts'

/** An entry of a master-data list; `more` are the further fields that its rows carry. */
export interface Item {
  code: string
  name: string
  more: Row
}

/** What a list is called, and its entries. */
export type ShortList = [title: string, entries: string]

const number = (place: number, digits = 2) => String(place + 1).padStart(digits, '0')

const items = (names: string[], prefix = '', more: (place: number) => Row = () => ({})): Item[] =>
  names.map((name, place) => ({ code: prefix + number(place), name, more: more(place) }))

const itemName = (items: Item[], code: unknown) => items.find(item => item.code === code)?.name ?? ''
const codeIn = (list: Item[], name: unknown) => list.find(item => item.name === name)!.code

const linesOf = (table: string) =>
  table
    .trim()
    .split('\n')
    .map(line => line.split('|'))

// --- the firm ----------------------------------------------------------------------------------------

const companies = items(['总厂', '苏州分公司'])
const businessTypes = items(['机械零部件事业部', '减速机事业部', '苏州销售中心'], 'B', place => ({
  CompanyID: companies[place > 1 ? 1 : 0]!.code,
}))
const departments = items(Object.keys(data.departments), 'D')
const persons: Item[] = Object.entries(data.departments)
  .flatMap(([department, names]) => names.split(' ').map(name => ({ name, department })))
  .map(({ name, department }, place) => ({
    code: 'P' + number(place, 4),
    name,
    more: {
      DeptCode: departments.find(({ name }) => name === department)!.code,
      CompanyID: companies[0]!.code,
    },
  }))

/** Suppliers and customers, with whom to speak and where. */
function partners(table: string, prefix: string): Item[] {
  const { digits } = random(prefix)
  return linesOf(table).map(([name, city, contact], place) => ({
    code: prefix + number(place, 4),
    name: name!,
    more: {
      ArriveAddress: `${city}市工业园区${place + 8}号`,
      ContactAddress: `${city}市工业园区${place + 8}号`,
      ContactPerson: contact,
      TelephoneCode: `0512-5550${digits(4)}`,
      MobileTeleCode: `1390000${digits(4)}`,
      PostCode: digits(6),
      PostAddress: `${city}市邮政信箱${place + 21}号`,
      Fax: `0512-5551${digits(4)}`,
      Email: `${prefix.toLowerCase()}${place + 1}@example.com`,
      BankAccountName: name,
      BankAccountNumber: '6222' + digits(15),
      BranchBankName: `中国工商银行股份有限公司${city}开发区支行`,
    },
  }))
}
const sellers = partners(data.suppliers, 'G')
const prospects = partners(data.customers.trimEnd() + data.prospects, 'K')
const buyers = prospects.splice(0, linesOf(data.customers).length)
/** Some suppliers are customers as well, and the other way round. */
const onBothSides = (firms: Item[], table: string) => firms.filter((_, place) => linesOf(table)[place]![3])
const suppliers = [...sellers, ...onBothSides(buyers, data.customers)]
const customers = [...buyers, ...onBothSides(sellers, data.suppliers)]

const places = linesOf(data.places)
const regions = items([...new Set(places.map(([region]) => region!))])
const provinces = items(
  places.map(([, province]) => province!),
  '',
  place => ({ RegionCode: codeIn(regions, places[place]![0]) }),
)
const cities = places.flatMap(([, province, names]) => {
  const ProvinceCode = codeIn(provinces, province)
  return items(names!.split(' '), ProvinceCode, () => ({ ProvinceCode }))
})

const warehouses: Item[] = linesOf(data.warehouses).map(([name, locations], place) => ({
  code: 'W' + number(place),
  name: name!,
  more: { IsExistLocation: !!locations, CompanyID: companies[0]!.code },
}))
const ofWorkshops = items(['机加工车间线边库', '热处理车间库', '装配车间线边库'], 'Y', place => ({
  IsExistLocation: !place,
}))
const locations = [...warehouses, ...ofWorkshops]
  .filter(warehouse => warehouse.more.IsExistLocation)
  .flatMap(warehouse =>
    ['A', 'B', 'C'].flatMap(rack =>
      [1, 2, 3, 4, 5, 6, 7, 8].map(shelf => ({
        code: `${warehouse.code}-${rack}${shelf}`,
        name: `${rack}架${shelf}层`,
        more: { WareHouseCode: warehouse.code },
      })),
    ),
  )

const shortLists = Object.fromEntries(
  Object.entries(data.shortLists).map(([list, [, entries]]) => [list, items(entries.split(' '))]),
)
const clauses: Item[] = items(Object.keys(data.clauses), '', place => ({
  ClauseMemo: Object.values(data.clauses)[place],
}))

/** The people of the workshops have cards with which they come to the machines of their line. */
const cards: Item[] = persons
  .filter(({ more }) => itemName(departments, more.DeptCode).endsWith('车间'))
  .map(({ code, name }, place) => ({
    code: 'K' + number(place, 4),
    name: `${number(place, 4)} ${name}`,
    more: {
      PersonCode: code,
      ProductLineCode: shortLists.ProductLine![place % shortLists.ProductLine!.length]!.code,
    },
  }))

/** What each production line has of its own. */
const ofEachLine = (names: string[], prefix: string) =>
  shortLists.ProductLine!.flatMap(line =>
    names.map((name, place) => ({
      code: prefix + line.code + number(place),
      name,
      more: { ProductLineCode: line.code },
    })),
  )

const areas: Item[] = []
const machines: Item[] = []
for (const [line, , center, names, ofEach, process] of linesOf(data.workCenters)) {
  const ProductLineCode = codeIn(shortLists.ProductLine!, line)
  const WorkCenterCode = codeIn(shortLists.WorkCenter!, center)
  const CapacityCode = `C${ProductLineCode}${WorkCenterCode}`
  const ProcessCode = codeIn(shortLists.Process!, process)
  for (const name of names!.split(' ')) {
    const BusyworkCenterCode = 'Z' + number(areas.length, 3)
    areas.push({ code: BusyworkCenterCode, name, more: { ProductLineCode, WorkCenterCode, CapacityCode } })
    for (const machine of ofEach!.split(' '))
      machines.push({
        code: 'R' + number(machines.length, 3),
        name: machine,
        more: { ProductLineCode, BusyworkCenterCode, CapacityCode, ProcessCode },
      })
  }
}

const teams = ofEachLine(['甲班', '乙班'], 'T')

/** The teams in which somebody works: every other worker of a workshop is in the first team of each line. */
function teamsOf({ more }: Item, place: number) {
  const workshop = itemName(departments, more.DeptCode)
  const lines = linesOf(data.workCenters).filter(([, name]) => name === workshop)
  const codes = new Set(lines.map(([line]) => codeIn(shortLists.ProductLine!, line)))
  return [...codes].map(line => `T${line}${number(place % 2)}`)
}
for (const [place, person] of persons.entries()) person.more.teams = teamsOf(person, place)
const workers = persons.filter(({ more }) => (more.teams as string[]).length)
const inspectors = persons.filter(({ more }) => itemName(departments, more.DeptCode) === '质量管理部')

// --- goods -------------------------------------------------------------------------------------------

const sorts = items(Object.keys(data.goods))
const units = items([
  ...new Set(
    Object.values(data.goods)
      .flatMap(linesOf)
      .flatMap(([, , , unit, pieces]) => [unit!, pieces!])
      .filter(Boolean),
  ),
])
const unitCode = (name: string) => units.find(unit => unit.name === name)?.code ?? ''

/** How goods are classed, beside their sorts. */
const classesOf = (place: number): Row =>
  Object.fromEntries(
    ['Attribute', 'Property', 'ProductObject', 'ProductTexture'].map((list, turn) => {
      const entries = shortLists[list]!
      return [list + 'Code', entries[(place * (turn + 1)) % entries.length]!.code]
    }),
  )

const goods: Item[] = Object.values(data.goods).flatMap((table, sort) =>
  linesOf(table).map(([name, model, character, unit, pieceUnit, rate, price, marks = ''], place) => ({
    // Like a figure with four decimals, of which the last tell something.
    code: `${sorts[sort]!.code}.${number(place, 3)}0`,
    name: name!,
    more: {
      MatInCode: String(10000 + (sort + 1) * 100 + place),
      SpeciModel: model,
      MaterialCharacter: character,
      MaterialSortCode: sorts[sort]!.code,
      ...classesOf(sort + place),
      UnitCode: unitCode(unit!),
      UnitBaseRate: Number(rate),
      IsExistVisualUnit: !!pieceUnit,
      VisualUnitCode: unitCode(pieceUnit!),
      VisualUnitBaseRate: Number(rate),
      IsBatchManage: marks.includes('b'),
      IsGuaranteePeriod: marks.includes('g'),
      PurchasePrice: Number(price),
      InTaxPrice: Number((Number(price) * 1.35).toFixed(2)),
      TaxRate: 13,
    },
  })),
)

const ownMake = goods.filter(({ more }) =>
  ['半成品', '成品'].includes(itemName(sorts, more.MaterialSortCode)),
)

/** How the goods of the firm's own make are built. */
const billsOfMaterial: Item[] = ownMake.map(({ name, more }) => ({
  code: `BOM${text(more.MatInCode)}`,
  name,
  more: {
    MatInCode: more.MatInCode,
    BOMMainID: more.MatInCode,
    BOMDescribe: '标准版本',
    RoutingID: more.MatInCode,
    RoutingCode: `GY${text(more.MatInCode)}`,
    RoutingDescribe: '常规工艺',
  },
}))

const byInnerCode = new Map(goods.map(item => [item.more.MatInCode, item]))

// --- lists -------------------------------------------------------------------------------------------

export const lists: Record<string, Item[]> = {
  ...shortLists,
  /** Each account is held at a bank of its own; petty cash at none. */
  TradingAccount: shortLists.TradingAccount!.map((account, place) => ({
    ...account,
    more: { BankCode: shortLists.Bank![place]?.code ?? '' },
  })),
  GenerationType: [
    { code: 'ManuallyCreate', name: '手工创建', more: {} },
    { code: 'ReferCreate', name: '引用创建', more: {} },
  ],
  Company: companies,
  BusinessType: businessTypes,
  Dept: departments,
  Person: persons,
  Counterman: persons,
  Handover: persons,
  Worker: workers,
  Inspector: inspectors,
  Verifyer: persons,
  Payer: persons,
  Supplier: suppliers,
  Customer: customers,
  /** Nobody has done business with them yet, but they can be chosen like other customers. */
  Prospect: prospects,
  Bacc: [...sellers, ...buyers],
  TrustBacc: suppliers,
  Region: regions,
  Province: provinces,
  City: cities,
  Citys: cities,
  Project: items(
    linesOf(data.projects).map(([name]) => name!),
    'X',
  ),
  WareHouse: warehouses,
  YZWareHouse: ofWorkshops,
  Location: locations,
  Clause: clauses,
  /** Each module adds those of its bills. */
  OperationType: [],
  Unit: units,
  MaterialSort: sorts,
  BOM: billsOfMaterial,
  Material: goods,
  /** Some pages know goods by the code under which their properties are kept. */
  MaterialProperty: goods.map(item => ({ ...item, code: text(item.more.MatInCode) })),
  OwnMake: ownMake,
  ProductTeam: teams,
  PartyEntry: ofEachLine(['早班', '中班', '夜班'], 'S'),
  ShopStore: ofEachLine(['线边仓', '余料架'], 'L'),
  BusyworkCenter: areas,
  Resource: machines,
  Equipment: machines,
  PersonCard: cards,
}

/** Titles for messages: what the user calls a field. */
export const titles: Record<string, string> = {
  ...Object.fromEntries(Object.entries(data.shortLists).map(([list, [title]]) => [list, title])),
  Company: '公司机构',
  BusinessType: '业务单元',
  Dept: '部门',
  Person: '人员',
  Counterman: '经办人',
  Verifyer: '质检员',
  Payer: '收款人',
  Supplier: '供应商',
  Customer: '客户',
  Region: '地区',
  Province: '省份',
  City: '城市',
  Citys: '城市',
  Bacc: '往来单位',
  TrustBacc: '委外单位',
  Project: '工程项目',
  WareHouse: '仓库',
  YZWareHouse: '仓库',
  Location: '货位',
  PersonCard: '员工卡号',
  Equipment: '设备',
  OperationType: '业务类型',
  Material: '货品',
  MatInCode: '产品',
  PRCOrderID: '生产计划',
  PRCTaskID: '生产任务',
  SimplifyMainID: '组装任务',
  ReferBillCode: '引用单据',
  BatchNumber: '生产批号',
  OrderQuantity: '计划量',
  TaskQuantity: '任务量',
  DeliveryQuantity: '完工数量',
  AimReceiptQuantity: '目标量',
  ManufactureDate: '开工日期',
  DeliveryDate: '交货日期',
  InceptMoney: '收款金额',
  ApplyMoney: '申请金额',
  PaymentMoney: '付款金额',
  LoanMoney: '借款金额',
  RepayMoney: '还款金额',
  LoanDate: '借款日期',
  RepayDate: '还款日期',
  SubsidyQuantity: '出差天数',
  ExpenseMoney: '费用金额',
  JourneyMoney: '费用金额',
  HandleMoney: '支付金额',
}

/**
 * Further codes that fields of a list accept: workshops have warehouses, any partner may carry goods, whoever may
 * become a customer can be made an offer, and people travel to cities with a list of their own.
 */
const alsoOf: Record<string, string> = {
  WareHouse: 'YZWareHouse',
  TrafficUnit: 'Bacc',
  Customer: 'Prospect',
  Bacc: 'Prospect',
  City: 'ReimburseCity',
}

const byCode = new Map<string, Map<string, Item>>()

function codesOf(list: string) {
  const known = byCode.get(list)
  if (known) return known
  const entries = [...(lists[alsoOf[list] ?? ''] ?? []), ...lists[list]!]
  const codes = new Map(entries.map(item => [item.code, item]))
  byCode.set(list, codes)
  return codes
}

/** To be called when entries have come, gone, or got another code. */
export const listsChanged = () => byCode.clear()

/** The longest name of a list with which a word ends: ApplyDept and AimWareHouse are of Dept and WareHouse. */
export const listOf = (word: string) =>
  Object.keys(lists)
    .filter(list => word.endsWith(list))
    .sort((one, other) => other.length - one.length)[0]

const listsOfFields = new Map<string, string | undefined>()

/** The list from which a field such as ApplyDeptCode, CompanyID or Person3Code takes its codes. */
export function listOfField(field: string) {
  if (!listsOfFields.has(field)) {
    const [, word = ''] = /^(\w+?)\d*(?:Code|ID|Number)$/.exec(field) ?? []
    listsOfFields.set(field, listOf(word))
  }
  return listsOfFields.get(field)
}

export const isCode = (field: string) => !!listOfField(field)

export const titleOf = (field: string) => titles[listOfField(field) ?? ''] ?? titles[field] ?? field

export function itemOf(field: string, code: unknown) {
  const list = listOfField(field)
  return list ? codesOf(list).get(text(code)) : undefined
}

/** Master data that a module brings along: short lists, and the operation types of its bills. */
export function addLists(
  shortLists: Record<string, ShortList> = {},
  operations: Record<string, string> = {},
) {
  for (const [list, [title, entries]] of Object.entries(shortLists)) {
    lists[list] = items(entries.split(' '))
    titles[list] = title
  }
  for (const [kind, names] of Object.entries(operations))
    lists.OperationType!.push(...items(names.split(' '), kind, () => ({ BillKind: kind })))
  byCode.clear()
  listsOfFields.clear()
}

/** Puts the name beside every code of a row. */
export function named(row: Row): Row {
  const full = { ...row }
  for (const field of Object.keys(row)) {
    if (!isCode(field)) continue
    const name = field.replace(/(Code|ID|Number)$/, 'Name')
    if (!(name in row)) full[name] = itemOf(field, row[field])?.name ?? ''
  }
  return full
}

export const goodsOf = (innerCode: unknown) => byInnerCode.get(text(innerCode))

const goodsRows = new Map<Item, Row>()

/** Goods with all that a bill line shows of them. */
export function goodsRow(item: Item) {
  const known = goodsRows.get(item)
  if (known) return known
  const row = named({ MaterialCode: item.code, MaterialName: item.name, ...item.more })
  goodsRows.set(item, row)
  return row
}
