import { typed } from '../kit'
import * as by from './filters'
import { company, unit } from './stock'

/** Bills with outside processors: how they are found, and the documents of which they are made. */

export const outsourcingFilters = [
  ...by.date,
  unit,
  company,
  by.number,
  typed('TrustSendCode', '委外单号'),
  by.person,
  by.dept,
  by.partner,
  by.wareHouse,
]

/** `documents` is the word of what is cited in the controller's actions. */
export const outsourcingDocuments = (title: string, documents: string, page: string) => ({
  title,
  action: '/Refer' + documents,
  filters: [
    by.dept,
    ...by.date,
    by.material,
    typed('InvoiceCode', '单据号'),
    by.materialSort,
    by.supplier,
    typed('OriginalInvoice', '原始单号'),
  ],
  id: 'InvoiceMainID',
  number: 'InvoiceCode',
  shows: { 日期: 'BillDate', 部门: 'DeptName', 供应商: 'BaccName', 原始单号: 'OriginalInvoice' },
  cites: { page, code: '1' },
})
