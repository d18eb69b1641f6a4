/*
 * Checks that the details page of a supplement calls the three actions that belong to the code of
 * its kind, each with the supplement's id.
 */
import { expect, it } from 'vitest'
import { openDetails } from '../kit/testing'
import { answerDialog, loggedInPhone, serve } from '../testing'
import { PHAllContractSupplementDetails } from './supplements'

// After the code, each row names the actions in the order in which the test calls them: read,
// approve, recall. The last check compares that order too.
it.each([
  ['EM07', 'getEMOne', 'approvalEM', 'RecallEM'],
  ['EX07', 'getEXOne', 'approvalEX', 'RecallEX'],
  ['ET07', 'getETOne', 'approvalET', 'RecallET'],
  ['EY07', 'getEYOne', 'approvalEY', 'RecallEY'],
])('reads, approves and recalls a supplement of the kind %s by its own actions', async (BillCode, ...own) => {
  loggedInPhone()
  const paths = own.map(action => '/PHAllContractSupplement/' + action)
  const { calls } = serve({ [paths[0]!]: { code: 200, data: { MainTable: [{}] } } })
  const { details, definition } = await openDetails(PHAllContractSupplementDetails, {
    SupplementMainID: '3',
    BillCode,
  })
  const [recall, approve] = definition.actions
  await details.run(approve!)
  await details.asked.confirm()
  // Not awaited, because the dialog is answered only in the next line.
  void details.run(recall!)
  await answerDialog(0)
  // The Set drops repeated calls and keeps the order of the first ones, so reading again after an
  // action does no harm.
  expect([...new Set(calls.map(({ path, body }) => `${path} ${String(body.id)}`))]).toEqual(
    paths.map(path => path + ' 3'),
  )
})
