import {
  about,
  amount,
  belongingTo,
  byToday,
  byUser,
  dated,
  details,
  fromMaster,
  inserts,
  list,
  long,
  looked,
  period,
  refer,
  remark,
  required,
  shown,
  typed,
  under,
  updates,
  type BillAction,
  type DetailsDefinition,
  type Field,
  type Filter,
  type ListDefinition,
  type PairRows,
  type Pairs,
  type ReferDefinition,
  type RowCard,
  type Save,
} from '../kit'
import { company, itsCompany, madeBy, unit } from '../bills/bill'
import { decisions, forGood, unsubmitted } from '../bills/decisions'
import { whoSpent } from '../bills/expenses'
import { codeOf, isOn } from '../lib/server'

/** Bills by which the firm and its people settle what is spent, lent and paid back. */

// --- fields ------------------------------------------------------------------------------------------

export const dept = fromMaster('Dept', '部门')
export const person = fromMaster('Person', '经办人')
export const applicantDept = fromMaster('Dept', '申请部门')
export const applicant = fromMaster('Person', '申请人')
export const project = fromMaster('Project', '项目')
export const sort = fromMaster('ExpenseSort', '费用类别')
/** For whom money has been spent, or to whom it was lent: his department and he himself, and how a bill tells them. */
const party = (whose: Pairs) => {
  const [dept = '', person = ''] = Object.keys(whose)
  return [fromMaster('DutyDept', dept, 'Dept'), fromMaster('DutyPerson', person, 'Person'), whose] as const
}
export const spender = party(whoSpent)
export const borrower = party({ 借款部门: 'DutyDeptName', 借款人: about('DutyPersonName') })

export const billDate = dated('BillDate', '单据日期', 'never empty')
export const note = remark('Remark', '备注')
/** A business unit brings its company along. */
export const units = [unit, itsCompany] as const
/** What is said once a loan has been written down. */
export const done = ['新增完成!', '修改完成!'] as const
export const whoHandles = { DeptCode: required, PersonCode: required }
export const inWhichUnit = { BusinessTypeID: required, CompanyID: required }

/** How money goes out or comes in. An account brings its bank along. */
export const payment = under('支付信息')
export const settle = looked('Settle', '结算方式', 'Settle')
export const bank = shown('BankCode', '付款银行', 'BankName')
export const draft = typed('PayDraftNumber', '票据号码')
/** To whom a claim is paid, whoever bears it: he comes with the claim. Once that is stored, he is only told. */
export const payee = shown('DutyPayerCode', '收款人', 'DutyPayerName')
export const samePayee: Field = { ...payee, unsent: true }
/** Where his money goes. */
export const accountOf = (payee: Field) =>
  belongingTo(payee)(typed('BranchBankName', '开户支行'), typed('BankAccountNumber', '银行账号'))

// --- filters -----------------------------------------------------------------------------------------

export const days = period('单据日期', { key: 'BillDate' })
/** The company outlasts a reset of the filters. */
export const keptCompany: Filter = { ...company, keeps: true }

/** Found by days and by more, which is sent in this order: the last day comes first. */
export const foundBy = (...filters: Filter[]): Pick<ListDefinition, 'filters' | 'sends'> => ({
  filters: [...days, ...filters],
  sends: ['BillDateEnd', 'BillDateStart', ...filters.map(({ key }) => key)],
})

/** Loans that have been paid out, and can be accounted for or paid back. */
export const lentLoans: Omit<Cited, 'of' | 'from' | 'makes'> = {
  id: 'LoanHandleMainID',
  number: ['LoanHandleCode', '借款支付单号'],
  ...foundBy(
    typed('LoanApplyCode', '借款申请单号'),
    borrower[0],
    project,
    sort,
    borrower[1],
    typed('LoanHandleCode', '借款支付单号'),
    unit,
    company,
  ),
  shows: [
    borrower[2],
    { 剩余金额: amount('ERemainderMoney'), 支付金额: 'HandleMoney' },
    { 借款事由: long('LoanDescribe') },
  ],
  more: { 借款申请单号: 'LoanApplyCode', 项目: 'ProjectName', 费用类别: 'ExpenseSortName' },
}

// --- pages -------------------------------------------------------------------------------------------

interface Expense {
  name: string
  /** Its actions and keys begin with it: BX_LoanApply_Insert, LoanApplyMainID, LoanApplyCode. */
  word: string
  /** What its number is called. */
  numbered: string
  /** The word of its status. */
  status: string
  /** What is said once it has been made, or corrected. */
  done?: readonly [made: string, corrected: string]
}

interface Listed extends Pick<ListDefinition, 'tabs' | 'filters' | 'sends' | 'creates' | 'opens'> {
  shows: PairRows
  /** The money that is summed up. */
  total: Record<string, string>
}

interface Cited
  extends Pick<ReferDefinition, 'filters' | 'sends' | 'id' | 'makes'>, Pick<RowCard, 'more' | 'unfolds'> {
  /** What the documents are called, and the action that lists them. */
  of: string
  from: string
  /** The field of their numbers, and what these are called. */
  number: readonly [field: string, label: string]
  shows: PairRows
}

interface Detailed extends Pick<DetailsDefinition, 'sections' | 'loadId'> {
  /** Who has written it, where that is not somebody of the finance staff. */
  by?: Pairs
  header: PairRows
  /** The action that hands it in. */
  submit?: string
  /** Whether it can still be changed. */
  open?: BillAction['when']
}

export const unchecked: BillAction['when'] = ({ CheckerName }) => !codeOf(CheckerName)
/** The second review closes a bill: nothing is left to be done with it. */
const checkedOnce: BillAction['when'] = header => !unchecked(header) && !isOn(header.ClosedownFlag)

export function expenseBill({ name, word, numbered, status, done = ['创建成功!', '修改成功!'] }: Expense) {
  const controller = '/admin/BX_' + word
  const id = word + 'MainID'
  const number = word + 'Code'
  const badge = status + 'StatusName'

  const page = (
    { by = { 部门: 'DeptName', 经办人: 'PersonName' }, header, ...more }: Omit<Detailed, 'submit' | 'open'>,
    makers: PairRows = [...madeBy],
  ) => ({
    title: name + '『详情』',
    id: 'id',
    actionId: id,
    load: controller + '_QueryOne',
    header: [
      { [numbered]: number, 单据日期: 'BillDate' },
      by,
      { 公司机构: 'CompanyName', 业务单元: 'BusinessTypeName' },
      ...header,
      { 备注: long('Remark') },
      ...makers,
    ],
    ...more,
  })

  return {
    controller,

    /** What every page does that makes such a bill, of the documents that the action `of` takes, or by hand. */
    makes: (of?: string) => ({
      title: name + '『新建』',
      cites: of && controller + of,
      sources: { ...byToday, ...byUser },
      saves: { ...inserts(controller + '_Insert', 'close'), done: done[0] } satisfies Save,
    }),
    corrects: {
      title: name + '『修改』',
      corrects: controller + '_QueryOne',
      sources: byToday,
      saves: { ...updates(controller + '_Update'), done: done[1] } satisfies Save,
    },

    list: ({ shows, total, ...more }: Listed) =>
      list({
        title: name + '记录',
        path: controller + '_QueryCondition',
        counts: controller + '_StatusDetail',
        status,
        id,
        row: {
          title: `{RowNumberID} ${numbered}—{${number}}`,
          badge,
          pairs: [{ 单据日期: 'BillDate' }, ...shows],
        },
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
        ...page(told, [madeBy[0], { 审核人: 'CheckerName', 审核日期: 'CheckDate' }]),
        actions: [
          ...decisions(controller, `申请{${number}}`, {
            submit: '审核',
            verb: '审核',
            open: unchecked,
            recalled: checkedOnce,
            paths: ['_Delete', '_submit', '_Recall'],
          }),
          {
            label: '复审',
            path: controller + '_Close',
            when: checkedOnce,
            confirm: forGood(`确认要复审申请{${number}}吗？`),
            done: '复审完成!',
            then: 'close',
          },
        ],
        edit: { page: `BX${word}Update`, when: unchecked },
      }),

    /** The documents from which such a bill is made; any number of them makes one. */
    refer: ({ of, from, number: [number, label], shows, more, unfolds, ...rest }: Cited) =>
      refer({
        title: `${of}创建『${name}』`,
        path: controller + from,
        row: {
          title: `{RowNumberID} ${label}—{${number}}`,
          pairs: [{ 单据日期: 'BillDate' }, ...shows],
          more,
          unfolds,
        },
        many: true,
        ...rest,
      }),
  }
}
