/*
 * Exercises a batch of scanned barcodes, first alone through `open`, then inside a form opened by
 * `openForm`. A test ends the scan visit on top with a Guid and a changed flag, or reads codes
 * through the scan page itself, and then looks at what the batch made of the server's
 * `/ServerData` answer. Handlers are replaced in the middle of a test to play a cut network, a
 * refusal or a batch that the server has dropped, so their order relative to the visits is part of
 * each scenario. Closing the app is played by calling `window.entries!.write!()` and opening the
 * same path again. The window stack and `bill` are shared by the tests and set up before each one.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { Row, Tables } from '../../lib/server'
import { alert } from '../../lib/tips'
import { windows, type PageWindow } from '../../lib/windows'
import { scanBatch, type ScanBatch } from './batch'
import { notZero } from './checks'
import type { Values } from '../definitions/field'
import { inserts, updates, type FormDefinition } from '../definitions/form'
import { number } from '../fields'
import * as scanners from '../scan/pages'
import { scanVisit } from '../scan/visit'
import { openForm, visitOf } from '../testing'
import { answerDialog, comeBack, later, loggedInPhone, openPage, serve, settle, told } from '../../testing'

/**
 * The label differs from the bare code because the scan page gets both, labels in BasicBarcodeArr
 * and codes in OldBarcodeArr, and a mix-up of the two would otherwise go unseen.
 */
const code = (BasicBarcode: string) => ({ BasicBarcode, BarcodeDetails: `货品 ${BasicBarcode}`, Quantity: 2 })
/**
 * Without `lines` there is one line per code and no quantity in it, so tests that save a form pass
 * lines with a Quantity of their own. `holds([])` is a successful answer with empty tables, which
 * the batch must treat differently from a refusal with code 500.
 */
const holds = (codes: string[], lines: Row[] = codes.map(MatInCode => ({ MatInCode }))) => ({
  code: 200,
  data: { BarDetailTable: codes.map(code), BarSummaryTable: lines },
})

let bill: PageWindow
/**
 * Reads `bill` when called, so it gets the window opened for the running test. The last argument
 * names the field that receives the line number, as in `InOutSubID: 1` below.
 */
const open = (definition: Parameters<typeof scanBatch>[0], header?: Values) =>
  scanBatch(definition, bill, header, 'InOutSubID')

/**
 * Waits for outstanding reads before asking for the Guid. 'unread' keeps a batch that could not
 * catch up apart from '', which means that there is no batch to save.
 */
const toSave = async (batch: ReturnType<typeof open>) =>
  (await batch.caughtUp()) ? batch.toSave() : 'unread'

/** The scan page on top ends its visit. */
const endVisit = (Guid: string, changed: boolean | Promise<boolean> = true) =>
  comeBack(visitOf(Guid, changed))

beforeEach(() => {
  loggedInPhone()
  // With this page open the stack holds two windows, so a length of 2 in the tests means that no
  // scan page lies on top.
  bill = openPage('Trustee/Bill')
})
// Runs after a failed test too, so fake timers cannot leak into the next one.
afterEach(() => void vi.useRealTimers())

it('scans for the cited lines and shows what the server makes of the codes', async () => {
  const server = serve({ '/ServerData': holds(['A', 'B'], [{ MatInCode: '1', InQuantity: 4 }]) })
  // `counterparty` names a header field, whose value K1 then reaches the scan page under that same
  // name, while `billCode` is passed on as BillCode. `limited` holds scanning back until at least
  // one line has been cited.
  const batch = open({ limited: true, counterparty: 'BaccCode', billCode: 'NK11' }, { BaccCode: 'K1' })
  batch.add()
  expect(windows, 'nothing is scanned before the document is there').toHaveLength(2)
  batch.cite([])
  batch.add()
  expect(windows, 'a limit to nothing would let any goods in').toHaveLength(2)
  batch.cite([
    { MatInCode: '1', ReferBarScanningInfo: '螺栓 4 件' },
    { MatInCode: '2', ReferBarScanningInfo: '垫圈' },
  ])
  expect(batch.state.hints).toEqual(['1、螺栓 4 件', '2、垫圈'])
  // Cited lines alone give no batch: the Guid stays empty until a visit has brought codes.
  expect(await batch.toSave()).toBe('')

  batch.add()
  await endVisit('G1')
  // Two lines were cited, but the single one that the server sums up is what counts as scanned.
  // Its number 1 is added on the page, for the answer has none.
  expect(batch.state.lines).toEqual([{ MatInCode: '1', InQuantity: 4, InOutSubID: 1 }])
  expect(await batch.toSave()).toBe('G1')
  // One visit means one read. If `toSave` read again here, there would be a second body.
  expect(server.bodies('/ServerData')).toEqual([
    { dbName: 'db', userName: 'U01', uuid: 'D1', unitType: 'HX', Guid: 'G1' },
  ])

  // The second visit is told what the first one brought. The cited lines are cut down to
  // MatInCode, so their hint texts do not travel along.
  batch.add()
  expect([windows.at(-1)!.path, windows.at(-1)!.info]).toEqual([
    'kit/saoma',
    {
      Guid: expect.any(String) as string,
      BaccCode: 'K1',
      BasicBarcodeArr: ['货品 A', '货品 B'],
      LimitMaterialTable: [{ MatInCode: '1' }, { MatInCode: '2' }],
      OldBarcodeArr: ['A', 'B'],
      BillCode: 'NK11',
      hears: expect.any(Function) as unknown,
      isOpen: expect.any(Function) as unknown,
    },
  ])
})

it('keeps everything after a visit without a code, and empties the lists after the last one', async () => {
  const server = serve({ '/ServerData': holds(['A']) })
  const batch = open({})
  batch.add()
  await endVisit('G1')
  const { codes, lines } = batch.state
  batch.add()
  // A visit that changed nothing must not put its Guid G2 in place of G1, or the bill would be
  // saved with a batch that holds none of the codes shown.
  await endVisit('G2', false)
  expect(batch.state).toMatchObject({ Guid: 'G1', codes, lines, read: 'done' })
  expect(batch.unsaved()).toBe(true)

  server.handlers['/ServerData'] = holds([])
  batch.remove()
  expect(windows.at(-1)!.info).toMatchObject({ Guid: 'G1', BasicBarcodeArr: ['货品 A'] })
  await endVisit('G1')
  // The Guid stays although the lists are empty, so `unsaved()` cannot be judged by the Guid
  // alone.
  expect(batch.state).toMatchObject({ Guid: 'G1', codes: [], lines: [] })
  expect(batch.unsaved(), 'nothing is left to lose').toBe(false)
  expect(bill.round, 'the page goes on').toBe(0)
})

it('takes codes first out of the saved bill, then out of the batch that came of it', async () => {
  serve({ '/ServerData': holds(['B']) })
  const batch = open({ limited: true })
  const stored = { InOutBarTable: [code('A'), code('B')], SubTable: [{ MatInCode: 'A' }, { MatInCode: 'B' }] }
  batch.edit(stored as Tables)
  expect(batch.state.lines).toHaveLength(2)

  const saved = [
    { BasicBarcode: 'A', Quantity: 2 },
    { BasicBarcode: 'B', Quantity: 2 },
  ]
  // The unchanged round has to come first: it leaves the Guid empty, so the second removal still
  // starts from the stored bill and opens the same page. After the changed round the codes belong
  // to batch G2.
  for (const [changed, Guid] of [
    [false, ''],
    [true, 'G2'],
  ] as const) {
    batch.remove()
    expect(windows.at(-1)!.path).toBe('kit/saomaUpdate')
    expect(windows.at(-1)!.info).toMatchObject({ InOutBarTable: saved, OldBarcodeArr: ['A', 'B'] })
    await endVisit('G2', changed)
    expect([batch.state.Guid, batch.unsaved()]).toEqual([Guid, changed])
  }
  // There is a batch now, so the removal works on G2 itself and opens another scan page than the
  // two rounds before.
  batch.remove()
  expect([windows.at(-1)!.path, windows.at(-1)!.info.Guid]).toEqual(['kit/saomaDel', 'G2'])
})

it('saves only what the page has read', async () => {
  const answer = later()
  const unknown = { code: 500, message: '扫描批次不存在' }
  // Any Guid but G1 is answered as unknown, so a read under a wrong Guid would show up as a
  // failure.
  const server = serve({ '/ServerData': ({ Guid }: Row) => (Guid === 'G1' ? answer.promise : unknown) })
  const batch = open({})
  batch.add()
  const last = later<boolean>()
  await endVisit('G1', last.promise)
  // Not awaited, for two things are still open: whether the visit changed anything, and the
  // server's list. Saving must wait for both, and awaiting it here would block the test.
  const saving = toSave(batch)
  batch.add()
  expect(windows, 'no second visit meanwhile').toHaveLength(2)
  last.answer(true)
  answer.answer(holds(['A']))
  expect(await saving).toBe('G1')
  expect(batch.state.codes).toHaveLength(1)

  // A thrown handler stands for a lost connection. The read fails, yet the batch still counts as
  // unsaved, and `toSave` rejects instead of handing out a Guid whose codes nobody has seen.
  server.handlers['/ServerData'] = () => {
    throw new Error('cut')
  }
  batch.add()
  await endVisit('G2')
  expect([batch.state.read, batch.unsaved()]).toEqual(['failed', true])
  await expect(toSave(batch)).rejects.toThrow('网络不给力')
  server.handlers['/ServerData'] = { code: 500, message: '批次已过期' }
  await expect(toSave(batch), 'a refused batch is not saved unseen').rejects.toThrow('批次已过期')
  // A failed read is not final. The next attempt to save reads again without a new visit, and
  // hands out G2 once both codes are shown.
  server.handlers['/ServerData'] = holds(['A', 'B'])
  expect(await toSave(batch)).toBe('G2')
  expect(batch.state.codes).toHaveLength(2)
})

it('reads on by itself until there is an answer', async () => {
  // `shouldAdvanceTime` lets the fake clock move along with the real one, so helpers that wait on
  // timers still finish.
  vi.useFakeTimers({ shouldAdvanceTime: true })
  const server = serve({ '/ServerData': () => Promise.reject(new Error('cut')) })
  const batch = open({})
  batch.add()
  await endVisit('G1')
  await vi.advanceTimersByTimeAsync(6000)
  expect(batch.state.read).toBe('failed')
  server.handlers['/ServerData'] = holds(['A'])
  // Nothing is called on the batch between the two checks, so a retry of its own must fall within
  // these 3 seconds.
  await vi.advanceTimersByTimeAsync(3000)
  expect([batch.state.read, batch.state.codes.length]).toEqual(['done', 1])
})

it('scans nothing into a saved bill whose goods have no barcodes', async () => {
  serve()
  const batch = open({ limited: true })
  // The bill has a line but no stored code. Adding opens no page, and the empty Guid tells the
  // caller that there is no batch to send.
  batch.edit({ InOutBarTable: [], SubTable: [{ MatInCode: 'A' }] })
  batch.add()
  expect([windows.length, await toSave(batch)]).toEqual([2, ''])
})

// The second case is a success by its code but has null for data. Taken for an empty list it would
// wipe the codes on the page, so it has to be handled like a refusal.
it.each([
  ['refuses it', { code: 500, message: '数据库忙' }, '数据库忙'],
  ['answers without its tables', { code: 200, data: null }, '服务器没有给出完整的扫码结果'],
])('scans no further code while the server %s, and goes on from those it had', async (_, answer, said) => {
  const server = serve({ '/ServerData': holds(['A']) })
  const batch = open({})
  batch.add()
  await endVisit('G1')
  server.handlers['/ServerData'] = answer
  batch.add()
  await endVisit('G2')
  expect([batch.state.codes.length, batch.free(), told()]).toEqual([1, false, [said]])
  // G1 can be read again while G2 still cannot, so giving up has to lead back to the former batch
  // rather than to an empty one.
  server.handlers['/ServerData'] = ({ Guid }: Row) => (Guid === 'G1' ? holds(['A']) : answer)
  // Left running because it waits for the dialog that the next line answers.
  void batch.giveUp()
  await answerDialog(1)
  expect([await toSave(batch), batch.state.codes.length]).toEqual(['G1', 1])
})

it('puts the codes that the page shows into another batch when the server has given theirs up', async () => {
  const server = serve({ '/ServerData': holds(['A']) })
  const batch = open({})
  batch.add()
  await endVisit('G1')
  server.handlers['/ServerData'] = { code: 500, message: '扫描批次不存在，请重新打开扫描页面' }
  batch.remove()
  // The visit reports no change, but the server no longer knows G1. The code on the page is then
  // sent to `/CreateData` under a new Guid, and the next removal has to use that one.
  await endVisit('G1', false)
  const [begun] = server.bodies('/CreateData')
  expect(JSON.parse(String(begun!.datas))).toMatchObject({ InOutBarTable: [{ BasicBarcode: 'A' }] })
  batch.remove()
  expect(windows.at(-1)!.info.Guid).toBe(begun!.Guid)
})

/** Keeps batches as a server does; it may give all of them up. */
function batches() {
  // Holds the barcodes by batch Guid; tests clear it to let the server forget everything. A Set
  // drops a repeated code and keeps the order of scanning, which the comparisons rely on. A Guid
  // with an empty set is a known batch without codes, while a Guid that is not in the map is
  // answered with `gone`.
  const kept = new Map<unknown, Set<string>>()
  const gone = { code: 500, message: '扫描批次不存在' }
  const rows = ({ datas }: Row) => (JSON.parse(String(datas)) as Tables).InOutBarTable!
  const into = (Guid: unknown, added: Row[]) => {
    const batch = kept.get(Guid)
    for (const { BasicBarcode } of added) batch?.add(String(BasicBarcode))
    return batch ? { code: 200 } : gone
  }
  // `/CreateData` first puts an empty set under the Guid and then fills it, so using a Guid again
  // starts it afresh. `/InsertBar` finds its batch through the first row's BarServiceID and
  // therefore needs at least one row. `/RemoveBar` answers `gone` both for an unknown batch and
  // for a code that the batch does not hold.
  const server = serve({
    '/CreateData': (body: Row) => into((kept.set(body.Guid, new Set()), body.Guid), rows(body)),
    '/ScanningBar': ({ BasicBarcode }: Row) => ({ code: 200, data: { MainTable: [{ BasicBarcode }] } }),
    '/InsertBar': (body: Row) => into(rows(body)[0]!.BarServiceID, rows(body)),
    '/RemoveBar': ({ Guid, BasicBarcode }: Row) =>
      kept.get(Guid)?.delete(String(BasicBarcode)) ? { code: 200 } : gone,
    '/ServerData'({ Guid }: Row) {
      const codes = [...(kept.get(Guid) ?? [])]
      // The quantity of 1 lets these lines pass the form's check against zero.
      const lines = codes.map(MatInCode => ({ MatInCode, Quantity: 1 }))
      return kept.has(Guid) ? holds(codes, lines) : gone
    },
  })
  return { ...server, kept }
}

/** Reads codes on the scan page on top, without leaving it. */
async function read(scanner: keyof typeof scanners, ...codes: string[]) {
  // The scan page has to be on top before its window is taken. The codes are handed over without
  // waiting for one another, and the last `settle` gives their requests time to end. Called
  // without codes, it merely begins the visit.
  await settle()
  const { take } = scanVisit(scanners[scanner].definition!, windows.at(-1)!)
  for (const code of codes) void take(code)
  await settle()
}
const shown = ({ state }: ReturnType<typeof open>) => state.codes.map(({ BasicBarcode }) => BasicBarcode)

it('loses no code when the server gives a batch up while somebody scans into it', async () => {
  const { kept } = batches()
  const batch = open({})
  // In each round the server forgets everything between the scan and the return. After the second
  // round A can come only from what the page showed and B only from what the scanner had read, so
  // the new batch must join both.
  for (const code of ['A', 'B']) {
    batch.add()
    await read('saoma', code)
    kept.clear()
    windows.at(-1)!.back()
    await settle()
  }
  expect([shown(batch), batch.state.read]).toEqual([['A', 'B'], 'done'])
  expect([...kept.get(await toSave(batch))!]).toEqual(['A', 'B'])

  // A removal that is lost together with its batch is not repeated: A and B are both back, and the
  // user is told to scan the code out again.
  batch.remove()
  await read('saomaDel', 'A')
  kept.clear()
  windows.at(-1)!.back()
  await settle()
  expect(shown(batch)).toEqual(['A', 'B'])
  expect(told()).toContain('扫码批次已重新建立，请再次扫码移除')
})

it('saves the codes of a stored bill that nobody has touched, each time in a batch of their own', async () => {
  const server = serve()
  const header: Values = { BaccCode: 'K1' }
  const batch = open({ limited: true, billCode: 'NK11', counterparty: 'BaccCode' }, header)
  batch.edit({ InOutBarTable: [code('A')], SubTable: [{ MatInCode: 'A' }] })
  const first = await batch.toSave()
  // The batch was given this very object, so the second `/CreateData` must carry K2: the header is
  // read when a batch is made, not when the batch object is.
  header.BaccCode = 'K2'
  const second = await batch.toSave()
  expect(server.bodies('/CreateData')).toMatchObject([
    { Guid: first, BillCode: 'NK11', BaccCode: 'K1' },
    { Guid: second, BillCode: 'NK11', BaccCode: 'K2' },
  ])
  expect(second).not.toBe(first)
  expect(JSON.parse(String(server.bodies('/CreateData')[0]!.datas))).toMatchObject({
    InOutBarTable: [{ BasicBarcode: 'A', Quantity: 2 }],
  })
})

describe('a form whose lines are scanned', () => {
  // The basis for the forms below, some of which add `cites` or `corrects`. The empty `batch` sets
  // no limit, so scanning can start without a cited document. A save without lines gives the
  // `needsLines` text, and a line with quantity 0 gives the message with its place.
  const scanned: FormDefinition = {
    title: '',
    header: [],
    lines: {
      title: '',
      fields: [number('Quantity', '数量', 4)],
      checks: { Quantity: notZero() },
    },
    needsLines: '请选择货品',
    batch: {},
    saves: inserts('/X/Insert', 'again'),
  }
  const LOST = '服务器没有保留上次扫描的条码。如果单据还没有保存，请重新扫描。'
  // Has a line, so a form that mistook cited goods for scanned ones would get past `needsLines`.
  const cited = { code: 200, data: { MainTable: [{}], SubTable: [{ MatInCode: 'M1' }] } }

  it('does not take the goods of a cited document for scanned ones', async () => {
    const server = serve({ '/X/Cite': cited })
    const page = { definition: { ...scanned, cites: '/X/Cite' } }
    const { save } = await openForm(page, { id: '5' })
    expect(await save()).toEqual(['请选择货品'])
    expect(server.bodies('/X/Insert')).toEqual([])
  })

  it('checks what has just been scanned, however long it takes to come', async () => {
    const answer = later()
    const server = serve({ '/ServerData': () => answer.promise })
    const { scan, save } = await openForm({ definition: scanned })
    await scan()
    const saving = save()
    answer.answer(holds(['A'], [{ Quantity: 0 }]))
    expect(await saving).toEqual(['第1条货品数量未填写'])
    expect(server.bodies('/X/Insert')).toEqual([])
  })

  // The number is what the reopened form must report as come back and also how many codes it
  // shows; with 0 the Guid must be empty as well.
  it.each<[string, object, string, number, string[]]>([
    ['comes back when the app has been closed', holds(['A', 'B']), 'a/Scan', 2, []],
    ['belongs to its own page', holds(['A']), 'a/Other', 0, []],
    ['is missed aloud when the server knows nothing of it', holds([]), 'a/Scan', 0, [LOST]],
  ])('%s', async (_, answer, path, count, said) => {
    const server = serve({ '/ServerData': holds(['A', 'B']) })
    const open = (path: string) => openForm({ definition: scanned }, {}, openPage(path))
    const { scan, window } = await open('a/Scan')
    await scan()
    // Stores what the page would leave behind when the app is closed. It has to come before the
    // second opening, which restores from it.
    window.entries!.write!()
    server.handlers['/ServerData'] = answer
    const { form } = await open(path)
    expect(told()).toEqual(said)
    const { codes, Guid, read } = form.batch!.state
    expect([form.state.back, codes.length, Guid, read]).toEqual([count, count, count ? 'G1' : '', 'done'])
  })

  it.each<[string, boolean, object, string[], string[]]>([
    ['finds what went into the new batch', true, holds(['A', 'B']), ['A', 'B'], []],
    ['keeps the former batch where nothing did', true, holds([]), ['A'], []],
    ['misses nothing after a first look', false, holds([]), [], []],
  ])('that is closed below the scanner %s', async (_, before, answer, codes, said) => {
    const server = serve({ '/ServerData': holds(['A']) })
    const open = () => openForm({ definition: scanned }, {}, openPage('a/Scan'))
    const { form, scan, window } = await open()
    if (before) await scan()
    form.batch!.add()
    await settle()
    window.entries!.write!()
    // The opening in between has no network and then writes its entry again. What was stored must
    // survive that failed read, or the third opening would have nothing left to ask for.
    server.handlers['/ServerData'] = () => {
      throw new Error('cut')
    }
    const withoutNetwork = await open()
    withoutNetwork.window.entries!.write!()
    told()
    // G1 is the batch that came home, and any other Guid is the one begun by the scanner. If that
    // one holds A and B it wins; if it is empty the page returns to G1; and if nothing was scanned
    // before, the empty answer is no loss to report.
    server.handlers['/ServerData'] = ({ Guid }: Row) => (Guid === 'G1' ? holds(['A']) : answer)
    const { state } = (await open()).form.batch!
    expect([state.codes.map(({ BasicBarcode }) => BasicBarcode), told()]).toEqual([codes, said])
    expect(state.read).toBe('done')
  })

  it('loses no code to a refusal after the app has been closed, and goes on with those that the server has', async () => {
    const server = serve({ '/ServerData': holds(['A']) })
    const open = () => openForm({ definition: scanned }, {}, openPage('a/Scan'))
    const { form, scan, window } = await open()
    await scan()
    form.batch!.add()
    window.entries!.write!()
    // The Guid of the visit under way is created at run time, so it is taken from the scan window
    // to give that batch an answer of its own.
    const { Guid } = windows.at(-1)!.info
    const answers: Record<string, object> = { G1: holds(['A']), [String(Guid)]: holds(['A', 'B']) }
    const refused = { code: 500, message: '数据库忙' }
    server.handlers['/ServerData'] = refused
    const again = await open()
    expect([told(), again.form.batch!.state.read]).toEqual([['数据库忙'], 'failed'])
    again.window.entries!.write!()
    server.handlers['/ServerData'] = (body: Row) => answers[String(body.Guid)]
    expect((await open()).form.batch!.state.codes).toHaveLength(2)

    // Now the newer batch alone is refused while G1 still answers, so the page falls back to G1
    // and its single code.
    answers[String(Guid)] = refused
    const { batch } = (await open()).form
    expect([batch!.state.Guid, batch!.state.codes.length]).toEqual(['G1', 1])
  })

  describe('below a scanner with which the phone dies', () => {
    const open = () => openForm({ definition: scanned }, {}, openPage('a/Scan'))
    const cut = () => Promise.reject(new Error('cut'))

    // In the first case A was accepted while B and C got no answer, and all three must return. In
    // the second, A and B had come home and the removal of B got no answer, so A alone must
    // return. The server's batches are gone both times, so the result can come only from what the
    // phone stored.
    it.each([
      ['has codes put in that had no answer', 'saoma', '/InsertBar', ['A', 'B', 'C']],
      ['has codes taken out that had no answer', 'saomaDel', '/RemoveBar', ['A']],
    ] as const)('%s, and whatever the server has given up', async (_, scanner, path, codes) => {
      const { kept, handlers } = batches()
      const { form, window } = await open()
      form.batch!.add()
      await read('saoma', 'A', ...(scanner === 'saoma' ? [] : ['B']))
      if (scanner === 'saomaDel') {
        windows.at(-1)!.back()
        await settle()
        form.batch!.remove()
      }
      const answers = handlers[path]
      // Cut only now, so that the codes read before this are already accepted and just the
      // following ones stay unanswered.
      handlers[path] = cut
      await read(scanner, ...(scanner === 'saoma' ? ['B', 'C'] : ['B']))
      window.entries!.write!()
      told()
      handlers[path] = answers
      kept.clear()
      const { batch } = (await open()).form
      await settle()
      expect([shown(batch!), batch!.state.read]).toEqual([codes, 'done'])
    })
  })

  it.each<[string, string[], (batch: ScanBatch, kept: ReturnType<typeof batches>['kept']) => unknown]>([
    [
      'scanned on',
      ['A', 'B', 'C'],
      async batch => {
        batch.add()
        await read('saoma', 'C')
        windows.at(-1)!.back()
      },
    ],
    [
      'taken codes out',
      ['B'],
      async batch => {
        batch.remove()
        await read('saomaDel', 'A')
        windows.at(-1)!.back()
      },
    ],
    ['waited until the server had given its batch up', ['A', 'B'], (_, kept) => kept.clear()],
  ])('holds on to its codes after somebody has come back and %s', async (_, codes, goOn) => {
    const { kept, handlers, bodies } = batches()
    // Accepts a bill only with a batch that still exists, so a save with a forgotten Guid cannot
    // pass as a success.
    handlers['/X/Insert'] = ({ Guid }: Row) => ({ code: kept.has(Guid) ? 200 : 500 })
    const open = () => openForm({ definition: scanned }, {}, openPage('a/Scan'))
    const before = await open()
    before.form.batch!.add()
    await read('saoma', 'A', 'B')
    windows.at(-1)!.back()
    await settle()
    before.form.batch!.add()
    // Reads nothing, but a second batch now exists on the server beside the one with A and B.
    await read('saoma')
    before.window.entries!.write!()
    const { form, save } = await open()
    // What was under way when the app was closed is with the server only now.
    const [, late] = [...kept.values()]
    // The reopened page already shows the first batch, so LATE must not slip into the saved bill.
    // Adding C gives A, B and C; taking A out leaves B, even though the late batch also holds A;
    // and after the server has forgotten both batches, A and B are put into a new one.
    late!.add('A').add('LATE')
    await goOn(form.batch!, kept)
    await settle()
    expect(await save()).toContain('创建成功!')
    expect([...kept.get(bodies('/X/Insert').at(-1)!.Guid)!]).toEqual(codes)
  })

  it('misses no codes that were all taken out before the app was closed', async () => {
    const server = serve({ '/ServerData': holds(['A']) })
    const open = () => openForm({ definition: scanned }, {}, openPage('a/Scan'))
    const { form, scan, window } = await open()
    await scan()
    form.batch!.remove()
    window.entries!.write!()
    // The same empty answer is reported as a loss in the cases above. Here a removal was under way
    // when the app closed, so an empty batch is a result to be expected and nothing is said.
    server.handlers['/ServerData'] = holds([])
    const { state } = (await open()).form.batch!
    expect([state.codes, state.read, told()]).toEqual([[], 'done', []])
  })

  it('shows a code that came after the page had been opened again before it is saved', async () => {
    const server = serve({ '/ServerData': holds(['A'], [{ Quantity: 5 }]) })
    const open = () => openForm({ definition: scanned }, {}, openPage('a/Scan'))
    const { scan, window } = await open()
    await scan()
    window.entries!.write!()
    const { form, save } = await open()
    server.handlers['/ServerData'] = holds(['A', 'B'], [{ Quantity: 10 }])
    // The server holds B as well by now, and the quantity has gone from 5 to 10. The first save
    // shows the new state and sends nothing; the second finds no further change and goes through.
    expect(await save()).toEqual(['扫描的条码有变化，请核对后再保存'])
    expect([form.batch!.state.codes.length, server.bodies('/X/Insert')]).toEqual([2, []])
    expect(await save()).toEqual(['创建成功!'])
  })

  it('keeps its batch where there may be a bill, so that the server refuses a second one', async () => {
    const gone = { code: 500, message: '扫描批次不存在' }
    const server = serve({ '/ServerData': holds(['A'], [{ Quantity: 5 }]) })
    const { scan, save } = await openForm({ definition: scanned })
    await scan()
    server.handlers['/X/Insert'] = () => {
      throw new Error('cut')
    }
    await save()
    told()
    // The first insert got no answer, so the bill may exist already. Moving the codes to a new
    // batch would let a second bill through, so the refusal is shown and G1 is kept. That makes
    // three inserts with G1: the one that was cut and two that were refused.
    server.handlers['/ServerData'] = server.handlers['/X/Insert'] = gone
    const saving = save()
    await settle()
    await answerDialog(0)
    expect([await saving, await save()], 'it asks once').toEqual([['扫描批次不存在'], ['扫描批次不存在']])
    expect(server.bodies('/CreateData')).toEqual([])
    expect(server.bodies('/X/Insert').map(({ Guid }) => Guid)).toEqual(['G1', 'G1', 'G1'])
  })

  it.each([
    ['got no answer', false],
    ['was refused after that', true],
  ])(
    'says that it has very probably been saved, where its save %s and its codes can be used no more when the page is opened again',
    async (_, isRefused) => {
      const server = serve({
        '/ServerData': holds(['A'], [{ Quantity: 5 }]),
        '/X/Insert': () => {
          throw new Error('cut')
        },
      })
      const open = () => openForm({ definition: scanned }, {}, openPage('a/Doubted'))
      const { scan, save, window } = await open()
      await scan()
      await save()
      told()
      const gone = { code: 500, message: '扫描批次不存在' }
      server.handlers['/X/Insert'] = gone
      // A refusal that follows an unanswered save does not settle the doubt, for a batch used up
      // by the first save is refused in the same way.
      if (isRefused) {
        const saving = save()
        await settle()
        await answerDialog(0)
        await saving
      }
      window.entries!.write!()
      server.handlers['/ServerData'] = gone
      const { form } = await open()
      expect([told(), form.unsaved.inDoubt]).toEqual([[expect.stringContaining('很可能已经保存')], true])
      // Emptying the form is what ends the doubt. Until then the codes are not put into a new
      // batch, as the absence of any `/CreateData` shows.
      void form.empty()
      await answerDialog(1)
      expect([form.unsaved.inDoubt, server.bodies('/CreateData')]).toEqual([false, []])
    },
  )

  it('is saved in another batch when the server has given up its own', async () => {
    const gone = { code: 500, message: '扫描批次不存在' }
    const server = serve({
      '/ServerData': holds(['A'], [{ Quantity: 5 }]),
      '/X/Insert': ({ Guid }: Row) => (Guid === 'G1' ? gone : { code: 200 }),
    })
    const { scan, save } = await openForm({ definition: scanned })
    await scan()
    // The refusal of G1 is a clear answer and no earlier save is in doubt, so no bill can exist
    // yet. The codes may move to a new batch and be sent again within the same save.
    server.handlers['/ServerData'] = gone
    expect(await save()).toEqual(['创建成功!'])
    const [begun] = server.bodies('/CreateData')
    expect(server.bodies('/X/Insert').map(({ Guid }) => Guid)).toEqual(['G1', begun!.Guid])
  })

  it('comes back only for the document for which it was scanned, and goes when it is emptied', async () => {
    serve({ '/X/Cite': cited, '/ServerData': holds(['A']) })
    const definition = { ...scanned, cites: '/X/Cite' }
    const open = (id: string) => openForm({ definition }, { id }, openPage('a/Cite', { id }))
    const { scan, window } = await open('5')
    await scan()
    window.back()
    const codes = async (id: string) => (await open(id)).form.batch!.state.codes.length
    // The order matters: opening the page for document 6 must neither show the codes of document 5
    // nor use up what is stored for it.
    expect([await codes('6'), await codes('5')]).toEqual([0, 1])
    const { form } = await open('5')
    void form.empty()
    await answerDialog(1)
    expect(await codes('5')).toBe(0)
  })

  it('makes room for another bill when it may have been saved and is emptied', async () => {
    serve({
      '/ServerData': holds(['A'], [{ Quantity: 5 }]),
      '/X/Insert': () => {
        throw new Error('cut')
      },
    })
    const { form, window, scan, save } = await openForm({ definition: scanned }, {}, openPage('a/Emptied'))
    await scan()
    await save()
    await answerDialog(0)
    // The entry is written before the form is emptied, so emptying has to clear what is stored
    // too; otherwise the next opening would bring back both the doubt and the codes.
    window.entries!.write!()
    void form.empty()
    await answerDialog(1)
    const { unsaved, batch } = (await openForm({ definition: scanned }, {}, window)).form
    expect([unsaved.inDoubt, batch!.state.codes]).toEqual([false, []])
  })

  it('saves nothing before somebody has read which code is missing', async () => {
    const server = serve({ '/ServerData': holds(['A'], [{ Quantity: 5 }]) })
    const visit = later<boolean>()
    const { form, save } = await openForm({ definition: scanned })
    form.batch!.add()
    await endVisit('G1', visit.promise)
    const saving = save()
    // The alert is up before the visit's answer arrives, so the waiting save finds it open and
    // must stop. Once it has been answered, a new save sends the bill exactly once.
    void alert('超出数量', 'B')
    visit.answer(true)
    await saving
    expect(server.bodies('/X/Insert')).toEqual([])
    await answerDialog(0)
    await save()
    expect(server.bodies('/X/Insert')).toHaveLength(1)
  })

  it('saves a correction that got no answer with another batch, for the first may be used up', async () => {
    const server = serve({
      '/X/getOne': { code: 200, data: { ...cited.data, InOutBarTable: [code('A')] } },
      '/ServerData': holds(['A'], [{ Quantity: 5 }]),
      '/X/Update': () => {
        throw new Error('cut')
      },
    })
    const corrects = { ...scanned, corrects: '/X/getOne', saves: updates('/X/Update') }
    const { scan, save } = await openForm({ definition: corrects }, { id: '7' })
    await scan()
    await save()
    await answerDialog(0)
    // A repeated insert keeps its batch so that no second bill arises, whereas a repeated
    // correction goes to the same bill and may take a new one. The dialog comes before the second
    // sending, so the save is not awaited until it has been answered.
    void save()
    await settle()
    await answerDialog(0)
    const [first, second] = server.bodies('/X/Update')
    expect([first!.Guid, second!.Guid]).toEqual(['G1', server.bodies('/CreateData')[0]!.Guid])
  })
})
