import { entrustedOutsourcing } from './outsourcing'

/** Goods issued to an outside processor, by hand or from sending documents. */
const bill = entrustedOutsourcing({
  name: '委外发料',
  controller: '/NKDelegateOut',
  status: 'DelegateOut',
  note: 'TrustSend',
})

export const NKDelegateOut = bill.list('NKDelegateOutDetails')
export const NKDelegateOutDetails = bill.details('NKDelegateOutUpdate')
export const NKDelegateOutReferTrustSend = bill.refer('NKDelegateOutCiteCreate')
export const NKDelegateOutCiteCreate = bill.cite()
export const NKDelegateOutCreate = bill.create()
export const NKDelegateOutUpdate = bill.update()
