import { fromMaster, type BillAction, type PairRows, type Pairs, type Totals } from '../kit'
import { madeBy, pagesOf, type Bill, type Detailed, type Listed } from './bill'
import { decisions, unsubmitted } from './decisions'
import { documentsBeside } from './documents'
import { overviewOf } from './goods'

/** Bills that are written at a desk, and submitted by whoever wrote them. */
export interface OfficeBill extends Bill {
  /** The field that holds its number, and what that is called. */
  number: readonly [field: string, label: string]
  /** As what its user is asked about it, and how letting it go is called. */
  called?: string
  submit?: string
}

interface OfficeList extends Omit<Listed, 'row'> {
  shows: Pairs
  /** What is rarely looked for, besides what all these bills have. */
  more?: Pairs
  /** What it is about can't be unfolded. */
  brief?: true
}

interface OfficeDetails extends Pick<Detailed, 'sections' | 'opens'> {
  header: PairRows
  /** Sums over its goods. */
  sums?: Totals
  /** What can be done with it; everything where it can be changed here. */
  actions?: BillAction[]
  /** The page on which it is changed, while it has not been submitted. */
  update?: string
}

export function officeBill({ number: [number, label], called = '单号', submit, ...bill }: OfficeBill) {
  const { controller, status } = bill
  const pages = pagesOf(bill)
  const steps = decisions(controller, `${called}{${number}}`, { submit })

  return {
    /** For bills that are made elsewhere, and not deleted here. */
    submits: steps.filter(({ kind }) => kind !== 'delete'),
    submitsAndDeletes: steps,

    list: ({ shows, more, brief, ...list }: OfficeList) =>
      pages.list({
        row: {
          title: `{RowNumberID} ${label}—{${number}}`,
          badge: status + 'StatusName',
          pairs: shows,
          more: {
            ...more,
            ...branch,
            制单人: 'MakerName',
            提交人: 'CheckerName',
          },
          unfolds: brief ? undefined : overviewOf(controller + '/OverviewDetail'),
        },
        ...list,
      }),

    details: ({ header, sums, update, actions = update ? steps : [], ...details }: OfficeDetails) =>
      pages.details({
        header: [...header, ...madeBy],
        madeOf: documentsBeside(number),
        totals: sums && { table: 'SubTable', of: sums },
        actions,
        edit: update ? { page: update, when: unsubmitted } : undefined,
        ...details,
      }),
  }
}

/** To which part of the firm a document belongs. */
export const branch = { 公司机构: 'CompanyName', 业务单元: 'BusinessTypeName' }

/** How much a bill is about, and what that costs. */
export const amounts: Totals = { 数量: 'Quantity', 件数: 'VisualUnitQuantity' }
export const amountsAndMoney: Totals = { ...amounts, 金额: ['InTaxMoney', 2] }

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
