import {
  atMost,
  byHand,
  byToday,
  byUser,
  carried,
  counted,
  dated,
  fromMaster,
  folded,
  form,
  fromGoods,
  inserts,
  lessPercent,
  looked,
  number,
  product,
  remark,
  sameAs,
  sets,
  shown,
  typed,
  when,
  withDecimals,
  type Field,
} from '../kit'
import { goodsLine, reach, unit } from '../bills/stock'
import { standardPrices } from './prices'

const customer = fromMaster('Bacc', '客户', 'Customer')

const quantity = number('Quantity', '数量', 4)
const sellingPrice = number('SellingPrice', '售价', 4)
const discount: Field = { ...number('FavorableRate', '优惠率'), ifEmpty: 0 }
const price = number('InTaxPrice', '单价', 4)
const money = number('InTaxMoney', '金额', 2)
const days = number('DeliveryDays', '交货期')

const prices = standardPrices('/XSQuote/RecentQuery', { sellingPrice, discount, price })

/** What a customer is offered. The price is the selling price less a discount. */
export const XSQuoteCreate = form({
  title: '新建销售报价',
  header: [
    ...carried('QuoteCode'),
    dated('BillDate', '单据日期', 'never empty'),
    shown('GenerationTypeNumber', '创建方式', 'GenerationTypeName'),
    looked('DeliveryMode', '提货方式', 'DeliveryMode'),
    fromMaster('Dept', '部门'),
    fromMaster('Person', '经办人'),
    customer,
    ...carried('BaccName'),
    dated('DeadlineDate', '有效期限'),
    looked('PaymentTerm', '付款条件', 'PaymentTerm'),
    looked('TransferWay', '运输方式', 'TransferWay'),
    looked('SellType', '销售类型', 'SellType'),
    ...folded('联系信息')(...reach('')),
    ...folded('收货信息')(...reach('Delivery'), typed('DeliveryAddress', '送货地址')),
    remark('Remark', '备注'),
    unit,
    shown('CompanyID', '公司机构', 'CompanyName'),
  ],
  sources: { ...byToday, ...byUser, ...byHand },
  lines: {
    ...goodsLine,
    pairs: {
      可用库存: 'AvailableStock',
      在购数量: 'InPurchaseQuantity',
      最近报价: 'RecentQuotePrice',
      最近售价: 'RecentSellPrice',
    },
    place: 'QuoteSubID',
    closesUp: true,
    adds: fromGoods({ needs: { BaccCode: '选择货品前,请先填写客户' }, again: true }),
    fields: [
      ...carried('MaterialCode', 'SpeciModel', 'MaterialCharacter', 'UnitName', 'QuoteSubID', 'MaterialName'),
      sameAs('MaterialPropertyCode', { key: 'MatInCode' }),
      ...carried('UnitCode', 'UnitBaseRate'),
      quantity,
      typed('RemarkSub', '备注'),
      ...carried('PropertyCode'),
      sellingPrice,
      discount,
      price,
      money,
      number('TaxRate', '税率', 2),
      ...carried('AvailableStock'),
      ...withDecimals(4, ...carried('InPurchaseQuantity', 'RecentQuotePrice', 'RecentSellPrice')),
      days,
    ],
    rules: [sets(price, lessPercent(sellingPrice, discount)), sets(money, product(quantity, price))],
    checks: {
      Quantity: counted(),
      InTaxPrice: counted(),
      DeliveryDays: counted(),
      FavorableRate: atMost(100, '优惠率不可大于100'),
    },
    totals: { 数量: 'Quantity', 金额: ['InTaxMoney', 2] },
  },
  effects: [when(customer, prices.forAll), when('lines added', prices.forNew)],
  checks: {
    DeptCode: '请填写部门',
    PersonCode: '请填写经办人',
    BusinessTypeID: '请填写业务单元',
    CompanyID: '请填写公司机构',
    BaccCode: '请填写客户',
    SellTypeCode: '请填写销售类型',
    DeliveryModeCode: '请填写提货方式',
    DeadlineDate: '请填写有效期限',
  },
  needsLines: '请选择货品',
  saves: inserts('/XSQuote/Insert', 'again'),
})
