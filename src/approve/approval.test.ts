/*
 * Checks that an approval details page offers recall and approval only as far as two flags of the
 * loaded document allow.
 */
import { expect, it } from 'vitest'
import { openDetails } from '../kit/testing'
import { loggedInPhone, serve } from '../testing'
import { approvalDetails } from './approval'

// Flags may come as booleans, numbers or strings: true, 'true' and '1' allow an action, while 0,
// false and an absent flag do not. 撤回 stands before 审批 when both are allowed.
it.each([
  [true, 'true', ['撤回', '审批']],
  ['1', 0, ['审批']],
  [true, false, ['审批']],
  [false, true, ['撤回']],
  [false, false, []],
  [undefined, undefined, []],
])('offers what the server allows: %s, %s', async (IsCanApprove, IsCanUndoneApproval, expected) => {
  loggedInPhone()
  const MainTable = [{ IsCanApprove, IsCanUndoneApproval }]
  serve({ '/PHX/getOne': { code: 200, data: { MainTable } } })
  const kind = { name: '合同', controller: '/PHX', details: 'PHXDetails', id: 'MainID', code: 'Code' }
  // Servers differ in what they give of a document besides its header.
  const sections = [{ title: '标的', table: 'SubTable', always: true, line: { title: '', pairs: {} } }]
  const { details } = await openDetails({ definition: approvalDetails(kind, { header: {}, sections }) })
  expect(details.actions.value.map(({ label }) => label)).toEqual(expected)
})
