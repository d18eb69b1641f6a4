/*
 * Drives the terminal's pages, forms and piece reporting against a faked server, from opening a
 * page to the requests that go out and the messages the user gets. Each case starts with a freshly
 * logged-in phone; `serve` maps paths to answers, and cases swap those answers midway to let the
 * server fail, recover or change its mind. Many cases lose an answer on purpose and check that the
 * outcome is then looked up instead of guessed. The cases about pieces run on a faked clock, up to
 * the point where a form changes somebody's duty.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { Page } from '../../lib/pages'
import { askTerminal } from './calls'
import { saoma, saoma2 } from './cameras'
import { SCScanPRCTaskUpdate, SCScanROSTaskUpdate } from './entries'
import type { FormDefinition } from '../../kit'
import type { CameraDefinition } from '../../kit/definitions/camera'
import type { Row } from '../../lib/server'
import type { TerminalDefinition } from './definition'
import { SCDeviceBinding, SCDeviceRegister } from './devices'
import { openForm } from '../../kit/testing'
import { SCPersonBindingEdit } from './people'
import { initialize, remove, submit } from './reports'
import { ownStation, PIECES, pieceStation } from './station'
import { unsent } from '../../lib/stores'
import { tips } from '../../lib/tips'
import { windows } from '../../lib/windows'
import { answerDialog, later, loggedInPhone, logIn, openPage, serve, settle, told } from '../../testing'

/**
 * A function, so that each request fails by itself when it is made.
 */
const noAnswer = () => Promise.reject(new Error('cut'))
/**
 * The code is text here and a number in other answers below; both have to count as success.
 */
const main = (...MainTable: object[]) => ({ code: '200', data: { MainTable } })
/**
 * Comparing objects ignores the order of their keys. As pairs, the order in which a body is sent
 * is compared, too.
 */
const entries = (bodies: object[]) => bodies.map(body => Object.entries(body))

beforeEach(() => void loggedInPhone())

it('is not registered where its table is empty, whatever the code; without the table nothing is known', async () => {
  const { handlers } = serve()
  const answers = (answer: object) => (handlers['/SCDeviceRegister/getOne'] = answer)
  // Three ways in which a server may say that there are no rows. Each counts as an answer in spite
  // of code 500, and its message is still told.
  for (const MainTable of [[], null, '']) {
    answers({ code: 500, message: '终端未注册', data: { MainTable } })
    expect(await askTerminal('/SCDeviceRegister/getOne')).toEqual({ terminal: undefined, rows: [] })
    expect(told()).toEqual(['终端未注册'])
  }
  // Without a table the same code is a failure: a busy database must not pass for a terminal that
  // isn't registered.
  answers({ code: 500, message: '数据库忙', data: null })
  await expect(askTerminal('/SCDeviceRegister/getOne')).rejects.toThrow('数据库忙')
})

describe('a terminal whose registration, change or binding gets no answer', () => {
  const typed = { ScanDeviceCode: 'T-07', ScanDeviceName: '三号岗', ProductLineCode: 'L1' }
  // The server pads its codes: 'L1  ' has to be recognised as the 'L1' that was typed, or a stored
  // registration would look unsaved.
  const stored = { ScanDeviceID: 'D1', ...typed, ProductLineCode: 'L1  ', EquipmentCode: '' }
  // Differs from what is typed in the name alone, so that only the name can tell whether a change
  // has been stored.
  const others = { ...stored, ScanDeviceName: '二号岗' }
  const isTaken = { code: 500, message: '终端已经登记过了' }

  /** Opens the form behind a button of the page, with what the server knows then. */
  async function fillIn(page: Page<TerminalDefinition>, label: string, terminal: object, entered: object) {
    const { load, actions } = page.definition!
    const server = serve({ [load]: main(terminal) })
    const action = actions.find(action => action.label === label)
    // The button makes its form from the terminal's row, as on the page; one that fills nothing
    // gives an empty form here.
    const filled = action && 'fills' in action ? action.fills(terminal as Row) : {}
    const { form, window } = await openForm(filled)
    Object.assign(form.values, entered)
    const path = (filled as Page<FormDefinition>).definition!.saves.path!
    return {
      /** Saves, and gives what is told, and whether the page has started anew. */
      async save(answer: unknown, now: unknown) {
        // The round grows when the page starts anew, which is expected only after a success.
        const before = window.round
        // Set before saving: the first answers the save, the second the question that follows when
        // the save's outcome is in doubt.
        Object.assign(server.handlers, { [path]: answer, [load]: now })
        await form.insert()
        return [told(), window.round > before]
      },
    }
  }

  it.each([
    [SCDeviceRegister, '注册', {}, typed, '注册成功!', main(), main(stored)],
    [SCDeviceRegister, '修改', others, typed, '修改成功!', main(others), main(stored)],
    [
      ...([SCDeviceBinding, '绑定', stored, { EquipmentCode: 'R1' }, '绑定成功!'] as const),
      main(stored),
      main({ ...stored, EquipmentCode: 'R1' }),
    ],
  ])('asks the server how things stand: %#', async (page, label, terminal, entered, done, before, after) => {
    const { save } = await fillIn(page, label, terminal, entered)
    // The answer is lost, but the terminal stands as before, so nothing was saved and the user may
    // simply try again.
    expect(await save(noAnswer, before)).toEqual([['网络不给力，请稍后再试'], false])
    // Here the question gets no answer either. Nobody can say whether it was saved, and the
    // message has to admit that.
    expect(await save(noAnswer, noAnswer)).toEqual([['没有收到答复，可能已经保存，请稍后再试'], false])
    // A refusal, and nothing has changed: the server's own words are told.
    expect(await save(isTaken, before)).toEqual([[isTaken.message], false])
    // The same refusal, but the terminal already holds what was entered: an earlier try got
    // through, so this counts as done. It comes last because the page starts anew after it.
    expect(await save(isTaken, after)).toEqual([[done], true])
  })
})

describe('who works at the terminal', () => {
  // The terminal's row has a person and a shift of its own. The person must not be taken for the
  // card's holder, and the shift goes when a card is chosen.
  const terminal = {
    ScanDeviceID: 'D1',
    ProductLineCode: 'L1  ',
    ProcessCode: '20 ',
    PersonCode: 'BOSS',
    PartyEntryCode: 'S1',
    RecordWorkCode: 'W1',
  }
  // The shift S2 differs from the terminal's S1, so the saved map shows which of them won.
  const holder = {
    PersonCode: 'P7',
    PersonName: '刘',
    ProductTeamCode: 'T1',
    PartyEntryCode: 'S2',
    PartyEntryName: '中班',
  }

  it('comes with a card, which tells the person, the team and the shift', async () => {
    // Holds the card's answer back until the case gives it, to catch a save that doesn't wait.
    const slow = later()
    const server = serve({
      '/SCPersonBinding/KnockOnInitialize': main(terminal),
      '/SCPersonBinding/KnockOnPerson': () => slow.promise,
      '/SCPersonBinding/RecordWork': main({ BindingModeName: '计件' }),
    })
    const { form, choose, save } = await openForm(SCPersonBindingEdit, { id: 1 })
    // The person is still empty although the terminal's row says BOSS.
    expect([await save(), form.values.PersonCode]).toEqual([['请填写员工卡号'], ''])

    await choose('PersonCardCode', { code: 'K1', name: '0001' })
    // S1 has been emptied with the choice of a card; the answer with S2 is still to come.
    expect(form.values.PartyEntryCode).toBe('')
    // Saved while the card's answer is outstanding. No request may go out before it is there, or
    // the shift would be missing.
    const saving = form.insert()
    await settle()
    expect(server.bodies('/SCPersonBinding/KnockOnSave')).toEqual([])
    slow.answer(main(holder))
    await saving
    const who = { uuid: 'D1', unitType: 'HX' }
    const begins = { dbName: 'db', userName: 'U01', ScanDeviceID: 'D1' }
    expect(entries(server.bodies('/SCPersonBinding/KnockOnInitialize'))).toEqual(
      entries([{ ...begins, ...who }]),
    )
    expect(entries(server.bodies('/SCPersonBinding/KnockOnPerson'))).toEqual(
      entries([{ ...begins, PersonCardCode: 'K1', ...who }]),
    )
    // Person and team are shown but not sent, since the card stands for them. The work W1 comes
    // from the terminal's row.
    const map = { ScanDeviceID: 'D1', PersonCardCode: 'K1', PartyEntryCode: 'S2', RecordWorkCode: 'W1' }
    const [saved] = server.bodies('/SCPersonBinding/KnockOnSave')
    expect(Object.keys(saved!)).toEqual(['dbName', 'userName', 'map', 'uuid', 'unitType'])
    expect(Object.entries(saved!.map!)).toEqual(Object.entries(map))
  })

  it('leaves a shift that has been chosen before the card got its answer', async () => {
    const server = serve({
      '/SCPersonBinding/KnockOnInitialize': main(terminal),
      '/SCPersonBinding/KnockOnPerson': noAnswer,
    })
    const { form, choose, save } = await openForm(SCPersonBindingEdit, { id: 1 })
    await choose('PersonCardCode', { code: 'K1', name: '0001' })
    Object.assign(form.values, { PartyEntryCode: 'S3', PartyEntryName: '夜班' })
    // The question is asked again on saving. P7 fills an empty field, while S3 was chosen already
    // and outlasts the S2 of the answer.
    server.handlers['/SCPersonBinding/KnockOnPerson'] = main(holder)
    await save()
    expect(form.values).toMatchObject({ PersonCode: 'P7', PartyEntryCode: 'S3', PartyEntryName: '夜班' })
  })

  // The card is padded, as the server may give it. `late` differs in the shift alone, which is
  // what a change of shift has to be recognised by.
  const early = { PersonCardCode: 'K1 ', PartyEntryName: '早班', RecordWorkName: '车工' }
  const late = { ...early, PartyEntryName: '中班' }
  it.each([
    ['上班', 1, 'KnockOnSave', [], [late]],
    ['下班', 2, 'KnockOffSave', [early], []],
    ['换班', 3, 'KnockShiftSave', [early], [late]],
  ])(
    'is known after a lost answer to %s, and the next one finds no card',
    async (_, id, path, before, after) => {
      // Both ways of beginning are served, since leaving starts with another path than coming or
      // changing; only the save itself gets no answer.
      const { handlers } = serve({
        '/SCPersonBinding/KnockOnInitialize': main(terminal),
        '/SCPersonBinding/KnockOffInitialize': main(terminal),
        ['/SCPersonBinding/' + path]: noAnswer,
      })
      const { form, window, save } = await openForm(SCPersonBindingEdit, { id })
      // Filled in directly, names included: the check after a lost answer compares the names of
      // shift and work, not their codes.
      Object.assign(form.values, late, { PartyEntryCode: 'S2', RecordWorkCode: 'W1' })
      const works = (SubTable: object[]) => {
        handlers['/SCPersonBinding/getOne'] = { code: 200, data: { MainTable: [terminal], SubTable } }
        return save()
      }
      // The list stands as before. For a change of shift the card is found, but with 早班 where 中班
      // is wanted, so it isn't saved yet.
      expect(await works(before)).toEqual(['网络不给力，请稍后再试'])
      // Neither the window nor the disk holds on to the entries, even after a failed save: the
      // next person at the terminal must not find this card.
      expect([window.entries!.kept(), await unsent.find()]).toEqual([false, []])
      // The save gets no answer this time either; the list alone proves it. For whoever leaves, an
      // empty list is the proof.
      expect(await works(after)).toEqual(['操作完成!'])
    },
  )

  it.each([
    [2, '下班编辑', 'KnockOffInitialize', 'KnockOffSave', []],
    [3, '换班编辑', 'KnockOnInitialize', 'KnockShiftSave', ['PartyEntryCode', 'RecordWorkCode']],
  ])('leaves or changes the shift: %s', async (id, title, starts, saves, chosen) => {
    // No answers are prepared, because only the form's definition is looked at.
    serve()
    const { definition } = await openForm(SCPersonBindingEdit, { id })
    // A field without an editor is merely shown. Whoever leaves can choose a card and nothing
    // else.
    const offered = definition.header.filter(({ editor }) => editor).map(({ key }) => key)
    expect([definition.title, definition.cites, definition.saves.path, offered]).toEqual([
      title,
      '/SCPersonBinding/' + starts,
      '/SCPersonBinding/' + saves,
      ['PersonCardCode', ...chosen],
    ])
  })
})

describe('the list of reports', () => {
  it('is asked for by its own key, and shown from its end', async () => {
    const server = serve({ '/SCScanYielding/Initialize': main({ ScanEntryID: 1 }, { ScanEntryID: 2 }) })
    expect(await initialize()).toEqual([{ ScanEntryID: 2 }, { ScanEntryID: 1 }])
    await submit()
    // The task's code is handed in with the row but must not be sent: the two ids name the report.
    await remove({ ScanYieldingID: 5, ScanEntryID: 2, PRCTaskCode: 'RW1' })
    // The same device id goes out under two keys.
    const keys = { userName: 'U01', dbName: 'db', QuillomarDongleID: 'D1', uuid: 'D1', unitType: 'HX' }
    expect(entries(server.calls.map(({ body }) => body))).toEqual(
      entries([keys, keys, { ...keys, ScanYieldingID: 5, ScanEntryID: 2 }]),
    )
    // A table or data of null means that there are no reports, which is an ordinary state.
    for (const data of [{ MainTable: null }, null]) {
      server.handlers['/SCScanYielding/Initialize'] = { code: 200, data }
      expect(await initialize()).toEqual([])
    }
    // Data without the table is no empty list: the page would otherwise show nothing to submit
    // when it doesn't know.
    server.handlers['/SCScanYielding/Initialize'] = { code: 200, data: {} }
    await expect(initialize()).rejects.toThrow('没有给出')
  })

  const ids = { ScanYieldingID: 5, ScanEntryID: 2 }
  const stored = { ...ids, ProductTeamCode: 'T1', PartyEntryCode: 'S1' }
  it('has whole tasks put right', async () => {
    // The stored quantity of 12 is overwritten by each entry below.
    const server = serve({ '/SCScanYielding/getOne': main({ ...stored, DeliveryQuantity: 12 }) })
    const { type, save } = await openForm(SCScanPRCTaskUpdate, ids)
    // Zero, nothing and less than nothing are refused alike, for a finished task must have made
    // something.
    for (const wrong of ['0', '', '-1']) {
      type('DeliveryQuantity', wrong)
      expect(await save()).toEqual(['请填写完工数量'])
    }
    // Sent as it was typed: '7.50' isn't turned into a number on the way.
    type('DeliveryQuantity', '7.50')
    await save()
    // The ids were handed over as numbers and go out as text, in the question and in the save.
    const names = { ScanYieldingID: '5', ScanEntryID: '2' }
    expect(Object.keys(server.bodies('/SCScanYielding/getOne')[0]!)).toEqual([
      ...['userName', 'dbName', 'ScanYieldingID', 'ScanEntryID', 'uuid', 'unitType'],
    ])
    expect(Object.entries(server.bodies('/SCScanYielding/PRCTaskUpdate')[0]!.map!)).toEqual(
      Object.entries({ ProductTeamCode: 'T1', PartyEntryCode: 'S1', DeliveryQuantity: '7.50', ...names }),
    )
  })

  it('has processes put right, whose pieces may all be scrap, or none', async () => {
    const place = { BusyworkCenterCode: 'Z1', ResourceCode: 'R1' }
    // The stored row has neither quantity, so the form asks for one after the other.
    const server = serve({ '/SCScanYielding/getOne': main({ ...stored, ...place }) })
    const { type, save } = await openForm(SCScanROSTaskUpdate, ids)
    expect(await save()).toEqual(['请填写正品数量'])
    type('VerifyGenuineQuantity', '3')
    expect(await save()).toEqual(['请填写废品数量'])
    // Zero is enough here, unlike in a whole task, but it has to be entered: an empty field was
    // refused just before.
    type('VerifyScrapQuantity', '0')
    await save()
    // Both quantities stay text, while their sum is worked out as the number 3. The order is that
    // of the form's header, with the ids at the end.
    expect(Object.entries(server.bodies('/SCScanYielding/ROSTaskUpdate')[0]!.map!)).toEqual(
      Object.entries({
        ProductTeamCode: 'T1',
        PartyEntryCode: 'S1',
        BusyworkCenterCode: 'Z1',
        ResourceCode: 'R1',
        VerifyGenuineQuantity: '3',
        VerifyScrapQuantity: '0',
        DeliveryQuantity: 3,
        ScanYieldingID: '5',
        ScanEntryID: '2',
      }),
    )
  })
})

it.each<[Page<CameraDefinition>, string, string[]]>([
  [saoma, '/SCScanYielding/ScanBar', ['BasicBarcode', 'userName', 'dbName', 'uuid']],
  [saoma2, '/SCUnbindBarBrush/MobileBar', ['BarPartNumber', 'ScanDeviceID', 'userName', 'dbName', 'uuid']],
])('sends what the camera reads: %#', async (page, path, keys) => {
  // Prepares an empty list of reports as well, for the camera that reads for that list.
  const server = serve({ '/SCScanYielding/Initialize': main() })
  await page.definition!.reads(openPage('Production/saoma')).take('C1')
  // One request for one code, with its keys in this order. Only the camera for pieces names the
  // terminal.
  expect(server.bodies(path).map(Object.keys)).toEqual([keys])
})

describe('reporting pieces', () => {
  beforeEach(() => void vi.useFakeTimers())
  afterEach(() => void vi.useRealTimers())

  // Moves no time: it only lets through what is ready, so retries and the three seconds of a
  // result stay untouched.
  const answered = () => vi.advanceTimersByTimeAsync(0)
  const piece = (BarPartNumber: string) => ({ BarPartNumber })
  const done = (...SubTable: object[]) => ({ code: 200, data: { SubTable } })
  // An empty `BindingPerson` means that nobody is on duty; the rows beside it are the pieces
  // reported so far.
  const onDuty = (BindingPerson: string, ...SubTable: object[]) => ({
    code: 200,
    data: { MainTable: [{ BindingPerson }], SubTable },
  })
  // By default somebody is on duty, so that a refusal is final and doesn't keep the piece waiting.
  function start(handler: unknown, there: unknown = onDuty('刘')) {
    const server = serve({
      '/SCUnbindBarBrush/ScanningBar': handler,
      '/SCUnbindBarBrush/RefreshBar': there,
    })
    const window = openPage('Production/SCUnbindBarBrush')
    const station = pieceStation(window)
    const results = () => station.state.results.map(({ text, code }) => `${text} ${code}`)
    const waiting = () => station.queue.codes.map(({ code }) => code)
    return { server, window, results, waiting, ...station }
  }
  const scanned = (server: ReturnType<typeof serve>) =>
    server.bodies('/SCUnbindBarBrush/ScanningBar').map(({ BarPartNumber }) => BarPartNumber)

  /** A terminal that has reported some pieces, and can be cut off before or after it reports another. */
  function terminal() {
    const reported: string[] = []
    const there = () => onDuty('刘', ...reported.map(piece).reverse())
    // 'off' fails before the piece counts, 'after' once it counts, so that only the answer is
    // lost. The list of pieces goes through the same cut, so it can't be looked at either until
    // the line is back.
    let cut: '' | 'off' | 'after' = ''
    const answer = (does = () => {}) => {
      if (cut === 'off') throw new Error('cut')
      does()
      if (cut === 'after') throw new Error('cut')
      return there()
    }
    const report = ({ BarPartNumber: code }: { BarPartNumber: string }) =>
      answer(() => {
        // The point of the whole terminal: a piece whose answer was lost must be found in the
        // list, not reported again.
        expect(reported, 'none twice').not.toContain(code)
        reported.push(code)
      })
    return { reported, is: (now: typeof cut) => void (cut = now), ...start(report, () => answer()) }
  }

  it('takes codes at any time, and sends them in turn', async () => {
    const slow = later()
    // Used up in turn, one for each request: the first is held back, the second lists both pieces,
    // the third refuses the B scanned twice.
    const answers = [slow.promise, done(piece('B'), piece('A')), { code: 500, message: '已报工' }]
    const there = onDuty('刘', piece('B'), piece('A'))
    const { server, take, state, results, waiting } = start(() => answers.shift(), there)
    // Not waited for, as a hand that goes on scanning wouldn't.
    for (const code of ['A', 'B', 'B']) void take(code)
    await answered()
    // Three codes wait, but only A is on its way until its answer comes.
    expect([scanned(server), waiting()]).toEqual([['A'], ['A', 'B', 'B']])
    slow.answer(done(piece('A')))
    await answered()
    // The refusal of the second B has replaced the good results: those make room for whatever
    // comes next, whereas bad ones stay.
    expect([scanned(server), waiting(), results()]).toEqual([['A', 'B', 'B'], [], ['已报工 B']])
    expect(state.pieces).toEqual([piece('B'), piece('A')])
    expect(Object.keys(server.calls[0]!.body)).toEqual([
      ...['dbName', 'userName', 'ScanDeviceID', 'BarPartNumber', 'uuid', 'unitType'],
    ])
  })

  it('says for three seconds what went well, and until the next code what did not', async () => {
    // The second answer has a row without a code. The request succeeded, yet no piece can be
    // named, and that is told as an error.
    const answers = [done(piece('A1')), done({}), { code: 500, message: '不存在' }, done(piece('D1'))]
    const { take, results } = start(() => answers.shift())
    await take('A')
    await vi.advanceTimersByTimeAsync(2900)
    expect(results()).toEqual(['扫码成功,工件码为 A1'])
    // 2900 and 100 make the 3000 milliseconds after which a good result goes.
    await vi.advanceTimersByTimeAsync(100)
    expect(results()).toEqual([])
    await take('B')
    await take('C')
    // B is still there because it hadn't stood for three seconds when C was scanned.
    expect(results()).toEqual(['不存在 C', '系统出错，请联系管理员 B'])
    // Time alone removes no bad result. By now both have been there long enough to be read, so the
    // next scan clears them.
    await vi.advanceTimersByTimeAsync(60_000)
    expect(results()).toHaveLength(2)
    await take('D')
    expect(results()).toEqual(['扫码成功,工件码为 D1'])
  })

  it('loses no piece while the server comes and goes, also where only its answers do, and sends none twice', async () => {
    const { reported, is, take, waiting, server } = terminal()
    const codes = ['A', 'B', 'C', 'D', 'E', 'F', 'G', 'H', 'I']
    // One state for each code, held for two seconds: pieces meet a line that is up, down, or loses
    // only the answers.
    const outages = ['', 'off', 'off', 'after', 'off', '', 'after', 'off', ''] as const
    for (const [place, code] of codes.entries()) {
      is(outages[place]!)
      void take(code)
      await vi.advanceTimersByTimeAsync(2000)
    }
    await vi.advanceTimersByTimeAsync(60_000)
    // Sorted, since a code that fails lets others go first, and the order of reporting isn't
    // promised.
    expect([[...reported].sort(), waiting()]).toEqual([codes, []])
    expect(server.calls.length, 'one is tried at a time').toBeLessThan(40)
  })

  it('goes on where the app was closed, looking first for what may have been reported', async () => {
    const phone = loggedInPhone()
    const { take, is, reported } = terminal()
    is('after')
    for (const code of ['A', 'B', 'C']) {
      void take(code)
      // The clock has to move between scans: the time is part of the name on the disk, and within
      // one millisecond chance would decide the order.
      await vi.advanceTimersByTimeAsync(9)
    }
    // A new login stands for an app that was closed: it gets a station of its own.
    logIn({ UserName: 'U02' })
    const others = start(done())
    await vi.advanceTimersByTimeAsync(10_000)
    expect(scanned(others.server), 'nothing goes out in the name of others').toEqual([])

    logIn()
    const { server, results } = start(done(piece('C')), onDuty('刘', ...reported.map(piece)))
    await vi.advanceTimersByTimeAsync(9)
    // A was reported without an answer and is found in the list, so only B and C are sent.
    expect([reported, scanned(server)]).toEqual([['A'], ['B', 'C']])
    expect(results()).toEqual(['扫码成功,工件码为 C'])
    // Nothing is left on the first phone's disk, where the pieces had stood across both logins.
    expect(await phone.disk.find('')).toEqual([])
  })

  it('goes on at the camera, too, where the app was closed there, and names to whoever leaves it what waits', async () => {
    const { take } = start(noAnswer, noAnswer)
    void take('A')
    await answered()
    logIn()
    const server = serve({ '/SCUnbindBarBrush/RefreshBar': noAnswer })
    // The camera needs a page below it to go back to.
    openPage('main').openNew('Production/saoma2')
    const camera = windows.at(-1)!
    // The page for pieces isn't open in this login, so the camera itself takes up what was left.
    saoma2.definition!.reads(camera)
    await answered()
    camera.back()
    await answered()
    expect(told()).toEqual([expect.stringContaining('还有1件没有报工')])
    server.handlers['/SCUnbindBarBrush/RefreshBar'] = onDuty('刘')
    await vi.advanceTimersByTimeAsync(3000)
    // A goes out by the station's own path: the camera's way of reporting belongs to codes it
    // reads itself, and isn't kept on the disk.
    expect(scanned(server)).toEqual(['A'])
  })

  it('tells a refusal at once, also when the page has been left, and none of what a slow server has reported', async () => {
    const slow = later()
    // The list is held back, to show that the refusal is told before it has been looked at.
    const { server, window, take, results } = start({ code: 500, message: '不存在' }, () => slow.promise)
    void take('A')
    await answered()
    expect(results()).toEqual(['不存在 A'])
    slow.answer(onDuty('刘'))
    await answered()
    server.handlers['/SCUnbindBarBrush/ScanningBar'] = noAnswer
    void take('B')
    await answered()
    // The list comes to hold B just before the refusal, as with a server that took the piece after
    // the phone had stopped waiting.
    const refused = () => {
      server.handlers['/SCUnbindBarBrush/RefreshBar'] = onDuty('刘', piece('B'))
      return { code: 500, message: '已报工' }
    }
    server.handlers['/SCUnbindBarBrush/ScanningBar'] = refused
    await vi.advanceTimersByTimeAsync(3000)
    // B had been sent before, so its refusal is checked against the list and turns into a success.
    // A's refusal stays beside it.
    expect(results()).toEqual(['扫码成功,工件码为 B', '不存在 A'])
    window.back()
    void take('C')
    await answered()
    // With the page gone, a refusal is told in a message instead of among the results.
    expect(told()).toEqual(['已报工'])
  })

  it('keeps pieces that are refused while nobody is on duty, from whichever page they come', async () => {
    const refused = { code: 500, message: '请先上班' }
    const { server, take, results, waiting } = start(refused, onDuty(''))
    await take('A')
    // The refusal is told, yet A isn't dropped: nobody is on duty, and that may be the reason.
    expect([results(), waiting()]).toEqual([['请先上班 A'], ['A']])
    await vi.advanceTimersByTimeAsync(60_000)
    // The queue goes on looking who is there, but sends nothing while nobody is.
    expect(scanned(server), 'nobody has come').toEqual(['A'])
    server.handlers['/SCUnbindBarBrush/MobileBar'] = refused
    const camera = saoma2.definition!.reads(openPage('Production/saoma2'))
    await camera.take('B')
    // B is tried once, being the newest piece after a refusal, to learn whether that was about the
    // piece or the duty. Refused too, it waits behind A.
    expect([waiting(), camera.queue!.stuck]).toEqual([['A', 'B'], '终端没有人在岗，上班后自动报工'])

    Object.assign(server.handlers, {
      '/SCUnbindBarBrush/ScanningBar': done(piece('A')),
      '/SCUnbindBarBrush/MobileBar': { code: 200 },
      '/SCUnbindBarBrush/RefreshBar': onDuty('张'),
    })
    await vi.advanceTimersByTimeAsync(3000)
    // Both went out once somebody had come, and B is told at the camera that read it.
    expect([waiting(), camera.state!.texts]).toEqual([[], ['条码:B']])
  })

  const refusesToList = { code: 500, message: '没有工件' }
  it.each([
    ['first', 'BAD A B', onDuty('')],
    ['later', 'A BAD B', onDuty('')],
    ['first, though no pieces are listed,', 'BAD A B', refusesToList],
  ])('goes on after a code that is misread %s where nobody need be on duty', async (_, codes, there) => {
    // This server takes pieces without anybody on duty and refuses only the misread code, which
    // looks at first like a refusal for want of people.
    const report = ({ BarPartNumber: code }: Row) =>
      code === 'BAD' ? { code: 500, message: '条码不存在' } : done(piece(String(code)))
    const { server, take, waiting } = start(report, there)
    // Tells the station beforehand that nobody is on duty, which it couldn't learn where the list
    // is refused.
    server.handlers['/SCUnbindBarBrush/getOne'] = onDuty('')
    await ownStation().start()
    for (const code of codes.split(' ')) {
      void take(code)
      await vi.advanceTimersByTimeAsync(9000)
    }
    // A set, because BAD may go out twice: it waits after its first refusal, A succeeds and shows
    // that nobody is needed, and the next refusal of BAD is final.
    expect([new Set(scanned(server)), waiting()]).toEqual([new Set(codes.split(' ')), []])
  })

  describe("before anybody's duty changes", () => {
    /** Two pieces wait, the page is left, and somebody is to go off duty. */
    async function changeDuty(there: object, isBack: boolean, answer: unknown = done(piece('B'))) {
      const { take, window } = start(noAnswer, noAnswer)
      for (const code of ['A', 'B']) {
        void take(code)
        await vi.advanceTimersByTimeAsync(9)
      }
      window.back()
      await answered()
      expect(told()).toEqual([expect.stringContaining('还有2件没有报工')])
      // Takes the place of the server that never answered; without `isBack` the list still can't
      // be had, and nothing is sent without it.
      const server = serve({
        '/SCPersonBinding/KnockOffInitialize': main({ ScanDeviceID: 'D1' }),
        '/SCPersonBinding/KnockOffPerson': main({ PersonCode: 'P7' }),
        '/SCUnbindBarBrush/ScanningBar': answer,
        '/SCUnbindBarBrush/RefreshBar': isBack ? there : noAnswer,
      })
      // Drops the timers set on the faked clock, so the pieces move because duty changes and not
      // because a retry falls due.
      vi.useRealTimers()
      const { form, choose } = await openForm(SCPersonBindingEdit, { id: 2 })
      await choose('PersonCardCode', { code: 'K1', name: '0001' })
      return {
        server,
        form,
        /** Answers what is asked meanwhile; gives that, and what has been sent. */
        async save(button?: number, scansFirst?: string) {
          const saving = form.insert()
          if (button !== undefined) await vi.waitFor(() => expect(tips.dialogs).toHaveLength(1))
          // Scanned while the question is open, so it isn't among the pieces the user is asked
          // about.
          if (scansFirst) void ownStation().take(scansFirst)
          const asked = button === undefined ? '' : await answerDialog(button)
          await saving
          // Questions to the server are left out; only reports of pieces and saves count, in their
          // order.
          const sent = server.calls
            .map(({ path }) => path.split('/').at(-1)!)
            .filter(path => /Save|Scanning/.test(path))
          return { asked, sent }
        },
      }
    }

    it('pieces that wait are reported, also those scanned while an earlier save had no answer', async () => {
      const { save, server } = await changeDuty(onDuty('刘'), true)
      const { handlers } = server
      const off = '/SCPersonBinding/KnockOffSave'
      const report = '/SCUnbindBarBrush/ScanningBar'
      // No answer of its own for the save means the usual success of the faked server.
      const before = { [report]: handlers[report], [off]: undefined }
      Object.assign(handlers, { [off]: noAnswer })
      await save()
      handlers[report] = noAnswer
      await ownStation().take('C')
      Object.assign(handlers, before)
      const reported = ['ScanningBar', 'ScanningBar', 'KnockOffSave']
      // The first save sent A and B. C goes out once when scanned and, as the list doesn't show
      // it, again before the second save.
      expect((await save()).sent).toEqual([...reported, 'ScanningBar', 'ScanningBar', 'KnockOffSave'])
    })

    it('pieces that are scanned while it changes wait until that is known', async () => {
      const { save, server } = await changeDuty(onDuty('刘'), true)
      const slow = later()
      server.handlers['/SCPersonBinding/KnockOffSave'] = () => slow.promise
      const saving = save()
      await settle()
      // Whoever comes need not wait for the one who goes.
      await ownStation().changeDuty(() => Promise.resolve())
      void ownStation().take('C')
      await settle()
      // Another change has ended meanwhile, but the first is still open, and C must wait for both.
      expect(scanned(server)).not.toContain('C')
      slow.answer({ code: 200 })
      await saving
      await settle()
      expect(scanned(server)).toContain('C')
    })

    it('pieces that wait are named, and nobody goes, until the server is back', async () => {
      const { save, server } = await changeDuty({}, false)
      // Not even the question of giving up is asked: while the server is away, nobody can know
      // what it would do with the pieces.
      expect([(await save()).sent, told()]).toEqual([[], ['还有2件没有报工，报工后才能保存：\nA\nB']])
      server.handlers['/SCUnbindBarBrush/RefreshBar'] = onDuty('刘')
      expect((await save()).sent).toEqual(['ScanningBar', 'ScanningBar', 'KnockOffSave'])
    })

    it('pieces that are refused are told, and hold nobody back', async () => {
      // Somebody is on duty, so these refusals are final and the pieces leave the queue.
      const { save } = await changeDuty(onDuty('刘'), true, { code: 500, message: '不存在' })
      expect([(await save()).sent.at(-1), told()]).toEqual([
        'KnockOffSave',
        ['不存在', '不存在', '操作完成!'],
      ])
    })

    it('nobody is asked about pieces while something is missing on the form', async () => {
      const { save, form } = await changeDuty(onDuty(''), true)
      form.values.PersonCardCode = ''
      // Nobody is on duty here, which would bring up the question about pieces; the form's own
      // checks come first.
      expect([(await save()).sent, told()]).toEqual([[], ['请填写员工卡号']])
    })

    it('a piece that the server never answers holds nobody back who gives it up', async () => {
      const { save } = await changeDuty(onDuty('刘'), true, ({ BarPartNumber }: Row) =>
        BarPartNumber === 'A' ? noAnswer() : done(piece('B')),
      )
      const { asked, sent } = await save(1, 'C')
      // C was scanned below the question, so the text ends with A, and giving up concerns A alone.
      expect(asked).toMatch(/^服务器没有处理.*\nA$/)
      expect(sent.at(-1)).toBe('KnockOffSave')
    })

    it.each([
      ['wait for whoever comes', 0, ['A', 'B', 'C']],
      ['are given up, but for one scanned below the question', 1, ['C']],
    ])('those that were made while nobody was there %s', async (_, button, left) => {
      const { save } = await changeDuty(onDuty(''), true)
      const { asked, sent } = await save(button, 'C')
      expect(asked).toContain('\nA\nB')
      // Nothing is reported while nobody is on duty, and neither answer to the question stops the
      // save.
      expect(sent).toEqual(['KnockOffSave'])
      // What is kept on the disk ends with the code, so the last letter tells which pieces are
      // left.
      expect((await unsent.find(PIECES)).map(({ thing }) => thing.says.slice(-1))).toEqual(left)
    })
  })
})
