import { ownOutsourcing } from './outsourcing'

/** Goods returned by an outside processor, by hand or from return documents. */
const bill = ownOutsourcing({
  name: '委外退货',
  controller: '/KFDelegateExit',
  status: 'DelegateExit',
  note: 'TrustBack',
})

export const KFDelegateExit = bill.list('KFDelegateExitDetails')
export const KFDelegateExitDetails = bill.details('KFDelegateExitUpdate')
export const KFDelegateExitReferTrustBack = bill.refer('KFDelegateExitCiteCreate')
export const KFDelegateExitCiteCreate = bill.cite()
export const KFDelegateExitCreate = bill.create()
export const KFDelegateExitUpdate = bill.update()
