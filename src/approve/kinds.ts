import { list, type ListDefinition, type Pairs } from '../kit'
import { approvalList, type ApprovalKind } from './approval'

/** `word` names a kind's controller, pages and table, `stem` the fields that hold a document's id and number. */
const kind = (word: string, name: string, stem = word): ApprovalKind => ({
  name,
  controller: '/PH' + word,
  details: `PH${word}Details`,
  id: stem + 'MainID',
  code: stem + 'Code',
  table: word + 'DetailTable',
})

/** A kind that the inbox of all kinds leaves out. */
const apart = (...told: Parameters<typeof kind>): ApprovalKind => ({ ...kind(...told), table: undefined })

/** Every kind of documents that an approver decides on, in the order of the inbox. */
export const kinds = {
  Requisite: kind('Requisite', '采购申请'),
  BuyOrder: kind('BuyOrder', '采购订单', 'Order'),
  BuyContract: kind('BuyContract', '采购合同', 'Contract'),
  PayingApply: kind('PayingApply', '付款申请', 'Apply'),
  PayContract: kind('PayContract', '付款合同', 'Contract'),
  Parity: kind('Parity', '询价比价'),
  Compare: kind('Compare', '报价比较'),
  SellOrder: kind('SellOrder', '销售订单', 'Order'),
  SellContract: kind('SellContract', '销售合同', 'Contract'),
  RecContract: kind('RecContract', '收款合同', 'Contract'),
  ProjectContract: kind('ProjectContract', '项目合同', 'Contract'),
  LoanApply: kind('LoanApply', '借款申请'),
  ReimburseApply: kind('ReimburseApply', '报销申请'),
  RepayApply: kind('RepayApply', '还款申请'),
  ClaimingExpense: { ...kind('ClaimingExpense', '费用报销'), whose: 'Duty' },
  MarketProject: kind('MarketProject', '市场项目', 'Market'),
  EngineProject: kind('EngineProject', '工程项目', 'Engine'),
  DevelopProject: kind('DevelopProject', '研发项目', 'Develop'),
  EntrustContract: apart('EntrustContract', '受托合同', 'Contract'),
  TrustContract: apart('TrustContract', '委外合同', 'Contract'),
  Supplement: apart('AllContractSupplement', '合同补充协议', 'Supplement'),
  Matter: { ...apart('MatterApply', '事项申请'), controller: '/PHMatter' },
  Establish: { ...apart('ProjectEstablish', '项目立项', 'Establish'), controller: '/PHEstablish' },
} satisfies Record<string, ApprovalKind>

/** The documents of a kind. Expenses and projects are asked for with the number between the days. */
export const documents = (kind: ApprovalKind, pairs: Pairs, differences?: Partial<ListDefinition>) =>
  list(
    approvalList(kind, pairs, {
      sends: ['billDateStart', kind.code, 'billDateEnd', 'BusinessTypeID', 'CompanyID'],
      ...differences,
    }),
  )
