import {
  carried,
  dated,
  fromMaster,
  looked,
  number,
  picked,
  remark,
  section,
  shown,
  toggled,
  typed,
} from '../kit'
import { unit } from '../bills/stock'
import { contacts, finance } from './finance'

const related = section('关联信息填写')

/** Money that the firm has received. */
const bill = finance({
  name: '收款确认',
  controller: '/HPIncept',
  id: 'InceptID',
  money: ['InceptMoney', '收款金额'],
  header: [
    dated('BillDate', '申请日期', 'never empty'),
    ...carried('InceptID', 'InceptCode'),
    shown('GenerationTypeNumber', '创建方式', 'GenerationTypeName'),
    shown('CompanyID', '公司机构', 'CompanyName'),
    unit,
    fromMaster('Dept', '部门'),
    fromMaster('Person', '经办人'),
    looked('InceptType', '收款类型', 'InceptType'),
    ...related(fromMaster('Project', '项目名称')),
    ...carried('ProjectName'),
    fromMaster('Bacc', '客户', 'Customer'),
    ...related(picked('BusBacc', '业务单位', 'BaccRef'), picked('TaxBacc', '开票单位', 'BaccRef')),
    ...contacts,
    ...related(typed('RecDraftNumber', '票据编号')),
    fromMaster('ExpenseSort', '费用类别'),
    ...related(
      looked('Settle', '结算方式', 'Settle'),
      shown('BankCode', '收款银行', 'BankName'),
      looked('TradingAccount', '收款账户', 'TradingAccountBank'),
    ),
    number('InceptMoney', '收款金额'),
    ...carried('ApplyMainID'),
    remark('Remark', '备注'),
    ...carried('ReceivableCode', 'DebtorsCode', 'ReferBillCode'),
    ...related(typed('ContractCode', '合同号码')),
    ...carried('ApplyCode'),
    ...related(toggled('IsSettleReconcilia', '参与对账')),
  ],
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
  documents: {
    1: {
      name: '日常应收',
      cites: '/ReceivableCreate',
      table: 'InceptReceivableTable',
      id: 'ReceivableID',
      number: 'ReceivableCode',
    },
    2: {
      name: '其它应收',
      cites: '/DebtorsCreate',
      table: 'InceptDebtorsTable',
      id: 'DebtorsID',
      number: 'DebtorsCode',
    },
  },
})

export const HPInceptCiteCreate = bill.cite()
