import {
  about,
  ifAny,
  long,
  OpenPhotosView,
  PhotosView,
  strong,
  type BillLine,
  type PairRows,
  type Section,
  type ShownTable,
} from '../kit'

/** What people spend for the firm, as it stands on an application, on the claims made of it, and before approvers. */

/** Whose document it is: of whoever wrote it, who asks for money, or whose expenses they are. */
export const whoMade = { 部门: 'DeptName', 经办人: about('PersonName') }
export const whoApplies = { 申请部门: 'DeptName', 申请人: about('PersonName') }
export const whoSpent = { 费用部门: 'DutyDeptName', 报销人: about('DutyPersonName') }

export interface Spent extends Pick<BillLine, 'pairs'> {
  title: string
}
export interface SpentTable extends ShownTable {
  line: Spent
}

const charged = { 费用部门: 'DutyDeptName', 项目名称: 'DutyProjectName', 备注: long('RemarkSub') }
const taxed = { '税率(%)': 'TaxRate', 税额: 'TaxMoney', 单据张数: 'NumberBills' }

/** So much for each day on a trip. */
export const subsidy: Spent = {
  title: '{ReimburseItemName} {CityName}',
  pairs: {
    出差天数: 'SubsidyQuantity',
    补助标准: 'SubsidyPrice',
    补助上限: ifAny('LimitSubsidyPrice'),
    补助金额: strong('SubsidyMoney'),
    单据张数: 'NumberBills',
    ...charged,
  },
}
export const expense: Spent = {
  title: 'ReimburseItemName',
  pairs: { 费用日期: 'ExpenseDate', 费用金额: strong('ExpenseMoney'), ...taxed, ...charged },
}
export const journey: Spent = {
  title: '{ReimburseItemName} {TrafficTypeName}',
  pairs: {
    出发地: 'StartingPoint',
    目的地: 'TerminalPoint',
    开始日期: 'StartingTime',
    // A stored journey may call its last day otherwise.
    结束日期: '{TerminalTime|TerminalDate}',
    费用金额: strong('JourneyMoney'),
    ...taxed,
    ...charged,
  },
}

/** What a loan is known by: its id at least. */
const lent = '{LoanHandleCode|LoanHandleMainID}'

/** Money that has been lent for it, and goods that have been bought. */
export const loan: Spent = {
  title: lent,
  pairs: {
    单据日期: 'BillDate',
    借款人: 'DutyPersonName',
    支付金额: 'HandleMoney',
    剩余金额: strong('ERemainderMoney'),
    借款事由: long('LoanDescribe'),
  },
}
/** What goods have cost that came into stock. */
export const cost = '{PayingPurchaseMoney|EPayingPurchaseMoney}'
const stockIn: Spent = {
  title: 'InOutCode',
  pairs: {
    单据日期: 'BillDate',
    仓库: 'WareHouseName',
    供应商: 'BaccName',
    金额: strong(cost),
    备注: long('Remark'),
  },
}

/** What has been spent, under the names that a page gives its kinds. */
export const spent = (subsidies = '出差补助', expenses = '出差费用', journeys = '行程费用'): SpentTable[] => [
  { title: subsidies, table: 'SubsidyTable', line: subsidy },
  { title: expenses, table: 'ExpenseTable', line: expense },
  { title: journeys, table: 'JourneyTable', line: journey },
]
export const loans: SpentTable = { title: '借款支付', table: 'LoanTable', line: loan }
export const purchases: SpentTable = { title: '采购入库', table: 'PurchaseTable', line: stockIn }

const photoTables = ['ImageMarkingTable', 'ImageNoMarkingTable']
export const photosTold: Section = { title: '电子发票', table: photoTables, shows: PhotosView }
/** The photos of a claim can be had by their address. */
export const openPhotos: Section = { ...photosTold, shows: OpenPhotosView }

/** Through which bank the firm pays, and into which account. */
export const account: PairRows = [
  { 付款银行: 'BankName' },
  { 开户支行: 'BranchBankName' },
  { 银行账号: 'BankAccountNumber' },
]

/** A loan as its applicant tells it. */
export const loanPairs = [
  { 借款日期: 'LoanDate', 还款日期: 'RepayDate' },
  { 费用类别: 'ExpenseSortName', 项目: 'ProjectName' },
  { 借款事由: long('LoanDescribe') },
] as const

/** A loan that is being paid back, and how much of it. */
export const owed: Spent = {
  title: lent,
  pairs: { 借款日期: 'LoanDate', 剩余金额: 'ERemainderMoney' },
}
export const repaid: Spent = { ...owed, pairs: { ...owed.pairs, 还款金额: strong('RepayMoney') } }
