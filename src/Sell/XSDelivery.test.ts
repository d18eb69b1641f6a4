/*
 * Checks which project a corrected delivery sends, by opening the form on a served answer and
 * saving it unchanged.
 */
import { expect, it } from 'vitest'
import { openForm } from '../kit/testing'
import { loggedInPhone, serve } from '../testing'
import { XSDeliveryUpdate } from './XSDelivery'

// An empty stored project differs from a missing one: '' is sent as '', while without the key the
// goods' X2 is sent.
it.each([
  ['as it was stored', { ProjectCode: 'X1' }, 'X2', 'X1'],
  ['none where none was stored', { ProjectCode: '' }, 'X2', ''],
  ['that of its first goods where the bill tells nothing of it', {}, 'X2', 'X2'],
  ['a blank where nobody knows it', {}, '', ' '],
])('corrects a delivery with its project: %s', async (_, stored, ofGoods, sent) => {
  loggedInPhone()
  const told =
    'DeptCode PersonCode WareHouseCode BaccCode BusinessTypeID CompanyID SellTypeCode BillingTypeCode'
  // Every code gets '1', so that no required field stops the save.
  const main = Object.fromEntries([...told.split(' '), 'DeliveryModeCode'].map(key => [key, '1']))
  const data = { MainTable: [{ ...main, ...stored }], SubTable: [{ Quantity: 1, ProjectCode: ofGoods }] }
  const server = serve({ '/XSDelivery/getOne': { code: 200, data } })
  const { save } = await openForm(XSDeliveryUpdate, { id: '7' })
  await save()
  expect(server.bodies('/XSDelivery/Update')).toMatchObject([{ map: { ProjectCode: sent } }])
})
