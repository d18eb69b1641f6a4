/*
 * Makes a family of linked pages from one configuration, whose note also settles what can be
 * referred to. A chosen document leads to the cite page, which details names as its correction
 * too.
 */
import { ownScannedOutsourcing } from './outsourcing'

/** Goods returned by an outside processor. */
const bill = ownScannedOutsourcing({
  name: '委外退货',
  controller: '/BarKFDelegateExit',
  status: 'DelegateExit',
  billCode: 'KFS2',
  note: 'TrustBack',
})

export const KFDelegateExit = bill.list('KFDelegateExitDetails')
export const KFDelegateExitDetails = bill.details('KFDelegateExitCiteCreate', 'KFDelegateExitUpdate')
export const KFDelegateExitBarCreate = bill.scan()
export const KFDelegateExitReferTrustBack = bill.refer('KFDelegateExitCiteCreate')
export const KFDelegateExitCiteCreate = bill.cite()
export const KFDelegateExitUpdate = bill.update()
