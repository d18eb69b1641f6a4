import { codeOf, isOn, type Row } from '../../lib/server'
import { knownIn } from '../../lib/known'
import type { Pairs } from '../show'

/** The road of a document through the hands of its approvers. */
export interface Step {
  /** How far the document has come here; it colours the step. */
  state: 'passed' | 'waiting' | 'refused' | 'coming'
  /** The word before the time that the step took, or takes so far. */
  time?: string
  /** Who decided, when, and with which words. */
  decided: boolean
}

const BY_STATUS: Record<string, Step> = {
  待审批: { state: 'waiting', time: '等待', decided: false },
  不同意: { state: 'refused', time: '用时', decided: true },
  待流转: { state: 'coming', decided: false },
}

/** A step in none of these states is not shown. */
export const stepOf = (row: Row): Step | undefined =>
  isOn(row.IsPass)
    ? { state: 'passed', time: '用时', decided: true }
    : knownIn(BY_STATUS, codeOf(row.StepStatusName))

export const decision: Pairs = {
  审批人: 'ApproveName',
  审批时间: 'FinishApproveTime',
  批示内容: 'ApproveText',
}
