/*
 * Describes the bill for returned goods and has the shared builder make its pages. What must be
 * filled in is stated twice, once for the bill and once for its citing page.
 */
import { required } from '../kit'
import { entrustedScannedOutsourcing } from './outsourcing'

/**
 * Shared by both sets of demands, so that the operation type stays required in each.
 */
const operation = { OperationTypeCode: required }

/** Goods returned by an outside processor. */
const bill = entrustedScannedOutsourcing({
  name: '委外退货',
  controller: '/BarNKDelegateExit',
  status: 'DelegateExit',
  billCode: 'NKS2',
  note: 'TrustBack',
  asks: { BusinessTypeID: '请填写业务单元位', ...operation },
})

export const NKDelegateExit = bill.list('NKDelegateExitDetails')
export const NKDelegateExitDetails = bill.details('NKDelegateExitCiteCreate', 'NKDelegateExitUpdate')
export const NKDelegateExitBarCreate = bill.scan()
export const NKDelegateExitReferTrustBack = bill.refer('NKDelegateExitCiteCreate')
/**
 * Beyond what the bill asks for, citing a note also demands the company.
 */
export const NKDelegateExitCiteCreate = bill.cite({
  asks: { BusinessTypeID: required, CompanyID: required, ...operation },
})
export const NKDelegateExitUpdate = bill.update()
