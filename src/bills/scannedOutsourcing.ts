import { leftEmpty, required, type Checks, type Field, type FormDefinition } from '../kit'
import { partyCard } from './cards'
import { asAgreed, handled, outsourcingNotes, type Note } from './outsourcing'
import { officePurchaseHeader, purchaseLines, typedCorrection } from './purchase'
import { scannedBill, type ScannedBill } from './scannedBill'

type Asked = Checks<'BusinessTypeID' | 'CompanyID' | 'OperationTypeCode'>

/** How a bill is called and kept. */
export interface Outsourced {
  name: string
  controller: string
  status: string
  billCode: string
  /** What has been agreed with the processor. */
  note: Note
  /** What it asks for between the processor and the nature of the work, where that is more than the business unit. */
  asks?: Asked
}

/** What differs by whose goods are processed. */
interface Differs<Key extends string> extends Pick<ScannedBill<Key>, 'tabs' | 'header' | 'counterparty'> {
  /** The word of the field that tells the processor. */
  processor: 'Bacc' | 'TrustBacc'
  /** By what its list is found. */
  filters: readonly Field[]
  /** Fields that only its details tell. */
  more?: readonly Field[]
  /** Whoever corrects it by typing can note the documents that it cites. */
  noted?: true
}

const documents = ['PurchaseOrder', 'Rewinding', 'BlueInvoice', 'Contract']
const lines = purchaseLines(...documents)

/** A scanned bill about goods that an outside processor gets or brings back. */
export function scannedOutsourcing<Key extends string>({
  note,
  processor,
  asks = { BusinessTypeID: '请填写业务单元位' },
  filters,
  more = [],
  noted,
  ...bill
}: Outsourced & Differs<Key>) {
  const checksWith = (asks: Asked): FormDefinition['checks'] => ({
    DeptCode: required,
    WareHouseCode: required,
    [processor + 'Code']: required,
    ...asks,
    TrustNatureCode: required,
  })
  const pages = scannedBill<Key>({
    ...bill,
    shows: partyCard('委外单位', { name: processor + 'Name' }),
    lines,
    checks: checksWith(asks),
  })

  return {
    list: (details: string) => pages.list({ details, filters }),

    details: (correction: string, typed: string) =>
      pages.details({ correction, typed, more: [...more, ...officePurchaseHeader] }),

    scan: pages.scan,

    refer: (page: string) => pages.refer(outsourcingNotes(note), page, '1'),

    /** It may ask for more than others, and that what has been scanned comes to something. */
    cite: ({ asks: asked = asks, needsQuantity }: { asks?: Asked; needsQuantity?: true } = {}) =>
      pages.cite(
        { 1: `/${note}Create` },
        {
          // Who processes the firm's own goods is told once: another may be chosen than the document names.
          sources: processor === 'Bacc' ? { ...asAgreed, ...leftEmpty('TrustBaccCode') } : asAgreed,
          checks: checksWith(asked),
          needsQuantity,
        },
      ),

    update: () => typedCorrection({ ...bill, noted, calls: handled }, ...documents),
  }
}
