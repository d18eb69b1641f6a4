/*
 * Sets up the warehouse pages for goods issued to an outside processor, all drawn from one bill.
 * Passing outQuantity makes its lines count in the outgoing quantity; documents picked on the
 * refer page go to the citing page.
 */
import { outQuantity } from '../bills/lines'
import { ownOutsourcing } from './outsourcing'

/** Goods issued to an outside processor, by hand or from sending documents. */
const bill = ownOutsourcing({
  name: '委外发料',
  controller: '/KFDelegateOut',
  status: 'DelegateOut',
  note: 'TrustSend',
  quantity: outQuantity,
})

export const KFDelegateOut = bill.list('KFDelegateOutDetails')
export const KFDelegateOutDetails = bill.details('KFDelegateOutUpdate')
export const KFDelegateOutReferTrustSend = bill.refer('KFDelegateOutCiteCreate')
export const KFDelegateOutCiteCreate = bill.cite()
export const KFDelegateOutCreate = bill.create()
export const KFDelegateOutUpdate = bill.update()
