import {
  byToday,
  calling,
  follower,
  ifNew,
  leftEmpty,
  looked,
  number,
  ofHeader,
  picked,
  remark,
  required,
  shown,
  type Field,
} from '../kit'
import { company, fourTabs, more, unit } from '../bills/bill'
import { partyCard } from '../bills/cards'
import { contact } from '../bills/contacts'
import { bought, numberOf, traded } from '../bills/documents'
import * as by from '../bills/filters'
import { heading, madeByHand, notedNumber, project, terms, wareHouse } from '../bills/header'
import { applicant, goods, inQuantity, isCited, pieces, references, stockLines } from '../bills/lines'
import { handled } from '../bills/outsourcing'
import {
  cashSettlement,
  purchaseChecks,
  purchaseHeader,
  purchaseLines,
  purchaseMoney,
  purchaseOf,
  purchasePrice,
  receivedTotals,
} from '../bills/purchase'
import { taxedMoney, taxedPrice } from '../bills/sales'
import { correction, stockBill } from '../bills/stockBill'
import { billingType, taxRate } from '../bills/tax'
import type { Page } from '../lib/pages'
import { codeOf } from '../lib/server'
import type { Extras } from '../lib/windows'

/**
 * Goods that a customer entrusts to the firm. A receipt made by hand has a header and prices of its own; others are
 * shaped like purchases, and call the customer their supplier.
 */
const receipt = {
  name: '受托入库',
  controller: '/NKStockIn',
  status: 'StockIn',
  tabs: fourTabs,
  shows: partyCard(by.partner.label),
}

const documents = ['PurchaseOrder', 'Rewinding', 'BlueInvoice', 'Contract']
const lines = purchaseLines(...documents)

const bill = stockBill({
  ...receipt,
  header: [...calling(handled, purchaseHeader), ...purchaseOf('Rewinding')],
  lines,
  checks: purchaseChecks,
})

const entrustedHeader = [
  ...heading,
  picked('Dept', '部门', 'DeptRef'),
  picked('Person', '库管员', 'PersonRef'),
  unit,
  company,
  ...more(picked('Counterman', '经办人', 'CountermanRef')),
  wareHouse,
  ...more(...terms),
  picked('Bacc', '客户', 'BaccRef'),
  looked('EntrustType', '受托性质', 'EntrustType'),
  ...more(notedNumber),
  ...contact,
  remark('Remark', '备注'),
]

const netWeight = number('NetWeightQuantity', '净重', 2)
const entrustedGoods = {
  quantity: inQuantity,
  prices: [taxedPrice, taxedMoney],
  fields: [
    ...goods(inQuantity),
    ...applicant,
    isCited,
    ...references('EntrustOrder', 'EntrustRewinding', 'EntrustContract'),
    taxedPrice,
    taxedMoney,
    taxRate,
    ofHeader('InOutMainID'),
    netWeight,
    ...ifNew(0, 'NetMoistureRate', 'ComMoistureRate', 'ComWeightQuantity', 'PartBoxNumber'),
    ofHeader('BaccCode'),
  ],
} satisfies Parameters<typeof stockLines>[0]

const entrustedChecks = {
  EntrustTypeCode: required,
  BusinessTypeID: required,
  CompanyID: required,
  BaccCode: required,
  DeptCode: required,
  WareHouseCode: required,
}

const entrusted = stockBill({
  ...receipt,
  header: entrustedHeader,
  // Such goods are weighed and counted as they come: neither follows from the other.
  lines: stockLines(entrustedGoods),
  checks: entrustedChecks,
})

/** What has been received by hand is told as that of a purchase, or still as it was entered. */
const told = (bought: Field, entered: Field): Field => ({
  ...shown(entered.key, bought.label, `{${bought.key}|${entered.key}}`),
  repeats: true,
})
const money = told(purchaseMoney, taxedMoney)

export const NKStockIn = bill.list({
  details: 'NKStockInDetails',
  filters: by.trade(numberOf('PurchaseOrder'), by.partner),
})

export const NKStockInDetails = bill.details({
  update: 'NKStockInUpdate',
  extras: ({ GenerationTypeNumber }) => ({ made: codeOf(GenerationTypeNumber) }),
  more: entrustedHeader,
  ofLines: [told(purchasePrice, taxedPrice), money, netWeight],
  totals: { ...lines.totals, 金额: [money.name!, 2] },
})

export const NKStockInReferRewinding = bill.refer(
  traded({ ...by.customer, label: by.supplier.label }, bought.deliveries),
  'NKStockInCiteCreate',
  '2',
)

export const NKStockInCiteCreate = bill.cite(
  { 1: '/OrderCreate', 2: '/RewindingCreate', 3: '/InvoiceCreate' },
  {
    // It has contacts of its own.
    sources: leftEmpty(...contact),
    lines: { ...lines, totals: receivedTotals },
  },
)

export const NKStockInCreate = entrusted.create({ draft: 'NKStockInlsshuju', needsGoods: true })

const asPurchase = bill.update({ sources: byToday })

/** Whoever corrects a receipt tells the server what a purchase tells, too; one made by hand may do without. */
const asEntrusted = correction(
  {
    ...receipt,
    header: [
      ...entrustedHeader,
      ...more(looked('PurchaseType', '采购类型', 'PurchaseType'), billingType, project, cashSettlement),
    ],
    lines: {
      // Less of them is also fewer pieces.
      ...stockLines({ ...entrustedGoods, pieces }),
      takes: { InTaxPrice: '{InTaxPrice|PurchasePrice}', InTaxMoney: '{InTaxMoney|PurchaseMoney}' },
      fields: [
        ...entrustedGoods.fields,
        ...references(...documents),
        { ...follower(purchasePrice.key, taxedPrice), ifMissing: '' },
        { ...follower(purchaseMoney.key, taxedMoney), ifMissing: '' },
      ],
    },
    checks: entrustedChecks,
  },
  { sources: byToday },
)

/** A receipt is corrected in the shape in which it has been made. */
export const NKStockInUpdate: Page = {
  ...asPurchase,
  definition: ({ made }: Extras) =>
    (made === madeByHand.GenerationTypeNumber ? asEntrusted : asPurchase).definition,
}
