/*
 * Declares the pages of payment contracts, whose partner has one label in the rows and another in
 * the filter.
 */
import { payContract, payPlan } from '../bills/contract'
import { details, list } from './contracts'

const controller = '/LCPayContract'

export const LCPayContract = list({
  name: '付款合同',
  controller,
  details: 'LCPayContractDetails',
  partner: '对方单位',
  soughtAs: '供应商',
  amounts: ['结算金额', '开票金额', '请款金额', '付款金额'],
})

export const LCPayContractDetails = details('付款合同', controller, payContract, payPlan)
