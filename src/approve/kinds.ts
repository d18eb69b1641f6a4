import type { ApprovalKind } from '../kit/shapes/approval'

const contract = { id: 'ContractMainID', code: 'ContractCode' }
const order = { id: 'OrderMainID', code: 'OrderCode' }

/** Every kind of documents that an approver decides on. */
export const kinds = {
  Requisite: {
    name: '采购申请',
    controller: '/PHRequisite',
    details: 'PHRequisiteDetails',
    id: 'RequisiteMainID',
    code: 'RequisiteCode',
    table: 'RequisiteDetailTable',
  },
  BuyOrder: {
    name: '采购订单',
    controller: '/PHBuyOrder',
    details: 'PHBuyOrderDetails',
    ...order,
    table: 'BuyOrderDetailTable',
  },
  BuyContract: {
    name: '采购合同',
    controller: '/PHBuyContract',
    details: 'PHBuyContractDetails',
    ...contract,
    table: 'BuyContractDetailTable',
  },
  PayingApply: {
    name: '付款申请',
    controller: '/PHPayingApply',
    details: 'PHPayingApplyDetails',
    id: 'ApplyMainID',
    code: 'ApplyCode',
    table: 'PayingApplyDetailTable',
  },
  PayContract: {
    name: '付款合同',
    controller: '/PHPayContract',
    details: 'PHPayContractDetails',
    ...contract,
    table: 'PayContractDetailTable',
  },
  Parity: {
    name: '询价比价',
    controller: '/PHParity',
    details: 'PHParityDetails',
    id: 'ParityMainID',
    code: 'ParityCode',
    table: 'ParityDetailTable',
  },
  Compare: {
    name: '报价比较',
    controller: '/PHCompare',
    details: 'PHCompareDetails',
    id: 'CompareMainID',
    code: 'CompareCode',
    table: 'CompareDetailTable',
  },
  SellOrder: {
    name: '销售订单',
    controller: '/PHSellOrder',
    details: 'PHSellOrderDetails',
    ...order,
    table: 'SellOrderDetailTable',
  },
  SellContract: {
    name: '销售合同',
    controller: '/PHSellContract',
    details: 'PHSellContractDetails',
    ...contract,
    table: 'SellContractDetailTable',
  },
  RecContract: {
    name: '收款合同',
    controller: '/PHRecContract',
    details: 'PHRecContractDetails',
    ...contract,
    table: 'RecContractDetailTable',
  },
  ProjectContract: {
    name: '项目合同',
    controller: '/PHProjectContract',
    details: 'PHProjectContractDetails',
    ...contract,
    table: 'ProjectContractDetailTable',
  },
  EntrustContract: {
    name: '受托合同',
    controller: '/PHEntrustContract',
    details: 'PHEntrustContractDetails',
    ...contract,
  },
  TrustContract: {
    name: '委外合同',
    controller: '/PHTrustContract',
    details: 'PHTrustContractDetails',
    ...contract,
  },
  Supplement: {
    name: '合同补充协议',
    controller: '/PHAllContractSupplement',
    details: 'PHAllContractSupplementDetails',
    id: 'SupplementMainID',
    code: 'SupplementCode',
  },
} as const satisfies Record<string, ApprovalKind>
