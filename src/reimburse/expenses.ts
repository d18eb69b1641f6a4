import {
  dated,
  details,
  fromMaster,
  list,
  long,
  looked,
  period,
  refer,
  remark,
  section,
  shown,
  typed,
  type BillAction,
  type DetailsDefinition,
  type Filter,
  type ListDefinition,
  type PairRows,
  type ReferDefinition,
  type RowCard,
} from '../kit'
import { company, decisions, madeBy, unit, unsubmitted } from '../bills/stock'
import { codeOf, isOn } from '../lib/server'

/** Bills by which the firm and its people settle what is spent, lent and paid back. */

// --- filters -----------------------------------------------------------------------------------------

export const days = period('单据日期', { key: 'BillDate' })
/** The company outlasts a reset of the filters. */
export const keptCompany: Filter = { ...company, keeps: true }

/** Found by days and by more, which is sent in this order: the last day comes first. */
export const foundBy = (...filters: Filter[]) => ({
  filters: [...days, ...filters],
  sends: ['BillDateEnd', 'BillDateStart', ...filters.map(({ key }) => key)],
})

/** Loans that have been paid out, and can be accounted for or paid back. */
export const lentLoans: Omit<Cited, 'of' | 'from' | 'cites'> = {
  id: 'LoanHandleMainID',
  number: 'LoanHandleCode',
  ...foundBy(
    typed('LoanApplyCode', '借款申请单号'),
    fromMaster('DutyDept', '借款部门', 'Dept'),
    fromMaster('Project', '项目'),
    fromMaster('ExpenseSort', '费用类别'),
    fromMaster('DutyPerson', '借款人', 'Person'),
    typed('LoanHandleCode', '借款支付单号'),
    unit,
    company,
  ),
  shows: [
    { 借款部门: 'DutyDeptName', 借款人: 'DutyPersonName' },
    { 支付金额: 'HandleMoney', 剩余金额: 'ERemainderMoney' },
    { 项目: 'ProjectName', 费用类别: 'ExpenseSortName' },
    { 借款事由: long('LoanDescribe') },
  ],
}

// --- fields ------------------------------------------------------------------------------------------

export const dept = fromMaster('Dept', '部门')
export const person = fromMaster('Person', '经办人')
export const applicantDept = fromMaster('Dept', '申请部门')
export const applicant = fromMaster('Person', '申请人')
export const project = fromMaster('Project', '项目')
export const sort = fromMaster('ExpenseSort', '费用类别')
/** For whom the money has been spent, or to whom it was lent. */
export const whose = (dept: string, person: string) =>
  [fromMaster('DutyDept', dept, 'Dept'), fromMaster('DutyPerson', person, 'Person')] as const

export const billDate = dated('BillDate', '单据日期', 'never empty')
export const note = remark('Remark', '备注')
/** A business unit brings its company along. */
export const units = [unit, shown('CompanyID', '公司机构', 'CompanyName')] as const
export const inWhichUnit = { BusinessTypeID: '请填写业务单元', CompanyID: '请填写公司机构' }

/** How money goes out or comes in. An account brings its bank along. */
export const payment = section('支付信息')
export const settle = looked('Settle', '结算方式', 'Settle')
export const bank = shown('BankCode', '开户银行', 'BankName')
export const draft = typed('PayDraftNumber', '票据号码')
export const branch = typed('BranchBankName', '开户支行')
export const accountNumber = typed('BankAccountNumber', '银行账号')

// --- pages -------------------------------------------------------------------------------------------

interface Expense {
  name: string
  /** Its actions and keys begin with it: BX_LoanApply_Insert, LoanApplyMainID, LoanApplyCode. */
  word: string
  /** The word of its status. */
  status: string
}

interface Listed extends Pick<ListDefinition, 'tabs' | 'filters' | 'sends' | 'creates'> {
  shows: PairRows
  /** The money that is summed up. */
  total: Record<string, string>
}

interface Cited
  extends Pick<ReferDefinition, 'filters' | 'sends' | 'id' | 'cites'>, Pick<RowCard, 'unfolds'> {
  /** What the documents are called, and the action that lists them. */
  of: string
  from: string
  /** The field of their numbers. */
  number: string
  shows: PairRows
}

interface Detailed extends Pick<DetailsDefinition, 'sections' | 'loadId'> {
  header: PairRows
  /** The action that hands it in. */
  submit?: string
  /** Whether it can still be changed. */
  open?: BillAction['when']
}

const unchecked: BillAction['when'] = ({ CheckerName }) => !codeOf(CheckerName)

export function expenseBill({ name, word, status }: Expense) {
  const controller = '/admin/BX_' + word
  const id = word + 'MainID'
  const number = word + 'Code'
  const badge = status + 'StatusName'

  const page = ({ header, ...more }: Pick<Detailed, 'header' | 'sections' | 'loadId'>) => ({
    title: name + '『详情』',
    id: 'id',
    actionId: id,
    load: controller + '_QueryOne',
    badge,
    header: [{ 单号: number, 单据日期: 'BillDate' }, ...header, ...madeBy],
    ...more,
  })

  return {
    controller,

    list: ({ shows, total, ...more }: Listed) =>
      list({
        title: name + '记录',
        path: controller + '_QueryCondition',
        counts: controller + '_StatusDetail',
        status,
        id,
        row: { title: `{RowNumberID} 单号—{${number}}`, badge, pairs: [{ 单据日期: 'BillDate' }, ...shows] },
        opens: { page: `BX${word}Details`, extras: [status + 'StatusCode'], made: { id } },
        sums: total,
        ...more,
      }),

    /** A bill that its own writer hands in. */
    details: ({ submit = '_submit', open = unsubmitted, ...told }: Detailed) =>
      details({
        ...page(told),
        actions: decisions(controller, `单号{${number}}`, { open, paths: ['_Delete', submit, '_Recall'] }),
        edit: { page: `BX${word}Update`, when: open },
      }),

    /** A bill that the finance staff look over twice. */
    handled: (told: Pick<Detailed, 'header' | 'sections'>) =>
      details({
        ...page(told),
        actions: [
          ...decisions(controller, `申请{${number}}`, {
            submit: '审核',
            verb: '审核',
            open: unchecked,
            paths: ['_Delete', '_submit', '_Recall'],
          }),
          {
            label: '复审',
            path: controller + '_Close',
            when: header => !unchecked(header) && !isOn(header.ClosedownFlag),
            done: '复审完成!',
            then: 'close',
          },
        ],
        edit: { page: `BX${word}Update`, when: unchecked },
      }),

    /** The documents from which such a bill is made; any number of them makes one. */
    refer: ({ of, from, number, shows, unfolds, ...more }: Cited) =>
      refer({
        title: `${of}创建『${name}』`,
        path: controller + from,
        row: {
          title: `{RowNumberID} 单号—{${number}}`,
          pairs: [{ 单据日期: 'BillDate' }, ...shows],
          unfolds,
        },
        many: true,
        ...more,
      }),
  }
}
