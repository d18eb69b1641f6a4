/*
 * Makes the scanned outsourcing bills by wrapping `byScanning` in `withProcessor`, which swaps the
 * customer for a supplier. The bill's TrustBaccCode is filled from the BaccCode of the cited
 * document.
 */
import type { BillKind, Module } from '../../firm.ts'
import { cite } from '../../bills/shapes.ts'
import { byScanning } from './receipts.ts'

export const menu: Module['menu'] = {
  扫码委外: {
    委外发料单: 'NKDelegateOut',
    选择通知单发料: 'NKDelegateOutReferTrustSend',
    扫码委外发料: 'NKDelegateOutBarCreate',
    委外收货单: 'NKDelegateDeliver',
    选择验收单收货: 'NKDelegateDeliverReferTrustAccept',
    扫码委外收货: 'NKDelegateDeliverBarCreate',
    委外退货单: 'NKDelegateExit',
    选择通知单退货: 'NKDelegateExitReferTrustBack',
    扫码委外退货: 'NKDelegateExitBarCreate',
  },
}

/** The firm that has sent a document of the kind `word` is the processor. */
function withProcessor(scanned: BillKind, word: string): BillKind {
  // These keys must follow the spread: `byScanning` has already set the partners to customers, and
  // the cites of the trustee bill lack `takes`.
  return {
    ...scanned,
    header: `${scanned.header} TrustBaccCode TrustNatureCode`,
    partners: 'Supplier',
    required: 'DeptCode WareHouseCode',
    // An empty processor is refused, but a header without the field passes.
    refuses: ({ header }) => header.TrustBaccCode === '' && '请填写委外单位',
    cites: [{ ...cite(word), takes: { TrustBaccCode: 'BaccCode' } }],
  }
}

/** What outside processors get and bring back. */
export const bills: Module['bills'] = {
  BarNKDelegateOut: withProcessor(byScanning('NKDelegateOut', 'NKS1', 'WMF'), 'TrustSend'),
  BarNKDelegateDeliver: withProcessor(byScanning('NKDelegateDeliver', 'NKS3', 'WMR'), 'TrustAccept'),
  BarNKDelegateExit: withProcessor(byScanning('NKDelegateExit', 'NKS2', 'WMT'), 'TrustBack'),
}
