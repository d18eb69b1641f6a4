import { expect, it } from 'vitest'
import { loggedInPhone, openPage, serve, settle } from '../testing'
import { billDetails } from '../kit/details/details'
import { tips } from '../lib/tips'
import type { Extras } from '../lib/windows'
import { PHAllContractSupplementDetails } from './supplements'
import type { DetailsDefinition } from '../kit'

it.each([
  ['EM07', 'getEMOne', 'approvalEM', 'RecallEM'],
  ['EX07', 'getEXOne', 'approvalEX', 'RecallEX'],
  ['ET07', 'getETOne', 'approvalET', 'RecallET'],
  ['EY07', 'getEYOne', 'approvalEY', 'RecallEY'],
])('reads, approves and recalls a supplement of the kind %s by its own actions', async (BillCode, ...own) => {
  loggedInPhone()
  const { calls } = serve()
  const window = openPage('approve/PHAllContractSupplementDetails', { SupplementMainID: '3', BillCode })
  const definition = PHAllContractSupplementDetails.definition as (extras: Extras) => DetailsDefinition
  const { actions, ...shown } = definition(window.info)
  const details = billDetails({ ...shown, actions }, window)
  await details.getOne()
  const [recall, approve] = actions
  await details.run(approve!)
  await details.asked.confirm()
  void details.run(recall!)
  tips.dialogs.at(-1)!.close(0)
  await settle()
  expect(calls.map(({ path, body }) => [path, body.id])).toEqual(
    own.map(action => ['/PHAllContractSupplement/' + action, '3']),
  )
})
