/*
 * Makes the pages for unloading returned goods from one arrival bill, so list, details and both
 * forms share its keys. The way to a new bill runs from XSUnloadingReferReturning to
 * XSUnloadingCiteCreate, whose form cites /XSUnloading/ReturningCreate.
 */
import { byUser } from '../kit'
import { openBills } from './open'
import { arrival } from './returns'

/** Goods that have come back and are being unloaded. */
const bill = arrival({
  name: '退货卸货',
  controller: '/XSUnloading',
  word: 'Unloading',
  number: '卸货单号',
  cites: '/ReturningCreate',
  document: 'Returning',
  noted: '退回单号',
  found: ['InspectResultCode'],
  tells: { 检验结果: '{InspectResultName|InspectResultCode}' },
  sources: byUser,
})

export const XSUnloading = bill.list({
  tabs: { 待提交: '01', 待入库: '02', 已完成: '03', 已关闭: '04' },
  details: 'XSUnloadingDetails',
})
export const XSUnloadingDetails = bill.details({
  header: [{ 退货单号: 'RejectCode', 退回单号: 'ReturningCode' }],
  update: 'XSUnloadingUpdate',
})

/**
 * The word makes the id ReturningMainID; as it is not Order, openBills adds a filter by OrderCode.
 */
export const XSUnloadingReferReturning = openBills({
  title: '销售退回创建『退货卸货』',
  path: '/XSUnloading/ReferReturning',
  word: 'Returning',
  number: '退回单号',
  makes: { page: 'XSUnloadingCiteCreate' },
})

export const XSUnloadingCiteCreate = bill.cite()
export const XSUnloadingUpdate = bill.update()
