/*
 * Describes payments and the three kinds of documents they can settle: payables, other debts and
 * approved requests for payment. One function fills in what the kinds have in common, and what a
 * kind passes itself is spread last and so wins. The kinds then go into confirmed, whose result
 * makes the list, the details, a page for choosing each kind, and the forms.
 */
import { about, amount, long } from '../kit'
import { confirmed } from './confirmed'
import { found, type Documents } from './finance'

/** What the firm owes, or has been asked to pay. */
const debts = (
  name: string,
  word: string,
  own: Pick<Documents, 'code' | 'id' | 'money' | 'table'> & Partial<Documents>,
): Documents => ({
  name,
  word,
  number: word + 'Code',
  filters: found(word + 'Code'),
  shows: {
    供应商: about('BaccName'),
    应付金额: amount('PayablesMoney'),
    应付日期: 'BillDate',
    付款期限: 'PayingDate',
    付款金额: 'EPaymentMoney',
    摘要: long('Remark'),
  },
  keys: ['PaymentID', own.id, 'PaymentMoney'],
  due: { 付款期限: 'PayingDate' },
  ...own,
})
/**
 * The number and its filter come from the word, here PayablesCode, and the keys from the id:
 * PaymentID, PayablesID, PaymentMoney.
 */
const payables = debts('日常应付', 'Payables', {
  code: 1,
  id: 'PayablesID',
  money: 'PayablesMoney',
  table: 'PaymentPayablesTable',
})
/**
 * The amount is read from PayablesMoney here as well, although the number and id have names of
 * their own.
 */
const others = debts('其它应付', 'Creditors', {
  code: 2,
  id: 'CreditorsID',
  money: 'PayablesMoney',
  table: 'PaymentCreditorsTable',
  remark: '摘要',
})
/**
 * Number, filters and shows replace the common ones whole, as the spread does not merge them: a
 * row added to the common shows will not appear here. Without its own number this kind would look
 * for PayingApplyCode instead of ApplyCode. The due date stays the common one.
 */
const applications = debts('付款申请', 'PayingApply', {
  code: 3,
  id: 'ApplyMainID',
  number: 'ApplyCode',
  money: 'MayReferMoney',
  filters: found('ApplyCode'),
  shows: {
    供应商: about('BaccName'),
    申请金额: amount('ApplyMoney'),
    应付日期: 'BillDate',
    付款期限: 'PayingDate',
    已付金额: 'EPayingMoney',
    摘要: long('Remark'),
  },
  more: { 业务单位: 'BusBaccName' },
  table: 'PaymentApplyTable',
  heading: '付款申请内填写',
  also: { 费用类别: 'ExpenseSortName' },
  afterContacts: true,
  remark: '摘要',
})

/** Money that the firm has paid. */
const bill = confirmed({
  way: '付',
  word: 'Payment',
  partner: '供应商',
  found: 'Customer',
  tabs: { 未审核: '01', 已审核: '02', 已执行: '03', 已关闭: '04' },
  draft: 'PayDraft',
  documents: [payables, others, applications],
  links: ['PayablesCode', 'CreditorsCode'],
  behind: [
    { 付款申请: long('ApplyCode') },
    { 日常应付: long('PayablesCode') },
    { 其它应付: long('CreditorsCode') },
  ],
})

export const HPPayment = bill.list()
export const HPPaymentDetails = bill.details()

/**
 * The three pages for choosing lead to one form, named by its export, and the codes 1, 2 and 3
 * keep the kinds apart.
 */
export const HPPaymentReferPayables = bill.refer(payables, 'HPPaymentCiteCreate')
export const HPPaymentReferCreditors = bill.refer(others, 'HPPaymentCiteCreate')
export const HPPaymentReferPayingApply = bill.refer(applications, 'HPPaymentCiteCreate')

export const HPPaymentCreate = bill.create()
export const HPPaymentCiteCreate = bill.cite()
export const HPPaymentUpdate = bill.update()
