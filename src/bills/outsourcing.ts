import { about, byDocument, leftEmpty, looked, picked, remark, shown, typed, type Field } from '../kit'
import { company, itsCompany, more, unit } from './bill'
import { officeContact } from './contacts'
import { namedAs, numberOf, partOf } from './documents'
import * as by from './filters'
import { citedNumber, heading, project, wareHouse } from './header'

/** Bills with outside processors: how they are found, and the documents of which they are made. */

/** What is agreed on with a processor before goods go or come, by the word for it in the controllers' actions. */
const notes = { TrustSend: '委外发料', TrustBack: '委外退货', TrustAccept: '委外验收' }
export type Note = keyof typeof notes

/** Whoever deals with processors or customers' goods is no buyer, also where a bill has the shape of a purchase. */
export const handled = { CountermanCode: '经办人' }

/** Of what the work is part. */
export const workOf = (note: Note) => partOf('Contract', 'TrustOrder', note)
/** What it is done for, where nobody chooses that. */
export const itsOperation = more(shown('OperationTypeCode', '业务类型', 'OperationTypeName'))

/** On most bills the partner is who processes the goods. */
export const processorAsPartner = picked('Bacc', '委外单位', 'BaccRef')
export const outsideProcessor = picked('TrustBacc', processorAsPartner.label, 'TrustBaccRef')
const nature = looked('TrustNature', '委外性质', 'TrustNature')

interface Parties {
  partner: typeof by.partner
  /** Who processes the goods, where that is not the partner. */
  processor?: Field<'TrustBaccCode'>
}

/** Who processes the goods, and how; `own` is what a bill tells before that. */
export const processing = <Key extends string>(
  { partner, processor = outsideProcessor }: Parties,
  ...own: Field<Key>[]
) => [
  ...heading,
  ...own,
  picked('Dept', '部门', 'DeptRef'),
  picked('Person', '库管员', 'PersonRef'),
  ...more(picked('Counterman', '经办人', 'CountermanRef')),
  wareHouse,
  ...more(partner, project, citedNumber),
  ...officeContact,
  remark('Remark', '备注'),
  unit,
  itsCompany,
  processor,
  nature,
]

/** What has been agreed tells who is in charge, but neither the nature of the work nor how to reach anybody. */
export const asAgreed = { ...byDocument, ...leftEmpty(nature, ...officeContact) }

/** Whatever the bill is about, most lists know the note as one that sends goods. */
export const outsourcingFilters = (
  partner: Field<'BaccCode'> = processorAsPartner,
  agreed: Note = 'TrustSend',
) => [...by.date, unit, company, by.number, numberOf(agreed), by.person, by.dept, partner, by.wareHouse]

export const outsourcingNotes = (note: Note, called = processorAsPartner.label) => ({
  title: `选择${notes[note]}通知单`,
  action: '/Refer' + note,
  filters: [
    ...by.document,
    typed('InvoiceCode', '单据号'),
    by.materialSort,
    { ...by.supplier, label: called },
    typed('OriginalInvoice', '原始单号'),
  ],
  ...namedAs(note, 'Invoice'),
  shows: {
    单据日期: 'BillDate',
    部门: 'DeptName',
    [called]: about('{TrustBaccName|BaccName}'),
    原始单号: 'OriginalInvoice',
  },
})
