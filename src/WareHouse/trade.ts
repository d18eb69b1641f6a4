import {
  byDocument,
  byToday,
  carried,
  dated,
  folded,
  headerInLines,
  ifAny,
  leftEmpty,
  looked,
  ofHeader,
  orBlank,
  outlasting,
  picked,
  remark,
  required,
  shown,
  typed,
  userAs,
  yesNo,
  type Field,
  type Filter,
  type FormDefinition,
  type Sources,
} from '../kit'
import { isOn } from '../lib/server'
import { fourTabs, itsCompany, more, unit } from '../bills/bill'
import { partyCard } from '../bills/cards'
import { itsDriver, mostlyPartner, ofCarrier, ofPartner, sellerReach } from '../bills/contacts'
import { numberOf, partOf, traded, type Numbered, type SalesNote, type Traded } from '../bills/documents'
import * as by from '../bills/filters'
import {
  citedNumber,
  generation,
  paymentTerm,
  project,
  settle,
  transferWay,
  wareHouse,
} from '../bills/header'
import {
  applicant,
  inQuantity,
  isCited,
  lineRemark,
  location,
  lotNumber,
  outQuantity,
  pieces,
  references,
  shelfLife,
  stockLines,
} from '../bills/lines'
import { cashSettlement, purchaseMoney, purchasePrice } from '../bills/purchase'
import { taxedMoney, taxedPrice } from '../bills/sales'
import { stockBill, type StockBill } from '../bills/stockBill'
import { billingType, taxRate } from '../bills/tax'
import { weighedAs } from './weight'

/**
 * What the firm's own warehouse gets from suppliers and gives to customers, and what goes back. Such a bill names
 * everybody who has to do with the goods.
 */

// --- the header --------------------------------------------------------------------------------------

/** Who makes the bill, and where; `counterman` is whoever deals with the other party. */
const whoAndWhere = (counterman: string) => [
  ...carried('InOutMainID'),
  shown('InOutCode', '单据号'),
  dated('BillDate', '单据日期', 'never empty'),
  ...more(generation),
  itsCompany,
  unit,
  by.dept,
  by.person,
  ...more(picked('Counterman', counterman, 'CountermanRef')),
  wareHouse,
  billingType,
]

/** The other party, and who pays, moves and invoices for it. */
const parties = (party: Field<'BaccCode'>, mover: string) => [
  party,
  ...mostlyPartner(
    picked('BusBacc', '垫付单位', 'BaccRef'),
    picked('MovBacc', mover, 'BaccRef'),
    picked('TaxBacc', '开票单位', 'BaccRef'),
  ),
  ...folded('联系信息')(
    ...ofPartner(
      typed('ContactAddress', '联系地址'),
      typed('ContactPerson', '联系人'),
      typed('PostCode', '邮政编码'),
      typed('PostAddress', '邮政地址'),
      typed('TelephoneCode', '电话'),
      typed('MobileTeleCode', '手机号'),
      typed('Fax', '传真'),
      typed('Email', 'Email'),
    ),
  ),
]

/** How the goods travel, and how and by when they are paid. */
const conditions = <Key extends string>(
  party: Field<'BaccCode'>,
  payDay: Field<Key>,
  carriers: 'BaccRef' | 'TrafficUnitRef',
) => [
  ...more(project, ...outlasting(party)(paymentTerm), transferWay, ...outlasting(party)(settle)),
  ...folded('运输信息')(
    picked('TrafficUnit', '承运单位', carriers),
    ...ofCarrier(typed('TrafficNumber', '运单号')),
    typed('TrafficPaymentCode', '运费付款'),
  ),
  ...more(payDay),
  ...folded('运输信息')(...itsDriver),
  ...carried('IsNonStockBusiness'),
  citedNumber,
  remark('Remark', '备注'),
]

const asFlag: Sources[string] = ({ document }, key) => String(Number(isOn(document?.MainTable?.[0]?.[key])))
/** What a document says of these goes on as "1" or "0"; a bill made by hand says nothing. */
const flags: Sources = { IsNonStockBusiness: asFlag, IsEntrustWork: asFlag }

// --- the pages ---------------------------------------------------------------------------------------

/** What only bills of one kind tell. */
interface OfOneKind extends Pick<StockBill<string>, 'name' | 'controller' | 'status' | 'actionId'> {
  /** The documents of which its lines are a part, besides those that all purchases or all sales may name. */
  documents: readonly string[]
}
type DocumentNumber = Field<`${Numbered | 'EntrustBacc'}Code`>

interface Trade<Key extends string> extends OfOneKind {
  header: readonly Field<Key>[]
  checks: StockBill<Key>['checks']
  party: Field
  quantity: Field
  prices: readonly [price: Field, money: Field]
  /** The key by which a line names the raw material of an order. */
  raw: string
  /** What the cited documents say of these is not taken over. */
  ofItsOwn?: readonly string[]
  /** Its list is found by the order, and by the number of what else the bill is made of. */
  order: Filter
  note?: SalesNote
}

interface Documents extends Traded {
  /** Whether several of them can make one bill. */
  many?: boolean
}

function trade<Key extends string>(bill: Trade<Key>) {
  const { party, quantity, documents, raw, ofItsOwn = [], order, note } = bill
  // Prices are agreed with each partner: when another is chosen, they are to be looked at.
  const [[price], money] = [outlasting(party)(bill.prices[0]), bill.prices[1]]

  const linesOf = (documents: readonly string[]) =>
    stockLines({
      optional: true,
      quantity,
      pieces,
      prices: [price, money],
      pairs: { 赠品: ifAny(yesNo('IsPresent')) },
      fields: [
        ...orBlank(lotNumber, ...shelfLife),
        ...carried('InOutSubID', 'MatInCode', 'UnitCode'),
        quantity,
        price,
        money,
        taxRate,
        ...carried('VisualUnitCode', 'VisualUnitBaseRate'),
        // Goods that are not counted in pieces say nothing of them.
        { ...pieces, ifMissing: null },
        ...carried('UnitBaseRate', 'IsExistVisualUnit'),
        location,
        ...applicant,
        lineRemark,
        { ...isCited, ifNew: 1 },
        ...references(...documents, 'Contract'),
        ...carried(raw, 'PoundMainID', 'PoundCode', 'IsPresent'),
        ...weighedAs(quantity),
        ofHeader('InOutMainID'),
      ],
    })
  const pages = stockBill<Key>({
    ...bill,
    tabs: fourTabs,
    shows: partyCard(party.label),
    lines: linesOf(documents),
    body: headerInLines,
  })

  return {
    ...pages,
    header: bill.header,

    list: (opens: { details: string; creates: string }) =>
      pages.list({
        filters: [...by.trade(order, party, ...(note ? [numberOf(note.word)] : [])), ...by.units],
        ...opens,
      }),

    refer: ({ many = true, ...documents }: Documents, page: string, code: string | number) =>
      pages.refer({ ...traded(party, documents), many: many || undefined }, page, code),

    /** The department is that of the cited documents. */
    takeOver: (actions: Record<string, string>) =>
      pages.takeOver(actions, {
        sources: {
          ...byDocument,
          ...userAs('Person'),
          ...leftEmpty('TrafficPaymentCode', ...ofItsOwn),
          ...flags,
        },
        needsGoods: true,
        placed: true,
      }),

    /** Made by hand, it may do without one kind of documents. */
    create: ({ without = '' } = {}) =>
      pages.create({
        lines: linesOf(documents.filter(name => name !== without)),
        needsGoods: true,
      }),

    update: ({
      sources,
      ...differs
    }: Partial<Pick<FormDefinition<Key>, 'header' | 'sources' | 'body'>> = {}) =>
      pages.update({ sources: { ...flags, ...sources }, needsGoods: true, ...differs }),
  }
}

// --- purchases ---------------------------------------------------------------------------------------

interface Purchase extends OfOneKind {
  /** The header names the documents by these numbers, besides those that every purchase names. */
  numbers: readonly DocumentNumber[]
}

export function ownPurchase({ numbers, documents, ...bill }: Purchase) {
  const header = [
    ...whoAndWhere('采购员'),
    ...more(shown('PayableModeCode', '应付方式', 'PayableModeName')),
    looked('PurchaseType', '采购类型', 'PurchaseType'),
    ...parties(by.supplier, '发货单位'),
    ...conditions(by.supplier, dated('PayingDate', '付款日期'), 'BaccRef'),
    ...numbers,
    ...partOf('Contract', 'PurchaseOrder'),
    ...carried('PoundMainID'),
    ...partOf('Pound'),
    ...carried('IsEntrustWork'),
    ...partOf('EntrustContract', 'EntrustOrder'),
    ...carried('EntrustBaccCode', 'PayingPurchaseMoney'),
    ...more(shown('EPayingApplyMoney', '已请款额'), shown('EPayingPaymentMoney', '已付款额'), cashSettlement),
  ]
  const pages = trade({
    ...bill,
    header,
    party: by.supplier,
    quantity: inQuantity,
    prices: [purchasePrice, purchaseMoney],
    order: numberOf('PurchaseOrder'),
    documents: ['PurchaseOrder', ...documents, 'Planning', 'EntrustContract', 'EntrustOrder'],
    raw: 'EntrustOrderRawID',
    checks: {
      BusinessTypeID: required,
      DeptCode: required,
      BaccCode: required,
      BillingTypeCode: required,
      PurchaseTypeCode: required,
      WareHouseCode: required,
      BusBaccCode: required,
      MovBaccCode: required,
      TaxBaccCode: required,
    },
  })
  return {
    ...pages,
    /** Whoever corrects a bill is proposed today's date. */
    update: () => pages.update({ sources: byToday }),
  }
}

// --- sales -------------------------------------------------------------------------------------------

interface Sale extends OfOneKind {
  /** The notes that sellers prepare for it, by which it is found. */
  note: SalesNote
  /** The word of the document whose number is not taken over from what it cites. */
  own: 'Delivery' | 'AddInOut'
  /** The header names the documents by these numbers, besides those that every sale names. */
  numbers: readonly DocumentNumber[]
  raw: string
}

export function ownSale({ own, numbers, documents, ...bill }: Sale) {
  const header = [
    ...whoAndWhere('业务员'),
    ...more(shown('ReceivableModeCode', '应收方式', 'ReceivableModeName')),
    looked('SellType', '销售类型', 'SellType'),
    looked('DeliveryMode', '提货方式', 'DeliveryMode'),
    ...parties(by.customer, '收货单位'),
    ...sellerReach,
    ...conditions(by.customer, dated('ComingDate', '收款日期'), 'TrafficUnitRef'),
    ...partOf(own, 'Contract', 'SellOrder'),
    ...carried('IsEntrustWork'),
    ...numbers,
    // Not offered here: it goes back as it is stored.
    { ...cashSettlement, label: '' },
  ]
  const pages = trade({
    ...bill,
    header,
    party: by.customer,
    quantity: outQuantity,
    prices: [taxedPrice, taxedMoney],
    order: numberOf('SellOrder'),
    documents: ['SellOrder', ...documents],
    ofItsOwn: [own + 'Code', cashSettlement.key],
    checks: {
      BusinessTypeID: required,
      DeptCode: required,
      BaccCode: required,
      BillingTypeCode: required,
      SellTypeCode: required,
      WareHouseCode: required,
      DeliveryModeCode: required,
      BusBaccCode: required,
      MovBaccCode: required,
      TaxBaccCode: required,
    },
  })
  return { ...pages, details: (update: string) => pages.details({ update, more: [cashSettlement] }) }
}
