import { fromMaster, looked, overviewOf, type BillAction, type PairRows, type Totals } from '../kit'
import { pagesOf, type Bill, type Detailed, type Listed } from '../bills/bill'
import { decisions, madeBy } from '../bills/stock'

/** What the bills of the purchasers have in common. */
interface Purchase extends Bill {
  /** The field that holds its number, and what that is called. */
  number: [field: string, label: string]
}

interface PurchaseList extends Omit<Listed, 'row'> {
  shows: PairRows
}

interface PurchaseDetails extends Pick<Detailed, 'sections' | 'edit'> {
  header: PairRows
  /** Sums over its goods. */
  sums?: Totals
  actions?: BillAction[]
}

export function purchase({ number: [number, numberLabel], ...bill }: Purchase) {
  const { controller, status } = bill
  const pages = pagesOf(bill)
  const steps = decisions(controller, `单号{${number}}`, '审核')

  return {
    /** What can be done with the bills; those made at the office are not deleted here. */
    submits: steps.filter(({ kind }) => kind !== 'delete'),
    submitsAndDeletes: steps,

    list: ({ shows, ...list }: PurchaseList) =>
      pages.list({
        row: {
          title: `{RowNumberID} ${numberLabel}—{${number}}`,
          badge: status + 'StatusName',
          pairs: shows,
          foot: { 制单人: 'MakerName', 提交人: 'CheckerName' },
          unfolds: overviewOf(controller + '/OverviewDetail'),
        },
        ...list,
      }),

    details: ({ header, sums, actions = [], ...details }: PurchaseDetails) =>
      pages.details({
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
