import { typed } from '../kit'
import * as by from '../bills/filters'
import { processing } from '../bills/outsourcing'
import { scannedOutsourcing, type Outsourced } from '../bills/scannedOutsourcing'
import { company, operationOf, twoTabs } from '../bills/stock'

/** The goods are a customer's: who processes them is told apart from that. */
export const outsourcing = (told: Outsourced) =>
  scannedOutsourcing({
    ...told,
    tabs: twoTabs,
    header: processing({ partner: by.partner, company }, operationOf(told.billCode)),
    processor: 'TrustBacc',
    agreed: typed(told.word + 'Code', told.document + '号'),
    counterparty: 'BaccCode',
  })
