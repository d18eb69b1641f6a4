import * as outsourcing from './outsourcing'

/** Goods returned to an outside processor, by hand or from return documents. */
const controller = '/NKDelegateExit'

export const NKDelegateExit = outsourcing.list(
  '委外退货',
  controller,
  'DelegateExit',
  'NKDelegateExitDetails',
)

export const NKDelegateExitDetails = outsourcing.details('委外退货详情', controller, 'NKDelegateExitUpdate')

export const NKDelegateExitReferTrustBack = outsourcing.refer(
  '选择委外退货单',
  controller,
  'TrustBack',
  'NKDelegateExitCiteCreate',
)

export const NKDelegateExitCiteCreate = outsourcing.citeCreate(
  '委外退货（引用单据）',
  controller,
  'TrustBack',
)

export const NKDelegateExitCreate = outsourcing.create('新建委外退货', controller, 'DelegateExitlsshuju')

export const NKDelegateExitUpdate = outsourcing.update('修改委外退货', controller)
