/*
 * Builds the scanned pages for entrusted goods that a customer gets or returns. A caller describes
 * its bill once and receives functions for the list, details, scan, refer, cite and update pages.
 * Most of them come from one scanned bill; the update page is a typed correction that shares the
 * basic settings but takes the office header and checks.
 */
import { leftEmpty, picked, remark, required, sentBefore, shown, typed, unsent, type Field } from '../kit'
import { itsCompany, more, unit } from '../bills/bill'
import { partyCard } from '../bills/cards'
import { ofCarrier, officeContact } from '../bills/contacts'
import { traded, type SalesNote } from '../bills/documents'
import * as by from '../bills/filters'
import { citedNumber, heading, notedNumber, project, terms, wareHouse } from '../bills/header'
import { asEntrusted } from '../bills/moving'
import { officeSalesHeader, saleOf, salesChecks, salesLines } from '../bills/sales'
import { scannedBill } from '../bills/scannedBill'
import { correction } from '../bills/stockBill'
import { billingType } from '../bills/tax'
import { entrusted, operationOf } from './entrusted'
import { natureHelp } from './receipts'

interface Sale {
  name: string
  controller: string
  status: string
  /**
   * Goes on to the bill with name, controller and status. NKSellExit sets it to StockInMainID,
   * NKSellOut leaves it out.
   */
  actionId?: string
  billCode: string
  /** The notes that its lines may cite. */
  note: SalesNote
}

const delivery = typed('EntrustDeliveryCode', '受托送货单号')
const carrier = more(
  ...ofCarrier(typed('TrafficNumber', '运单号')),
  picked('TrafficUnit', '承运单位', 'TrafficUnitRef'),
)

/** A scanned bill about entrusted goods that a customer gets or returns. */
export function entrustedScannedSale({ billCode, note, ...bill }: Sale) {
  const type = operationOf(billCode)
  // The header varies in two places. The bill itself cites with citedNumber and includes the
  // carrier; the scan page uses notedNumber and passes no carrier fields. Operation type, nature
  // and carrier are placed among the contact fields, ahead of Email, so their position depends on
  // officeContact.
  const headerWith = (document: Field<'ReferBillCode'>, ...carrier: Field[]) => [
    ...heading,
    picked('Dept', '部门', 'DeptRef'),
    picked('Person', '库管员', 'PersonRef'),
    unit,
    itsCompany,
    ...more(picked('Counterman', '业务员', 'CountermanRef')),
    wareHouse,
    billingType,
    ...more(...terms),
    by.customer,
    ...more(project, document),
    ...sentBefore('Email', [type, natureHelp, ...carrier], officeContact),
    remark('Remark', '备注'),
    ...unsent(...more(shown(delivery.key, delivery.label))),
    ...saleOf(note),
  ]
  // Holds what the scanned bill and the typed correction share. The tabs and counterparty of
  // entrusted stay out, because they concern scanning.
  const sale = {
    ...asEntrusted(bill),
    shows: partyCard(by.customer.label),
    lines: salesLines('SellOrder', note.word, 'Contract'),
  }
  const pages = scannedBill({
    ...sale,
    ...entrusted,
    billCode,
    header: headerWith(citedNumber, ...carrier),
    checks: {
      DeptCode: required,
      WareHouseCode: required,
      BaccCode: required,
      BusinessTypeID: required,
      CompanyID: required,
      EntrustTypeCode: required,
      OperationTypeCode: required,
      BillingTypeCode: required,
    },
  })

  return {
    list: (details: string) =>
      pages.list({
        details,
        filters: [...by.bill, by.customer, by.wareHouse, delivery, ...by.units],
      }),

    details: (correction: string, typed: string) =>
      pages.details({ correction, typed, more: officeSalesHeader }),

    /** Such bills are saved where receipts are; what has been scanned tells them apart. */
    scan: () => pages.scan({ path: '/BarNKStockIn/Insert', header: headerWith(notedNumber) }),

    // The caller's settings are spread last and so replace those of the note. Code 2 is fixed here
    // and has to match the second path in cite, which the caller supplies.
    refer: (page: string, differs?: Partial<Parameters<typeof pages.refer>[0]>) =>
      pages.refer({ ...traded(by.customer, note), ...differs }, page, '2'),

    // Operation type and project start empty on a bill made of a document, and somebody has to
    // fill them in; the type is also among the required fields.
    cite: (action: string) =>
      pages.cite({ 1: '/OrderCreate', 2: action }, { sources: leftEmpty(type, project) }),

    /** Corrects it by typing, as if nothing had been scanned. */
    update: () => correction({ ...sale, header: officeSalesHeader, checks: salesChecks }),
  }
}
