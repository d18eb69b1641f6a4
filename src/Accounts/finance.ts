import {
  byToday,
  byUser,
  carried,
  folded,
  form,
  inserts,
  linesOf,
  number,
  typed,
  type Checks,
  type Field,
  type TableDefinition,
} from '../kit'
import { codeOf } from '../lib/server'
import { entryOf } from '../lib/entries'

/** Money that comes in, goes out or is asked for, by hand or from the documents behind it. */
interface Finance<Key extends string> {
  name: string
  controller: string
  header: readonly Field<Key>[]
  checks: Checks<NoInfer<Key>>
  /** The field that holds the bill's id, and that of the money of a line. */
  id: string
  money: [key: string, label: string]
  /** What a bill can be made of, by the code that the choice of documents hands over. */
  documents: Record<string, Documents>
}

/** Documents that still wait for their money. */
interface Documents {
  /** Such as 日常应收. */
  name: string
  /** The action that makes a bill of them. */
  cites: string
  /** Under which name their lines are saved. */
  table: string
  /** The fields that hold a document's id and its number. */
  id: string
  number: string
}

/** The same for every finance bill, in this order. One tap away, so that the lines stand near. */
export const contacts = folded('联系人信息填写')(
  typed('ContactAddress', '送货地址'),
  typed('ContactPerson', '联系人'),
  typed('PostCode', '邮政编码'),
  typed('PostAddress', '邮寄地址'),
  typed('TelephoneCode', '电话'),
  typed('MobileTeleCode', '手机号码'),
  typed('Fax', '传真'),
  typed('Email', 'Email'),
  typed('BranchBankName', '开户支行'),
  typed('BankAccountName', '开户名称'),
  typed('BankAccountNumber', '银行账户'),
)

export function finance<Key extends string>(bill: Finance<Key>) {
  const { name, controller, header, checks, documents } = bill
  const cites = Object.fromEntries(
    Object.entries(documents).map(([code, cited]) => [code, controller + cited.cites]),
  )

  const table = (cited: Documents): TableDefinition => ({
    heading: cited.name + '填写',
    optional: true,
    title: `${cited.name}-{${cited.number}}`,
    pairs: {
      单据日期: 'BillDate',
      业务单元: 'BusinessTypeName',
      部门: 'DeptName',
      经办人: 'PersonName',
      供应商: 'BaccName',
      业务单位: 'BusBaccName',
      摘要: 'RemarkSub',
    },
    fields: [...carried(bill.id, cited.id), number(...bill.money, 2)],
    totals: { 合计: [bill.money[0], 2] },
    fixed: true,
  })

  return {
    /** The header's money and that of the lines are entered apart. */
    cite: () =>
      form<Key>(({ code }) => {
        const cited = entryOf(documents, codeOf(code))
        return {
          title: `${name}『新建』`,
          cites,
          header,
          sources: { ...byToday, ...byUser },
          lines: cited && table(cited),
          checks,
          body: cited && linesOf(cited.table),
          saves: inserts(controller + '/Insert', 'close'),
        }
      }),
  }
}
