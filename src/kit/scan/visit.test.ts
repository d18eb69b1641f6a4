/*
 * Plays whole visits to the scan pages: a bill opens one, codes are read, the window goes back,
 * and the bill asks whether its codes have changed. The server's handlers are exchanged between
 * the steps, so that a call can be refused, cut off or held up at a chosen moment. The tests then
 * compare the bodies that were sent with what the user has been shown.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { Tables } from '../../lib/server'
import { windows, type Extras, type PageWindow } from '../../lib/windows'
import { later, loggedInPhone, openPage, serve, settle, toasts, told } from '../../testing'
import { newBatch } from './calls'
import * as pages from './pages'
import { scanVisit, type Visit } from './visit'

/**
 * The server gives back another code than the one scanned, S-A for A, and a text to show. So a
 * test can tell which of the three is used where.
 */
const resolved = (body: Record<string, unknown>) => ({
  code: 200,
  data: {
    MainTable: [{ BasicBarcode: `S-${body.BasicBarcode}`, BarcodeDetails: `货品 ${body.BasicBarcode}` }],
  },
})
/**
 * Unlike an answer with code 500, this leaves open whether the server has done what it was asked.
 */
const noAnswer = () => {
  throw new Error('cut')
}
const who = { userName: 'U01', dbName: 'db', uuid: 'D1' }

let bill: PageWindow
let visit: Promise<Visit | undefined>

function open(name: keyof typeof pages, extras: Extras) {
  // Not awaited, since the answer comes only when the window goes back. Extras with a Guid of
  // their own would replace G1.
  visit = bill.answerOf<Visit>('/kit/' + name, { Guid: 'G1', ...extras })
  const window = windows.at(-1)!
  return { window, ...scanVisit(pages[name].definition!, window) }
}

beforeEach(() => {
  loggedInPhone()
  bill = openPage('Trustee/Bill')
})

it('draws batch ids of eight random numbers', () => {
  // One draw proves little: a number that has lost its leading zero makes its group too short, but
  // only about one in sixteen begins with a zero.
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
  // A is in the batch already, so reading it again adds no third text.
  await take('A')
  await settle()
  expect(state.texts).toEqual(['旧货品', '货品 A', '货品 B'])

  window.back()
  const { Guid, changed } = (await visit)!
  expect(await changed()).toBe(true)
  const datas =
    '{"title":"","LimitMaterialTable":[{"MatInCode":"10101"}],"LimitBatchTable":[],"LimitUniqueTable":[],"InOutBarTable":[]}'
  // Entries are compared instead of objects because toEqual ignores the order of keys, and here
  // the order counts too. The list has one element: the codes share a single batch.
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
  // The second call is that for B. It carries the bill's old code again, and S-B as the server
  // named it, but not S-A, which went in with the first.
  expect(server.bodies('/InsertBar')[1]).toEqual({
    ...who,
    unitType: 'HX',
    datas: `{"title":"","InOutBarTable":[{"BarServiceID":"${Guid}","BasicBarcode":"OLD"},{"BarServiceID":"${Guid}","BasicBarcode":"S-B"}]}`,
  })
})

it('names a refusal and goes on', async () => {
  const server = serve({ '/ScanningBar': { code: 500, message: '条码不存在' } })
  const { window, state, take } = open('saoma', {})
  // X is refused when it is looked up, Y only when it is to go into the batch. Both must end the
  // same way: a message, no text and no change.
  await take('X')
  server.handlers['/ScanningBar'] = resolved
  server.handlers['/InsertBar'] = { code: 500, message: '不是本单货品' }
  await take('Y')
  await settle()
  expect(told()).toEqual(['条码不存在', '不是本单货品'])
  expect(state.texts).toEqual([])
  window.back()
  expect(await (await visit)!.changed()).toBe(false)
})

describe('while the server gives no answer', () => {
  beforeEach(() => void vi.useFakeTimers())
  afterEach(() => void vi.useRealTimers())
  // Without an argument it lasts as long as the queue rests after a failure.
  const wait = (time = 3000) => vi.advanceTimersByTimeAsync(time)

  it('lets codes wait, tries one at a time, and sends the others when that has got through', async () => {
    const server = serve({ '/CreateData': { code: 500, message: '数据库忙' }, '/ScanningBar': resolved })
    const { state, queue, take } = open('saoma', {})
    for (const code of ['A', 'B', 'C']) void take(code)
    await wait(0)
    expect([server.bodies('/ScanningBar'), queue.stuck]).toEqual([[], '数据库忙'])
    // It begins all the same, and nothing begins twice.
    server.handlers['/CreateData'] = noAnswer
    await wait()
    Object.assign(server.handlers, {
      '/CreateData': { code: 500, message: '扫描批次号无效' },
      '/InsertBar': noAnswer,
    })
    // Four rests of three seconds give four calls, though three codes wait: one try after each
    // rest. As the codes take turns, each has been looked up by the end.
    await wait(12_000)
    expect([server.bodies('/InsertBar').length, queue.codes.length, told()]).toEqual([4, 3, []])
    // The batch may hold them by now, and the server would refuse to look them up once more.
    Object.assign(server.handlers, {
      '/InsertBar': { code: 200 },
      '/ScanningBar': { code: 500, message: '已扫描' },
    })
    await wait()
    // Sorted, because the code that gets through first need not be the one scanned first.
    expect(state.texts.sort()).toEqual(['货品 A', '货品 B', '货品 C'])
    expect([queue, toasts()]).toEqual([{ codes: [], stuck: '' }, Array(3).fill('扫码完成!')])
  })

  it.each([
    ['go on', true, 3],
    ['stop with it', false, 1],
  ])('codes %s while their bill is open, and can be given up', async (_, isOpen, tries) => {
    const server = serve({ '/ScanningBar': noAnswer })
    const { window, take } = open('saoma', { isOpen: () => isOpen })
    void take('A')
    window.back()
    const { changed, queue } = (await visit)!
    // Tries fall at 0, 3 and 6 seconds, which makes three within seven. The scan window is closed
    // in both cases, so it is the bill that decides whether they go on.
    await wait(7000)
    expect(server.bodies('/ScanningBar')).toHaveLength(tries)
    queue.drop()
    expect(await changed()).toBe(false)
  })

  it('begins the batch anew, with all that it held, where the server has given it up meanwhile', async () => {
    const server = serve({ '/ScanningBar': resolved })
    const { state, take } = open('saoma', { OldBarcodeArr: ['OLD'] })
    await take('A')
    server.handlers['/InsertBar'] = noAnswer
    void take('B')
    await wait(0)
    const gone = { code: 500, message: '扫描批次不存在' }
    // Codes are refused until a second CreateData has been sent, so B can get in only by way of a
    // new batch.
    Object.assign(server.handlers, {
      '/InsertBar': () => (server.bodies('/CreateData').length > 1 ? { code: 200 } : gone),
      '/ServerData': gone,
    })
    await wait()
    // Of the last two calls the first is wanted: it brings back what the lost batch held, before B
    // follows.
    const [last] = server.bodies('/InsertBar').slice(-2)
    expect([state.texts, String(last!.datas)]).toEqual([
      ['货品 A', '货品 B'],
      expect.stringMatching(/OLD.*S-A/),
    ])
  })

  it('takes a code out once', async () => {
    const server = serve({ '/RemoveBar': noAnswer })
    const { window, take } = open('saomaDel', {})
    void take('A')
    await wait(0)
    // The first call had no answer but may have worked. That the code is no longer there now
    // counts as success, not as a refusal to be shown.
    server.handlers['/RemoveBar'] = { code: 500, message: '条码不在本单中' }
    await wait()
    window.back()
    expect([told(), await (await visit)!.changed()]).toEqual([['移除完成!'], true])
  })
})

it('deals with one code after the other, and lets the bill page wait for the last one', async () => {
  const first = later()
  const server = serve({ '/ScanningBar': resolved, '/InsertBar': () => first.promise })
  const { window, state, take } = open('saoma', {})
  void take('A')
  void take('B')
  await settle()
  // B is not even looked up while A is still on its way into the batch.
  expect(server.bodies('/ScanningBar')).toHaveLength(1)
  window.back()
  let changed: boolean | undefined
  void visit.then(visit => visit!.changed()).then(known => (changed = known))
  await settle()
  expect(changed).toBeUndefined()
  // Set before A is answered, so that it meets B alone. A's call is already out and gets the
  // answer below, whose code is text and counts as success all the same.
  server.handlers['/InsertBar'] = { code: 500, message: '超出数量' }
  first.answer({ code: '200' })
  await settle()
  expect([changed, state.texts, told()]).toEqual([true, ['货品 A'], ['超出数量', '扫码完成!']])
})

it('takes a code out that was read before its batch had begun', async () => {
  const slow = later()
  const server = serve({ '/CreateData': () => slow.promise })
  const { window, take } = open('saomaUpdate', {})
  void take('A')
  window.back()
  // The window has gone back by now, and still the code must be taken out once the batch has
  // begun.
  slow.answer({ code: 200 })
  expect(await (await visit)!.changed()).toBe(true)
  expect(server.bodies('/RemoveBar')).toHaveLength(1)
})

it.each([
  ['saomaDel', {}],
  ['saomaUpdate', { InOutBarTable: [{ BasicBarcode: 'A', Quantity: 5 }] }],
] as const)('%s takes codes out', async (name, extras) => {
  const left = { BarDetailTable: [{ BasicBarcode: 'A1', BarcodeDetails: 'A1 垫圈' }] }
  const server = serve({ '/ServerData': { code: 200, data: left } })
  // A is also how the text of A1 begins. Only the text of A may go, so what is left can't be found
  // by comparing beginnings.
  const { window, state, take } = open(name, { BasicBarcodeArr: ['A 螺栓', 'A1 垫圈'], ...extras })
  await take('A')
  expect(state.texts).toEqual(['A1 垫圈'])
  window.back()
  const { Guid, changed } = (await visit)!
  expect([Guid, await changed()]).toEqual(['G1', true])
  expect(server.bodies('/RemoveBar')).toEqual([{ BasicBarcode: 'A', ...who, Guid }])
  const begun = server.bodies('/CreateData').map(({ datas }) => JSON.parse(String(datas)) as Tables)
  // Without extras there are no values, and no batch may be begun. With the table there is one
  // value, and one CreateData that carries it.
  expect(begun.map(({ InOutBarTable }) => InOutBarTable)).toEqual(Object.values(extras))
})
