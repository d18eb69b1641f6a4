import { isOn } from '../lib/server'
import {
  period,
  typed,
  blankAtFirst,
  type Action,
  type BillAction,
  type DetailsDefinition,
  type ListDefinition,
  type Pairs,
  type RowCard,
} from '../kit'
import { approvalRoad } from '../bills/approval'
import { company, unit } from '../bills/bill'

/** How approvers find what waits for them, and decide on it. */

/** A kind of documents that an approver decides on. */
export interface ApprovalKind {
  /** Such as 采购合同. */
  name: string
  controller: string
  details: string
  /** The fields that hold a document's id and its number. */
  id: string
  code: string
  /** The table in which the inbox of all kinds lists the documents of this one. */
  table?: string
  /** Begins the fields that say whose document it is, where that is not whoever has written it. */
  whose?: string
}

const RECALL = '确认要撤回审批吗？'

/** What an approver does to ticked documents; `code` is the field of their numbers. */
export const approves = (controller: string, code: string): Action => ({
  label: '审批',
  path: controller + '/approval',
  opinion: '审批 {count} 张单据',
  done: `{${code}}审批完成!`,
})
export const recalls = (controller: string, code: string): Action => ({
  label: '撤回',
  kind: 'undo',
  path: controller + '/recall',
  confirm: RECALL,
  done: `{${code}}撤回完成!`,
})

export const approvalList = (
  { name, controller, details, id, code }: ApprovalKind,
  pairs: Pairs,
  { more, ...differences }: Partial<ListDefinition> & Pick<RowCard, 'more'> = {},
): ListDefinition => ({
  title: name + '审批',
  path: controller + '/getList',
  counts: controller + '/getStatusDetail',
  status: 'Approval',
  tabs: { 待审批: '01', 审批中: '02', 已通过: '03', 未通过: '04' },
  filters: [...period('单据日期'), typed(code, '单据号'), unit, ...blankAtFirst(company)],
  id,
  row: { title: code, badge: 'ApprovalStatusName', pairs, more },
  opens: { page: details, extras: [id, 'ApprovalStatusName'] },
  rowsActions: {
    '01': [approves(controller, code)],
    '02': [recalls(controller, code)],
  },
  ...differences,
})

/** The server says what the user may do with the document now. */
const actions = (approve: string, recall: string, document: string): BillAction[] => [
  {
    label: '撤回',
    kind: 'undo',
    path: recall,
    when: ({ IsCanUndoneApproval }) => isOn(IsCanUndoneApproval),
    confirm: RECALL,
    done: '撤回成功!',
    then: 'stay',
  },
  {
    label: '审批',
    path: approve,
    when: ({ IsCanApprove }) => isOn(IsCanApprove),
    opinion: '审批' + document,
    done: '审批完成!',
    then: 'stay',
  },
]

/** `paths` are the controller's actions that read, approve and recall. */
export const approvalDetails = (
  { name, controller, id, code }: ApprovalKind,
  told: Pick<DetailsDefinition, 'header' | 'sections' | 'headerDecides' | 'totals'>,
  paths = ['getOne', 'approval', 'recall'],
): DetailsDefinition => {
  const [load = '', approve = '', recall = ''] = paths.map(path => `${controller}/${path}`)
  return {
    title: name + '审批',
    id,
    actionId: 'id',
    load,
    headerDecides: true,
    ...told,
    beside: approvalRoad,
    actions: actions(approve, recall, `${name} {${code}}`),
  }
}

/** How the other party is reached. */
export const contactPairs = {
  联系人: 'ContactPerson',
  电话: 'TelephoneCode',
  手机号: 'MobileTeleCode',
  传真: 'Fax',
  邮政编码: 'PostCode',
  Email: 'Email',
  送货地址: 'ArriveAddress',
  邮政地址: 'PostAddress',
}
