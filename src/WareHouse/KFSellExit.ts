import { flagTexts } from '../kit'
import { partOf, sold } from '../bills/documents'
import { ownSale } from './trade'

/** Goods that a customer returns, by hand or from orders and return notes. */
const bill = ownSale({
  name: '销售退库',
  controller: '/KFSellExit',
  status: 'SellExit',
  actionId: 'StockInMainID',
  note: sold.returns,
  own: 'AddInOut',
  numbers: partOf('Reject', 'Returning'),
  documents: ['AddInOut', 'Reject', 'Returning'],
  raw: 'ReturningRawID',
})

export const KFSellExit = bill.list({ details: 'KFSellExitDetails', creates: 'KFSellExitCreate' })
export const KFSellExitDetails = bill.details('KFSellExitUpdate')

export const KFSellExitReferOrder = bill.refer(sold.orders, 'KFSellExitCiteCreate', 1)
export const KFSellExitReferReject = bill.refer(sold.returns, 'KFSellExitCiteCreate', 2)

export const KFSellExitCiteCreate = bill.takeOver({ 1: '/OrderCreate', 2: '/RejectCreate' })
export const KFSellExitCreate = bill.create()

/** Its correction is saved in a form of its own: cash settlement as a text, and no empty table. */
export const KFSellExitUpdate = bill.update({
  header: bill.header.flatMap(field => (field.key === 'IsCashSettlement' ? flagTexts(field) : [field])),
  body: (header, { SubTable: data = [] }) => ({
    SubTable: JSON.stringify({ ttt: '', data, Maindata: [header] }),
  }),
})
