import { namedAs, sold } from '../bills/documents'
import { entrustedSale } from './sales'

/** Entrusted goods that a customer returns, by hand or from return notes. */
const bill = entrustedSale({
  name: '销售退库',
  controller: '/NKSellExit',
  status: 'SellExit',
  actionId: 'StockInMainID',
  note: sold.returns,
})

export const NKSellExit = bill.list('NKSellExitDetails')
export const NKSellExitDetails = bill.details({ update: 'NKSellExitUpdate' })
export const NKSellExitReferSellOut = bill.refer('NKSellExitCiteCreate', {
  action: '/ReferSellOut',
  goods: '/ReferRejectQuerySub',
  // What comes back may be told by its note, or by how it had gone out.
  ...namedAs('Reject', 'InOut'),
})
export const NKSellExitCiteCreate = bill.cite()
export const NKSellExitCreate = bill.create()
export const NKSellExitUpdate = bill.update()
