import { ifAny, yesNo, type DetailsDefinition, type Section } from '../kit'

/** Documents that go through the hands of approvers. */

/** Said only of what can't wait. */
export const urgent = ifAny(yesNo('ExigenceFlag'))

export const files = (table: string): Section => ({ title: '附件', table, shows: 'files' })

/** The steps of the approval, once there are any. */
export const road: Section = { title: '审批信息', table: 'FlowApproveTable', shows: 'road' }

/** The steps of the approval, beside what is being approved. */
export const approvalRoad: DetailsDefinition['beside'] = {
  bill: '审批内容信息',
  section: { title: '审批流程', table: 'FlowApproveTable', shows: 'road' },
}
