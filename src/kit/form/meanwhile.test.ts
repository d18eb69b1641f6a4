import { beforeEach, expect, it } from 'vitest'
import type { Row } from '../../lib/server'
import { tips } from '../../lib/tips'
import { answerDialog, loggedInPhone, serve, settle, toasts } from '../../testing'
import { updates, type FormDefinition } from '../definitions/form'
import { looked, number, remark } from '../fields'
import { openForm } from '../testing'

const definition: FormDefinition = {
  title: '',
  corrects: '/X/getOne',
  header: [
    looked('WareHouse', '仓库', 'WareHouse'),
    number('PayMoney', '付款金额', 2),
    remark('Remark', '备注'),
  ],
  lines: { title: 'Name', fields: [number('InQuantity', '数量', 4)] },
  saves: updates('/X/Update'),
}
const scanned: FormDefinition = { ...definition, lines: { title: 'Name', fields: [] }, batch: {} }

const stored = () => ({
  MainTable: [
    { WareHouseCode: 'W1 ', WareHouseName: '原料库', PayMoney: '12000.0000', Remark: '', ReadAt: '9:00' },
  ],
  SubTable: [{ InQuantity: '5.0000' }, { InQuantity: 7 }],
  InOutBarTable: [
    { BasicBarcode: 'B1', Quantity: 1 },
    { BasicBarcode: 'B2', Quantity: 1 },
  ] as Row[],
})
type Stored = ReturnType<typeof stored>

beforeEach(() => void loggedInPhone())

/** Somebody corrects a bill on which another works at the same time. */
async function correct(other: (bill: Stored) => unknown, page = definition) {
  const bill = stored()
  const server = serve({ '/X/getOne': () => ({ code: 200, data: structuredClone(bill) }) })
  const { form, window, enter } = await openForm({ definition: page }, { id: '7' })
  enter('Remark', '加急')
  other(bill)
  async function save() {
    void form.insert()
    await settle()
  }
  return { server, save, values: form.values, window, sent: () => server.bodies('/X/Update') }
}

it.each<[string, (bill: Stored) => unknown, string, FormDefinition?]>([
  ['a figure', ({ MainTable: [bill] }) => (bill!.PayMoney = '1111.0000'), '付款金额：12000.00 → 1111.00'],
  [
    'a choice',
    ({ MainTable: [bill] }) => Object.assign(bill!, { WareHouseCode: 'W2', WareHouseName: '成品库' }),
    '仓库：原料库 → 成品库',
  ],
  ['a line', ({ SubTable }) => (SubTable[1]!.InQuantity = 6), '第2行数量：7 → 6'],
  ['fewer lines', ({ SubTable }) => SubTable.pop(), '明细行数：2 → 1'],
  ['fewer codes', ({ InOutBarTable }) => InOutBarTable.pop(), '条码数：2 → 1', scanned],
])('names what another has changed before taking it back: %s', async (_, other, news, page) => {
  const { sent, save, window, values } = await correct(other, page)
  await save()
  expect((await answerDialog(-1)).split('\n').slice(1, -1)).toEqual([news])
  expect(sent()).toEqual([])
  expect([window.round, values.Remark], 'whoever goes back has chosen nothing').toEqual([0, '加急'])

  await save()
  await answerDialog(1)
  expect([sent().length, toasts()]).toEqual([1, ['修改成功!']])
})

it('begins anew with what another has stored, where its user wants that', async () => {
  const { sent, save, window } = await correct(({ SubTable }) => SubTable.pop())
  await save()
  await answerDialog(0)
  expect([window.round, sent()]).toEqual([1, []])
})

it.each<[string, (bill: Stored) => unknown]>([
  ['nothing has changed', () => {}],
  ['no save sends it', ({ MainTable: [bill] }) => (bill!.ReadAt = '9:05')],
  ['both want the same', ({ MainTable: [bill] }) => (bill!.Remark = '加急')],
])('asks nothing where %s', async (_, other) => {
  const { sent, save } = await correct(other)
  await save()
  expect([tips.dialogs, sent().length]).toEqual([[], 1])
})

it('saves nothing while nobody can tell what is stored', async () => {
  const { server, save, values, sent } = await correct(() => {})
  server.handlers['/X/getOne'] = () => Promise.reject(new Error('cut'))
  await save()
  expect([sent(), values.Remark, toasts()]).toEqual([[], '加急', ['网络不给力，请稍后再试']])
})
