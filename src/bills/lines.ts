import {
  belongingTo,
  byRate,
  carried,
  dated,
  notZero,
  number,
  orBlank,
  outlasting,
  perRate,
  picked,
  product,
  remark,
  sets,
  type Editor,
  type Field,
  type Formula,
  type Pairs,
  type Rule,
  type TableDefinition,
} from '../kit'
import { formatnumber } from '../lib/numbers'
import { more } from './bill'
import { documentsIn } from './documents'
import { wareHouse } from './header'

/** The lines of a bill about goods, as they are filled in. */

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
export const lineRemark = seldom(remark('RemarkSub', '备注'))

/** Goods that are not counted in pieces offer none. */
export const pieces: Field = {
  ...number('VisualUnitQuantity', '件数', 2),
  flag: 'IsExistVisualUnit',
  ifMissing: ' ',
  ifAny: true,
}

const lots = {
  by: 'picker',
  picker: 'ProductNumberRef',
  extras: { MatInCode: 'MatInCode' },
  takes: 'name',
} as const satisfies Editor
/** One of the lots that there are of the goods. */
export const knownLot: Field = { key: 'ProductNumber', label: '批号', editor: lots, flag: 'IsBatchManage' }
/** What comes in may be a new lot. */
export const lotNumber: Field = { ...knownLot, editor: { ...lots, typed: true } }

/** A lot whose number is only put right keeps its dates. */
export const shelfLife = outlasting(knownLot)(
  { ...dated('ProductDate', '生产日期'), flag: 'IsGuaranteePeriod' },
  { ...dated('InvalidityDate', '失效日期'), flag: 'IsGuaranteePeriod' },
)

/** Where it lies in this warehouse: offered when that keeps storage locations, as a `flag` of the header says. */
export const locationIn = (warehouse: Field, flag: string): Field =>
  belongingTo(warehouse)({
    ...picked('Location', '货位', 'LocationRef', { WareHouseCode: warehouse.key }),
    flag,
    flagOfHeader: true,
  })[0]
export const location = locationIn(wareHouse, 'IsExistLocation')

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

/** Goods of which no more will come or go. */
export const closed = { flag: 'ClosedownFlag', says: '已关闭' }

/** How goods are called on a line. */
export const goodsLine = {
  title: 'MaterialName',
  over: closed,
  about: ['MaterialCode', 'SpeciModel', 'MaterialCharacter', 'UnitName'],
} satisfies Partial<TableDefinition>

/** What the server calls the quantity and the unit of goods while it proposes them: proposed('PU', 'OutQuantity'). */
export const proposed = (unit: 'PR' | 'PU', quantity: string) => ({
  [quantity]: 'ReferQuantity',
  UnitCode: unit + 'UnitCode',
  UnitName: unit + 'UnitName',
  UnitBaseRate: unit + 'UnitBaseRate',
})

/** Nobody counts in ten decimals. */
const countable = ({ of, result }: Formula): Formula => ({
  of,
  result(operands, now) {
    const pieces = result(operands, now)
    return pieces && formatnumber(pieces, 2)
  },
})

/** Quantity and pieces follow from one another. */
const inStep = (quantity: Field, pieces: Field): Rule[] => [
  sets(pieces, countable(perRate(quantity, unitRate))),
  sets(quantity, byRate(pieces, unitRate)),
]

/** A line of goods tells whatever it has, one after the other. */
export interface GoodsTable extends TableDefinition {
  pairs?: Pairs
}

interface GoodsLines extends Pick<
  GoodsTable,
  'optional' | 'fields' | 'pairs' | 'madeOf' | 'totals' | 'place' | 'numberedBy'
> {
  quantity: Field
  /** Where they and the quantity follow from one another. */
  pieces?: Field
  /** The price, and the money that it makes. */
  prices?: readonly [price: Field, money: Field]
}

/** Lines that tell how much of which goods, summed up; without a quantity they say nothing. */
export const goodsLines = ({ quantity, pieces: counted, prices, ...table }: GoodsLines): GoodsTable => ({
  ...goodsLine,
  totals: {
    数量: quantity.key,
    ...(counted && { 件数: counted.key }),
    ...(prices && { 金额: [prices[1].key, 2] }),
  },
  madeOf: documentsIn(table.fields),
  ...table,
  amount: `{${quantity.key}} {UnitName}`,
  first: [quantity, pieces, ...(prices ?? []), lotNumber, ...shelfLife],
  rules: [
    ...(counted ? inStep(quantity, counted) : []),
    ...(prices ? [sets(prices[1], product(quantity, prices[0]), ...(counted ? [counted] : []))] : []),
  ],
  checks: { [quantity.key]: notZero() },
})

/** The lines of a bill that moves goods into a warehouse or out of one. */
export const stockLines = (lines: Omit<GoodsLines, 'place'>) => goodsLines({ ...lines, place: 'InOutSubID' })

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
