import { unsent } from '../kit'
import * as by from '../bills/filters'
import { handled, outsourcingFilters, processing, workOf } from '../bills/outsourcing'
import { asEntrusted } from '../bills/moving'
import { scannedOutsourcing, type Outsourced } from '../bills/scannedOutsourcing'
import { operationOf, twoTabs } from '../bills/stock'

/** The goods are a customer's: who processes them is told apart from that. */
export const outsourcing = (told: Outsourced) =>
  scannedOutsourcing({
    ...asEntrusted(told),
    tabs: twoTabs,
    header: [
      ...processing({ partner: by.partner }, operationOf(told.billCode)),
      ...unsent(...workOf(told.note)),
    ],
    processor: 'TrustBacc',
    filters: outsourcingFilters(by.partner, told.note),
    typed: { calls: handled },
    counterparty: 'BaccCode',
  })
