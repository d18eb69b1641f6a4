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
  shows: [
    { 应收日期: 'BillDate' },
    { 公司机构: 'CompanyName' },
    { [debtor]: 'BaccName' },
    { 业务单元: 'BusinessTypeName', 收款期限: 'ComingDate' },
    { 部门: 'DeptName', 经办人: 'PersonName' },
    { 应收金额: 'ReceivableMoney', 收款金额: strong('EInceptMoney') },
    { 摘要: 'Remark' },
  ],
  table: `Incept${word}Table`,
  keys: ['InceptID', word + 'ID', 'InceptMoney'],
  due: { 收款期限: 'ComingDate' },
  ...own,
})
const receivables = claims('日常应收', 'Receivable', { code: 1 }, '客户')
const debts = claims('其它应收', 'Debtors', { code: 2, remark: '摘要' }, '供应商')

/** Money that the firm has received. */
const bill = finance({
  name: '收款确认',
  controller: '/HPIncept',
  id: 'InceptID',
  number: ['InceptCode', '单据号'],
  status: 'Bill',
  money: ['InceptMoney', '收款金额'],
  documents: [receivables, debts],
  header: financeHeader({
    id: 'InceptID',
    number: 'InceptCode',
    kind: [looked('InceptType', '收款类型', 'InceptType')],
    partner: '客户',
    due: related(typed('RecDraftNumber', '票据编号')),
    way: '收',
    money: number('InceptMoney', '收款金额'),
    link: 'ApplyMainID',
    end: [
      ...carried('ReceivableCode', 'DebtorsCode', 'ReferBillCode'),
      ...related(typed('ContractCode', '合同号码')),
      ...carried('ApplyCode'),
      ...related(toggled('IsSettleReconcilia', '参与对账')),
    ],
  }),
  checks: {
    DeptCode: '请填写部门',
    PersonCode: '请填写经办人',
    BusinessTypeID: '请填写业务单元',
    InceptTypeCode: '请填写收款类型',
    ExpenseSortCode: '请填写费用类别',
    BaccCode: '请填写客户',
    BusBaccCode: '请填写业务单位',
    TaxBaccCode: '请填写开票单位',
    InceptMoney: '请填写申请金额',
  },
})

export const HPIncept = bill.list({
  tabs: { 未审核: '01', 已审核: '02', 已复审: '03', 已核销: '04' },
  filters: [
    ...period('申请日期'),
    fromMaster('Dept', '申请部门'),
    fromMaster('Bacc', '供应商', 'Supplier'),
    ...blankAtFirst(company),
    unit,
    typed('InceptCode', '单据号'),
  ],
  sends: [
    'billDateStart',
    'billDateEnd',
    'InceptCode',
    'BaccCode',
    'DeptCode',
    'BusinessTypeID',
    'CompanyID',
  ],
  shows: [
    { 单据日期: 'BillDate' },
    { 公司机构: 'CompanyName' },
    { 客户: 'BaccName' },
    { 业务单位: 'BusBaccName' },
    { 业务单元: 'BusinessTypeName', 费用类别: 'ExpenseSortName' },
    { 部门: 'DeptName', 经办人: 'PersonName' },
    { 收款金额: 'InceptMoney', 冲销金额: 'EOffSetMoney' },
    { 摘要: 'Remark' },
  ],
  details: 'HPInceptDetails',
  creates: 'HPInceptCreate',
})

export const HPInceptDetails = bill.details({
  header: [
    { 单据号: 'InceptCode', 单据日期: 'BillDate' },
    { 业务单元: 'BusinessTypeName', 收款金额: 'InceptMoney' },
    { 部门: 'DeptName', 经办人: 'PersonName' },
    { 创建方式: 'GenerationTypeName', 收款类型: 'InceptTypeName' },
    { 费用类别: 'ExpenseSortName' },
    { 公司机构: 'CompanyName' },
    { 客户: long('BaccName') },
    { 摘要: long('Remark') },
  ],
  related: [
    { 项目名称: 'ProjectName' },
    { 结算方式: 'SettleName', 合同号码: 'ContractCode' },
    { 票据编号: 'RecDraftNumber', 应收票据: 'RecDraftCode' },
    { 票据背书: 'RecDraftDisposeCode' },
    { 复审人: 'CloserName', 复审日期: 'CloseDate' },
    { 核销完毕: yesNo('IsCancelAfterVerify'), 参与对账: yesNo('IsSettleReconcilia') },
    { 冲销金额: 'EOffSetMoney' },
    { 业务单位: long('BusBaccName') },
    { 开票单位: long('TaxBaccName') },
    { 收款账户: long('TradingAccountName') },
    { 收款银行: long('BankName') },
    { 日常应收: long('ReceivableCode') },
    { 其它应收: long('DebtorsCode') },
  ],
  sections: [files('InceptDocumentTable')],
  update: 'HPInceptUpdate',
})

export const HPInceptReferReceivable = bill.refer(receivables, 'HPInceptCiteCreate')
export const HPInceptReferDebtors = bill.refer(debts, 'HPInceptCiteCreate')

export const HPInceptCreate = bill.create()
export const HPInceptCiteCreate = bill.cite()
export const HPInceptUpdate = bill.update()
