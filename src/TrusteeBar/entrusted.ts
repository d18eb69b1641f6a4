import { looked } from '../kit'
import { twoTabs } from '../bills/bill'

/** Scanned bills about customers' goods tell whose these are; the server judges the codes by it. */
export const entrusted = { tabs: twoTabs, counterparty: 'BaccCode' } as const

/** The operation types of a kind of entrusted bill, such as NK11. */
export const operationOf = (billCode: string) =>
  looked('OperationType', '业务类型', 'NKOperationType', billCode)
