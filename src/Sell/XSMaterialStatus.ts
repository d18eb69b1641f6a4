/*
 * Declares a filtered list of goods whose rows unfold to show their stock.
 */
import { blankAtFirst, list } from '../kit'
import { company } from '../bills/bill'
import { goodsAndSize, stockOf } from '../bills/goods'
import { goodsFilters } from '../bills/office'

/**
 * Relies on the order in `goodsFilters`: sort first, goods second. Whatever follows lands in
 * `traits`, which feeds both the filters and `sends`, so a trait added there needs no change here.
 */
const [sort, goods, ...traits] = goodsFilters

/** What can be promised to a customer. */
export const XSMaterialStatus = list({
  title: '货品供应状况',
  path: '/XSMaterialStatus/getList',
  filters: [goods!, sort!, ...blankAtFirst(company, ...traits)],
  sends: ['MaterialCode', 'CompanyID', 'MaterialSortCode', ...traits.map(({ key }) => key)],
  row: {
    title: `{RowNumberID} ${goodsAndSize}`,
    pairs: {
      货品编号: 'MaterialCode',
      货品属性: 'MaterialCharacter',
      单位: 'UnitName',
      货品分类: 'MaterialSortName',
      公司机构: 'CompanyName',
    },
    unfolds: stockOf('/XSMaterialStatus'),
  },
})
