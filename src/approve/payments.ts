/*
 * Describes how applications for payment are listed and what an approver sees of a single one. The
 * details page puts the application's own fields in the header, then links it to what the money is
 * for: six sections made by `source`, each with a table of its own and its own title for a line.
 * Pairs that several of these sections share are kept in `paid` and `owed` and spread into them,
 * so a change there shows in each section that uses them.
 */
import { about, amount, details, list, type Pairs, type Section } from '../kit'
import { files, urgent } from '../bills/approval'
import { makers } from '../bills/bill'
import { goodsName } from '../bills/goods'
import { approvalDetails, approvalList, contactPairs } from './approval'
import { kinds } from './kinds'

/** Money that somebody asks to have paid. */
export const PHPayingApply = list(
  approvalList(kinds.PayingApply, {
    经办人: about('PersonName'),
    申请金额: amount('ApplyMoney'),
    紧急: urgent,
    对方单位: 'BaccName',
    申请日期: 'BillDate',
    部门: 'DeptName',
    付款期限: 'PayingDate',
  }),
)

/**
 * Amounts on the line of a contract, an acceptance, a receipt of stock or an outsourced product:
 * what is applied for, then what is paid.
 */
const paid = { 申请金额: 'PayingApplyMoney', 付款金额: 'PayingPaymentMoney' }
/**
 * Spread first, so that the other party's fields follow it. Its 申请金额 is ApplyMoney while that of
 * `paid` is PayingApplyMoney; spread both into one section and the later would replace the
 * earlier.
 */
const owed = {
  单据日期: 'BillDate',
  业务单元: 'BusinessTypeName',
  部门: 'DeptName',
  经办人: 'PersonName',
  申请金额: 'ApplyMoney',
  开票类型: 'BillingTypeName',
}

/** What is to be paid for; an application has lines of one of these kinds mostly. */
const source = (title: string, table: string, line: string, pairs: Pairs): Section => ({
  title,
  table: `PayingApply${table}Table`,
  line: { title: line, pairs: { ...pairs, 备注: 'RemarkSub' } },
})

/**
 * The second argument of `source` becomes part of a table's name: 'StockIn' gives
 * PayingApplyStockInTable. The third is the title of a line, either a bare field like InOutCode or
 * a text with the field in braces. 备注 is added after the given pairs, so a section that brought
 * its own would have it replaced by RemarkSub.
 */
export const PHPayingApplyDetails = details(
  approvalDetails(kinds.PayingApply, {
    header: {
      申请单号: 'ApplyCode',
      申请日期: 'BillDate',
      业务单元: 'BusinessTypeName',
      申请金额: 'ApplyMoney',
      部门: 'DeptName',
      经办人: 'PersonName',
      创建方式: 'GenerationTypeName',
      付款金额: 'EPayingMoney',
      付款期限: 'PayingDate',
      紧急: urgent,
      公司机构: 'CompanyName',
      费用类别: 'ExpenseSortName',
      对方单位: about('BaccName'),
      备注: 'Remark',
    },
    sections: [
      {
        title: '关联信息',
        pairs: {
          项目名称: 'ProjectName',
          结算方式: 'SettleName',
          申请部门: 'ApplyDeptName',
          申请人: 'ApplyPersonName',
          业务单位: 'BusBaccName',
          开票单位: 'TaxBaccName',
          付款账户: 'TradingAccountName',
          付款银行: 'BankName',
          ...makers,
        },
      },
      source('日常应付', 'Payables', '日常应付-{PayablesCode}', {
        ...owed,
        供应商: 'BaccName',
        业务单位: 'BusBaccName',
      }),
      source('待付款项', 'PendingFund', '待付款项-{PendingFundCode}', {
        ...owed,
        对方单位: 'BaccName',
        业务单位: 'BusBaccName',
        付款条件: 'PaymentTermName',
      }),
      source('付款合同', 'Contract', 'ContractName', {
        合同日期: 'BillDate',
        执行阶段: 'SectionName',
        ...paid,
        对方单位: 'BaccName',
        标的描述: 'SubjectDescribe',
        费用描述: goodsName,
      }),
      source('项目验收', 'Accept', 'ProjectAcceptCode', {
        单据日期: 'BillDate',
        ...paid,
        施工单位: 'BaccName',
        工程包: '{WorkPackageDescribe}（{WorkPackageNumber}）',
      }),
      source('采购入库', 'StockIn', 'InOutCode', {
        单据日期: 'BillDate',
        货品分类: 'MaterialSortName',
        ...paid,
        供应商: 'BaccName',
        货品: goodsName,
      }),
      source('产品委外', 'TrustVerify', 'TrustVerifyCode', {
        单据日期: 'BillDate',
        生产批号: 'BatchNumber',
        ...paid,
        委外单位: 'BaccName',
        货品: goodsName,
      }),
      {
        title: '联系信息',
        pairs: {
          ...contactPairs,
          送货地址: 'ContactAddress',
          银行账户: 'BankAccountNumber',
          开户名称: 'BankAccountName',
          开户支行: 'BranchBankName',
        },
      },
      files('ApplyDocumentTable'),
    ],
  }),
)
