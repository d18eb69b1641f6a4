/*
 * Checks that the processor stored with an outsourcing bill survives only as long as the firm
 * stays the same.
 */
import { expect, it } from 'vitest'
import { openForm } from '../kit/testing'
import { loggedInPhone, serve } from '../testing'
import { KFDelegateOutCiteCreate } from './KFDelegateOut'

it('forgets who processed the goods when a corrected bill names another firm', async () => {
  loggedInPhone()
  const stored = { InOutMainID: '7', BaccCode: 'G1', TrustBaccCode: 'G1' }
  const data = { MainTable: [stored], SubTable: [{}], InOutBarTable: [{}] }
  serve({ '/BarKFDelegateOut/getOne': { code: 200, data } })
  // The code 'update' opens the cite page to correct stored bill 7.
  const { form, choose } = await openForm(KFDelegateOutCiteCreate, { id: '7', code: 'update' })
  const processors = []
  // Choosing G1 again keeps the processor; G2 then empties it.
  for (const code of ['G1', 'G2']) {
    await choose('BaccCode', { code, name: '' })
    processors.push(form.values.TrustBaccCode)
  }
  expect(processors).toEqual(['G1', ''])
})
