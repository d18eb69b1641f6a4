/*
 * Declares the list and details pages of purchase contracts, adding two type filters, the supplier
 * as partner, four amounts and a payment plan to what all contract pages share.
 */
import { looked } from '../kit'
import { buyContract, payPlan } from '../bills/contract'
import { details, list } from './contracts'

const controller = '/LCBuyContract'

export const LCBuyContract = list({
  name: '采购合同',
  controller,
  details: 'LCBuyContractDetails',
  filters: [
    looked('PurchaseType', '采购类型', 'PurchaseType'),
    looked('ContractType', '合同类型', 'ContractType'),
  ],
  terms: { 采购类型: 'PurchaseTypeName', 合同类型: 'ContractTypeName' },
  partner: '供应商',
  amounts: ['订购金额', '开票金额', '请款金额', '付款金额'],
})

export const LCBuyContractDetails = details('采购合同', controller, buyContract, payPlan)
