/*
 * Describes requests for payment and makes their pages from the description: a list, details, two
 * pages for choosing documents and three forms. The two kinds of documents, payables and funds, go
 * into finance together with the header and the required fields, and the pages are methods of what
 * it returns. Details need more than that, so their rows and sections are written out here. Pages
 * name one another by strings equal to the names of the exports, which therefore change together.
 */
import {
  about,
  amount,
  blankAtFirst,
  carried,
  dated,
  fromMaster,
  labelled,
  long,
  number,
  period,
  required,
  shown,
  toggled,
  typed,
  yesNo,
  type BillLine,
  type PairRows,
  type Section,
} from '../kit'
import { urgent } from '../bills/approval'
import { company, unit } from '../bills/bill'
import { finance, financeHeader, found, partner, related, type Documents } from './finance'

/**
 * The keys are the fields of a line in PayingApplyPayablesTable, and numberedBy has to be one of
 * them. The kind below builds on this list, so a key added here turns up there, too, and this
 * constant has to come first.
 */
const payables: Documents = {
  name: '日常应付',
  code: 1,
  word: 'Payables',
  id: 'PayablesID',
  number: 'PayablesCode',
  filters: found('PayablesCode', '应付单号', '应付日期'),
  shows: {
    供应商: about('BaccName'),
    未付金额: amount('NoPaymentMoney'),
    应付日期: 'BillDate',
    付款期限: 'PayingDate',
    应付金额: 'PayablesMoney',
  },
  more: { 业务单位: 'BusBaccName' },
  table: 'PayingApplyPayablesTable',
  keys: ['ApplyMainID', 'ApplySubID', 'PayablesID', 'PayablesCode', 'ApplyMoney', 'RemarkSub'],
  numberedBy: 'ApplySubID',
  due: { 开票类型: 'BillingTypeName' },
}
/**
 * Its lines have the six keys of payables and two of their own, PendingFundMainID and
 * PendingFundCode, eight in all. Filters are written out instead of coming from found, as these
 * are looked up by order: its dates, department, salesperson and number. The word is PendingFun
 * without a final d, unlike the fields, so a search for PendingFund misses it.
 */
const funds: Documents = {
  name: '待付款项',
  code: 2,
  word: 'PendingFun',
  id: 'PendingFundMainID',
  number: 'PendingFundCode',
  filters: [
    ...period('订单日期'),
    fromMaster('Dept', '订单部门'),
    fromMaster('Person', '业务员'),
    partner,
    typed('OrderCode', '订单编号'),
  ],
  shows: {
    对方单位: about('BaccName'),
    未付金额: amount('NoPaymentMoney'),
    应付日期: 'BillDate',
    预付期限: 'PayingDate',
    订单编号: 'OrderCode',
  },
  more: { 申请金额: 'EApplyMoney', 业务单位: 'BusBaccName' },
  table: 'PayingApplyPendingFundTable',
  keys: [...payables.keys, 'PendingFundMainID', 'PendingFundCode'],
  numberedBy: 'ApplySubID',
  due: { 开票类型: 'BillingTypeName' },
  partner: '对方单位',
  terms: [{ 付款条件: long('PaymentTermName') }],
}

/** Money that somebody asks the firm to pay. */
const bill = finance({
  name: '付款申请',
  controller: '/HPPayingApply',
  id: 'ApplyMainID',
  number: ['ApplyCode', '申请单号'],
  status: 'Apply',
  money: ['ApplyMoney', '申请金额'],
  documents: [payables, funds],
  asked: [funds, payables],
  emptyAs: funds.table,
  header: financeHeader({
    id: 'ApplyMainID',
    number: 'ApplyCode',
    kind: related(
      shown('ApplyDeptCode', '申请部门', 'ApplyDeptName'),
      shown('ApplyPersonCode', '申请人', 'ApplyPersonName'),
    ),
    partner: '对方单位',
    due: [dated('PayingDate', '付款期限')],
    way: '付',
    money: number('ApplyMoney', '申请金额'),
    link: 'LinkBillCode',
    end: [...carried('PayablesCode', 'ReferBillCode'), toggled('ExigenceFlag', '紧急')],
  }),
  checks: {
    DeptCode: required,
    PersonCode: required,
    BusinessTypeID: required,
    BaccCode: required,
    BusBaccCode: required,
    TaxBaccCode: required,
    ApplyMoney: required,
  },
})

/**
 * The tabs stand for the status codes 01 to 04. Filters and sends are two separate lists: the
 * first says what can be chosen, the second names fields such as DeptCode and ApplyPersonCode, so
 * a change to one calls for a look at the other. The applicant is a filter of its own name,
 * ApplyPerson, on the master data of Person.
 */
export const HPPayingApply = bill.list({
  tabs: { 待提交: '01', 待审批: '02', 已批准: '03', 已付款: '04' },
  filters: [
    ...period('申请日期'),
    unit,
    ...blankAtFirst(company),
    fromMaster('Dept', '部门'),
    fromMaster('ApplyPerson', '申请人', 'Person'),
    fromMaster('Bacc', '付款单位', 'Customer'),
    fromMaster('Project', '工程编号'),
    typed('ApplyCode', '申请编号'),
  ],
  sends: [
    'billDateStart',
    'billDateEnd',
    'ApplyCode',
    'BaccCode',
    'DeptCode',
    'BusinessTypeID',
    'CompanyID',
    'ApplyPersonCode',
    'ProjectCode',
  ],
  shows: {
    对方单位: about('BaccName'),
    申请金额: amount('ApplyMoney'),
    紧急: urgent,
    申请日期: 'BillDate',
    经办人: labelled('PersonName'),
    费用类别: 'ExpenseSortName',
    期望日期: 'PayingDate',
  },
  more: { 已付金额: 'EPayingMoney', 部门: 'DeptName' },
  details: 'HPPayingApplyDetails',
  creates: 'HPPayingApplyCreate',
})

/** What has been delivered or agreed on, and is to be paid now. */
const reason = (
  title: string,
  table: string,
  line: Pick<BillLine, 'number' | 'title'>,
  [first, ...rest]: PairRows,
): Section => ({
  title,
  table,
  line: {
    ...line,
    pairs: [
      first!,
      { 申请金额: 'PayingApplyMoney', 付款金额: 'PayingPaymentMoney' },
      ...rest,
      { 备注: long('RemarkSub') },
    ],
  },
})
/**
 * Name and code of the goods in one text, by a pattern with the fields in braces. Two sections
 * below use the whole row; the contract section takes just the value and puts it under the label
 * 费用描述.
 */
const goods = { 货品: long('{MaterialName}（{MaterialCode}）') }

/**
 * The sections differ in table, line number, title and rows, and reason adds what they share: the
 * amounts asked and paid after the first row, and the remark at the end. For a contract that gives
 * date and stage, the amounts, the partner, the subject, the costs, then the remark. The first row
 * must exist, since reason takes it off the list to put the amounts behind it.
 */
export const HPPayingApplyDetails = bill.details({
  header: [
    { 申请单号: 'ApplyCode', 申请日期: 'BillDate' },
    { 业务单元: 'BusinessTypeName', 申请金额: 'ApplyMoney' },
    { 部门: 'DeptName', 经办人: 'PersonName' },
    { 创建方式: 'GenerationTypeName', 付款金额: 'EPayingMoney' },
    { 付款期限: 'PayingDate', 紧急: yesNo('ExigenceFlag') },
    { 日常应付: 'PayablesCode' },
    { 公司机构: 'CompanyName' },
    { 费用类别: 'ExpenseSortName' },
    { 对方单位: long('BaccName') },
    { 备注: long('Remark') },
  ],
  related: [
    { 项目名称: 'ProjectName' },
    { 结算方式: 'SettleName' },
    { 申请部门: 'ApplyDeptName', 申请人: 'ApplyPersonName' },
    { 业务单位: long('BusBaccName') },
    { 开票单位: long('TaxBaccName') },
    { 付款账户: long('TradingAccountName') },
    { 付款银行: long('BankName') },
  ],
  sections: [
    reason('付款合同', 'PayingApplyContractTable', { number: 'ContractSubID', title: 'ContractName' }, [
      { 合同日期: 'BillDate', 执行阶段: 'SectionName' },
      { 对方单位: long('BaccName') },
      { 标的描述: long('SubjectDescribe') },
      { 费用描述: goods.货品 },
    ]),
    reason('项目验收', 'PayingApplyAcceptTable', { number: 'ApplySubID', title: 'ProjectAcceptCode' }, [
      { 单据日期: 'BillDate' },
      { 施工单位: long('BaccName') },
      { 工程包: long('{WorkPackageDescribe}（{WorkPackageNumber}）') },
    ]),
    reason('采购入库', 'PayingApplyStockInTable', { number: 'InOutSubID', title: 'InOutCode' }, [
      { 单据日期: 'BillDate', 货品分类: 'MaterialSortName' },
      { 供应商: long('BaccName') },
      goods,
    ]),
    reason(
      '产品委外',
      'PayingApplyTrustVerifyTable',
      { number: 'TrustVerifySubID', title: 'TrustVerifyCode' },
      [{ 单据日期: 'BillDate', 生产批号: 'BatchNumber' }, { 委外单位: long('BaccName') }, goods],
    ),
  ],
  update: 'HPPayingApplyUpdate',
})

/**
 * This page and the next lead to the same form, HPPayingApplyCiteCreate; the kinds differ by their
 * code, 1 for payables and 2 for funds.
 */
export const HPPayingApplyReferPayables = bill.refer(payables, 'HPPayingApplyCiteCreate')
export const HPPayingApplyReferPendingFun = bill.refer(funds, 'HPPayingApplyCiteCreate')

/**
 * The three forms take no arguments: header, required fields and tables come from the bill above,
 * so a change there reaches them together.
 */
export const HPPayingApplyCreate = bill.create()
export const HPPayingApplyCiteCreate = bill.cite()
export const HPPayingApplyUpdate = bill.update()
