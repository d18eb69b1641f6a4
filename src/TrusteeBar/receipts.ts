/*
 * Supplies the header, filters and checks shared by receipts of entrusted goods and their returns.
 * A bill spreads asReceipt into its settings and calls entrustedHeader with its bill code and its
 * own way of finding nature and customer. For citing pages, leftOpen lists the fields that have to
 * start empty.
 */
import { leftEmpty, looked, picked, remark, required, withNames, type Field } from '../kit'
import { itsCompany, more, unit } from '../bills/bill'
import { partyCard } from '../bills/cards'
import { officeContact } from '../bills/contacts'
import * as by from '../bills/filters'
import { citedNumber, heading, paymentTerm, terms, transferWay, wareHouse } from '../bills/header'
import { billingType } from '../bills/tax'
import { entrusted, operationOf } from './entrusted'

/** Bills about goods that customers entrust to the firm, or get back. */

/** Their pages look for the nature of the business, and for the customer, in different places. */
export const nature = looked('EntrustType', '受托性质', 'EntrustType')
export const natureHelp = looked('EntrustType', '受托性质', 'EntrustType_Help')
export const customer = picked('Bacc', '客户', 'BaccRef')
/**
 * Key and label equal those of customer, so the BaccCode check and the card fit both; they differ
 * in the reference picked from.
 */
export const customerAsSupplier = picked('Bacc', '客户', 'SupplierRef')

interface Header {
  nature: typeof nature
  customer: typeof customer
  billCode: string
}

/**
 * Extra fields land in the more group, between the Counterman and the terms. The contact fields
 * follow last, outside withNames.
 */
export const entrustedHeader = <Key extends string>(
  { nature, customer, billCode }: Header,
  ...also: Field<Key>[]
) => [
  ...withNames(
    ...heading,
    nature,
    unit,
    itsCompany,
    customer,
    operationOf(billCode),
    picked('Dept', '部门', 'DeptRef'),
    picked('Person', '库管员', 'PersonRef'),
    wareHouse,
    ...more(picked('Counterman', '经办人', 'CountermanRef'), ...also, ...terms, billingType, citedNumber),
    remark('Remark', '备注'),
  ),
  ...officeContact,
]

/** What cited documents do not tell. */
export const leftOpen = (...also: Field[]) =>
  leftEmpty(operationOf(''), paymentTerm, transferWay, billingType, ...officeContact, ...also)

export const foundBy = (partner: Field) => [...by.bill, partner, by.wareHouse, ...by.units]

/**
 * These checks belong to the scanned bills that spread this object; the typed corrections of NK11
 * and NK12 are built without it.
 */
export const asReceipt = {
  ...entrusted,
  shows: partyCard(customer.label),
  checks: {
    EntrustTypeCode: required,
    BusinessTypeID: required,
    CompanyID: required,
    BaccCode: required,
    OperationTypeCode: required,
    DeptCode: required,
    WareHouseCode: required,
  },
} as const
