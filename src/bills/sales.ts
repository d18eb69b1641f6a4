import {
  calling,
  looked,
  number,
  ofHeader,
  picked,
  remark,
  required,
  typed,
  unsent,
  type Field,
} from '../kit'
import { more } from './bill'
import { partyCard } from './cards'
import { contact, ofCarrier, officeContact } from './contacts'
import { numberOf, partOf, type SalesNote } from './documents'
import * as by from './filters'
import { heading, notedNumber, project, terms, wareHouse } from './header'
import { applicant, forAllGoods, goods, isCited, outQuantity, pieces, references, stockLines } from './lines'
import { withItsDocument } from './stockBill'
import { billingType, taxRate } from './tax'

/** Bills with a customer, sales terms and prices that include the tax. */

/** Who sells, how the customer gets the goods, and from where. */
export const seller = [
  ...heading,
  picked('Dept', '销售部门', 'DeptRef'),
  picked('Person', '库管员', 'PersonRef'),
  looked('SellType', '销售类型', 'SellType'),
  ...more(
    looked('DeliveryMode', '提货方式', 'DeliveryMode'),
    picked('Counterman', '业务员', 'CountermanRef'),
  ),
  wareHouse,
]
export const carrier = more(
  picked('TrafficUnit', '承运单位', 'TrafficUnitRef'),
  ...ofCarrier(typed('TrafficNumber', '运单号')),
)

/** Sellers have written most of what such a bill is found by. */
export const salesFilters = ({ word }: SalesNote) =>
  calling({ DeptCode: '销售部门' }, by.trade(numberOf('SellOrder'), by.customer, numberOf(word)))

/** The order and the note by which goods go out or come back. */
export const saleOf = ({ word }: SalesNote) => unsent(...partOf('SellOrder', word, 'Contract'))

const headerWith = <Key extends string>(contact: readonly Field<Key>[]) => [
  ...seller,
  billingType,
  ...more(...terms),
  ...carrier,
  picked('Bacc', '客户', 'BaccRef'),
  ...more(project, notedNumber),
  ...contact,
  remark('Remark', '备注'),
]
export const salesHeader = headerWith(contact)
/** How a scanned bill is told in full, and corrected by typing. */
export const officeSalesHeader = headerWith(officeContact).map(withItsDocument)

export const salesChecks = {
  DeptCode: required,
  BaccCode: required,
  BillingTypeCode: required,
  SellTypeCode: required,
  WareHouseCode: required,
}

/** What tells such a bill from others. */
export const salesCard = partyCard('客户', { dept: '销售部门' })

export const taxedPrice = number('InTaxPrice', '含税单价', 4)
export const taxedMoney = number('InTaxMoney', '含税金额', 2)

/** Pieces are sent as they were typed. */
const soldPieces: Field = { ...pieces, decimals: undefined }

/** Lines offer lot and dates for all goods, pieces only for those that are counted so. */
export const salesLines = (...documents: string[]) =>
  stockLines({
    quantity: outQuantity,
    pieces: soldPieces,
    prices: [taxedPrice, taxedMoney],
    fields: [
      ...goods(outQuantity, soldPieces).map(field => (field === soldPieces ? field : forAllGoods(field))),
      ...applicant,
      isCited,
      ...references(...documents),
      taxedPrice,
      taxedMoney,
      taxRate,
      ofHeader('InOutMainID'),
    ],
  })
