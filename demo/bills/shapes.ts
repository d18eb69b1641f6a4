import type { BillKind, Cite, Content, Table } from '../firm.ts'
import type { Row } from '../answers.ts'
import { lists } from '../masters.ts'
import type { Random } from '../random.ts'

/** What bill types of several modules have in common. */

export const twoStates = { '01': '待提交', '02': '已提交' }
export const threeStates = { ...twoStates, '03': '已完成' }
export const fourStates = { ...threeStates, '04': '已关闭' }

/** The states of a bill by their names, numbered from 01. */
export const statesNamed = (names: string) =>
  Object.fromEntries(names.split(' ').map((name, place) => [`0${place + 1}`, name]))

/**
 * How most controllers name their three actions for citing; lines remember the cited under `origin`. A bill takes so much
 * of a document as it has goods; the rest waits for others.
 */
export const cite = (up: string, from = up, origin?: string): Cite => ({
  measured: true,
  refer: 'Refer' + up,
  goods: `Refer${up}QuerySub`,
  create: up + 'Create',
  from,
  origin: origin ? { id: origin + 'MainID', line: origin + 'SubID', number: origin + 'Code' } : undefined,
})

/** Whole documents are cited with whatever other bills have left of their goods. */
export const restOf = (word: string, from: string, more: Partial<Cite> = {}): Cite => ({
  refer: 'Refer' + word,
  create: word + 'Create',
  from,
  origin: { id: word + 'MainID', line: word + 'SubID', number: word + 'Code' },
  measured: true,
  ...more,
})

/** The same for single lines, which are ticked together with what is left of them. */
export const restOfLines = (word: string, from: string, more: Partial<Cite> = {}) =>
  restOf(word, from, { lines: true, hands: `${word}MainID ${word}SubID MayReferQuantity`, ...more })

export const contact =
  'ArriveAddress ContactAddress ContactPerson TelephoneCode MobileTeleCode PostCode PostAddress Fax Email'
export const office = 'DeptCode PersonCode BusinessTypeID CompanyID ProjectCode Remark'

/** A table of goods, as all bills have it that tell how much of what. */
export const goods = (id: string, quantity: string, more: Partial<Table> = {}): BillKind['tables'] => ({
  SubTable: { id, quantity, ...more },
})

/** What proposals call the unit of their goods, for `lineTakes`. */
export const unitAs = (word: string): Cite['lineTakes'] => ({
  [word + 'UnitCode']: 'UnitCode',
  [word + 'UnitName']: 'UnitName',
  [word + 'UnitBaseRate']: 'UnitBaseRate',
})

export const attachments: Table = { id: 'FileCode', fields: 'FullFileName', least: 1 }

export const stockBill = {
  id: 'InOutMainID',
  number: 'InOutCode',
  closeId: 'RequisiteSubID',
  states: threeStates,
}

const terms = 'BillingTypeCode PaymentTermCode TransferWayCode SettleCode WareHouseCode'

export const purchase = {
  partners: 'Supplier' as const,
  header: `${office} ${contact} ${terms} CountermanCode BaccCode PurchaseTypeCode IsCashSettlement`,
  required: 'DeptCode BaccCode BillingTypeCode PurchaseTypeCode WareHouseCode',
}
export const purchased: Partial<Table> = { price: ['PurchasePrice', 'PurchaseMoney'] }

export const sales = {
  partners: 'Customer' as const,
  header: `${office} ${contact} ${terms} CountermanCode BaccCode SellTypeCode DeliveryModeCode TrafficUnitCode TrafficNumber`,
  required: 'DeptCode BaccCode BillingTypeCode SellTypeCode WareHouseCode',
}
export const sold: Partial<Table> = { price: ['InTaxPrice', 'InTaxMoney'] }

/** Goods that move within the firm. */
export const internal = {
  header: 'DeptCode PersonCode CountermanCode WareHouseCode ProjectCode Remark',
  required: 'DeptCode WareHouseCode',
}

/** Nobody moves goods to where they are. */
export const elsewhere = ({ header }: Content, { one }: Random) => {
  const others = lists.WareHouse!.filter(({ code }) => code !== header.WareHouseCode)
  header.AimWareHouseCode = one(others).code
}

/** Goods that arrive from another warehouse lie in the one that takes them in, wherever they have been before. */
export const arriving = (
  from: string,
  more: Partial<Cite> = {},
): Pick<BillKind, 'tables' | 'cites' | 'agree'> => ({
  tables: goods('InOutSubID', 'InQuantity', { lies: 'AimWareHouseCode' }),
  cites: [{ ...cite('MoveOut', from, 'AddInOut'), asks: 'OperationTypeCode', ...more }],
  agree(bill, chances) {
    elsewhere(bill, chances)
    const there = lists.Location!.filter(({ more }) => more.WareHouseCode === bill.header.AimWareHouseCode)
    for (const line of bill.tables.SubTable!) line.LocationCode = there.length ? chances.one(there).code : ''
  },
})

export const sumOf = (lines: Row[], field: string) =>
  Number(lines.reduce((sum, line) => sum + Number(line[field] || 0), 0).toFixed(4))
