import { ask, codeOf, refusalOf, rowsOf, succeeded, textOf, type Row } from './server'

/** One row of master data to choose from. */
export interface Choice {
  code: string
  name: string
  /** Further fields of the row that go into the form under their own names. */
  also?: Row
}

interface Lookup {
  address: string | ((bill: string) => string)
  /** The fields of a row that hold its code and its name. */
  code: string
  name: string | ((row: Row) => string)
  also?: readonly string[]
  /** Of these, what a row says nothing of stays as it is in the form; what it leaves empty is emptied there. */
  ifTold?: true
  /** The keys under which the values go that the list depends on. */
  given?: readonly string[]
  device?: false
}

const list = (stem: string, more: Partial<Lookup> = {}): Lookup => ({
  address: `/admin/get${stem}Help`,
  code: `${stem}Code`,
  name: `${stem}Name`,
  ...more,
})

const dependent = (stem: string, given: readonly string[] = ['RelyInfo'], more: Partial<Lookup> = {}) =>
  list(stem, { address: `/admin/get${stem}Rely`, given, ...more })

const operationTypes = (lookup: string) =>
  dependent('OperationType', ['RelyInfo'], { address: `/admin/get${lookup}Rely` })

/** An account brings its bank along. */
const itsBank = { also: ['BankCode', 'BankName'], ifTold: true } as const

/** Every short list of master data that a pop-up picker offers. */
export const lookups = {
  Company: list('Company', { code: 'CompanyID' }),
  BusinessType: list('BusinessType', { code: 'BusinessTypeID', also: ['CompanyID', 'CompanyName'] }),

  WareHouse: list('WareHouse', { also: ['IsExistLocation'], ifTold: true }),
  /** Where goods are moved to: the locations of its lines are not the bill's. */
  AimWareHouse: list('WareHouse'),
  /** For bills whose company follows from the warehouse. */
  WareHouseCom: list('WareHouse', { also: ['IsExistLocation', 'CompanyID'], ifTold: true }),
  YZWareHouse: list('WareHouse', { address: '/admin/getYZWareHouse_Help' }),
  /** Where the goods of a line lie: a warehouse may hold them in several places. */
  AppriseWareHouses: list('WareHouse', {
    address: '/admin/getAppriseWareHouses_Help',
    name: row =>
      [row.WareHouseName, row.LocationName, row.ProductNumber].map(codeOf).filter(Boolean).join(' '),
    // What it doesn't tell of the lot there is not known.
    also: [
      ...['WareHouseName', 'IsExistLocation', 'LocationCode', 'LocationName'],
      ...['ProductNumber', 'ProductDate', 'InvalidityDate'],
    ],
    given: ['MatInCode', 'UnitCode'],
  }),

  /** By the name of the bill, such as NKPickingOut. */
  OperationType: list('OperationType', { address: bill => `/admin/get${bill}Help` }),
  /** By the code of the bill kind, such as NK11. */
  NKOperationType: operationTypes('NKOperationType'),
  YZOperationType: operationTypes('YZOperationType'),
  YZOperationType_MoveIn: operationTypes('YZOperationType_MoveIn'),

  BillingType: list('BillingType'),
  ContractSort: list('ContractSort'),
  ContractType: list('ContractType'),
  DeliveryMode: list('DeliveryMode'),
  EntrustType: list('EntrustType'),
  EntrustType_Help: list('EntrustType', { address: '/help/getEntrustType_Help' }),
  ExecutionType: list('ExecutionType'),
  InceptType: list('InceptType'),
  InspectMethod: list('InspectMethod'),
  InspectResult: list('InspectResult', { device: false }),
  PaymentTerm: list('PaymentTerm'),
  PaymentType: list('PaymentType'),
  PickingType: list('PickingType'),
  PRCType: list('PRCType'),
  ProductBranch: list('ProductBranch'),
  ProductLine: list('ProductLine'),
  ProductTeam: list('ProductTeam'),
  PurchaseType: list('PurchaseType'),
  RequirementType: list('RequirementType'),
  SellType: list('SellType'),
  Settle: list('Settle'),
  Sex: list('Sex'),
  SupplyBranch: list('SupplyBranch'),
  TaskType: list('TaskType'),
  TrafficType: list('TrafficType'),
  TransferWay: list('TransferWay'),
  TrustNature: list('TrustNature'),
  WorkCenter: list('WorkCenter'),

  Bank: list('Bank'),
  TradingAccount: list('TradingAccount', itsBank),
  TradingAccount_Help: list('TradingAccount', { address: '/admin/getTradingAccount_Help', ...itsBank }),

  /** By the goods' MatInCode. */
  BOM: list('BOM', {
    address: '/admin/getBOM_Help',
    name: row => `BOM编号${textOf(row.BOMCode)};工艺编号${textOf(row.RoutingCode)}`,
    also: ['BOMCode', 'BOMMainID', 'BOMDescribe', 'RoutingDescribe', 'RoutingCode', 'RoutingID'],
    given: ['MatInCode'],
  }),

  /** By the product line. */
  ShopStore: dependent('ShopStore'),
  PartyEntry: dependent('PartyEntry'),
  /** By the product line and the process. */
  RecordWork: dependent('RecordWork', ['RelyInfo1', 'RelyInfo2']),
  /** By the production team. */
  Person: dependent('Person'),
  /** By the capacity code and the work centre. */
  BusyworkCenter: dependent('BusyworkCenter', ['CapacityCode', 'RelyInfo']),
  Resource: dependent('Resource', ['CapacityCode', 'RelyInfo']),
} as const satisfies Record<string, Lookup>

export type LookupName = keyof typeof lookups

/** Asks for a whole list, in the server's order; `given` are the values it depends on. */
export async function askLookup(name: LookupName, ...given: (string | undefined)[]): Promise<Choice[]> {
  const lookup: Lookup = lookups[name]
  const { address } = lookup
  const path = typeof address === 'string' ? address : address(encodeURIComponent(given[0] ?? ''))
  const dependsOn = lookup.given?.map((key, place) => [key, given[place] ?? '']) ?? []
  const answer = await ask(
    path,
    ({ dbName, userName, uuid, unitType }) => ({
      dbName,
      userName,
      ...(dependsOn.length && { uuid, unitType, ...Object.fromEntries(dependsOn) }),
    }),
    { device: lookup.device },
  )
  const rows = rowsOf(answer.rows)
  if (!rows.length && !succeeded(answer)) throw refusalOf(answer)
  return rows.map(row => choiceOf(row, lookup))
}

function choiceOf(row: Row, { code, name, also, ifTold }: Lookup): Choice {
  const known = also?.filter(field => !ifTold || row[field] !== undefined)
  return {
    code: textOf(row[code] ?? row.KeyFieldCode),
    name: typeof name === 'string' ? textOf(row[name] ?? row.KeyFieldName) : name(row),
    also: known && Object.fromEntries(known.map(field => [field, row[field] ?? ''])),
  }
}
