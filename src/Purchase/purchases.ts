import { fromMaster, looked, outlasting } from '../kit'
import { forAllGoods, pieces as countedPieces } from '../bills/lines'
import { officeBill, type OfficeBill } from '../bills/office'

/** Purchasers do not submit their bills, they audit them. */
export const purchase = (bill: OfficeBill) => officeBill({ submit: '审核', ...bill })

export const supplier = fromMaster('Bacc', '供应商', 'Supplier')
/** What is agreed with each supplier: when another is chosen, it is to be looked at. */
export const agreed = outlasting(supplier)
export const purchaseType = looked('PurchaseType', '采购类型', 'PurchaseType')
export const supplyBranch = looked('SupplyBranch', '采购组织', 'SupplyBranch')
/** Also of goods that are not counted in pieces: whoever buys them tells how many units they make up. */
export const pieces = forAllGoods(countedPieces)

/** For whom and from whom something comes is asked before what it is. */
export const partiesFirst = [
  ...['BillDate', 'GenerationTypeNumber', 'BusinessTypeID'],
  ...['DeptCode', 'PersonCode', 'BaccCode'],
] as const
