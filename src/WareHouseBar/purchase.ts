import { picked, remark, required, type Filter } from '../kit'
import { fourTabs, itsCompany, more, unit } from '../bills/bill'
import { numberOf, partOf, traded, type Numbered, type Traded } from '../bills/documents'
import * as by from '../bills/filters'
import { citedNumber } from '../bills/header'
import {
  buyer,
  cashSettlement,
  officePurchaseHeader,
  purchaseCard,
  purchaseOf,
  purchaseLines,
  typedCorrection,
} from '../bills/purchase'
import { scannedBill } from '../bills/scannedBill'

/** Some pages offer all partners of the firm as suppliers. */
export const anyPartner = picked('Bacc', '供应商', 'BaccRef')

export const headerWith = (supplier: typeof by.supplier, cash: typeof cashSettlement = cashSettlement) => [
  ...buyer,
  supplier,
  ...more(citedNumber, cash),
  remark('Remark', '备注'),
  unit,
  itsCompany,
  ...purchaseOf(),
]

interface Purchase {
  name: string
  controller: string
  status: string
  billCode: string
  /** The documents of which its lines may be a part. */
  documents: string[]
  /** What else is told of it once it has been made. */
  notes: readonly Numbered[]
  /** By whom it is found. */
  party: typeof by.supplier
}

/** A scanned bill about goods that a supplier delivers or gets back. */
export function ownScannedPurchase({ documents, notes, party, ...bill }: Purchase) {
  const pages = scannedBill({
    ...bill,
    tabs: fourTabs,
    shows: purchaseCard,
    header: headerWith(by.supplier),
    lines: purchaseLines(...documents),
    checks: {
      DeptCode: required,
      BaccCode: required,
      PurchaseTypeCode: required,
      WareHouseCode: required,
    },
  })
  const filters = by.trade(numberOf('PurchaseOrder'), party)
  const keysOf = (filters: readonly Filter[]) => filters.map(({ key }) => key)

  return {
    scan: pages.scan,
    cite: pages.cite,

    list: (details: string) =>
      pages.list({
        details,
        filters: [...filters, ...by.units],
        sends: [...keysOf(filters), 'uuid', 'unitType', ...keysOf(by.units)],
      }),

    details: (correction: string, typed: string) =>
      pages.details({ correction, typed, more: [...partOf(...notes), ...officePurchaseHeader] }),

    refer: (documents: Traded, page: string, code: string | number) =>
      pages.refer(traded(by.supplier, documents), page, code),

    update: () => typedCorrection({ ...bill, noted: true }, ...documents),
  }
}
