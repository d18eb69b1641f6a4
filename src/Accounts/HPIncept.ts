/*
 * Describes receipts and the two kinds of claims they can settle, and makes their pages from that.
 * Both kinds are built by one function from a name and a word, then handed to confirmed, whose
 * result has a method for each sort of page. The methods for choosing documents take one kind
 * again, so it has to be among those in the bill.
 */
import { about, amount, long } from '../kit'
import { confirmed } from './confirmed'
import { found, type Documents } from './finance'

/** What somebody owes the firm. */
const claims = (
  name: string,
  word: string,
  own: Pick<Documents, 'code' | 'remark'>,
  debtor: string,
): Documents => ({
  name,
  word,
  id: word + 'ID',
  number: word + 'Code',
  money: 'ReceivableMoney',
  filters: found(word + 'Code'),
  shows: {
    [debtor]: about('BaccName'),
    应收金额: amount('ReceivableMoney'),
    应收日期: 'BillDate',
    收款期限: 'ComingDate',
    收款金额: 'EInceptMoney',
    摘要: long('Remark'),
  },
  table: `Incept${word}Table`,
  keys: ['InceptID', word + 'ID', 'InceptMoney'],
  due: { 收款期限: 'ComingDate' },
  ...own,
})
/**
 * The word makes the field names: 'Receivable' gives ReceivableID, ReceivableCode and the table
 * InceptReceivableTable.
 */
const receivables = claims('日常应收', 'Receivable', { code: 1 }, '客户')
/**
 * Here id, number and table begin with or contain Debtors, but the amount still comes from
 * ReceivableMoney, which is fixed for both kinds.
 */
const debts = claims('其它应收', 'Debtors', { code: 2, remark: '摘要' }, '供应商')

/** Money that the firm has received. */
const bill = confirmed({
  way: '收',
  word: 'Incept',
  partner: '客户',
  found: 'Supplier',
  tabs: { 未审核: '01', 已审核: '02', 已复审: '03', 已核销: '04' },
  draft: 'RecDraft',
  documents: [receivables, debts],
  links: ['ReceivableCode', 'DebtorsCode'],
  settled: [{ 复审人: 'CloserName', 复审日期: 'CloseDate' }],
  behind: [{ 日常应收: long('ReceivableCode') }, { 其它应收: long('DebtorsCode') }],
})

export const HPIncept = bill.list()
export const HPInceptDetails = bill.details()

/**
 * The string is the name of an export below, to be renamed together with it. Both kinds lead to
 * that one page, where the code, 1 or 2, tells them apart.
 */
export const HPInceptReferReceivable = bill.refer(receivables, 'HPInceptCiteCreate')
export const HPInceptReferDebtors = bill.refer(debts, 'HPInceptCiteCreate')

export const HPInceptCreate = bill.create()
export const HPInceptCiteCreate = bill.cite()
export const HPInceptUpdate = bill.update()
