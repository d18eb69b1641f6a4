import { carried, picked } from '../kit'
import { processing } from '../bills/outsourcing'
import { scannedOutsourcing, type Outsourced } from '../bills/scannedOutsourcing'
import { itsCompany, threeTabs } from '../bills/stock'

const partner = picked('Bacc', '委外单位', 'BaccRef')

/** The goods are the firm's own: the other party is who processes them. */
export const outsourcing = (told: Outsourced) =>
  scannedOutsourcing({
    ...told,
    tabs: threeTabs,
    header: processing({
      partner,
      company: itsCompany,
      processor: carried('TrustBaccCode')[0],
    }),
    processor: 'Bacc',
    partner,
  })
