import * as kit from '../kit'
import {
  fromMaster,
  looked,
  overviewOf,
  type BillAction,
  type DetailsDefinition,
  type ListDefinition,
  type PairRows,
  type Totals,
} from '../kit'
import { decisions, madeBy } from '../bills/stock'

/** What the bills of the purchasers have in common. */
interface Purchase {
  /** What its users call it; the titles of its pages follow. */
  name: string
  controller: string
  /** The fields that hold a bill's id and its number, and what the number is called. */
  id: string
  number: [field: string, label: string]
  /** The word of the status. */
  status: string
}

interface Listed extends Pick<ListDefinition, 'tabs' | 'filters' | 'sends' | 'creates'> {
  details: string
  shows: PairRows
}

interface Detailed extends Pick<DetailsDefinition, 'sections' | 'edit'> {
  header: PairRows
  /** Sums over its goods. */
  sums?: Totals
  actions?: BillAction[]
}

export function purchase({ name, controller, id, number: [number, numberLabel], status }: Purchase) {
  const steps = decisions(controller, `单号{${number}}`, '审核')

  return {
    /** What can be done with the bills; those made at the office are not deleted here. */
    submits: steps.filter(({ kind }) => kind !== 'delete'),
    submitsAndDeletes: steps,

    list: ({ details, shows, ...list }: Listed) =>
      kit.list({
        title: name + '记录',
        path: controller + '/getList',
        counts: controller + '/getStatusDetail',
        status,
        id,
        row: {
          title: `{RowNumberID} ${numberLabel}—{${number}}`,
          badge: status + 'StatusName',
          pairs: shows,
          foot: { 制单人: 'MakerName', 提交人: 'CheckerName' },
          unfolds: overviewOf(controller + '/OverviewDetail'),
        },
        opens: { page: details, extras: [id] },
        ...list,
      }),

    details: ({ header, sums, actions = [], ...details }: Detailed) =>
      kit.details({
        title: `${name}『详情』`,
        id,
        load: controller + '/getOne',
        header: [...header, ...madeBy],
        totals: sums && { table: 'SubTable', of: sums },
        actions,
        ...details,
      }),
  }
}

/** How much a bill is about, and what that costs. */
export const amounts: Totals = { 数量: 'Quantity', 件数: 'VisualUnitQuantity' }
export const amountsAndMoney: Totals = { ...amounts, 金额: ['InTaxMoney', 2] }

// --- filters -----------------------------------------------------------------------------------------

export const supplier = fromMaster('Bacc', '供应商', 'Supplier')
export const purchaseType = looked('PurchaseType', '采购类型', 'PurchaseType')
export const supplyBranch = looked('SupplyBranch', '采购组织', 'SupplyBranch')

export const materialSort = fromMaster('MaterialSort', '货品分类')
export const material = fromMaster('Material', '货品编号')
/** By what goods are told apart. */
export const goodsFilters = [
  materialSort,
  material,
  fromMaster('Attribute', '货品属性'),
  fromMaster('Property', '货品特征'),
  fromMaster('ProductObject', '产品系列'),
  fromMaster('ProductTexture', '货品材质'),
]
