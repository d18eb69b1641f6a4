/*
 * Derives the list, details, scan, refer, cite and update pages from one shared configuration. The
 * strings passed between them are names of exports below, so renaming a page means changing these
 * strings as well.
 */
import { ownScannedOutsourcing } from './outsourcing'

/** Goods that come back from an outside processor. */
const bill = ownScannedOutsourcing({
  name: '委外收货',
  controller: '/BarKFDelegateDeliver',
  status: 'DelegateDeliver',
  billCode: 'KFS3',
  note: 'TrustAccept',
})

export const KFDelegateDeliver = bill.list('KFDelegateDeliverDetails')
export const KFDelegateDeliverDetails = bill.details('KFDelegateDeliverCiteCreate', 'KFDelegateDeliverUpdate')
export const KFDelegateDeliverBarCreate = bill.scan()
export const KFDelegateDeliverReferTrustAccept = bill.refer('KFDelegateDeliverCiteCreate')
export const KFDelegateDeliverCiteCreate = bill.cite()
export const KFDelegateDeliverUpdate = bill.update()
