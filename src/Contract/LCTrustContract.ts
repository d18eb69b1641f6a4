/*
 * Declares the pages of outsourcing contracts, with one type filter and five amounts from order to
 * payment, but no payment plan section.
 */
import { looked } from '../kit'
import { trustContract } from '../bills/contract'
import { details, list } from './contracts'

const controller = '/LCTrustContract'

export const LCTrustContract = list({
  name: '委外合同',
  controller,
  details: 'LCTrustContractDetails',
  filters: [looked('TrustNature', '委外类型', 'TrustNature')],
  terms: { 委外性质: 'TrustNatureName' },
  partner: '委外单位',
  amounts: ['订购金额', '结算金额', '开票金额', '请款金额', '付款金额'],
})

export const LCTrustContractDetails = details('委外合同', controller, trustContract)
