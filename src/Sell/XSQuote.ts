/*
 * Declares the pages for quotations: list, details, and the forms for a new and a stored one. In
 * both forms a line's price follows from selling price and discount, and its money from quantity
 * and price. The new form also asks the server for prices whenever the customer changes or lines
 * are added; correcting has no such effect, so stored prices are not asked for again. `header` and
 * `lines` are functions because the two forms differ in a few fields.
 */
import {
  atMost,
  byToday,
  byUser,
  carried,
  dated,
  form,
  inserts,
  lessPercent,
  notZero,
  number,
  ofHeader,
  product,
  required,
  sameAs,
  sets,
  shown,
  typed,
  updates,
  when,
  withDecimals,
  type Checks,
  type Field,
  type TableDefinition,
} from '../kit'
import { fromGoods } from '../bills/addingGoods'
import { more } from '../bills/bill'
import { asMade, generation, madeByHand, paymentTerm, transferWay } from '../bills/header'
import { goodsLine, lineRemark } from '../bills/lines'
import { taxRate } from '../bills/tax'
import { pricedFor, standardPrices } from './prices'
import {
  agreed,
  contact,
  customer,
  deliveryMode,
  dept,
  foundBy,
  inWhichUnit,
  money,
  note,
  person,
  price,
  quantity,
  receiver,
  receivers,
  sale,
  sellType,
  units,
  whoSells,
} from './sales'

/** What a customer is offered. The price is the selling price less a discount. */
const bill = sale({
  name: '销售报价',
  controller: '/XSQuote',
  word: 'Quote',
  number: '报价单号',
  closes: 'QuoteSubID',
})

export const XSQuote = bill.list({
  tabs: { 待提交: '01', 已提交: '02', 已订货: '03', 已关闭: '04' },
  filters: foundBy(typed('QuoteCode', '报价单号')),
  sends: [
    'billDateStart',
    'billDateEnd',
    'BaccCode',
    'BusinessTypeID',
    'CompanyID',
    'DeptCode',
    'PersonCode',
    'QuoteCode',
  ],
  shows: { 销售类型: 'SellTypeName', 有效期限: 'DeadlineDate' },
  details: 'XSQuoteDetails',
  creates: 'XSQuoteCreate',
})

/**
 * The sums repeat the `totals` of the form lines, with the money to two decimals, so both should
 * change together.
 */
export const XSQuoteDetails = bill.details({
  header: [
    { 销售类型: 'SellTypeName', 提货方式: 'DeliveryModeName' },
    { 付款条件: 'PaymentTermName', 有效期限: 'DeadlineDate' },
    { 运输方式: 'TransferWayName' },
  ],
  lines: [
    { 规格型号: 'SpeciModel', 单位: 'UnitName' },
    { 货品属性: 'MaterialCharacter', 数量: 'Quantity' },
    { 售价: 'SellingPrice', '优惠率(%)': 'FavorableRate' },
    { 单价: 'InTaxPrice', 金额: 'InTaxMoney' },
    { '税率(%)': 'TaxRate', '交货期(天)': 'DeliveryDays' },
    { 最近报价: 'RecentQuotePrice', 最近售价: 'RecentSellPrice' },
    { 可用库存: 'AvailableStock', 在购数量: 'InPurchaseQuantity' },
  ],
  sections: [receivers],
  sums: { 数量: 'Quantity', 金额: ['InTaxMoney', 2] },
  update: 'XSQuoteUpdate',
})

// --- forms -------------------------------------------------------------------------------------------

const header = <Key extends string>(...stored: Field<Key>[]) => [
  shown('QuoteCode', '报价单号'),
  ...stored,
  dated('BillDate', '单据日期', 'never empty'),
  generation,
  deliveryMode,
  dept,
  person,
  customer,
  ...carried('BaccName'),
  dated('DeadlineDate', '有效期限'),
  ...more(...agreed(paymentTerm), transferWay),
  sellType,
  ...contact,
  ...receiver,
  note,
  ...units,
]

/**
 * The order of the two names must follow the order of the fields passed in. The rules, the first
 * fields of a line and the price request all use these same constants. For example, 200 with 10 in
 * the discount gives 180, and a quantity of 3 makes 540.00; a discount may not exceed 100.
 */
const [sellingPrice, discount] = agreed(
  number('SellingPrice', '售价', 4),
  number('FavorableRate', '优惠率(%)'),
)
const days = number('DeliveryDays', '交货期(天)')
/**
 * {place} stands for the number of the line. A new quotation wraps this in `notZero`, while a
 * stored one uses the bare message.
 */
const noDays = '第{place}条货品交货期未填写'

/** `named` says by which field the server knows the goods, and `rate` how a missing discount is sent. */
const lines = (checks: Checks, named: Field, rate: Field, ...stored: Field[]): TableDefinition => ({
  ...goodsLine,
  pairs: {
    可用库存: 'AvailableStock',
    在购数量: 'InPurchaseQuantity',
    最近报价: 'RecentQuotePrice',
    最近售价: 'RecentSellPrice',
  },
  place: 'QuoteSubID',
  numberedBy: 'QuoteSubID',
  fields: [
    ...carried('MaterialCode', 'SpeciModel', 'MaterialCharacter', 'UnitName', 'QuoteSubID'),
    ...stored,
    ...carried('MaterialName'),
    named,
    ...carried('UnitCode', 'UnitBaseRate'),
    quantity,
    lineRemark,
    ...carried('PropertyCode'),
    sellingPrice,
    rate,
    price,
    money,
    taxRate,
    ...carried('AvailableStock'),
    ...withDecimals(
      4,
      ...carried('InPurchaseQuantity'),
      ...agreed(...carried('RecentQuotePrice', 'RecentSellPrice')),
    ),
    days,
  ],
  first: [quantity, sellingPrice, discount, price, money],
  rules: [sets(price, lessPercent(sellingPrice, discount)), sets(money, product(quantity, price))],
  checks: {
    Quantity: notZero(),
    InTaxPrice: notZero(),
    ...checks,
    FavorableRate: atMost(100, '优惠率不可大于100'),
  },
  totals: { 数量: 'Quantity', 金额: ['InTaxMoney', 2] },
})

/**
 * Shared by both forms, so a correction cannot empty what a new quotation had to state.
 */
const conditions = {
  SellTypeCode: required,
  DeliveryModeCode: required,
  DeadlineDate: required,
}

/**
 * Made once and used for both events, so that added goods and a change of customer follow the same
 * rules: added goods leave lines alone that already have a price, another customer has all of them
 * priced anew.
 */
const prices = standardPrices('/XSQuote/RecentQuery', { sellingPrice, discount, price })

/**
 * Goods can be added only after the customer is known, since prices depend on him, and the same
 * goods may appear twice. Chosen goods bring their code as MatInCode, but the server takes it as
 * MaterialPropertyCode, hence `sameAs`. `closesUp` renumbers the lines after a deletion, so
 * QuoteSubID runs from 1 without gaps.
 */
export const XSQuoteCreate = form({
  title: '新建销售报价',
  header: header(),
  sources: { ...byToday, ...byUser, ...madeByHand },
  lines: {
    ...lines(
      { DeliveryDays: notZero(noDays) },
      sameAs('MaterialPropertyCode', { key: 'MatInCode' }),
      { ...discount, ifEmpty: 0 },
      ...pricedFor,
    ),
    adds: fromGoods({ needs: { BaccCode: '选择货品前,请先填写客户' }, again: true }),
    closesUp: true,
  },
  draft: 'Quotelsshuju',
  effects: [when(customer, prices, '价格'), when('lines added', prices, '价格')],
  checks: { ...whoSells, ...inWhichUnit, BaccCode: required, ...conditions },
  needsLines: '请选择货品',
  saves: inserts('/XSQuote/Insert', 'again'),
})

/**
 * Stored lines already have MaterialPropertyCode, so it is carried as it is instead of being taken
 * from MatInCode. Each line also gets QuoteMainID from the header. There is no `adds` and no price
 * effect here.
 */
export const XSQuoteUpdate = form({
  title: '销售报价『修改』',
  corrects: '/XSQuote/getOne',
  header: header(...carried('QuoteMainID')),
  sources: { GenerationTypeName: asMade.GenerationTypeName! },
  lines: lines({ DeliveryDays: noDays }, ...carried('MaterialPropertyCode'), discount, {
    ...ofHeader('QuoteMainID'),
    worded: true,
  }),
  checks: { ...whoSells, BaccCode: required, ...inWhichUnit, ...conditions },
  saves: updates('/XSQuote/Update'),
})
