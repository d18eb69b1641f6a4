/*
 * Describes one kind of outsourcing bill and lets the shared builder make its pages. The note kind
 * TrustAccept is set once there, so refer and cite need no more than page names.
 */
import { entrustedScannedOutsourcing } from './outsourcing'

/** Goods that come back from an outside processor. */
const bill = entrustedScannedOutsourcing({
  name: '委外收货',
  controller: '/BarNKDelegateDeliver',
  status: 'DelegateDeliver',
  billCode: 'NKS3',
  note: 'TrustAccept',
})

export const NKDelegateDeliver = bill.list('NKDelegateDeliverDetails')
/**
 * Both names are positional: the citing page comes first, the update page second.
 */
export const NKDelegateDeliverDetails = bill.details('NKDelegateDeliverCiteCreate', 'NKDelegateDeliverUpdate')
export const NKDelegateDeliverBarCreate = bill.scan()
export const NKDelegateDeliverReferTrustAccept = bill.refer('NKDelegateDeliverCiteCreate')
export const NKDelegateDeliverCiteCreate = bill.cite()
export const NKDelegateDeliverUpdate = bill.update()
