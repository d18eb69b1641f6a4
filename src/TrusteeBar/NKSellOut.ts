import { typed } from '../kit'
import { sales } from './sales'

/** Entrusted goods issued to a customer. */
const bill = sales({
  name: '销售出库',
  controller: '/BarNKSellOut',
  status: 'SellOut',
  billCode: 'NK31',
  note: 'Delivery',
})

export const NKSellOut = bill.list('NKSellOutDetails')
export const NKSellOutDetails = bill.details({ correction: 'NKSellOutCiteCreate' })
export const NKSellOutBarCreate = bill.scan()
export const NKSellOutReferDelivery = bill.refer(
  {
    title: '选择发货单',
    action: '/ReferDelivery',
    id: 'DeliveryMainID',
    number: 'DeliveryCode',
    shows: { 日期: 'BillDate', 客户: 'BaccName', 部门: 'DeptName', 订单号: 'OrderCode' },
    cites: { page: 'NKSellOutCiteCreate', code: '2' },
  },
  typed('DeliveryCode', '发货单号'),
)
export const NKSellOutCiteCreate = bill.cite('/DeliveryCreate')
export const NKSellOutUpdate = bill.update()
