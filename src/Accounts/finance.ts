import {
  byToday,
  byUser,
  carried,
  constant,
  dated,
  form,
  fromMaster,
  inserts,
  linesOfOneKind,
  linesUnder,
  long,
  looked,
  number,
  oneEmptyLine,
  period,
  picked,
  refer,
  remark,
  shown,
  starred,
  typed,
  under,
  updates,
  type Checks,
  type Field,
  type Filter,
  type PairRows,
  type Pairs,
  type Section,
  type TableDefinition,
} from '../kit'
import { itsCompany, unit } from '../bills/bill'
import { mostlyPartner, ofPartner } from '../bills/contacts'
import { generation, madeByHand } from '../bills/header'
import { branch, officeBill, type OfficeBill } from '../bills/office'
import { codeOf } from '../lib/server'

/** Money that comes in, goes out or is asked for, by hand or from the documents behind it. */
interface Finance extends Omit<OfficeBill, 'called'> {
  /** The field that holds the bill's money. */
  money: readonly [key: string, label: string]
  header: readonly Field[]
  checks: Checks
  /** What a bill can be made of. */
  documents: readonly Documents[]
  /** In which order a stored bill is asked for the kind of its lines, where that is not theirs. */
  asked?: readonly Documents[]
  /** The name under which a stored bill sends that it has no lines. */
  emptyAs?: string
}

/** Documents that still wait for their money. */
export interface Documents {
  /** Such as 日常应收, and the code by which the choice of documents tells their kind. */
  name: string
  code: number
  /** The word of the actions that list them and make a bill of them. */
  word: string
  /** The fields that hold a document's id and its number, and its money where that is handed over, too. */
  id: string
  number: string
  money?: string
  /** How they are found, and what is told of them there; who has written them all tell. */
  filters: Filter[]
  shows: Pairs
  more?: Pairs
  /** Under which name a bill holds their lines, and what it sends of each. */
  table: string
  keys: readonly string[]
  /** The key by which their lines are numbered, where they are. */
  numberedBy?: string
  heading?: string
  /** What a bill tells of them beside the money; with `also` it is told while the bill is being made, too. */
  due: Pairs
  also?: Pairs
  /** A single bill tells of them after its contacts, not before. */
  afterContacts?: true
  /** What a single bill calls the other side and the last words, and what stands between them. */
  partner?: string
  terms?: PairRows
  remark?: string
}

// --- headers -----------------------------------------------------------------------------------------

/** The same for every finance bill, in this order. The account to be paid stands here, too. */
const CONTACTS = '联系人信息填写'
const contacts = under(CONTACTS)(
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
export const related = under('关联信息填写')

/** What only one kind of bills has, by where it stands among what all of them have. */
interface Own {
  id: string
  number: string
  kind: Field[]
  partner: string
  due: Field[]
  /** 收 or 付: what is done with the money. */
  way: string
  money: Field
  link: string
  end: Field[]
}

const fieldsOf = ({ id, number, kind, partner, due, way, money, link, end }: Own): Field[] => [
  dated('BillDate', '申请日期', 'never empty'),
  ...carried(id),
  shown(number, '申请单号'),
  generation,
  itsCompany,
  unit,
  fromMaster('Dept', '部门'),
  fromMaster('Person', '经办人'),
  ...kind,
  ...related(fromMaster('Project', '项目名称')),
  ...carried('ProjectName'),
  fromMaster('Bacc', partner, 'Customer'),
  ...related(
    ...mostlyPartner(picked('BusBacc', '业务单位', 'BaccRef'), picked('TaxBacc', '开票单位', 'BaccRef')),
  ),
  ...ofPartner(...contacts),
  ...due,
  ...starred(fromMaster('ExpenseSort', '费用类别')),
  ...related(
    looked('Settle', '结算方式', 'Settle'),
    shown('BankCode', `${way}款银行`, 'BankName'),
    looked('TradingAccount', `${way}款账户`, 'TradingAccount'),
  ),
  money,
  ...carried(link),
  remark('Remark', '备注'),
  ...end,
]
export const financeHeader = (own: Own) => fieldsOf(own).map(field => ({ group: '基本信息填写', ...field }))

/** The bank of a bill that is made by hand is not told. */
const byHandOnly = (field: Field) => (field.key === 'BankCode' ? constant('BankCode', '') : field)

// --- the documents behind a bill ---------------------------------------------------------------------

export const partner = fromMaster('Bacc', '供应商', 'Customer')
export const found = (number: string, label = '单据号', days = '单据日期'): Filter[] => [
  ...period(days),
  partner,
  typed(number, label),
]

const titleOf = ({ name, number }: Documents) => `${name}-{${number}}`
const whose = (also: PairRows, partner = '供应商'): PairRows => [
  { 单据日期: 'BillDate', 业务单元: 'BusinessTypeName' },
  { 部门: 'DeptName', 经办人: 'PersonName' },
  ...also,
  { [partner]: long('BaccName') },
  { 业务单位: long('BusBaccName') },
]

// --- pages -------------------------------------------------------------------------------------------

/** Attached files are told, not opened. */
export const files = (table: string): Section => ({
  title: '附件',
  table,
  line: { number: 'FileCode', title: 'FileDescription', pairs: { 附件: 'FullFillName' } },
})

const contactsTold: Section = {
  title: '联系信息',
  pairs: [
    { 联系人: 'ContactPerson', 手机号: 'MobileTeleCode' },
    { 传真: 'Fax', 电话: 'TelephoneCode' },
    { 邮政编码: 'PostCode', Email: 'Email' },
    { 送货地址: long('ContactAddress') },
    { 邮政地址: long('PostAddress') },
    { 银行账户: long('BankAccountNumber') },
    { 开户名称: long('BankAccountName') },
    { 开户支行: long('BranchBankName') },
  ],
}

interface FinanceDetails {
  header: PairRows
  related: PairRows
  sections?: Section[]
  update: string
}

export function finance({ header, checks, documents, money, asked, emptyAs = 'data', ...bill }: Finance) {
  const { name, controller } = bill
  const pages = officeBill({ called: '申请', ...bill })

  /** The lines of a bill, which is as good as the documents behind it: none comes, and none goes. */
  const table = (cited: Documents): TableDefinition => {
    const { name, keys, numberedBy, heading = name + '填写', due, also } = cited
    const filled: Record<string, Field> = {
      [money[0]]: { ...number(...money, 2), starred: true },
      RemarkSub: remark('RemarkSub', '备注'),
    }
    return {
      heading,
      fixed: true,
      title: titleOf(cited),
      pairs: [
        ...whose(also ? [{ ...due, ...also }] : []),
        ...(keys.includes('RemarkSub') ? [] : [{ 摘要: long('RemarkSub') }]),
      ],
      fields: keys.map(key => filled[key] ?? carried(key)[0]),
      place: numberedBy,
      numberedBy,
      totals: { 合计: [money[0], 2] },
      makesUp: { [money[0]]: money[0] },
      names: { BaccName: 'BaccName' },
    }
  }

  const sectionOf = (cited: Documents): Section => {
    const { name, table, numberedBy, due, also, partner, terms = [], remark = '备注' } = cited
    return {
      title: name,
      table,
      line: {
        number: numberedBy,
        title: titleOf(cited),
        pairs: [
          ...whose([{ [money[1]]: money[0], ...due }, ...(also ? [also] : [])], partner),
          ...terms,
          { [remark]: long('RemarkSub') },
        ],
      },
    }
  }

  return {
    list: (list: Omit<Parameters<typeof pages.list>[0], 'brief'>) => pages.list({ brief: true, ...list }),

    details: ({ related, sections = [], ...details }: FinanceDetails) =>
      pages.details({
        sections: [
          { title: '关联信息', pairs: related },
          ...documents.filter(({ afterContacts }) => !afterContacts).map(sectionOf),
          contactsTold,
          ...documents.filter(({ afterContacts }) => afterContacts).map(sectionOf),
          ...sections,
        ],
        ...details,
      }),

    /** The documents of one kind, from which bills are made on the page `cites`. */
    refer: ({ name: kind, code, word, id, money, filters, shows, more, number }: Documents, page: string) =>
      refer({
        title: `${kind}创建『${name}』`,
        path: `${controller}/Refer${word}`,
        filters,
        id,
        row: {
          title: `{RowNumberID} ${kind}-{${number}}`,
          pairs: shows,
          more: {
            ...more,
            经办人: 'PersonName',
            部门: 'DeptName',
            ...branch,
          },
        },
        many: true,
        gives: money && `{${id}},{${money}}`,
        makes: { page, code },
      }),

    create: () =>
      form({
        title: `${name}『新建』`,
        header: header.map(byHandOnly),
        sources: { ...byToday, ...byUser, ...madeByHand },
        checks,
        body: oneEmptyLine,
        saves: inserts(controller + '/Insert', 'again'),
      }),

    cite: () =>
      form(extras => {
        const cited = documents.find(({ code }) => String(code) === codeOf(extras.code))
        return {
          title: `${name}『新建』`,
          cites: cited ? `${controller}/${cited.word}Create` : {},
          header,
          last: CONTACTS,
          sources: { ...byToday, ...byUser },
          lines: cited && table(cited),
          checks,
          body: cited && linesUnder(cited.table),
          saves: inserts(controller + '/Insert', 'close'),
        }
      }),

    update: () =>
      form({
        title: `${name}『修改』`,
        corrects: controller + '/getOne',
        header,
        last: CONTACTS,
        sources: byToday,
        lines: (asked ?? documents).map(cited => ({ ...table(cited), table: cited.table })),
        oneKind: true,
        checks,
        body: linesOfOneKind(emptyAs),
        saves: updates(controller + '/Update'),
      }),
  }
}
