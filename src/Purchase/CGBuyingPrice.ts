/*
 * Shows recorded purchase prices as a filtered list, with the order history of one item behind
 * each row. The names sent for the goods filters are taken from the filters' own keys, so a change
 * to goodsFilters reaches both lists, while CompanyID is added by hand. Opening a row joins two
 * values under MatInCode: goods 17 at company 3 give '17,3'.
 */
import { about, amount, details, list, strong, blankAtFirst } from '../kit'
import { company } from '../bills/bill'
import { goodsAndSize, goodsName } from '../bills/goods'
import { goodsFilters } from '../bills/office'

/** What the firm pays for its goods, company by company. */
export const CGBuyingPrice = list({
  title: '采购价格记录',
  path: '/CGBuyingPrice/getList',
  filters: blankAtFirst(company, ...goodsFilters),
  sends: [...goodsFilters.map(({ key }) => key), 'CompanyID'],
  row: {
    title: '{RowNumberID} 货品编号—{MaterialCode}',
    pairs: {
      货品名称: about(goodsAndSize),
      最近成交单价: amount('RecentClinchPrice'),
      货品属性: 'MaterialCharacter',
      单位: 'UnitName',
      限定采购价格: 'HighPurchasePrice',
      公司机构: 'CompanyName',
    },
    more: {
      最近成交日期: 'RecentClinchDate',
      最近订购单价: 'RecentOrderPrice',
      最近订购日期: 'RecentOrderDate',
      最近询报单价: 'RecentQuotePrice',
      最近报价日期: 'RecentQuoteDate',
      产品分类: 'MaterialSortName',
    },
  },
  opens: {
    page: 'CGBuyingPriceDetails',
    extras: [],
    made: { MatInCode: '{MatInCode},{CompanyID}' },
  },
})

/**
 * The id is named MatInCode but holds goods and company together, as the list makes it. A link
 * with the goods code alone would lack the company.
 */
export const CGBuyingPriceDetails = details({
  title: '采购价格『详情』',
  id: 'MatInCode',
  load: '/CGBuyingPrice/getOne',
  header: [
    { 货品名称: goodsName },
    { 分类编号: 'MaterialSortCode', 分类名称: 'MaterialSortName' },
    { 规格型号: strong('SpeciModel'), 单位: 'UnitName' },
    { 货品属性: 'MaterialCharacter' },
  ],
  sections: [
    {
      title: '历史订货',
      table: 'SubTable',
      always: true,
      none: '暂无历史订货',
      line: {
        title: '订单编号-{OrderCode}',
        pairs: [
          { 订单日期: 'BillDate' },
          { 供应商: 'BaccName' },
          { 数量: 'Quantity', 单价: strong('InTaxPrice') },
        ],
      },
    },
  ],
  actions: [],
})
