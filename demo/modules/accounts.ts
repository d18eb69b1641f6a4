import type { BillKind, Cite, Table } from '../bills/kinds.ts'
import { contact, office, threeStates } from '../bills/shapes.ts'
import type { Module } from './index.ts'

const partners = 'BaccCode BusBaccCode TaxBaccCode'
const bank = 'BankCode BankAccountName BankAccountNumber BranchBankName TradingAccountCode SettleCode'

/** Money that somebody owes the firm. */
const claim = (title: string, prefix: string, word: string): BillKind => ({
  title,
  prefix,
  id: word + 'ID',
  number: word + 'Code',
  status: word,
  states: threeStates,
  partners: 'Customer',
  header: `${office} ${contact} ${partners} ${bank} ExpenseSortCode InceptTypeCode ContractCode ComingDate
    ReceivableMoney EInceptMoney IsSettleReconcilia`,
})

const received = (word: string): Table => ({
  id: word + 'ID',
  fields: `${word}Code BillDate DeptCode PersonCode BusinessTypeID BaccCode BusBaccCode InceptMoney RemarkSub`,
})

/** Each ticked claim becomes a line, with what is still to come of it. */
const citing = (word: string): Cite => ({
  refer: 'Refer' + word,
  create: word + 'Create',
  from: word,
  hands: `${word}ID ReceivableMoney`,
  origin: { id: word + 'ID' },
  into: `Incept${word}Table`,
  takes: { InceptMoney: 'ReceivableMoney' },
  lineTakes: { InceptMoney: 'ReceivableMoney', RemarkSub: 'Remark' },
})

/** Money that comes in and goes out. */
export const accounts: Module = {
  id: '0606',
  name: '收付管理',
  folder: 'Accounts',
  menu: {},
  bills: {
    Receivable: claim('日常应收单', 'YSD', 'Receivable'),
    Debtors: claim('其它应收单', 'QYS', 'Debtors'),
    HPIncept: {
      title: '收款确认单',
      prefix: 'SKQR',
      id: 'InceptID',
      number: 'InceptCode',
      status: 'Bill',
      states: { '01': '未审核', '02': '已审核', '03': '已复审', '04': '已核销' },
      partners: 'Customer',
      header: `${office} ${contact} ${partners} ${bank} ExpenseSortCode InceptTypeCode ContractCode ReceivableCode DebtorsCode
        RecDraftNumber
        InceptMoney IsSettleReconcilia`,
      required: `DeptCode PersonCode BusinessTypeID InceptTypeCode ExpenseSortCode ${partners} InceptMoney`,
      tables: {
        InceptReceivableTable: received('Receivable'),
        InceptDebtorsTable: received('Debtors'),
      },
      cites: [citing('Receivable'), citing('Debtors')],
    },
  },
}
