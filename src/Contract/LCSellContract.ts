/*
 * Declares the pages of sales contracts, with two type filters, a payment plan and the stock-out
 * amount; the partner is 客户 in the rows but 供應商 in the filter.
 */
import { looked } from '../kit'
import { payPlan, sellContract } from '../bills/contract'
import { details, list } from './contracts'

const controller = '/LCSellContract'

export const LCSellContract = list({
  name: '销售合同',
  controller,
  details: 'LCSellContractDetails',
  filters: [looked('SellType', '销售类型', 'SellType'), looked('ContractType', '合同类型', 'ContractType')],
  terms: { 销售类型: 'SellTypeName', 合同类型: 'ContractTypeName' },
  partner: '客户',
  soughtAs: '供应商',
  amounts: ['订购金额', '出库金额', '开票金额', '回款金额'],
})

export const LCSellContractDetails = details('销售合同', controller, sellContract, payPlan)
