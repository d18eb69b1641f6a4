import {
  about,
  carried,
  folded,
  fromMaster,
  ifNew,
  leftEmpty,
  long,
  looked,
  number,
  ofHeader,
  orBlank,
  outlasting,
  period,
  remark,
  required,
  typed,
  type Field,
  type Filter,
  type ListDefinition,
  type PairRows,
  type Pairs,
  type Section,
  type Totals,
} from '../kit'
import { company, itsCompany, unit } from '../bills/bill'
import { itsDriver, ofPartner, reach } from '../bills/contacts'
import { closesLine } from '../bills/decisions'
import { goodsSection, stockOf } from '../bills/goods'
import { paymentTerm, settle } from '../bills/header'
import { pieces, goodsLines } from '../bills/lines'
import { amountsAndMoney, officeBill } from '../bills/office'
import { taxRate } from '../bills/tax'

/** What the bills of the sellers have in common, from the quotation to what comes back. */

// --- fields of forms and filters ---------------------------------------------------------------------

export const dept = fromMaster('Dept', '部门')
export const person = fromMaster('Person', '经办人')
export const customer = fromMaster('Bacc', '客户', 'Customer')
export const anyWareHouse = fromMaster('WareHouse', '仓库')
export const sellType = looked('SellType', '销售类型', 'SellType')
export const deliveryMode = looked('DeliveryMode', '提货方式', 'DeliveryMode')
export const units = [unit, itsCompany] as const

/** What is agreed with each customer: when another is chosen, it is to be looked at. */
export const agreed = outlasting(customer)
export const howPaid = agreed(settle, paymentTerm)

/** How the customer is reached, and whoever takes the goods. */
export const contact = folded('联系信息')(...reach(''))
const [address] = ofPartner(typed('ContactAddress', '联系地址'))
export const contactAddress = { ...address, group: '联系信息', folded: true } satisfies Field
export const receiver = folded('收货信息')(
  ...reach('Delivery'),
  ...ofPartner(typed('DeliveryAddress', '送货地址')),
)

export const transport = folded('运输信息')
export const driver = transport(...itsDriver)
export const note = remark('Remark', '备注')

/** Whatever the cited documents say of these, a new bill has its own. */
export const ofItsOwn = leftEmpty('BillingTypeCode', 'BillingTypeName', 'ContractMainID')

// --- lines -------------------------------------------------------------------------------------------

export const quantity = number('Quantity', '数量', 4)
export const [price] = agreed(number('InTaxPrice', '单价', 4))
export const money = number('InTaxMoney', '金额', 2)

/** Goods counted in pieces, too, as they are sent behind their price. */
export const inPieces = [
  ...orBlank(...carried('IsExistVisualUnit', 'VisualUnitCode', 'VisualUnitBaseRate')),
  pieces,
]

/** How much of some goods a bill is about; `bill` is the word of its ids. */
export const soldGoods = (bill: string, ...prices: Field[]): Field[] => [
  ofHeader(bill + 'MainID'),
  ...carried(bill + 'SubID', 'MatInCode', 'UnitCode'),
  ...orBlank(...carried('UnitBaseRate')),
  quantity,
  money,
  taxRate,
  price,
  ...prices,
  ...inPieces,
]

/** Lines are called by the numbers that they have on the bill, also when others have been taken out. */
export const soldLines = (bill: string, fields: Field[]) =>
  goodsLines({
    place: bill + 'SubID',
    numberedBy: bill + 'SubID',
    quantity,
    pieces,
    prices: [price, money],
    fields,
  })

/** What the goods have been ordered by. */
export const ofOrder = [
  ...orBlank(...carried('OrderMainID', 'OrderSubID')),
  ...carried('OrderCode', 'ContractCode', 'ContractMainID', 'ContractSubID'),
]

/** What leaves and what comes back has one date for all goods; lines that were stored with their own keep it. */
export const ownDate = ifNew(' ', 'DeliveryDate')

// --- what must be filled -----------------------------------------------------------------------------

export const whoSells = { DeptCode: required, PersonCode: required }
export const inWhichUnit = { BusinessTypeID: required, CompanyID: required }
export const howSold = { SellTypeCode: required, BillingTypeCode: required }

// --- lists and single bills --------------------------------------------------------------------------

/** By what bills are found; `own` is what only some of them are found by. */
export const foundBy = (...own: Filter[]): Filter[] => [
  ...period('单据日期'),
  ...own,
  customer,
  dept,
  person,
  unit,
  company,
]

/** How a sale is sent and paid. */
export const howSent: Pairs = { 运输方式: 'TransferWayName', 结算方式: 'SettleName' }
export const drivenBy: PairRows = [
  { 司机编号: 'DriverCode', 车牌号: 'VehicleCode' },
  { 司机姓名: 'DriverName', 司机电话: 'DriverPhoneCode' },
]

/** How somebody is reached, as a single bill tells it. */
const reachedAt = (whose: string, address: Pairs): PairRows => [
  { 联系人: `${whose}ContactPerson`, 电话: `${whose}TelephoneCode` },
  { 手机号: `${whose}MobileTeleCode`, 邮政编码: `${whose}PostCode` },
  { 传真: `${whose}Fax`, Email: `${whose}Email` },
  { 邮政地址: long(`${whose}PostAddress`) },
  address,
]
export const contacts: Section = {
  title: '联系信息',
  pairs: reachedAt('', { 联系地址: long('ContactAddress') }),
}
export const receivers: Section = {
  title: '收货信息',
  pairs: reachedAt('Delivery', { 送货地址: long('DeliveryAddress') }),
}

export const goodsPairs: PairRows = [
  { 规格型号: 'SpeciModel', 单位: 'UnitName' },
  { 货品属性: 'MaterialCharacter', 件数: 'VisualUnitQuantity' },
  { '税率(%)': 'TaxRate', 数量: 'Quantity' },
  { 单价: 'InTaxPrice', 金额: 'InTaxMoney' },
]

interface Sale {
  name: string
  controller: string
  /** Its keys begin with it: OrderMainID, OrderSubID, OrderCode, OrderStatusCode. */
  word: string
  /** What its number is called. */
  number: string
  /** The key by which the end of a line names it. */
  closes?: string
}

interface SaleDetails {
  update: string
  header?: PairRows
  /** What its lines tell. */
  lines?: PairRows
  /** By what the stock of a line's goods is asked for; it is not offered where nothing is said. */
  stockBy?: readonly string[]
  sections?: Section[]
  sums?: Totals
}

export function sale({ name, controller, word, number, closes = 'RequisiteSubID' }: Sale) {
  const bill = officeBill({
    name,
    controller,
    id: word + 'MainID',
    number: [word + 'Code', number],
    status: word,
  })
  const lineID = word + 'SubID'

  return {
    list: ({ shows, ...list }: Partial<Parameters<typeof bill.list>[0]> & Pick<ListDefinition, 'filters'>) =>
      bill.list({
        shows: { 客户: about('BaccName'), 单据日期: 'BillDate', 经办人: 'PersonName', ...shows },
        more: { 部门: 'DeptName' },
        ...list,
      }),

    details: ({
      header = [],
      lines = goodsPairs,
      stockBy,
      sections = [],
      sums = amountsAndMoney,
      update,
    }: SaleDetails) =>
      bill.details({
        header: [
          { [number]: word + 'Code', 公司机构: 'CompanyName' },
          { 单据日期: 'BillDate', 业务单元: 'BusinessTypeName' },
          { 部门: 'DeptName', 经办人: 'PersonName' },
          ...header,
          { 创建方式: 'GenerationTypeName' },
          { 客户: long('BaccName') },
          { 备注: long('Remark') },
        ],
        sections: [
          goodsSection(lineID, [...lines, { 备注: long('RemarkSub') }], {
            looksUp: stockBy && { ...stockOf(controller), by: stockBy },
            ofHeader: ['CompanyID'],
            action: closesLine(controller, [closes, lineID]),
          }),
          contacts,
          ...sections,
        ],
        sums,
        update,
      }),
  }
}
