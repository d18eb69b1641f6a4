/*
 * Drives `scannedCodes` through opening, taking, closing and saving against an imitated server
 * that keeps its batches in `kept`. Tests swap entries of `server.handlers`, or clear `kept`, to
 * have calls refused, cut or left hanging, and often put the old handler back to see the codes get
 * through after all. They compare what the phone holds, what the user was told and which calls
 * went out. The clock is faked, so a retry is due only when `wait` moves it.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { Row, Tables } from '../../lib/server'
import { later, loggedInPhone, serve, told } from '../../testing'
import { batches, codeRow } from '../testing'
import { newBatch } from './calls'
import { scannedCodes } from './codes'

const who = { userName: 'U01', dbName: 'db', uuid: 'D1' }
const stored = [
  { BasicBarcode: 'A ', BarcodeDetails: 'A 螺栓', Quantity: 5 },
  { BasicBarcode: 'A1', BarcodeDetails: 'A1 垫圈', Quantity: 7 },
]
const judged = () => ({ BaccCode: 'K1', BillCode: 'NK11', LimitMaterialTable: [{ MatInCode: '10101' }] })

function open(bill?: Parameters<typeof scannedCodes>[0]) {
  const { answers, kept } = batches()
  const server = serve(answers)
  const codes = scannedCodes(bill)
  const texts = () => codes.state.codes.map(({ BasicBarcode }) => BasicBarcode)
  return { ...codes, texts, server, kept }
}
/**
 * Fails without any answer, so it says nothing about a code, unlike a handler that gives `{ code:
 * 500 }`.
 */
const cut = () => Promise.reject(new Error('cut'))
const rowsIn = ({ datas }: Row) => (JSON.parse(String(datas)) as Tables).InOutBarTable

beforeEach(() => {
  loggedInPhone()
  vi.useFakeTimers()
})
afterEach(() => void vi.useRealTimers())
/**
 * `wait(0)` lets settle what needs no time; the default is one round of retries, which come 3 s
 * apart.
 */
const wait = (time = 3000) => vi.advanceTimersByTimeAsync(time)

// One draw in sixteen is below 0x1000 and needs padding, as 0x2f becomes '002f'. Among 200 ids of
// eight numbers that happens about a hundred times, so a missing pad would show.
it('draws batch ids of eight random numbers', () => {
  for (let turn = 0; turn < 200; turn++)
    expect(newBatch()).toMatch(/^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/)
})

// The batch begins empty: 'A' and 'A1' come along as `before` of each insert, so the one for '*B'
// carries A, A1 and B.
it('puts codes into a new batch, each together with those the bill had, and has the server make lines of them', async () => {
  const { state, server, texts, ...codes } = open({ stored, judged })
  codes.open(false)
  for (const code of ['*B', 'C']) await codes.take(code)
  await wait(0)
  expect(texts()).toEqual(['A ', 'A1', 'B', 'C'])
  codes.close()
  await wait(0)
  expect([texts(), state.lines.length]).toEqual([['A', 'A1', 'B', 'C'], 4])

  expect(server.calls.map(({ path }) => path.slice(1)).join()).toBe(
    'CreateData,ScanningBar,InsertBar,ScanningBar,InsertBar,ServerData',
  )
  const [begun, scanned, put] = server.calls.map(({ body }) => body)
  const Guid = await codes.toSave()
  const datas =
    '{"title":"","LimitMaterialTable":[{"MatInCode":"10101"}],"LimitBatchTable":[],"LimitUniqueTable":[],"InOutBarTable":[]}'
  // Compared as entries, since `toEqual` on two objects would let the fields come in another
  // order.
  expect(Object.entries(begun!)).toEqual(
    Object.entries({
      ...{ userName: 'U01', dbName: 'db', datas, uuid: 'D1', BaccCode: 'K1', unitType: 'HX', Guid },
      BillCode: 'NK11',
    }),
  )
  expect(scanned).toEqual({ BasicBarcode: '*B', ...who, Guid })
  const rows = ['A', 'A1', 'B'].map(code => `{"BarServiceID":"${Guid}","BasicBarcode":"${code}"}`)
  expect(put).toEqual({
    ...who,
    unitType: 'HX',
    datas: `{"title":"","InOutBarTable":[${rows}]}`,
  })
})

// 'X' is refused and leaves the batch as it was, so one `/CreateData` serves all three. '*A1' is
// not among the phone's texts: `takeOut` asks for the batch's content, misses 'A1' there and
// concludes that this is what went.
it('takes codes out, first out of a batch that begins with the stored ones, then out of that', async () => {
  const { server, texts, kept, ...codes } = open({ stored })
  for (const code of ['A', 'X', '*A1']) {
    codes.open(true)
    await codes.take(code)
    codes.close()
    await wait(0)
  }
  const rows = [
    { BasicBarcode: 'A ', Quantity: 5 },
    { BasicBarcode: 'A1', Quantity: 7 },
  ]
  expect([texts(), told(), server.bodies('/CreateData').map(rowsIn)]).toEqual([
    [],
    ['条码不在本单中', '移除完成!', '移除完成!'],
    [rows],
  ])
  const [Guid] = kept.keys()
  expect(server.bodies('/RemoveBar')[0]).toEqual({ BasicBarcode: 'A', ...who, Guid })
  expect(await codes.toSave()).toBe(Guid)
})

it('keeps its batch when somebody has looked at the scanner', async () => {
  const { server, ...codes } = open()
  codes.open(false)
  await codes.take('A')
  codes.close()
  await wait(0)
  // `server.calls` goes on growing, so its length is taken now, to tell later calls from these.
  const [Guid, { length }] = [await codes.toSave(), server.calls]
  for (const isOut of [false, true]) {
    codes.open(isOut)
    codes.close()
    await wait(0)
  }
  expect([await codes.toSave(), server.calls.slice(length).map(({ path }) => path)]).toEqual([
    Guid,
    ['/CreateData'],
  ])
})

it('names a refusal and goes on', async () => {
  const { server, texts, ...codes } = open()
  codes.open(false)
  server.handlers['/ScanningBar'] = { code: 500, message: '条码不存在' }
  await codes.take('X')
  await wait(0)
  Object.assign(server.handlers, batches().answers, { '/InsertBar': { code: 500 } })
  // Two tables that are there but empty mean a batch without codes, not a lost one, so the refusal
  // is laid on 'Y' at once. This must follow the assign, which would overwrite it.
  server.handlers['/ServerData'] = { code: 200, data: { BarDetailTable: [], BarSummaryTable: [] } }
  server.handlers['/ScanningBar'] = { code: 200, data: { MainTable: [{ BasicBarcode: 'Y' }] } }
  await codes.take('Y')
  await wait(0)
  expect([told(), texts()]).toEqual([['条码不存在', '无法使用此条码'], []])
})

it('keeps its codes where the server tells nothing but lines', async () => {
  const { server, state, texts, ...codes } = open()
  // A line without any codes makes `contentOf` leave `codes` undefined. `hasLost` then compares
  // the phone's codes with themselves, and the second 'A' is named as scanned already instead of
  // pointing to a lost batch.
  const data = { BarDetailTable: [], BarSummaryTable: [{ MatInCode: '1' }] }
  server.handlers['/ServerData'] = { code: 200, data }
  codes.open(false)
  for (const code of ['A', 'B', 'A']) await codes.take(code)
  await wait(0)
  codes.close()
  await wait(0)
  expect([texts(), state.lines, told()]).toEqual([
    ['A', 'B'],
    data.BarSummaryTable,
    ['条码已扫描', '扫码完成!', '扫码完成!'],
  ])
})

// Either answer makes `hasLost` say yes for an empty batch, so the refusal of 'X' is at first put
// down to the server. The tries at 0, 3 and 6 s each use another batch; the third brings `untold`
// to MOST, and the code itself is blamed.
it.each([
  ['refuses to read', { code: 500, message: '没有数据' }],
  ['leaves out the tables of', { code: 200, data: {} }],
])('names a wrong code also where the server %s a batch without codes', async (_, answer) => {
  const { server, state, kept, ...codes } = open()
  const { '/ServerData': reads } = server.handlers
  server.handlers['/ServerData'] = (body: Row) =>
    kept.get(body.Guid)?.size ? (reads as (body: Row) => object)(body) : answer
  server.handlers['/ScanningBar'] = { code: 500, message: '条码不存在' }
  codes.open(false)
  void codes.take('X')
  await wait(0)
  expect(state.stuck).toBe('条码不存在')
  await wait(6000)
  expect([told(), state.waiting]).toEqual([['条码不存在'], []])
})

it('goes by what a batch holds where the server does not say that it has begun', async () => {
  const { server, texts, kept, ...codes } = open({ stored: [...stored, stored[0]!] })
  const { '/CreateData': begins } = server.handlers
  server.handlers['/CreateData'] = { code: 500, message: '数据库忙' }
  await expect(codes.toSave()).rejects.toThrow('数据库忙')
  // The batch does begin here, though the answer doesn't say so. Its content, A and A1, passes for
  // the three stored rows because `areSame` drops doubles.
  server.handlers['/CreateData'] = (body: Row) => ({ ...(begins as (body: Row) => object)(body), code: '' })
  expect([...kept.get(await codes.toSave())!]).toEqual(['A', 'A1'])
  codes.open(false)
  await codes.take('B')
  codes.close()
  await wait(0)
  expect([texts(), codes.isTold()], 'one that was stored twice is there once').toEqual([
    ['A', 'A1', 'B'],
    true,
  ])
})

describe('when a server takes its time', () => {
  it('has the last of twelve codes, scanned one a second, within three seconds', async () => {
    const { server, texts, ...codes } = open()
    for (const [path, answer] of Object.entries(server.handlers))
      server.handlers[path] = async (body: Row) => {
        await new Promise(resolve => setTimeout(resolve, 1200))
        return (answer as (body: Row) => object)(body)
      }
    codes.open(false)
    await wait()
    let isRead = 0
    // Each call takes 1.2 s. The last code is scanned 11 s after the first, read at 12.2 and in at
    // 13.4, so at 12 s eleven are read and at 13.5 all are in. One code after another would take
    // 12 × 2.4 = 28.8 s.
    for (let code = 0; code < 12; code++) {
      void codes.take(`C${code}`).then(() => isRead++)
      await wait(1000)
    }
    expect(isRead, 'the camera reads the next code before this one is in').toBe(11)
    await wait(1500)
    expect(texts()).toHaveLength(12)
  })

  it('lets the camera rest until the server knows the code', async () => {
    const { server, ...codes } = open()
    const slow = later()
    server.handlers['/ScanningBar'] = () => slow.promise
    codes.open(false)
    const read = vi.fn()
    void codes.take('A').then(read)
    await wait()
    expect(read).not.toHaveBeenCalled()
    // `next` is called before the answer is judged, so a refusal frees the camera too.
    slow.answer({ code: 500 })
    await wait(0)
    expect(read).toHaveBeenCalled()
  })
})

describe('while the server gives no answer', () => {
  it('lets codes wait, tries one at a time, and sends the others when that has got through', async () => {
    const { server, state, texts, ...codes } = open()
    const { '/CreateData': begins } = server.handlers
    server.handlers['/CreateData'] = { code: 500, message: '数据库忙' }
    codes.open(false)
    for (const code of ['A', 'B', 'C']) void codes.take(code)
    await wait(0)
    expect([server.bodies('/ScanningBar').length, state.stuck]).toEqual([3, '数据库忙'])
    server.handlers['/CreateData'] = begins
    const { '/InsertBar': puts } = server.handlers
    server.handlers['/InsertBar'] = cut
    await wait(9000)
    const asked = server.bodies('/ScanningBar').map(({ BasicBarcode }) => BasicBarcode)
    asked.splice(0, 3)
    // A code that fails goes to the end of `waiting`, so the single tries at 3, 6 and 9 s ask for
    // three different codes.
    expect([new Set(asked).size, asked.length, state.waiting.length]).toEqual([3, 3, 3])
    server.handlers['/InsertBar'] = puts
    await wait()
    expect([texts().sort(), state.stuck]).toEqual([['A', 'B', 'C'], ''])
  })

  it('goes on without what hangs, where the server has failed with another code since', async () => {
    const { server, texts, state, ...codes } = open()
    const { '/ScanningBar': asks } = server.handlers
    codes.open(false)
    // The failure of 'B' has `interrupt` end the wait for 'A', whose promise stays behind in the
    // `sent` of the batch that is left; in the next batch 'A' is asked for anew.
    server.handlers['/ScanningBar'] = () => new Promise(() => {})
    void codes.take('A')
    await wait(0)
    server.handlers['/ScanningBar'] = cut
    void codes.take('B')
    await wait(0)
    expect([state.stuck, state.waiting]).toEqual(['网络不给力，请稍后再试', ['A', 'B']])
    server.handlers['/ScanningBar'] = asks
    await wait()
    expect(texts()).toEqual(['A', 'B'])
  })

  // Within 7 s an open bill tries at 0, 3 and 6 s. The first try goes out even where the bill
  // isn't open.
  it.each([
    ['go on', true, 3],
    ['stop with it', false, 1],
  ])('codes %s while their bill is open', async (_, isOpen, tries) => {
    const { server, ...codes } = open({ isOpen: () => isOpen })
    server.handlers['/CreateData'] = cut
    codes.open(false)
    void codes.take('A')
    codes.close()
    await wait(7000)
    expect(server.bodies('/CreateData')).toHaveLength(tries)
  })
})

it('names codes that the server takes no longer, when it has lost their batch', async () => {
  const { answers, kept, refused } = batches()
  serve(answers)
  const { state, close, ...codes } = scannedCodes()
  codes.open(false)
  for (const code of ['A', 'B', 'C']) await codes.take(code)
  kept.clear()
  refused.add('B')
  close()
  await wait(0)
  expect(told()[0]).toBe('服务器不再接受这些条码，单据上已没有：\nB')
  expect([...kept.get(await codes.toSave())!]).toEqual(['A', 'C'])
  expect(state.lines).toHaveLength(2)
})

it('names a code that a colleague has used up meanwhile, and goes on without it', async () => {
  const { answers, refused } = batches()
  serve(answers)
  const { state, ...codes } = scannedCodes()
  codes.open(false)
  for (const code of ['A', 'B']) await codes.take(code)
  codes.close()
  await wait(0)
  refused.add('A')
  codes.open(false)
  // The insert brings A and B along, so its refusal doesn't prove anything against 'C': `putIn`
  // throws, 'C' waits, and the next round finds that it was 'A'.
  await codes.take('C')
  await wait(0)
  expect(state.stuck, 'the server is not tired').toBe('条码不能使用')
  await wait()
  expect(told()).toContain('服务器不再接受这些条码，单据上已没有：\nA')
  expect(state.codes.map(({ BasicBarcode }) => BasicBarcode)).toEqual(['B', 'C'])
})

it('keeps codes that are refused only for a moment, when their batch has been lost', async () => {
  const { server, kept, texts, close, ...codes } = open()
  codes.open(false)
  for (const code of ['A', 'B']) await codes.take(code)
  kept.clear()
  const { '/InsertBar': puts } = server.handlers
  let tries = 0
  // The three refusals hit A and B together, then each alone, which is the whole first pass of
  // `refusedOf`. The fourth call, in its second pass, puts both in; after a single pass they would
  // have been dropped.
  server.handlers['/InsertBar'] = (body: Row) =>
    ++tries < 4 ? { code: 500, message: '数据库忙' } : (puts as (body: Row) => object)(body)
  close()
  await wait(0)
  expect([texts().sort(), told().filter(text => text !== '扫码完成!')]).toEqual([['A', 'B'], []])
})

it('finds one refused code among many with few calls', async () => {
  const { answers, refused } = batches()
  const server = serve(answers)
  const texts = Array.from({ length: 200 }, (_, place) => 'C' + place)
  refused.add('C7')
  // No batch on this server holds these codes yet. `refusedOf` halves what is refused: one call
  // for all 200, two for each of eight halvings down to 'C7', and one more in the second pass, 18
  // in all.
  const { state, goOn } = scannedCodes({}, { codes: texts.map(codeRow), waiting: [] })
  await goOn()
  expect(state.codes).toHaveLength(199)
  expect(server.bodies('/InsertBar').length).toBeLessThan(30)
})
