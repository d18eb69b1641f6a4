import { expect, it } from 'vitest'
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
  expect(header.map(field => textIn(field, form.values))).toEqual(['转账', '9 ', 'D1'])
  await form.insert()
  expect(server.bodies('/X/Update')[0]!.map).toEqual({ SettleCode: '02', SellTypeCode: '9 ', DeptCode: 'D1' })
})
