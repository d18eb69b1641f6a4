import { payContract, payPlan } from '../bills/contract'
import { details, duration, list } from './contracts'

const controller = '/LCPayContract'

export const LCPayContract = list({
  name: '付款合同',
  controller,
  details: 'LCPayContractDetails',
  terms: [duration],
  partner: ['供应商', '对方单位'],
  amounts: [
    ['合同金额', '结算金额'],
    ['开票金额', '请款金额'],
    ['付款金额', '执行比率'],
  ],
})

export const LCPayContractDetails = details('付款合同', controller, payContract, payPlan)
