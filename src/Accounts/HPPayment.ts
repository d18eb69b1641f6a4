import {
  blankAtFirst,
  carried,
  fromMaster,
  long,
  looked,
  number,
  period,
  strong,
  toggled,
  typed,
  yesNo,
} from '../kit'
import { company, unit } from '../bills/stock'
import { files, finance, financeHeader, found, related, type Documents } from './finance'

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
  shows: [
    { 应付日期: 'BillDate' },
    { 公司机构: 'CompanyName' },
    { 供应商: 'BaccName' },
    { 业务单元: 'BusinessTypeName', 付款期限: 'PayingDate' },
    { 部门: 'DeptName', 经办人: 'PersonName' },
    { 应付金额: 'PayablesMoney', 付款金额: strong('EPaymentMoney') },
    { 摘要: 'Remark' },
  ],
  keys: ['PaymentID', own.id, 'PaymentMoney'],
  due: { 付款期限: 'PayingDate' },
  ...own,
})
const payables = debts('日常应付', 'Payables', {
  code: 1,
  id: 'PayablesID',
  money: 'PayablesMoney',
  table: 'PaymentPayablesTable',
})
const others = debts('其它应付', 'Creditors', {
  code: 2,
  id: 'CreditorsID',
  money: 'PayablesMoney',
  table: 'PaymentCreditorsTable',
  remark: '摘要',
})
const applications = debts('付款申请', 'PayingApply', {
  code: 3,
  id: 'ApplyMainID',
  number: 'ApplyCode',
  money: 'MayReferMoney',
  filters: found('ApplyCode'),
  shows: [
    { 应付日期: 'BillDate' },
    { 公司机构: 'CompanyName' },
    { 供应商: 'BaccName' },
    { 业务单位: 'BusBaccName' },
    { 业务单元: 'BusinessTypeName', 付款期限: 'PayingDate' },
    { 部门: 'DeptName', 经办人: 'PersonName' },
    { 申请金额: 'ApplyMoney', 已付金额: strong('EPayingMoney') },
    { 摘要: 'Remark' },
  ],
  table: 'PaymentApplyTable',
  heading: '付款申请内填写',
  also: { 费用类别: 'ExpenseSortName' },
  remark: '摘要',
})

/** Money that the firm has paid. */
const bill = finance({
  name: '付款确认',
  controller: '/HPPayment',
  id: 'PaymentID',
  number: ['PaymentCode', '单据号'],
  status: 'Bill',
  money: ['PaymentMoney', '付款金额'],
  documents: [payables, others, applications],
  header: financeHeader({
    id: 'PaymentID',
    number: 'PaymentCode',
    kind: [looked('PaymentType', '付款类型', 'PaymentType')],
    partner: '供应商',
    due: related(typed('PayDraftNumber', '票据编号')),
    way: '付',
    money: number('PaymentMoney', '付款金额'),
    link: 'ApplyMainID',
    end: [
      ...carried('PayablesCode', 'CreditorsCode', 'ReferBillCode'),
      ...related(typed('ContractCode', '合同号码')),
      ...carried('ApplyCode'),
      ...related(toggled('IsSettleReconcilia', '参与对账')),
    ],
  }),
  checks: {
    DeptCode: '请填写部门',
    PersonCode: '请填写经办人',
    BusinessTypeID: '请填写业务单元',
    PaymentTypeCode: '请填写付款类型',
    ExpenseSortCode: '请填写费用类别',
    BaccCode: '请填写供应商',
    BusBaccCode: '请填写业务单位',
    TaxBaccCode: '请填写开票单位',
    PaymentMoney: '请填写申请金额',
  },
})

export const HPPayment = bill.list({
  tabs: { 未审核: '01', 已审核: '02', 已执行: '03', 已关闭: '04' },
  filters: [
    ...period('申请日期'),
    fromMaster('Dept', '申请部门'),
    fromMaster('Bacc', '供应商', 'Customer'),
    ...blankAtFirst(company),
    unit,
    typed('PaymentCode', '单据号'),
  ],
  sends: [
    'billDateStart',
    'billDateEnd',
    'PaymentCode',
    'BaccCode',
    'DeptCode',
    'BusinessTypeID',
    'CompanyID',
  ],
  shows: [
    { 单据日期: 'BillDate' },
    { 公司机构: 'CompanyName' },
    { 供应商: 'BaccName' },
    { 业务单位: 'BusBaccName' },
    { 业务单元: 'BusinessTypeName', 费用类别: 'ExpenseSortName' },
    { 部门: 'DeptName', 经办人: 'PersonName' },
    { 付款金额: 'PaymentMoney', 冲销金额: 'EOffSetMoney' },
    { 摘要: 'Remark' },
  ],
  details: 'HPPaymentDetails',
  creates: 'HPPaymentCreate',
})

export const HPPaymentDetails = bill.details({
  header: [
    { 单据号: 'PaymentCode', 单据日期: 'BillDate' },
    { 业务单元: 'BusinessTypeName', 付款金额: 'PaymentMoney' },
    { 部门: 'DeptName', 经办人: 'PersonName' },
    { 创建方式: 'GenerationTypeName', 付款类型: 'PaymentTypeName' },
    { 费用类别: 'ExpenseSortName' },
    { 公司机构: 'CompanyName' },
    { 供应商: long('BaccName') },
    { 摘要: long('Remark') },
  ],
  related: [
    { 项目名称: 'ProjectName' },
    { 结算方式: 'SettleName', 合同号码: 'ContractCode' },
    { 票据编号: 'PayDraftNumber', 应付票据: 'PayDraftCode' },
    { 票据背书: 'RecDraftDisposeCode' },
    { 核销完毕: yesNo('IsCancelAfterVerify'), 参与对账: yesNo('IsSettleReconcilia') },
    { 冲销金额: 'EOffSetMoney' },
    { 业务单位: long('BusBaccName') },
    { 开票单位: long('TaxBaccName') },
    { 付款账户: long('TradingAccountName') },
    { 付款银行: long('BankName') },
    { 付款申请: long('ApplyCode') },
    { 日常应付: long('PayablesCode') },
    { 其它应付: long('CreditorsCode') },
  ],
  sections: [files('PaymentDocumentTable')],
  update: 'HPPaymentUpdate',
})

export const HPPaymentReferPayables = bill.refer(payables, 'HPPaymentCiteCreate')
export const HPPaymentReferCreditors = bill.refer(others, 'HPPaymentCiteCreate')
export const HPPaymentReferPayingApply = bill.refer(applications, 'HPPaymentCiteCreate')

export const HPPaymentCreate = bill.create()
export const HPPaymentCiteCreate = bill.cite()
export const HPPaymentUpdate = bill.update()
