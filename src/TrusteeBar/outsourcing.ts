import { unsent } from '../kit'
import * as by from '../bills/filters'
import { asEntrusted } from '../bills/moving'
import { outsourcingFilters, processing, workOf } from '../bills/outsourcing'
import { scannedOutsourcing, type Outsourced } from '../bills/scannedOutsourcing'
import { entrusted, operationOf } from './entrusted'

/** The goods are a customer's: who processes them is told apart from that. */
export const entrustedScannedOutsourcing = (bill: Outsourced) =>
  scannedOutsourcing({
    ...asEntrusted(bill),
    ...entrusted,
    header: [
      // The server judges the codes by whose goods they are: that is not folded away.
      ...processing({ partner: by.partner }, operationOf(bill.billCode)).map(field =>
        field.key === by.partner.key ? by.partner : field,
      ),
      ...unsent(...workOf(bill.note)),
    ],
    processor: 'TrustBacc',
    filters: outsourcingFilters(by.partner, bill.note),
  })
