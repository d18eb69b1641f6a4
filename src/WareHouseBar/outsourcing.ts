import { carried, unsent } from '../kit'
import { threeTabs } from '../bills/bill'
import { partOf } from '../bills/documents'
import {
  handled,
  itsOperation,
  outsourcingFilters,
  processing,
  processorAsPartner as partner,
  workOf,
} from '../bills/outsourcing'
import { scannedOutsourcing, type Outsourced } from '../bills/scannedOutsourcing'

/** The goods are the firm's own: the other party is who processes them. */
export const ownScannedOutsourcing = (bill: Outsourced) =>
  scannedOutsourcing({
    ...bill,
    tabs: threeTabs,
    header: [
      ...processing({ partner, processor: carried('TrustBaccCode')[0] }),
      ...unsent(...itsOperation, ...workOf(bill.note)),
    ],
    more: partOf('TrustSend'),
    processor: 'Bacc',
    filters: outsourcingFilters(),
    typed: { noted: true, calls: { ...handled, BaccCode: partner.label } },
  })
