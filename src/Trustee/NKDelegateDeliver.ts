import { entrustedOutsourcing } from './outsourcing'

/** Goods that come back from an outside processor, by hand or from acceptance documents. */
const bill = entrustedOutsourcing({
  name: '委外收货',
  controller: '/NKDelegateDeliver',
  status: 'DelegateDeliver',
  note: 'TrustAccept',
})

export const NKDelegateDeliver = bill.list('NKDelegateDeliverDetails')
export const NKDelegateDeliverDetails = bill.details('NKDelegateDeliverUpdate')
export const NKDelegateDeliverReferTrustAccept = bill.refer('NKDelegateDeliverCiteCreate')
export const NKDelegateDeliverCiteCreate = bill.cite()
export const NKDelegateDeliverCreate = bill.create()
export const NKDelegateDeliverUpdate = bill.update()
