/*
 * Declares the list and details pages of contracts taken on for another party, with one type
 * filter and no payment plan section of their own.
 */
import { looked } from '../kit'
import { entrustContract } from '../bills/contract'
import { details, list } from './contracts'

const controller = '/LCEntrustContract'

export const LCEntrustContract = list({
  name: '受托合同',
  controller,
  details: 'LCEntrustContractDetails',
  filters: [looked('EntrustType', '受托类型', 'EntrustType')],
  terms: { 受托性质: 'EntrustTypeName' },
  partner: '受托单位',
  amounts: ['订购金额', '结算金额', '开票金额', '回款金额'],
})

export const LCEntrustContractDetails = details('受托合同', controller, entrustContract)
