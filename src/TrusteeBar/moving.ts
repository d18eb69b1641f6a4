/*
 * Provides the parts that scanned bills moving customers' goods within the firm have in common: a
 * wrapper that adds the customer, two kinds of header, checks and list filters. A bill code enters
 * a header through operationOf, which looks up the operation types of that code.
 */
import { leftEmpty, looked, required, type Pairs } from '../kit'
import { company, more } from '../bills/bill'
import * as by from '../bills/filters'
import { citedNumber, project, wareHouse } from '../bills/header'
import { internalHeader, into, outOf, transfer, type workshop } from '../bills/internal'
import { arrivalChecks, asEntrusted } from '../bills/moving'
import { entrusted, operationOf } from './entrusted'

/** Scanned bills that move customers' goods within the firm tell whose these are. */
export const ofCustomer = <Bill extends { name: string; shows: Pairs }>(bill: Bill) => ({
  ...asEntrusted(bill),
  ...entrusted,
  shows: { ...bill.shows, 客户: 'BaccName' },
})
export const whose = { BaccCode: required }

/**
 * The customer stands outside both groups made by more, next to the fields that the server needs
 * to judge scanned codes.
 */
export const productionHeader = (roles: typeof workshop, billCode: string) =>
  internalHeader(roles, wareHouse, operationOf(billCode), ...more(project), by.customer, ...more(citedNumber))
export const entrustedTransferHeader = (billCode: string) =>
  internalHeader(transfer, outOf, operationOf(billCode), into, ...more(citedNumber), by.customer)

/**
 * The spread order counts: where arrivalChecks has a check under the same key, the ones below
 * replace it.
 */
export const transferChecks = {
  ...arrivalChecks,
  OperationTypeCode: required,
  ...whose,
}

/** A bill made of a document has a project of its own. */
export const ownProject = { sources: leftEmpty(project) }

export const productionFilters = (roles: typeof workshop) => [
  ...by.billOf(roles),
  by.customer,
  company,
  looked('ProductLine', '产品线', 'ProductLine'),
  by.wareHouse,
]
export const transferFilters = [...by.bill, by.customer, company, by.outOf]
