import * as outsourcing from './outsourcing'

/** Goods that come back from an outside processor, by hand or from acceptance documents. */
const controller = '/NKDelegateDeliver'

export const NKDelegateDeliver = outsourcing.list(
  '委外收货',
  controller,
  'DelegateDeliver',
  'NKDelegateDeliverDetails',
)

export const NKDelegateDeliverDetails = outsourcing.details(
  '委外收货详情',
  controller,
  'NKDelegateDeliverUpdate',
)

export const NKDelegateDeliverReferTrustAccept = outsourcing.refer(
  '选择委外验收单',
  controller,
  'TrustAccept',
  'NKDelegateDeliverCiteCreate',
)

export const NKDelegateDeliverCiteCreate = outsourcing.citeCreate(
  '委外收货（引用单据）',
  controller,
  'TrustAccept',
)

export const NKDelegateDeliverCreate = outsourcing.create(
  '新建委外收货',
  controller,
  'DelegateDeliverlsshuju',
)

export const NKDelegateDeliverUpdate = outsourcing.update('修改委外收货', controller)
