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
const suppliers = partners(data.suppliers, 'G')
const customers = partners(data.customers, 'K')

const warehouses: Item[] = linesOf(data.warehouses).map(([name, locations], place) => ({
  code: 'W' + number(place),
  name: name!,
  more: { IsExistLocation: !!locations, CompanyID: companies[0]!.code },
}))
const locations = warehouses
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

/** What each production line has of its own. */
const ofEachLine = (names: string[], prefix: string) =>
  shortLists.ProductLine!.flatMap(line =>
    names.map((name, place) => ({
      code: prefix + line.code + number(place),
      name,
      more: { ProductLineCode: line.code },
    })),
  )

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
const itemName = (items: Item[], code: unknown) => items.find(item => item.code === code)?.name ?? ''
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
    code: `${sorts[sort]!.code}.${number(place, 3)}`,
    name: name!,
    more: {
      MatInCode: String(10000 + (sort + 1) * 100 + place),
      SpeciModel: model,
      MaterialCharacter: character,
      MaterialSortCode: sorts[sort]!.code,
      ...classesOf(sort + place),
      UnitCode: unitCode(unit!),
      // Goods that are not counted in pieces have a rate all the same.
      UnitBaseRate: Number(rate) || 1,
      IsExistVisualUnit: !!pieceUnit,
      VisualUnitCode: unitCode(pieceUnit!),
      VisualUnitBaseRate: Number(rate) || 1,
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
  /** Each account is held at a bank of its own. */
  TradingAccount: shortLists.TradingAccount!.map((account, place) => ({
    ...account,
    more: { BankCode: shortLists.Bank![place]!.code },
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
  Verifyer: persons,
  Supplier: suppliers,
  Customer: customers,
  Bacc: [...suppliers, ...customers],
  TrustBacc: suppliers,
  Project: items(
    linesOf(data.projects).map(([name]) => name!),
    'X',
  ),
  WareHouse: warehouses,
  YZWareHouse: items(['机加工车间线边库', '热处理车间库', '装配车间线边库'], 'Y'),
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
  ProductTeam: ofEachLine(['甲班', '乙班'], 'T'),
  PartyEntry: ofEachLine(['早班', '中班', '夜班'], 'S'),
  ShopStore: ofEachLine(['线边仓', '余料架'], 'L'),
  BusyworkCenter: ofEachLine(['一号作业区', '二号作业区'], 'Z'),
  Resource: ofEachLine(['CK6150数控车床', 'VMC850加工中心'], 'R').map(item => ({
    ...item,
    more: { ...item.more, CapacityCode: 'C' + item.code.slice(-2) },
  })),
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
  Supplier: '供应商',
  Customer: '客户',
  Bacc: '往来单位',
  Project: '工程项目',
  WareHouse: '仓库',
  Location: '库位',
  OperationType: '业务类型',
  Material: '货品',
}

/** Further codes that fields of a list accept: workshops have warehouses, and any partner may carry goods. */
const alsoOf: Record<string, string> = { WareHouse: 'YZWareHouse', TrafficUnit: 'Bacc' }

const byCode = new Map<string, Map<string, Item>>()

function codesOf(list: string) {
  const known = byCode.get(list)
  if (known) return known
  const entries = [...(lists[alsoOf[list] ?? ''] ?? []), ...lists[list]!]
  const codes = new Map(entries.map(item => [item.code, item]))
  byCode.set(list, codes)
  return codes
}

/** The longest name of a list with which a word ends: ApplyDept and AimWareHouse are of Dept and WareHouse. */
export const listOf = (word: string) =>
  Object.keys(lists)
    .filter(list => word.endsWith(list))
    .sort((one, other) => other.length - one.length)[0]

const listsOfFields = new Map<string, string | undefined>()

/** The list from which a field such as ApplyDeptCode or CompanyID takes its codes. */
export function listOfField(field: string) {
  if (!listsOfFields.has(field)) {
    const [, word = ''] = /^(\w+?)(?:Code|ID|Number)$/.exec(field) ?? []
    listsOfFields.set(field, listOf(word))
  }
  return listsOfFields.get(field)
}

export const isCode = (field: string) => !!listOfField(field)

export const titleOf = (field: string) => titles[listOfField(field) ?? ''] ?? field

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
