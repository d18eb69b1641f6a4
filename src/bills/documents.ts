import { typed } from '../kit'
import * as by from './filters'

/** Documents that stock bills cite, by whatever controller they are listed; `page` makes a bill of one. */

export const receivingNotes = (page: string) => ({
  title: '选择收料单',
  action: '/ReferRewinding',
  filters: [
    by.dept,
    ...by.date,
    by.material,
    typed('RewindingCode', '收料单号'),
    by.materialSort,
    by.partner,
    by.order,
  ],
  id: 'RewindingMainID',
  number: 'RewindingCode',
  shows: { 日期: 'BillDate', 往来单位: 'BaccName', 部门: 'DeptName', 订单号: 'OrderCode' },
  cites: { page, code: '2' },
})

export const returnNotices = (page: string) => ({
  title: '选择退货通知单',
  action: '/ReferReturnNotify',
  filters: [
    by.dept,
    ...by.date,
    by.material,
    by.materialSort,
    by.supplier,
    typed('ReturnNotifyCode', '退货通知单号'),
    by.order,
  ],
  id: 'ReturnNotifyMainID',
  number: 'ReturnNotifyCode',
  shows: { 日期: 'BillDate', 供应商: 'BaccName', 部门: 'DeptName', 订单号: 'OrderCode' },
  cites: { page, code: '2' },
})
