import { cite, purchase, stockBill, threeTabs, type BillKind } from './kinds.ts'

/** A document that outsourcing bills cite; it has no pages of its own here. */
const invoice = {
  ...purchase,
  paths: [],
  id: 'InvoiceMainID',
  number: 'InvoiceCode',
  lineId: 'InvoiceSubID',
  status: 'Invoice',
  tabs: threeTabs,
  header: [...purchase.header, 'OriginalInvoice'],
  quantity: 'Quantity',
  samples: 70,
}

export const trustee: Record<string, BillKind> = {
  TrustAccept: { ...invoice, title: '委外验收单', prefix: 'WYS' },
  TrustBack: { ...invoice, title: '委外退货通知单', prefix: 'WTH' },

  NKDelegateDeliver: {
    ...stockBill,
    ...purchase,
    title: '委外收货单',
    paths: ['/NKDelegateDeliver/'],
    status: 'DelegateDeliver',
    prefix: 'WWR',
    header: [...purchase.header, 'TrustSendCode'],
    quantity: 'InQuantity',
    cites: [cite('TrustAccept')],
    samples: 900,
  },
  NKDelegateExit: {
    ...stockBill,
    ...purchase,
    title: '委外退货单',
    paths: ['/NKDelegateExit/'],
    status: 'DelegateExit',
    prefix: 'WWT',
    header: [...purchase.header, 'TrustSendCode'],
    quantity: 'InQuantity',
    cites: [cite('TrustBack')],
  },
}
