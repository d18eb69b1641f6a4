import {
  byToday,
  calling,
  looked,
  number,
  ofHeader,
  picked,
  remark,
  required,
  toggled,
  unsent,
  type Field,
} from '../kit'
import { more } from './bill'
import { partyCard } from './cards'
import { contact, officeContact } from './contacts'
import { partOf, type Numbered } from './documents'
import { heading, notedNumber, project, terms, wareHouse } from './header'
import { applicant, goods, inQuantity, isCited, pieces, references, stockLines } from './lines'
import { correction, withItsDocument, type StockBill } from './stockBill'
import { billingType, taxRate } from './tax'

/** Bills with a supplier, purchase terms and prices. */

export const cashSettlement = toggled('IsCashSettlement', '现金结算')
/** Whether it is paid in cash stays as it is. */
export const settledAsStored = {
  ...cashSettlement,
  editor: { by: 'switch', fixed: true },
} as const satisfies Field

/** Who buys, and for which warehouse. */
export const buyer = [
  ...heading,
  picked('Dept', '部门', 'DeptRef'),
  picked('Person', '库管员', 'PersonRef'),
  looked('PurchaseType', '采购类型', 'PurchaseType'),
  ...more(picked('Counterman', '采购员', 'CountermanRef')),
  wareHouse,
]

const headerWith = <Key extends string>(contact: readonly Field<Key>[], cash = cashSettlement) => [
  ...buyer,
  billingType,
  ...more(...terms),
  picked('Bacc', '供应商', 'SupplierRef'),
  ...more(project, notedNumber),
  ...contact,
  ...more(cash),
  remark('Remark', '备注'),
]
export const purchaseHeader = headerWith(contact)
/** What a scanned bill may have besides its own: whoever corrects it by typing is asked for all this. */
export const officePurchaseHeader = headerWith(officeContact)

export const purchaseChecks = {
  DeptCode: required,
  BaccCode: required,
  BillingTypeCode: required,
  PurchaseTypeCode: required,
  WareHouseCode: required,
}

/** What tells such a bill from others. */
export const purchaseCard = partyCard('供应商')

export const purchasePrice = number('PurchasePrice', '单价', 4)
export const purchaseMoney = number('PurchaseMoney', '金额', 2)

/** `documents` are the words of those that a line may cite. */
export const purchaseLines = (...documents: string[]) =>
  stockLines({
    quantity: inQuantity,
    pieces,
    prices: [purchasePrice, purchaseMoney],
    fields: [
      ...goods(inQuantity),
      ...applicant,
      isCited,
      ...references(...documents),
      purchasePrice,
      purchaseMoney,
      taxRate,
      ofHeader('InOutMainID'),
    ],
  })

/** The order, the contract and whatever else such a bill is made of. */
export const purchaseOf = (...notes: readonly Numbered[]) =>
  unsent(...partOf('PurchaseOrder', 'Contract', ...notes))

/** The money of what has been scanned into a receipt is the server's, and summed up as it stands. */
export const receivedTotals = { ...purchaseLines().totals, 金额: purchaseMoney.key }

interface Typed extends Pick<StockBill<string>, 'name' | 'controller'> {
  /** Whether it is paid in cash can't be changed. */
  cashIsFixed?: true
  /** The documents that it cites can be noted by hand. */
  noted?: true
  /** Its fields by the names that it has for them. */
  calls?: Record<string, string>
}

/**
 * Corrects a scanned bill by typing. Whatever the bill is about, its header and its lines have the shape of a purchase
 * then; `documents` are those that its lines may cite.
 */
export const typedCorrection = (
  { name, controller, cashIsFixed, noted, calls = {} }: Typed,
  ...documents: string[]
) => {
  const header = calling(calls, headerWith(officeContact, cashIsFixed && settledAsStored))
  return correction(
    {
      name,
      controller,
      header: noted ? header : header.map(withItsDocument),
      lines: purchaseLines(...documents),
      checks: purchaseChecks,
    },
    { sources: byToday },
  )
}
