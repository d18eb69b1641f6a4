/*
 * Runs scannedGoods against a pretended server, first on its own and then inside a whole form. A
 * scan opens the scanner page, reads codes into it and goes back; the codes then sit in a batch on
 * the server, and the lines that the server makes of them stand on the bill. Tests steer the
 * server by replacing its handlers between steps, so the order of replacing, scanning and saving
 * matters. They judge by the batch ids that reach the server and by what the user is told, and
 * reading those messages also clears them.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { Row } from '../../lib/server'
import { alert } from '../../lib/tips'
import { windows, type PageWindow } from '../../lib/windows'
import { notZero, required } from './checks'
import { scannedGoods } from './scannedGoods'
import { inserts, updates, type FormDefinition } from '../definitions/form'
import { belongingTo, number, picked, typed } from '../fields'
import { batches, codeRow, openForm, read } from '../testing'
import { answerDialog, comeBack, later, loggedInPhone, openPage, serve, settle, told } from '../../testing'

/**
 * The line carries its code as MatInCode, so code A gives { MatInCode: 'A', Quantity: 5 } and a
 * test can tell from a line which code it came from.
 */
const lineOf = (MatInCode: string) => ({ MatInCode, Quantity: 5 })
/**
 * A function, so that the rejection arises when a request is made; a ready-made rejected promise
 * would count as unhandled before anybody asked.
 */
const cut = () => Promise.reject(new Error('cut'))
/**
 * Unlike cut, this is an answer: the server was reached and says that it has no such batch.
 */
const gone = { code: 500, message: '扫描批次不存在' }

/**
 * The place names the key under which a line gets its number, counted from 1.
 */
const table = { title: '', fields: [], place: 'InOutSubID' }
let bill: PageWindow
/**
 * The header is handed on by reference, so a test that keeps the object can still change the
 * customer after opening.
 */
function open(definition: Parameters<typeof scannedGoods>[0], header = {}) {
  const { answers, kept } = batches(lineOf)
  const server = serve(answers)
  const goods = scannedGoods(definition, { window: bill, header, table })
  // Asks goods afresh at each call, since edit and giveUp put another codes object into the state.
  const codes = () => goods.now.codes.map(({ BasicBarcode }) => BasicBarcode)
  async function scan(is: 'add' | 'remove', ...codes: string[]) {
    goods[is]()
    // Has to be read before comeBack leaves the scanner. Where the scan is not allowed no page
    // opens, and this is still the window from before.
    const { path } = windows.at(-1)!
    await read(...codes)
    await comeBack()
    return path
  }
  return { goods, server, kept, codes, scan }
}

// With the bill two windows are open, which is why tests that expect no scanner count 2.
beforeEach(() => {
  loggedInPhone()
  bill = openPage('Trustee/Bill')
})
afterEach(() => void vi.useRealTimers())

it('scans for the cited lines and shows what the server makes of the codes', async () => {
  const { goods, server, scan } = open(
    { limited: true, counterparty: 'BaccCode', billCode: 'NK11', figures: [['InQuantity', 'Quantity']] },
    { BaccCode: 'K1' },
  )
  // A limited definition starts with ready undefined, so free answers false and add returns
  // without opening a page.
  goods.add()
  expect(windows, 'nothing is scanned before the document is there').toHaveLength(2)
  goods.cite([])
  goods.add()
  expect(windows, 'a limit to nothing would let any goods in').toHaveLength(2)
  goods.cite([
    { MatInCode: '1', ReferBarScanningInfo: '螺栓 4 件' },
    { MatInCode: '2', ReferBarScanningInfo: '垫圈' },
  ])
  expect(goods.state.hints).toEqual(['1、螺栓 4 件', '2、垫圈'])
  expect(await goods.codes.toSave()).toBe('')

  expect(await scan('add', 'A')).toBe('kit/saoma')
  // InQuantity is the Quantity of 5 under a second key, as the pair in figures asks; InOutSubID is
  // the place of the line.
  expect(goods.lines).toEqual([{ MatInCode: 'A', Quantity: 5, InQuantity: 5, InOutSubID: 1 }])
  const [begun] = server.bodies('/CreateData')
  expect(begun).toMatchObject({ BaccCode: 'K1', BillCode: 'NK11', Guid: await goods.codes.toSave() })
  // The limit keeps just the MatInCode of the cited lines; their descriptions serve as hints on
  // the page.
  expect(String(begun!.datas)).toContain('"LimitMaterialTable":[{"MatInCode":"1"},{"MatInCode":"2"}]')
})

it('is as before the first scan once the last code has been taken out, and the page goes on', async () => {
  const { goods, codes, scan } = open({})
  await scan('add', 'A')
  expect([codes(), goods.unsaved()]).toEqual([['A'], true])
  expect(await scan('remove', 'A')).toBe('kit/saomaDel')
  // Codes and stored codes are both empty, so the sum in unsaved is 0 and the bill counts as
  // untouched, although a batch was begun on the way.
  expect([codes(), goods.lines, goods.unsaved(), bill.round]).toEqual([[], [], false, 0])
  expect(await goods.codes.toSave()).toBe('')
})

it('takes codes first out of the saved bill, then out of the batch that came of it', async () => {
  const { goods, scan } = open({ limited: true })
  const stored = ['A', 'B']
  goods.edit({ InOutBarTable: stored.map(codeRow), SubTable: stored.map(lineOf) })
  // The bill's codes are still the stored array itself, which is what unsaved compares, so two
  // stored codes are nothing new.
  expect([goods.lines.length, goods.unsaved()]).toEqual([2, false])
  // No batch is held until a code comes out, so the first two visits open saomaUpdate, the first
  // of them reading nothing. Taking out A begins a batch, the third visit opens saomaDel, and 2 -
  // 1 = 1 line is left.
  const pages = [await scan('remove'), await scan('remove', 'A'), await scan('remove')]
  expect(pages).toEqual(['kit/saomaUpdate', 'kit/saomaUpdate', 'kit/saomaDel'])
  expect([goods.lines.length, goods.unsaved()]).toEqual([1, true])
})

it('scans nothing into a saved bill whose goods have no barcodes', async () => {
  const { goods } = open({ limited: true })
  goods.edit({ InOutBarTable: [], SubTable: [{ MatInCode: 'A' }] })
  goods.add()
  // One line without stored codes gives ready = (false === true), so no scanner opens. Nothing
  // waits either, so the bill can still be saved, with an empty batch id.
  expect([windows.length, await goods.caughtUp(), await goods.codes.toSave()]).toEqual([2, true, ''])
})

it('scans into a bill that was saved empty', async () => {
  const { goods, codes, scan } = open({ limited: true })
  // Two empty tables give ready = (true === true), which replaces the false that limitTo sets for
  // an empty list.
  goods.edit({ InOutBarTable: [], SubTable: [] })
  await scan('add', 'A')
  expect([codes(), goods.lines.length]).toEqual([['A'], 1])
})

it('saves the codes of a stored bill that nobody has touched, each time in a batch of their own', async () => {
  const header = { BaccCode: 'K1' }
  const { goods, server } = open({ limited: true, billCode: 'NK11', counterparty: 'BaccCode' }, header)
  goods.edit({ InOutBarTable: [codeRow('A')], SubTable: [{ MatInCode: 'A' }] })
  const first = await goods.codes.toSave()
  // The header is a plain object here, so this change wakes no watcher. K2 reaches the server
  // because the header is read again when the second batch begins.
  header.BaccCode = 'K2'
  const second = await goods.codes.toSave()
  expect(server.bodies('/CreateData')).toMatchObject([
    { Guid: first, BillCode: 'NK11', BaccCode: 'K1' },
    { Guid: second, BillCode: 'NK11', BaccCode: 'K2' },
  ])
  expect(second).not.toBe(first)
  expect(JSON.parse(String(server.bodies('/CreateData')[0]!.datas))).toMatchObject({
    InOutBarTable: [{ BasicBarcode: 'A', Quantity: 1 }],
  })
})

it.each([
  ['gives no answer', cut, '网络不给力'],
  ['answers without its tables', { code: 200, data: null }, '服务器没有给出完整的扫码结果'],
])('reads on by itself while the server %s, and saves nothing until then', async (_, answer, said) => {
  // The faked clock also moves on with real time, so a wait on a timer can end before the test
  // advances the clock by hand.
  vi.useFakeTimers({ shouldAdvanceTime: true })
  const { goods, server, scan } = open({})
  const { '/ServerData': reads } = server.handlers
  server.handlers['/ServerData'] = answer
  // The code itself is accepted and only the reading of its lines fails, so the page knows A but
  // not what it amounts to, and must not save.
  await scan('add', 'A')
  expect([goods.codes.isTold(), await goods.caughtUp(), told().at(-1)]).toEqual([
    false,
    false,
    expect.stringContaining(said),
  ])
  server.handlers['/ServerData'] = reads
  // Nobody asks again here: the next reading comes from a timer within these 3000 ms.
  await vi.advanceTimersByTimeAsync(3000)
  expect([goods.codes.isTold(), goods.lines.length]).toEqual([true, 1])
})

it('gives up codes that wait, and whatever may still come of them', async () => {
  const { goods, server, kept, codes, scan } = open({})
  await scan('add', 'A')
  const { '/InsertBar': puts } = server.handlers
  const slow = later()
  server.handlers['/InsertBar'] = () => slow.promise
  // B stays among the waiting codes because its put has no answer. They are going in, so more may
  // go in, while taking out is barred until none waits.
  await scan('add', 'B')
  expect([goods.free(false), goods.free(true)], 'one way at a time').toEqual([true, false])
  server.handlers['/InsertBar'] = puts
  // Not awaited, since giveUp goes on only once its dialog is answered.
  void goods.giveUp()
  await answerDialog(1)
  // By now giveUp has put other codes into the state, so isHere is false for the old ones and this
  // late answer brings B back to nobody.
  slow.answer({ code: 200 })
  await settle()
  expect([codes(), await goods.caughtUp()]).toEqual([['A'], true])
  expect([...kept.get(await goods.codes.toSave())!]).toEqual(['A'])
})

describe('a form whose lines are scanned', () => {
  // The tests spread this and change single parts. Where needsLines is set to undefined, it is to
  // reach what lies behind that check.
  const scanned: FormDefinition = {
    title: '',
    header: [],
    lines: {
      title: '',
      amount: 'Quantity',
      fields: [number('Quantity', '数量', 4)],
      checks: { Quantity: notZero() },
      totals: { 数量: 'Quantity' },
    },
    needsLines: '请选择货品',
    scans: {},
    saves: inserts('/X/Insert', 'again'),
  }
  /** Its codes are judged by their customer. */
  const judged = {
    ...scanned,
    header: [picked('Bacc', '客户', 'BaccRef')],
    scans: { counterparty: 'BaccCode' },
  }
  const cited = { code: 200, data: { MainTable: [{}], SubTable: [{ MatInCode: 'M1' }] } }
  // What a visit leaves is found again by path and document, so opening the same path twice plays
  // a user who comes back.
  const openAt = (path = 'a/Scan', extras = {}, definition = scanned) =>
    openForm({ definition }, extras, openPage(path, extras))
  // Not reset between tests, so the same code gets another ID in a later batch. Such a difference
  // alone must not count as changed goods when a bill moves to a new batch.
  let ID = 0
  /** A server that numbers the lines of each batch anew. */
  function start(more = {}) {
    const { answers, kept } = batches(code => ({ ...lineOf(code), ID: ++ID }))
    const server = serve({ ...answers, ...more })
    // The length tells how many saves were sent, and the number of different ids tells how many
    // batches they used.
    const guids = (path = '/X/Insert') => server.bodies(path).map(({ Guid }) => Guid)
    return { ...server, kept, guids }
  }
  const codesOf = ({ form }: Awaited<ReturnType<typeof openAt>>) =>
    form.scanned!.now.codes.map(({ BasicBarcode }) => BasicBarcode)

  it('does not take the goods of a cited document for scanned ones', async () => {
    const { guids } = start({ '/X/Cite': cited })
    const { save } = await openAt('a/Cite', { id: '5' }, { ...scanned, cites: '/X/Cite' })
    // M1 limits what may be scanned but is no scanned line itself, so the save is refused before
    // any request.
    expect([await save(), guids()]).toEqual([['请选择货品'], []])
  })

  it('is not saved for a document without goods', async () => {
    const { guids } = start({ '/X/Cite': { code: 200, data: { MainTable: [{}], SubTable: null } } })
    // A SubTable of null gives no lines, so ready becomes false. Without needsLines it is this
    // that has to stop the save.
    const definition = { ...scanned, cites: '/X/Cite', needsLines: undefined }
    const { save } = await openAt('a/Cite', { id: '5' }, definition)
    expect([await save(), guids()]).toEqual([['单据没有可扫描的货品'], []])
  })

  it('checks what has just been scanned, however long it takes to come, and sums up nothing before', async () => {
    const answer = later()
    const { guids } = start({ '/ServerData': () => answer.promise })
    const { form, scan, save } = await openAt()
    await scan('A')
    expect(form.totals.value).toEqual([])
    // The save begins while the lines are still to come and has to wait for them. Their Quantity
    // of 0 then fails notZero; checking at once would find no line to judge.
    const saving = save()
    const data = { BarDetailTable: [codeRow('A')], BarSummaryTable: [{ Quantity: 0 }] }
    answer.answer({ code: 200, data })
    expect([await saving, guids()]).toEqual([['扫码完成!', '第1条货品数量未填写'], []])
    expect(form.totals.value).toEqual([{ label: '数量', value: '0' }])
  })

  it('tells what its header lacks while the server still makes lines of its codes', async () => {
    // Each reading gets a promise that nobody answers, so save can return only if the header is
    // checked before the lines are waited for.
    const { guids } = start({ '/ServerData': () => later().promise })
    const definition = { ...scanned, header: [typed('Remark', '备注')], checks: { Remark: required } }
    const { scan, save } = await openAt('a/Scan', {}, definition)
    await scan('A')
    expect([await save(), guids()]).toEqual([['扫码完成!', '请填写备注'], []])
  })

  it.each([
    ['has codes put in that had no answer', 'add', ['A', 'B', 'C', 'D']],
    ['has codes taken out that had no answer', 'remove', ['A']],
  ] as const)(
    '%s when the phone died below the scanner, whatever the server has lost',
    async (_, is, codes) => {
      const { kept, handlers } = start()
      const before = await openAt()
      await before.scan('A', 'B', 'C')
      before.form.scanned![is]()
      const path = is === 'add' ? '/InsertBar' : '/RemoveBar'
      const answers = handlers[path]
      // Cut once the scanner is open, so the page knows the codes read next but not whether the
      // server took them.
      handlers[path] = cut
      await read(...(is === 'add' ? ['D'] : ['B', 'C']))
      // Writes down what to go on with while the scanner is still on top. The batch is lost on the
      // server too, so the reopened page has to build it again from its own record: A to D, or A
      // alone once B and C are out.
      before.window.entries!.write!()
      handlers[path] = answers
      kept.clear()
      const again = await openAt()
      await settle()
      expect([codesOf(again), again.form.scanned!.codes.isTold()]).toEqual([codes, true])
      expect(again.form.state.back, 'the page says that something has come back').toBeGreaterThan(0)
    },
  )

  it('comes back only on its page and for its document, and goes when it is emptied', async () => {
    start({ '/X/Cite': cited })
    const open = (id: string, path = 'a/Cite') => openAt(path, { id }, { ...scanned, cites: '/X/Cite' })
    const { scan, window } = await open('5')
    await scan('A')
    window.back()
    const found = []
    // The visits that must find nothing come first, so the last one also shows that they left the
    // kept codes in place.
    for (const [id, path] of [['6'], ['5', 'a/Other'], ['5']] as const)
      found.push(codesOf(await open(id, path)))
    expect(found).toEqual([[], [], ['A']])
    void (await open('5')).form.empty()
    await answerDialog(1)
    expect(codesOf(await open('5'))).toEqual([])
  })

  it('comes back with the customer for whom it was scanned, and with nothing of the one whom its document names', async () => {
    // The document names K0 with Fax 029, and the user then takes K1 without a fax. What is kept
    // holds the code and name of K1, so Fax has to be blanked on return, or that of K0 would stand
    // beside K1.
    const MainTable = [{ BaccCode: 'K0', BaccName: '渭河', Fax: '029' }]
    start({ '/X/Cite': { ...cited, data: { ...cited.data, MainTable } } })
    const customer = picked('Bacc', '客户', 'BaccRef')
    const header = [customer, ...belongingTo(customer)(typed('Fax', '传真'))]
    const definition = { ...scanned, header, cites: '/X/Cite', scans: { counterparty: 'BaccCode' } }
    const { choose, scan, window } = await openAt('a/Whose', { id: '5' }, definition)
    await choose('BaccCode', { code: 'K1', name: '海瀚' })
    await scan('A')
    window.back()
    const { form } = await openAt('a/Whose', { id: '5' }, definition)
    expect(form.values).toMatchObject({ BaccCode: 'K1', BaccName: '海瀚', Fax: '' })
  })

  it.each([
    ['has been refused its codes', settle],
    ['is still being asked about', () => {}],
  ])('has all codes again once a wrong customer who %s is put right', async (_, comes) => {
    const { handlers, kept, guids } = start()
    const { '/CreateData': begins, '/InsertBar': puts } = handlers
    // Remembers the batches begun for K2, so that a put into one of them is refused even after the
    // customer has been put right.
    const wrong = new Set<unknown>()
    handlers['/CreateData'] = (body: Row) => {
      if (body.BaccCode === 'K2') wrong.add(body.Guid)
      return (begins as (body: Row) => object)(body)
    }
    handlers['/InsertBar'] = (body: Row) =>
      [...wrong].some(Guid => String(body.datas).includes(String(Guid)))
        ? { code: 500, message: '不是该客户的条码' }
        : (puts as (body: Row) => object)(body)
    const page = await openAt('a/Wrong', {}, judged)
    page.form.values.BaccCode = 'K1'
    await page.scan('A', 'B')
    // The watcher runs at the assignment itself (flush 'sync'). A watcher that ran later could
    // find K1 again and miss the change to K2.
    page.form.values.BaccCode = 'K2'
    // With settle the refusal comes before the customer is put right; with the empty function the
    // answers for K2 may still come afterwards and must not cost any codes.
    await comes()
    page.form.values.BaccCode = 'K1'
    await settle()
    told()
    expect(codesOf(page).sort()).toEqual(['A', 'B'])
    expect(await page.save()).toEqual(['创建成功!'])
    expect([...kept.get(guids()[0])!].sort()).toEqual(['A', 'B'])
  })

  describe('whose save has had no answer', () => {
    /** Saves once more, whatever the question; gives that, and what is said then. */
    async function insist(save: () => Promise<string[]>) {
      // Not awaited yet, because the save stands still until its dialog is answered.
      const saving = save()
      await settle()
      const asked = await answerDialog(0)
      const said = await saving
      await settle()
      return [asked, ...said]
    }
    async function startInDoubt() {
      // The save gets no answer, so it is neither 'none' nor 'refused', and free answers false
      // both ways.
      const server = start({ '/X/Insert': cut })
      const page = await openAt()
      await page.scan('A')
      await page.save()
      await settle()
      told()
      const free = () => [false, true].map(page.form.scanned!.free)
      expect(free(), 'nothing new is scanned before it is known').toEqual([false, false])
      return { ...server, ...page, free }
    }

    it('goes on after a refusal, for the server still has its batch', async () => {
      const { save, scan, form, free, handlers, guids } = await startInDoubt()
      handlers['/X/Insert'] = { code: 500, message: '仓库已盘点' }
      expect(await insist(save)).toEqual([expect.stringContaining('请先到列表中核对'), '仓库已盘点'])
      // The refusal ends the doubt: scanning is free both ways, and the two requests so far
      // carried one and the same batch id.
      expect([free(), new Set(guids()).size, form.unsaved.inDoubt]).toEqual([[true, true], 1, false])
      await scan('B')
      handlers['/X/Insert'] = { code: 200 }
      expect(await save()).toEqual(['扫码完成!', '创建成功!'])
    })

    it('is for the same customer until it is known, and for another after a refusal', async () => {
      const { handlers, bodies, guids } = start({ '/X/Insert': cut })
      const { choose, scan, save } = await openAt('a/Whose', {}, judged)
      await choose('BaccCode', { code: 'K1', name: '海瀚' })
      await scan('A')
      await save()
      told()
      // Names no customer, as the field must refuse to be changed at all: the batch judged for K1
      // has been sent and its fate is open.
      await choose('BaccCode')
      expect(told()).toEqual([expect.stringContaining('核对后才能更换客户')])
      handlers['/X/Insert'] = { code: 500, message: '客户已停用' }
      await insist(save)
      await choose('BaccCode', { code: 'K2', name: '渭河' })
      handlers['/X/Insert'] = { code: 200 }
      await save()
      const [first, again, last] = guids()
      expect(again).toBe(first)
      expect(bodies('/CreateData').at(-1)).toMatchObject({ Guid: last, BaccCode: 'K2' })
    })

    it('makes no second bill where a slow server refuses it again before it has saved it', async () => {
      const { save, form, handlers, guids, kept } = await startInDoubt()
      handlers['/X/Insert'] = { code: 500, message: '单据正在保存' }
      await insist(save)
      // Empties the server's batches while refusing, like a server that has used up the batch in
      // saving the bill.
      handlers['/X/Insert'] = () => (kept.clear(), gone)
      await save()
      // Three saves went out with one id. Moving to a new batch here could make a second bill, so
      // the doubt stays until the user decides.
      expect([form.scanned!.isUsedUp, form.unsaved.inDoubt, new Set(guids()).size]).toEqual([true, true, 1])
    })

    it.each(['at once', 'when the page is opened again'])(
      'has very probably been saved, where the server has its codes no longer, and says so %s',
      async when => {
        const { window, kept, handlers, guids, ...page } = await startInDoubt()
        handlers['/X/Insert'] = () => (kept.clear(), gone)
        let { form, save } = page
        if (when === 'at once') {
          expect((await insist(save)).at(-1), 'the reason is told, too').toBe(gone.message)
        } else {
          // Here no second save is sent: the loss shows when the reopened page asks about its
          // codes.
          kept.clear()
          window.entries!.write!()
          ;({ form, save } = await openAt())
          await settle()
        }
        expect([form.scanned!.isUsedUp, form.unsaved.inDoubt, form.scanned!.free(false)]).toEqual([
          true,
          true,
          false,
        ])
        handlers['/X/Insert'] = { code: 200 }
        const [asked, said] = await insist(save)
        expect(asked).toContain('很可能已经保存')
        expect(said, 'who does not find it in the list scans nothing again').toBe('创建成功!')
        // Once the user insists, the codes go into a new batch, so the last id holds A without
        // another scan.
        expect([...kept.get(guids().at(-1))!]).toEqual(['A'])
      },
    )

    it('is saved once its user has not found it, though the server is still being asked about its codes', async () => {
      const { form, save, kept, handlers } = await startInDoubt()
      handlers['/X/Insert'] = () => (kept.clear(), gone)
      await insist(save)
      const [{ '/ServerData': reads }, slow] = [{ ...handlers }, later()]
      let asked = 0
      // The first two readings find the batch gone and the third hangs. The save has to get
      // through meanwhile, and the late answer must not undo it.
      handlers['/ServerData'] = () => (++asked < 3 ? gone : slow.promise)
      form.scanned!.codes.check()
      await settle()
      Object.assign(handlers, { '/ServerData': reads, '/X/Insert': { code: 200 } })
      const saving = insist(save)
      await settle()
      slow.answer(gone)
      expect((await saving).at(-1)).toBe('创建成功!')
    })

    it('is not taken for saved because of its codes where it has none', async () => {
      const { handlers } = start({ '/X/Insert': cut })
      // Without codes there is no batch to miss, so its absence says nothing about whether the
      // bill was saved.
      const { form, save } = await openAt('a/Bare', {}, { ...scanned, needsLines: undefined })
      await save()
      told()
      handlers['/X/Insert'] = { code: 500, message: '没有明细' }
      expect([(await insist(save)).at(-1), form.scanned!.isUsedUp]).toEqual(['没有明细', false])
    })

    it('is filled in again, when the app has been closed, before its user is asked about it', async () => {
      const header = [{ key: 'Remark', label: '备注' }]
      const definition = { ...scanned, header, checks: { Remark: required } }
      start({ '/X/Insert': cut })
      const open = () => openAt('a/Filled', {}, definition)
      const { enter, scan, save, window } = await open()
      enter('Remark', '急')
      await scan('A')
      await save()
      told()
      window.entries!.write!()
      const again = await open()
      // The codes come back but Remark does not. Its check has to come before the question about
      // the list, so this message stands alone.
      void again.form.insert()
      await settle()
      expect(told()).toEqual(['请填写备注'])
      again.enter('Remark', '急')
      expect((await insist(again.save))[0]).toContain('请先到列表中核对')
    })
  })

  it('is saved in another batch when the server has given up its own', async () => {
    const { kept, handlers, guids } = start()
    handlers['/X/Insert'] = ({ Guid }: Row) => (kept.has(Guid) ? { code: 200 } : gone)
    const { scan, save } = await openAt()
    await scan('A')
    const [first] = kept.keys()
    kept.clear()
    expect(await save()).toContain('创建成功!')
    // One call of save sends both requests: the first id is refused, the codes go into a new
    // batch, and the second request carries its id.
    expect(guids()).toEqual([first, ...kept.keys()])
  })

  it('tells why its save was refused, though the server then says nothing of its codes', async () => {
    const { handlers } = start({ '/X/Insert': { code: 500, message: '仓库已盘点' } })
    const { scan, save } = await openAt()
    await scan('A')
    // The reading that follows the refusal fails as well, and its message must not take the place
    // of the reason.
    handlers['/ServerData'] = cut
    expect(await save()).toContain('仓库已盘点')
  })

  it('shows what the server makes of its codes now before it is saved in another batch', async () => {
    const { kept, handlers, guids } = start()
    handlers['/X/Insert'] = ({ Guid }: Row) => (kept.has(Guid) ? { code: 200 } : gone)
    const { scan, save, form } = await openAt()
    await scan('A')
    kept.clear()
    const data = { BarDetailTable: [codeRow('A')], BarSummaryTable: [{ Quantity: 7 }] }
    handlers['/ServerData'] = ({ Guid }: Row) => (kept.has(Guid) ? { code: 200, data } : gone)
    // The line showed 5 and the new batch gives 7, so caughtUp stops the save after the first
    // request. The next save compares 7 with 7 and goes out.
    expect(await save()).toContain('扫描的条码有变化，请核对后再保存')
    expect([form.scanned!.lines, guids().length]).toMatchObject([[{ Quantity: 7 }], 1])
    expect(await save()).toEqual(['创建成功!'])
  })

  it('saves nothing before somebody has read which code is missing', async () => {
    const slow = later()
    const { guids, handlers } = start()
    const { '/ServerData': reads } = handlers
    handlers['/ServerData'] = () => slow.promise.then(() => (reads as () => object)())
    const { scan, save } = await openAt()
    await scan('A')
    // The save waits for the lines, and the alert opens in that time. When the lines come, the
    // open alert has to hold the save back.
    const saving = save()
    void alert('超出数量', 'B')
    handlers['/ServerData'] = reads
    slow.answer({})
    await saving
    expect(guids()).toEqual([])
  })

  it('saves a correction that got no answer with another batch, for the first may be used up', async () => {
    const stored = { ...cited.data, InOutBarTable: [codeRow('M1')] }
    const { guids } = start({ '/X/getOne': { code: 200, data: stored }, '/X/Update': cut })
    const corrects = { ...scanned, corrects: '/X/getOne', saves: updates('/X/Update') }
    const { scan, save } = await openAt('a/Correct', { id: '7' }, corrects)
    await scan('A')
    // A new bill in doubt keeps its batch, but a repeated correction concerns a bill that already
    // exists, so another batch makes no second one.
    for (let time = 0; time < 2; time++) {
      void save()
      await settle()
      await answerDialog(0)
    }
    expect(new Set(guids('/X/Update')).size).toBe(2)
  })
})
