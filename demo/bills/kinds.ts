import type { Row } from '../answers.ts'
import type { Item } from '../masters.ts'

/** A bill's way: saved, submitted, finished, and closed when none of its lines will be. */
export type State = 'saved' | 'submitted' | 'finished' | 'closed'

/** Upstream documents that a bill may cite, and the actions that list, unfold and take them over. */
export interface Cite {
  refer: string
  goods: string
  create: string
  /** The kind whose submitted bills can be cited. */
  from: string
  /** Lines remember their origin in <origin>MainID, <origin>SubID and <origin>Code. */
  origin?: string
  /** Header fields that are not taken over from the cited documents. */
  asks?: string[]
  /** The client does not name the documents again: the server knows them by the id that it proposes. */
  remembered?: boolean
  /** The goods are taken over as they are, without being scanned. */
  asCited?: boolean
}

/** Everything by which one bill controller differs from another; it stands under the controller's name. */
export interface BillKind {
  title: string
  /** The fields that hold a bill's id, its number and a line's id. */
  id: string
  number: string
  lineId: string
  /** The keys by which Check, Abandon, Delete and Close name the bill, and Close the line. */
  actionId?: string
  closeId?: string
  /** The word before StatusCode, and the code under which each state is listed. */
  status: string
  tabs: Partial<Record<State, string>>
  /** Begins every bill number. */
  prefix: string
  /** Header fields of the sample bills, and those without which nothing is saved. */
  header: string[]
  required: string[]
  /** The list from which the sample bills take their BaccCode. */
  partners?: 'Supplier' | 'Customer'
  /** What the sample bills choose from, for fields to which only a part of their list applies. */
  choices?: Record<string, Item[]>
  quantity?: string
  /** Line fields that hold price and money. */
  price?: [price: string, money: string]
  cites?: Cite[]
  /** Lists what these kinds have moved, and has no bills of its own. */
  sums?: string[]
  /** Its goods carry no barcodes. */
  uncoded?: boolean
  samples: number
}

export interface Bill {
  id: string
  state: State
  header: Row
  lines: Row[]
  /** The barcodes from which the lines were made. */
  codes: string[]
  /** The tables of a save as they came; most bills need only their lines. */
  tables: Record<string, Row[]>
}

/** How most controllers name their three actions for citing. */
export const cite = (up: string, from = up, origin?: string): Cite => ({
  refer: 'Refer' + up,
  goods: `Refer${up}QuerySub`,
  create: up + 'Create',
  from,
  origin,
})

export const threeTabs = { saved: '01', submitted: '02', finished: '03' }
export const fourTabs = { ...threeTabs, closed: '04' }

export const stockBill = {
  id: 'InOutMainID',
  number: 'InOutCode',
  lineId: 'InOutSubID',
  closeId: 'RequisiteSubID',
  tabs: threeTabs,
  samples: 60,
}

export const contact = [
  'ArriveAddress',
  'ContactPerson',
  'TelephoneCode',
  'MobileTeleCode',
  'PostCode',
  'PostAddress',
  'Fax',
  'Email',
]

export const purchase = {
  partners: 'Supplier' as const,
  price: ['PurchasePrice', 'PurchaseMoney'] as [string, string],
  header: [
    'DeptCode',
    'PersonCode',
    'CountermanCode',
    'BaccCode',
    'ProjectCode',
    'BusinessTypeID',
    'CompanyID',
    'PurchaseTypeCode',
    'BillingTypeCode',
    'PaymentTermCode',
    'TransferWayCode',
    'SettleCode',
    'WareHouseCode',
    'IsCashSettlement',
    'Remark',
    ...contact,
  ],
  required: ['DeptCode', 'BaccCode', 'BillingTypeCode', 'PurchaseTypeCode', 'WareHouseCode'],
}

export const sales = {
  partners: 'Customer' as const,
  price: ['InTaxPrice', 'InTaxMoney'] as [string, string],
  header: [
    'DeptCode',
    'PersonCode',
    'CountermanCode',
    'BaccCode',
    'ProjectCode',
    'SellTypeCode',
    'DeliveryModeCode',
    'BillingTypeCode',
    'PaymentTermCode',
    'TransferWayCode',
    'SettleCode',
    'TrafficUnitCode',
    'TrafficNumber',
    'WareHouseCode',
    'Remark',
    ...contact,
  ],
  required: ['DeptCode', 'BaccCode', 'BillingTypeCode', 'SellTypeCode', 'WareHouseCode'],
}
