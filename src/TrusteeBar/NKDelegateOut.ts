/*
 * Describes the bill for issued goods and has the shared builder make its pages, from the list
 * through scanning or citing a note to correction. The citing page is given no demands of its own
 * here, only those in the description.
 */
import { required } from '../kit'
import { entrustedScannedOutsourcing } from './outsourcing'

/** Goods issued to an outside processor. */
const bill = entrustedScannedOutsourcing({
  name: '委外发料',
  controller: '/BarNKDelegateOut',
  status: 'DelegateOut',
  billCode: 'NKS1',
  note: 'TrustSend',
  asks: { BusinessTypeID: '请填写业务单元位', OperationTypeCode: required },
})

export const NKDelegateOut = bill.list('NKDelegateOutDetails')
/**
 * The citing page is named first and the update page second.
 */
export const NKDelegateOutDetails = bill.details('NKDelegateOutCiteCreate', 'NKDelegateOutUpdate')
export const NKDelegateOutBarCreate = bill.scan()
export const NKDelegateOutReferTrustSend = bill.refer('NKDelegateOutCiteCreate')
export const NKDelegateOutCiteCreate = bill.cite()
export const NKDelegateOutUpdate = bill.update()
