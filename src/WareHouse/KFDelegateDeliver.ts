import { ownOutsourcing } from './outsourcing'

/** Goods that come back from an outside processor, by hand or from acceptance documents. */
const bill = ownOutsourcing({
  name: '委外收货',
  controller: '/KFDelegateDeliver',
  status: 'DelegateDeliver',
  note: 'TrustAccept',
})

export const KFDelegateDeliver = bill.list('KFDelegateDeliverDetails')
export const KFDelegateDeliverDetails = bill.details('KFDelegateDeliverUpdate')
export const KFDelegateDeliverReferTrustAccept = bill.refer('KFDelegateDeliverCiteCreate')
export const KFDelegateDeliverCiteCreate = bill.cite()
export const KFDelegateDeliverCreate = bill.create()
export const KFDelegateDeliverUpdate = bill.update()
