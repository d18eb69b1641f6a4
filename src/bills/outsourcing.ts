import { byDocument, looked, notTaken, picked, remark, typed, type Field } from '../kit'
import * as by from './filters'
import { cited, company, heading, more, officeContact, project, unit, wareHouse } from './stock'

/** Bills with outside processors: how they are found, and the documents of which they are made. */

const nature = looked('TrustNature', '委外性质', 'TrustNature')

interface Parties {
  partner: typeof by.partner
  company: Field<'CompanyID'>
  /** Who processes the goods, where that is not the partner. */
  processor?: Field<'TrustBaccCode'>
}

/** Who processes the goods, and how; `own` is what a bill tells before that. */
export const processing = <Key extends string>(
  { partner, company, processor = picked('TrustBacc', '委外单位', 'TrustBaccRef') }: Parties,
  ...own: Field<Key>[]
) => [
  ...heading,
  ...own,
  picked('Dept', '部门', 'DeptRef'),
  picked('Person', '库管员', 'PersonRef'),
  ...more(picked('Counterman', '经办人', 'CountermanRef')),
  wareHouse,
  ...more(partner, project, cited),
  ...officeContact,
  remark('Remark', '备注'),
  unit,
  company,
  processor,
  nature,
]

/** What has been agreed tells who is in charge, but neither the nature of the work nor how to reach anybody. */
export const asAgreed = { ...byDocument, ...notTaken(nature, ...officeContact) }

/** `agreed` is the number of what has been agreed. */
export const outsourcingFilters = (
  agreed: Field = typed('TrustSendCode', '委外单号'),
  partner = by.partner,
) => [...by.date, unit, company, by.number, agreed, by.person, by.dept, partner, by.wareHouse]

/** `documents` is the word of what is cited in the controller's actions. */
export const outsourcingDocuments = (title: string, documents: string, page: string) => ({
  title,
  action: '/Refer' + documents,
  filters: [
    ...by.document,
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
