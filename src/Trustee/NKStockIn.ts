import {
  byToday,
  calling,
  constant,
  leftEmpty,
  looked,
  number,
  ofHeader,
  picked,
  remark,
  required,
} from '../kit'
import { company, fourTabs, more, unit } from '../bills/bill'
import { partyCard } from '../bills/cards'
import { contact } from '../bills/contacts'
import { numberOf, receivingNotes } from '../bills/documents'
import * as by from '../bills/filters'
import { heading, notedNumber, terms, wareHouse } from '../bills/header'
import { applicant, goods, inQuantity, pieces, references, stockLines } from '../bills/lines'
import { handled } from '../bills/outsourcing'
import {
  purchaseChecks,
  purchaseHeader,
  purchaseLines,
  purchaseMoney,
  purchaseOf,
  receivedTotals,
  taxRate,
} from '../bills/purchase'
import { taxedMoney, taxedPrice } from '../bills/sales'
import { stockBill } from '../bills/stockBill'

/**
 * Goods that a customer entrusts to the firm. A receipt made by hand has a header and prices of its own;
 * cited and stored ones are shaped like purchases.
 */
const receipt = {
  name: '受托入库',
  controller: '/NKStockIn',
  status: 'StockIn',
  tabs: fourTabs,
  shows: partyCard('客户'),
}

const lines = purchaseLines('PurchaseOrder', 'Rewinding', 'BlueInvoice', 'Contract')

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
const entrustedLines = stockLines({
  quantity: inQuantity,
  pieces,
  prices: [taxedPrice, taxedMoney],
  fields: [
    ...goods(inQuantity),
    ...applicant,
    constant('IsReferCreate', 0),
    ...references('EntrustOrder', 'EntrustRewinding', 'EntrustContract'),
    taxedPrice,
    taxedMoney,
    taxRate,
    ofHeader('InOutMainID'),
    netWeight,
    constant('NetMoistureRate', 0),
    constant('ComMoistureRate', 0),
    constant('ComWeightQuantity', 0),
    constant('PartBoxNumber', 0),
    ofHeader('BaccCode'),
  ],
  totals: { 数量: 'InQuantity', 金额: ['InTaxMoney', 2] },
})

const entrusted = stockBill({
  ...receipt,
  header: entrustedHeader,
  lines: entrustedLines,
  checks: {
    EntrustTypeCode: required,
    BusinessTypeID: required,
    CompanyID: required,
    BaccCode: required,
    DeptCode: required,
    WareHouseCode: required,
  },
})

export const NKStockIn = bill.list({
  details: 'NKStockInDetails',
  filters: by.trade(numberOf('PurchaseOrder'), by.customer),
})

export const NKStockInDetails = bill.details({
  update: 'NKStockInUpdate',
  more: entrustedHeader,
  ofLines: [taxedPrice, taxedMoney, netWeight],
  totals: { ...lines.totals, 金额: [`${purchaseMoney.key}|${taxedMoney.key}`, 2] },
})

export const NKStockInReferRewinding = bill.refer(receivingNotes, 'NKStockInCiteCreate', '2')

export const NKStockInCiteCreate = bill.cite(
  { 1: '/OrderCreate', 2: '/RewindingCreate', 3: '/InvoiceCreate' },
  {
    // It has contacts of its own.
    sources: leftEmpty(...contact),
    lines: { ...lines, totals: receivedTotals },
  },
)

export const NKStockInCreate = entrusted.create({ draft: 'NKStockInlsshuju', needsGoods: true })

export const NKStockInUpdate = bill.update({ sources: byToday })
