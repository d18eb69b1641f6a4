/*
 * Declares the pages of receipt contracts, which add neither filters nor terms to the shared list.
 */
import { payPlan, recContract } from '../bills/contract'
import { details, list } from './contracts'

const controller = '/LCRecContract'

export const LCRecContract = list({
  name: '收款合同',
  controller,
  details: 'LCRecContractDetails',
  partner: '对方单位',
  soughtAs: '供应商',
  amounts: ['结算金额', '开票金额', '回款金额'],
})

export const LCRecContractDetails = details('收款合同', controller, recContract, payPlan)
