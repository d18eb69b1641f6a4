import { belongingTo, carried, unsent } from '../kit'
import { threeTabs } from '../bills/bill'
import { partOf } from '../bills/documents'
import {
  itsOperation,
  outsourcingFilters,
  processing,
  processorAsPartner as partner,
  workOf,
} from '../bills/outsourcing'
import { scannedOutsourcing, type Outsourced } from '../bills/scannedOutsourcing'

/** A stored bill may name the firm twice. */
const [processor] = belongingTo(partner)(...carried('TrustBaccCode'))

/** The goods are the firm's own: the other party is who processes them. */
export const ownScannedOutsourcing = (bill: Outsourced) =>
  scannedOutsourcing({
    ...bill,
    tabs: threeTabs,
    header: [...processing({ partner, processor }), ...unsent(...itsOperation, ...workOf(bill.note))],
    more: partOf('TrustSend'),
    processor: 'Bacc',
    filters: outsourcingFilters(),
    noted: true,
  })
