import { long } from '../kit'
import { confirmed, waitingFor } from './confirmed'

/** What somebody owes the firm. */
const claim = waitingFor('收', 'Incept', 'ReceivableMoney', 'ComingDate')
const receivables = claim('客户', '日常应收', 'Receivable', { code: 1 })
const debts = claim('供应商', '其它应收', 'Debtors', { code: 2, remark: '摘要' })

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

export const HPInceptReferReceivable = bill.refer(receivables, 'HPInceptCiteCreate')
export const HPInceptReferDebtors = bill.refer(debts, 'HPInceptCiteCreate')

export const HPInceptCreate = bill.create()
export const HPInceptCiteCreate = bill.cite()
export const HPInceptUpdate = bill.update()
