/*
 * Declares the pages for goods coming back from customers, made from open returns. Forms and list
 * come from `arrival`, which gets the wording and the paths once.
 */
import { openBills } from './open'
import { arrival } from './returns'

/** Goods that a customer has sent back, on their way to the firm. */
const bill = arrival({
  name: '销售退回',
  controller: '/XSReturning',
  word: 'Returning',
  number: '退回单号',
  cites: '/RejectCreate',
  document: 'FeedHandle',
  noted: '反馈单号',
})

export const XSReturning = bill.list({
  tabs: { 待提交: '01', 待卸货: '02', 已完成: '03', 已关闭: '04' },
  details: 'XSReturningDetails',
})
export const XSReturningDetails = bill.details({
  header: [{ 退货单号: 'RejectCode', 反馈单号: 'FeedHandleCode' }],
  update: 'XSReturningUpdate',
})

/**
 * There is just one kind of source bill, so `makes` needs no code to tell them apart.
 */
export const XSReturningReferReject = openBills({
  title: '销售退货创建『销售退回』',
  path: '/XSReturning/ReferReject',
  word: 'Reject',
  number: '退货单号',
  makes: { page: 'XSReturningCiteCreate' },
})

export const XSReturningCiteCreate = bill.cite()
export const XSReturningUpdate = bill.update()
