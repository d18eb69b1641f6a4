import type { BillKind, Module } from '../../firm.ts'
import { cite } from '../../bills/shapes.ts'
import { trustee } from '../trustee.ts'

export const menu: Module['menu'] = {
  扫码委外: {
    委外发料单: 'KFDelegateOut',
    选择通知单发料: 'KFDelegateOutReferTrustSend',
    扫码委外发料: 'KFDelegateOutBarCreate',
    委外收货单: 'KFDelegateDeliver',
    选择验收单收货: 'KFDelegateDeliverReferTrustAccept',
    扫码委外收货: 'KFDelegateDeliverBarCreate',
    委外退货单: 'KFDelegateExit',
    选择通知单退货: 'KFDelegateExitReferTrustBack',
    扫码委外退货: 'KFDelegateExitBarCreate',
  },
}

/** The other party processes the firm's own goods. */
const scanned = (
  kind: keyof typeof trustee.bills,
  billCode: string,
  prefix: string,
  word: string,
): BillKind => ({
  ...trustee.bills[kind]!,
  prefix,
  billCode,
  operations: billCode,
  header: `${trustee.bills[kind]!.header} TrustBaccCode TrustNatureCode`,
  required: 'DeptCode WareHouseCode BaccCode',
  // Whoever corrects a bill by typing is not asked how the goods are processed; nobody leaves it empty.
  refuses: ({ header }) => header.TrustNatureCode === '' && '请填写委外性质',
  cites: [cite(word)],
  samples: undefined,
})

/** What outside processors get and bring back. */
export const bills: Module['bills'] = {
  BarKFDelegateOut: scanned('NKDelegateOut', 'KFS1', 'BWF', 'TrustSend'),
  BarKFDelegateDeliver: scanned('NKDelegateDeliver', 'KFS3', 'BWR', 'TrustAccept'),
  BarKFDelegateExit: scanned('NKDelegateExit', 'KFS2', 'BWT', 'TrustBack'),
}
