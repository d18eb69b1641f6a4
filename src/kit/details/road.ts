import { codeOf, isOn, type Row } from '../../lib/server'
import { knownIn } from '../../lib/known'
import type { Pairs } from '../show'

/** The road of a document through the hands of its approvers: how far it has come, by the words for it. */
const STATES: Record<string, string> = { 待审批: 'waiting', 不同意: 'refused', 待流转: 'coming' }

/** Colours a step; one in none of these states is not shown. */
export const stateOf = (row: Row) =>
  isOn(row.IsPass) ? 'passed' : knownIn(STATES, codeOf(row.StepStatusName))

export const decision: Pairs = {
  审批人: 'ApproveName',
  审批时间: 'FinishApproveTime',
  批示内容: 'ApproveText',
}

/** How a step is told. */
export const STEP = {
  title: '{NodeName}（{NodeApprovalName}）',
  pairs: { 状态: 'StepStatusName', ...decision },
}
