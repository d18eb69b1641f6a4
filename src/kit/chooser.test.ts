/*
 * Runs the chooser through a whole form with a fake server: first how stored codes get the names
 * they are shown with, from lists asked for when the page starts, then when a filled field offers
 * to be emptied again.
 */
import { expect, it } from 'vitest'
import { NONE } from '../lib/choose'
import { loggedInPhone, serve } from '../testing'
import { updates } from './definitions/form'
import { looked, picked } from './fields'
import { textIn } from './kinds'
import { openForm } from './testing'

it('names a choice that came as a code from its list, or by the code', async () => {
  loggedInPhone()
  const server = serve({
    '/X/getOne': {
      code: 200,
      data: { MainTable: [{ SettleCode: '02', SellTypeCode: '9 ', DeptCode: 'D1' }] },
    },
    '/admin/getSettleHelp': { rows: [{ SettleCode: '02  ', SettleName: '转账' }], total: 1 },
    '/admin/getSellTypeHelp': { rows: [{ SellTypeCode: '1', SellTypeName: '内销' }], total: 1 },
    '/X/Update': { code: 200 },
  })
  const header = [
    looked('Settle', '结算方式', 'Settle'),
    looked('SellType', '销售类型', 'SellType'),
    picked('Dept', '部门', 'DeptRef'),
  ]
  const saves = updates('/X/Update')
  const { form } = await openForm({ definition: { title: '', header, corrects: '/X/getOne', saves } })
  // '02' finds its name although the list pads that code with blanks. '9 ' matches no row, and the
  // department has no short list, so both show their codes.
  expect(header.map(field => textIn(field, form.values))).toEqual(['转账', '9 ', 'D1'])
  await form.insert()
  // Names found for display stay out of the request, and '9 ' keeps its blank.
  expect(server.bodies('/X/Update')[0]!.map).toEqual({ SettleCode: '02', SellTypeCode: '9 ', DeptCode: 'D1' })
})

it('lets a choice be taken out where it was made, unless the bill needs it or the page proposes it', async () => {
  loggedInPhone()
  serve({ '/admin/getSettleHelp': { rows: [{ SettleCode: '02', SettleName: '转账' }], total: 1 } })
  const header = [
    looked('Settle', '结算方式', 'Settle'),
    picked('Project', '项目', 'ProjectRef'),
    picked('Person', '库管员', 'PersonRef'),
    picked('Counterman', '经办人', 'CountermanRef'),
  ]
  const definition = { title: '', header, checks: { ProjectCode: '请填写项目' }, saves: updates('/X/Update') }
  const { form, choose } = await openForm({ definition })
  await choose('SettleCode', '转账')
  await choose('SettleCode', NONE)
  expect(form.values).toMatchObject({ SettleCode: '', SettleName: '' })
  // Both are filled first, since an empty field gives `clears: false` anyway and would prove
  // nothing.
  for (const key of ['ProjectCode', 'PersonCode']) {
    await choose(key, { code: '1', name: '甲' })
    expect(await choose(key)).toMatchObject({ clears: false })
  }
  expect(await choose('CountermanCode'), 'nobody to be taken out').toMatchObject({ clears: false })
})
