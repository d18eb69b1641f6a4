/*
 * Turns one configuration into the pages that list, show, scan, cite and correct this bill, linked
 * by export name.
 */
import { ownScannedOutsourcing } from './outsourcing'

/** Goods issued to an outside processor. */
const bill = ownScannedOutsourcing({
  name: '委外发料',
  controller: '/BarKFDelegateOut',
  status: 'DelegateOut',
  billCode: 'KFS1',
  note: 'TrustSend',
})

export const KFDelegateOut = bill.list('KFDelegateOutDetails')
export const KFDelegateOutDetails = bill.details('KFDelegateOutCiteCreate', 'KFDelegateOutUpdate')
export const KFDelegateOutBarCreate = bill.scan()
export const KFDelegateOutReferTrustSend = bill.refer('KFDelegateOutCiteCreate')
/**
 * Citing asks for a quantity here, while the scan above passes no such demand.
 */
export const KFDelegateOutCiteCreate = bill.cite({ needsQuantity: true })
export const KFDelegateOutUpdate = bill.update()
