import { entrustedOutsourcing } from './outsourcing'

/** Goods returned by an outside processor, by hand or from return documents. */
const bill = entrustedOutsourcing({
  name: '委外退货',
  controller: '/NKDelegateExit',
  status: 'DelegateExit',
  note: 'TrustBack',
})

export const NKDelegateExit = bill.list('NKDelegateExitDetails')
export const NKDelegateExitDetails = bill.details('NKDelegateExitUpdate')
export const NKDelegateExitReferTrustBack = bill.refer('NKDelegateExitCiteCreate')
export const NKDelegateExitCiteCreate = bill.cite()
export const NKDelegateExitCreate = bill.create()
export const NKDelegateExitUpdate = bill.update()
