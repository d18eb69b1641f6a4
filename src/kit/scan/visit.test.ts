import { beforeEach, expect, it, vi } from 'vitest'
import type { Tables } from '../../lib/server'
import { windows, type Extras, type PageWindow } from '../../lib/windows'
import { tips } from '../../lib/tips'
import { later, loggedInPhone, openPage, serve, settle, toasts, told } from '../../testing'
import { newBatch } from './calls'
import * as pages from './pages'
import { scanVisit, type Visit } from './visit'

const resolved = (body: Record<string, unknown>) => ({
  code: 200,
  data: {
    MainTable: [{ BasicBarcode: `S-${body.BasicBarcode}`, BarcodeDetails: `货品 ${body.BasicBarcode}` }],
  },
})
const noAnswer = () => {
  throw new Error('cut')
}
const who = { userName: 'U01', dbName: 'db', uuid: 'D1' }

let bill: PageWindow
let visit: Promise<Visit | undefined>

function open(name: keyof typeof pages, extras: Extras) {
  visit = bill.answerOf<Visit>('/kit/' + name, { Guid: 'G1', ...extras })
  const window = windows.at(-1)!
  return { window, ...scanVisit(pages[name].definition!, window) }
}

beforeEach(() => {
  loggedInPhone()
  bill = openPage('Trustee/Bill')
})

it('draws batch ids of eight random numbers', () => {
  for (let turn = 0; turn < 200; turn++)
    expect(newBatch()).toMatch(/^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/)
})

it('puts codes into a new batch, each together with those the bill had', async () => {
  const server = serve({ '/ScanningBar': resolved })
  const { window, state, take } = open('saoma', {
    BaccCode: 'K1',
    BasicBarcodeArr: ['旧货品'],
    OldBarcodeArr: ['OLD'],
    LimitMaterialTable: [{ MatInCode: '10101' }],
    BillCode: 'NK11',
  })
  await take('A')
  await take('B')
  await take('A')
  await settle()
  expect(state.texts).toEqual(['旧货品', '货品 A', '货品 B'])

  window.back()
  const { Guid, changed } = (await visit)!
  expect(await changed).toBe(true)
  const datas =
    '{"title":"","LimitMaterialTable":[{"MatInCode":"10101"}],"LimitBatchTable":[],"LimitUniqueTable":[],"InOutBarTable":[]}'
  expect(server.bodies('/CreateData').map(body => Object.entries(body))).toEqual([
    Object.entries({
      userName: 'U01',
      dbName: 'db',
      datas,
      uuid: 'D1',
      BaccCode: 'K1',
      unitType: 'HX',
      Guid,
      BillCode: 'NK11',
    }),
  ])
  expect(server.bodies('/ScanningBar')[0]).toEqual({ BasicBarcode: 'A', ...who, Guid })
  expect(server.bodies('/InsertBar')[1]).toEqual({
    ...who,
    unitType: 'HX',
    datas: `{"title":"","InOutBarTable":[{"BarServiceID":"${Guid}","BasicBarcode":"OLD"},{"BarServiceID":"${Guid}","BasicBarcode":"S-B"}]}`,
  })
})

it('names a refusal and goes on', async () => {
  const server = serve({ '/ScanningBar': { code: 500, message: '条码不存在' } })
  const { window, state, take } = open('saoma', {})
  await take('X')
  server.handlers['/ScanningBar'] = resolved
  server.handlers['/InsertBar'] = { code: 500, message: '不是本单货品' }
  await take('Y')
  await settle()
  expect(told()).toEqual(['条码不存在', '不是本单货品'])
  expect(state.texts).toEqual([])
  window.back()
  expect(await (await visit)!.changed).toBe(false)
})

it('asks for no code while its batch is refused, and begins it again with the next one', async () => {
  const server = serve({ '/CreateData': { code: 500, message: '数据库忙' }, '/ScanningBar': resolved })
  const { state, take } = open('saoma', {})
  await settle()
  await take('A')
  expect([server.bodies('/ScanningBar'), told()]).toEqual([[], ['数据库忙']])
  delete server.handlers['/CreateData']
  await take('A')
  await settle()
  expect(state.texts).toEqual(['货品 A'])
})

it('goes on after calls without an answer, and takes the code again', async () => {
  const server = serve({ '/CreateData': noAnswer, '/ScanningBar': resolved, '/InsertBar': noAnswer })
  const { state, take } = open('saoma', {})
  const again = vi.fn()
  await settle()
  await take('A', again)
  expect(server.bodies('/ScanningBar'), 'no batch has begun').toEqual([])
  // It has begun all the same, and nothing begins twice.
  server.handlers['/CreateData'] = { code: 500, message: '扫描批次号无效' }
  await take('A', again)
  await settle()
  expect(told()).toEqual(Array(2).fill('网络不给力，请稍后再试'))
  expect(again).toHaveBeenCalledTimes(2)
  // The batch may hold the code already, and the server would refuse to look it up once more.
  Object.assign(server.handlers, {
    '/InsertBar': undefined,
    '/ScanningBar': { code: 500, message: '已扫描' },
  })
  await take('A', again)
  await settle()
  expect(state.texts).toEqual(['货品 A'])
})

it('lists each code with its own answer, and lets the bill page wait for the last one', async () => {
  const first = later()
  const second = later()
  const inserts = [first, second]
  serve({ '/ScanningBar': resolved, '/InsertBar': () => inserts.shift()!.promise })
  const { window, state, take } = open('saoma', {})
  await take('A')
  await take('B')
  second.answer({ code: 500, message: '超出数量' })
  await settle()
  window.back()
  let changed: boolean | undefined
  void visit.then(visit => visit!.changed).then(known => (changed = known))
  await settle()
  expect(changed).toBeUndefined()
  first.answer({ code: '200' })
  await settle()
  expect(changed).toBe(true)
  expect(state.texts).toEqual(['货品 A'])
})

it.each([
  ['goes into the batch', {}, true, []],
  [
    'is named when it is refused',
    { '/InsertBar': { code: 500, message: '超出数量' } },
    false,
    ['A 超出数量'],
  ],
  [
    'is named when it gets no answer',
    { '/InsertBar': noAnswer },
    false,
    [' 这些条码没有处理完成，请核对：\nA', '网络不给力，请稍后再试'],
  ],
])('a code that is known only after the page has been left %s', async (_, handlers, changed, said) => {
  const slow = later()
  serve({ '/ScanningBar': () => slow.promise, ...handlers })
  const { window, take } = open('saoma', {})
  void take('A')
  window.back()
  slow.answer(resolved({ BasicBarcode: 'A' }))
  expect(await (await visit)!.changed).toBe(changed)
  const dialogs = tips.dialogs.splice(0).map(({ title, text }) => `${title} ${text}`)
  expect([...dialogs, ...toasts()].filter(text => text !== '扫码完成!')).toEqual(said)
})

it('takes a code out that was read before its batch had begun', async () => {
  const slow = later()
  const server = serve({ '/CreateData': () => slow.promise })
  const { window, take } = open('saomaUpdate', {})
  void take('A')
  window.back()
  slow.answer({ code: 200 })
  expect(await (await visit)!.changed).toBe(true)
  expect(server.bodies('/RemoveBar')).toHaveLength(1)
})

it('has the bill looked at again after a removal without an answer', async () => {
  serve({ '/RemoveBar': noAnswer })
  const { window, take } = open('saomaDel', {})
  await take('A')
  window.back()
  expect(await (await visit)!.changed).toBe(true)
})

it.each([
  ['saomaDel', {}],
  ['saomaUpdate', { InOutBarTable: [{ BasicBarcode: 'A', Quantity: 5 }] }],
] as const)('%s takes codes out', async (name, extras) => {
  const left = { BarDetailTable: [{ BasicBarcode: 'A1', BarcodeDetails: 'A1 垫圈' }] }
  const server = serve({ '/ServerData': { code: 200, data: left } })
  const { window, state, take } = open(name, { BasicBarcodeArr: ['A 螺栓', 'A1 垫圈'], ...extras })
  await take('A')
  expect(state.texts).toEqual(['A1 垫圈'])
  window.back()
  const { Guid, changed } = (await visit)!
  expect([Guid, await changed]).toEqual(['G1', true])
  expect(server.bodies('/RemoveBar')).toEqual([{ BasicBarcode: 'A', ...who, Guid }])
  const begun = server.bodies('/CreateData').map(({ datas }) => JSON.parse(String(datas)) as Tables)
  expect(begun.map(({ InOutBarTable }) => InOutBarTable)).toEqual(Object.values(extras))
})
