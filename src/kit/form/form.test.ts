/*
 * Runs whole forms against a served set of answers: a page is opened, filled in, saved, left and
 * opened again, and the tests look at what was sent, what the user was told and what came back.
 * Most tests go through `start`, which serves the answers before it opens the page, and through
 * `written`, which adds enough for a save to pass. Unsaved lines are kept under the path of their
 * page, so tests that share a path within one test are looking at the same draft. The outcome of a
 * save decides what happens to it: success clears it, a refusal keeps it, and a lost answer marks
 * it as in doubt. The phone, the open windows and the dialogs are shared state, which
 * `loggedInPhone` sets up before each test.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { NONE, sheet } from '../../lib/choose'
import { today } from '../../lib/dates'
import { unsent } from '../../lib/stores'
import { windows } from '../../lib/windows'
import { phone, usePhone } from '../../platform'
import { textsInMemory } from '../../platform/texts'
import { pickGoods } from '../../lib/pickers'
import { ask, rowsOf } from '../../lib/server'
import { tips } from '../../lib/tips'
import type { Field } from '../definitions/field'
import { inserts, updates, type FormDefinition } from '../definitions/form'
import type { TableDefinition } from '../definitions/table'
import {
  carried,
  dated,
  dependent,
  looked,
  number,
  ofHeader,
  picked,
  remark,
  toggled,
  typed,
} from '../fields'
import { photos } from '../photos'
import type { EnclosedPhotos } from '../photos/enclosed'
import {
  answerDialog,
  later,
  loggedInPhone,
  logIn,
  openPage,
  serve,
  settle,
  toasts,
  told,
} from '../../testing'
import { linesOf, openForm } from '../testing'
import { linesOfOneKind } from './bodies'
import { notZero, required } from './checks'
import { empties, when } from './effects'
import { byToday, byUser } from './sources'

const warehouses = {
  rows: [
    { WareHouseCode: 'W1  ', WareHouseName: '原料库', IsExistLocation: true },
    { WareHouseCode: 'W2', WareHouseName: '成品库', IsExistLocation: false },
  ],
  total: 2,
}
/**
 * The goods are counted in pieces of 10 units. The flag for visual units has to be on for the
 * pieces field to apply to the line.
 */
const goodsRow = (MatInCode: string) => ({
  MatInCode,
  MaterialName: '货品' + MatInCode,
  UnitCode: 'PCS',
  UnitBaseRate: 10,
  IsExistVisualUnit: true,
})
/**
 * The goods are answered from the codes in the request and in their order, so a test picks its
 * lines simply by naming codes.
 */
const servers = {
  '/admin/getWareHouseHelp': warehouses,
  '/X/Goods': ({ codes }: { codes: string[] }) => ({ code: 200, rows: codes.map(goodsRow) }),
}

/** Goods that come into a warehouse. */
const header = [
  dated('BillDate', '单据日期', 'never empty'),
  ...carried('InOutMainID'),
  picked('Dept', '部门', 'DeptRef'),
  picked('Person', '经办人', 'PersonRef'),
  picked('Bacc', '供应商', 'SupplierRef'),
  looked('WareHouse', '仓库', 'WareHouse'),
  typed('Fax', '传真'),
  toggled('IsCashSettlement', '现金结算'),
]
/**
 * `required` builds its message from the label of the field, as in 请填写部门, while a text is shown as
 * it stands.
 */
const checks = { DeptCode: required, BaccCode: '没有供应商', WareHouseCode: required }
const lines: TableDefinition = {
  title: 'MaterialName',
  place: 'InOutSubID',
  fields: [
    ...carried('InOutSubID', 'MatInCode', 'ApplyDeptCode'),
    number('InQuantity', '数量', 4),
    { ...number('VisualUnitQuantity', '件数', 2), flag: 'IsExistVisualUnit' },
    picked('Location', '货位', 'LocationRef', { WareHouseCode: 'WareHouseCode' }),
    { ...dated('ProductDate', '生产日期'), flag: 'IsGuaranteePeriod' },
    number('PurchaseMoney', '金额', 2),
    { key: 'IsReferCreate', label: '', ifByHand: 0 },
    ofHeader('InOutMainID'),
  ],
  totals: { 数量: 'InQuantity', 件数: 'VisualUnitQuantity' },
  checks: { InQuantity: notZero() },
}

/**
 * After a successful save the page begins another bill, which the tests see by `window.round`
 * going up by one.
 */
const create: FormDefinition = {
  title: '',
  header,
  sources: { ...byToday, ...byUser },
  lines: {
    ...lines,
    adds: {
      label: '选择货品',
      async rows(window) {
        // There are two waits here, one for the user's choice and one for the server. A save, a
        // reload or a second tab can come between them, and several tests below hold up the second
        // one on purpose.
        const codes = await pickGoods(window)
        return rowsOf((await ask('/X/Goods', { codes })).rows)
      },
    },
  },
  checks,
  needsLines: '请选择货品',
  saves: inserts('/X/Insert', 'again'),
}
/**
 * Only the date is filled in anew for a correction. The user's own department is not a source
 * here, so the stored D9 is sent back as it was.
 */
const update: FormDefinition = {
  ...{ title: '', header, lines, checks, sources: byToday },
  corrects: '/X/getOne',
  saves: updates('/X/Update'),
}
/**
 * The department is required too but is not listed, because a new bill has one already; the first
 * test must empty it to see it missed.
 */
const filled = { BaccCode: 'S1', WareHouseCode: 'W1' }

/**
 * Handlers given by a test replace the usual ones of the same path. The default path is shared, so
 * a test that opens it twice finds its own draft again.
 */
async function start(definition = create, handlers = {}, path = 'a/XCreate', info = {}) {
  const server = serve({ ...servers, ...handlers })
  const told = vi.fn()
  const opened = await openForm({ definition }, info, openPage(path, info, told))
  return { server, told, lines: opened.table.lines, ...opened }
}
type Begun = Awaited<ReturnType<typeof start>>

/** A new bill of some goods, which can be saved. */
async function written(path: string, handlers = {}) {
  // After this the lone line and the header pass all checks, so whatever a save does next comes
  // from the answer it gets.
  const begun = await start(create, handlers, path)
  await begun.add(['M1'])
  begun.line(0).type('InQuantity', '5')
  for (const [key, value] of Object.entries(filled)) begun.type(key, value)
  return begun
}
/** The phone has room left for a few words, not for lines. */
function cram() {
  // The old `change` is kept and wrapped, so everything but lines is still written. Short notes,
  // such as that a save is in doubt, must get through where the lines themselves do not fit.
  const { change } = phone.disk
  phone.disk.change = (key, make) =>
    change(key, text => {
      const next = make(text)
      if (next?.includes('"rows"')) throw new Error('QuotaExceededError')
      return next
    })
}
/**
 * A rejected request stands for an answer that was lost, which is not the same as a refusal with
 * code 500: the server may have stored the bill. It is a function so that the promise is made, and
 * rejected, only when the request is sent.
 */
const cut = { '/X/Insert': () => Promise.reject(new Error('cut')) }
const DOUBT = '单据可能已经保存'

// `void` drops the result, as vitest would take a function returned from here for a clean-up and
// wait for a promise.
beforeEach(() => void loggedInPhone())

describe('a bill made by hand', () => {
  it('names the first thing that is missing or no number, and leads to it', async () => {
    const { server, form, lines, add, line, save } = await start()
    // Saves first and supplies the missing value afterwards, so the next call shows that the
    // former gap is closed and which one comes after it.
    const missing = async (next: object) => {
      const said = await save()
      Object.assign(form.values, next)
      return said
    }
    form.values.DeptCode = ''
    expect(await missing({ DeptCode: 'D' })).toEqual(['请填写部门'])
    expect(await missing({ BaccCode: 'S1' })).toEqual(['没有供应商'])
    expect(await missing({ WareHouseCode: 'W2' })).toEqual(['请填写仓库'])
    expect(await save()).toEqual(['请选择货品'])
    await add(['M1', 'M2'])
    // A negative quantity is allowed, since the check refuses only nought and nothing. The first
    // line is therefore in order, and all messages below are about the second one.
    line(0).type('InQuantity', '-1')
    for (const [typed, message] of [
      ['', '第2条货品数量未填写'],
      ['0.0', '第2条货品数量未填写'],
      ['12元', '第2条数量“12元”不是数字'],
    ] as const) {
      line(1).type('InQuantity', typed)
      expect(await save()).toEqual([message])
      expect(form.state.fault, 'the page leads to the field').toMatchObject({
        field: 'InQuantity',
        line: { key: lines[1]!.key },
      })
    }
    // Tells whether the page still marks a fault after some typing. Changing the first line leaves
    // the mark on the second; a proper figure in the second line, full-width digits included,
    // takes it away.
    const marked = async (place: number, typed: string) => {
      line(place).type('InQuantity', typed)
      await settle()
      return !!form.state.fault
    }
    expect([await marked(0, '-2'), await marked(1, '１２。5')]).toEqual([true, false])
    // This save succeeds and the page begins a new bill, so the blank supplier lands in that one.
    // The last save of the test then shows that a blank counts as missing.
    expect(await missing({ BaccCode: ' ' })).toEqual(['创建成功!'])
    expect(linesOf(server.bodies('/X/Insert')[0])).toMatchObject([{}, { InQuantity: '12.5000' }])
    expect(await save()).toEqual(['没有供应商'])
  })

  it('saves once however often it is tapped, and keeps everything when that fails', async () => {
    const slow = later()
    const { server, window, form, lines, save } = await written('a/SlowCreate', {
      '/X/Insert': () => slow.promise,
    })
    // Both calls are made before either is awaited, like two quick taps. The second must join the
    // first or do nothing, or the bill would be stored twice.
    const saves = [form.insert(), form.insert()]
    await settle()
    expect(server.bodies('/X/Insert')).toHaveLength(1)
    slow.answer({ code: 500, message: '库存不足' })
    await Promise.all(saves)
    // A refusal leaves the page in the same round with the quantity as it was typed, so the user
    // can correct it and save again.
    expect([toasts(), window.round, lines[0]!.row.InQuantity]).toEqual([['库存不足'], 0, '5'])
    server.handlers['/X/Insert'] = { code: 200 }
    await save()
    expect([server.bodies('/X/Insert').length, window.round]).toEqual([2, 1])
  })

  it('asks once for each save without an answer before it saves again, also when the page is opened again', async () => {
    const first = await written('a/DoubtCreate', cut)
    await first.save()
    expect(await answerDialog(0)).toContain(DOUBT)
    // The opener is told although no success was reported, because its list may already hold the
    // new bill. The page itself stays in its round, with everything still in it.
    expect([first.told.mock.calls.length, first.window.round]).toEqual([1, 0])
    first.window.back()

    const { server, form, save } = await start(create, {}, 'a/DoubtCreate')
    // Lines come back with the page but the header does not, so it has to be filled in again
    // before a save gets as far as the question.
    Object.assign(form.values, filled)
    void save()
    await settle()
    // The second button turns the save down. Nothing may have been sent by then, which the empty
    // list of requests shows.
    await answerDialog(1)
    expect(server.bodies('/X/Insert')).toEqual([])
    const refused = { code: 500, message: '库存不足' }
    // The rounds build on one another. The first asks and is refused, which settles the doubt, so
    // the second is refused without a question. The third loses its answer and raises the doubt
    // again; the fourth asks once more and succeeds.
    for (const [answer, ...said] of [
      [refused, DOUBT, refused.message],
      [refused, refused.message],
      [cut['/X/Insert'], DOUBT],
      [{ code: 200 }, DOUBT, '创建成功!'],
    ] as const) {
      server.handlers['/X/Insert'] = answer
      const saving = save()
      await settle()
      // A dialog may stand here before the save, as a question, or after it, as the news of a lost
      // answer. It has to be answered before `saving` is awaited, or the save would wait for ever.
      const asked = tips.dialogs.length ? [await answerDialog(0)] : []
      expect([...asked, ...(await saving)]).toEqual(said.map(text => expect.stringContaining(text) as string))
    }
    expect(server.bodies('/X/Insert')).toHaveLength(4)
  })

  it.each([
    ['may have been made', cut['/X/Insert'], true],
    ['was refused', () => ({ code: 500, message: '库存不足' }), false],
    ['never left the phone', undefined, false],
  ])('asks when a document is cited again of which a bill %s', async (_, insert, expected) => {
    const cite = { ...create, cites: '/X/Cite', lines, needsLines: undefined }
    const data = { MainTable: [filled], SubTable: [] }
    const open = () =>
      start(cite, { '/X/Cite': { code: 200, data }, '/X/Insert': insert }, 'a/X', { id: '7' })
    const { save, window } = await open()
    // Without a handler the phone counts as offline, so the request does not leave it and no bill
    // can have been made. The mock is undone before the second visit, which needs the network
    // again.
    if (!insert) vi.spyOn(phone, 'online').mockReturnValue(false)
    await save()
    vi.restoreAllMocks()
    window.back()
    const { form } = await open()
    expect([form.state.stage, form.unsaved.inDoubt]).toEqual(['ready', expected])
  })

  it.each([
    ['where its save had no answer', cut, /很可能已经保存/, 'used up'],
    [
      'and names the photos that did not go with it',
      { '/admin/BX_ReimburseApply_UpPhoto2': { code: 500, message: '存储已满' } },
      /保存成功.*存储已满.*重新添加图片/s,
      'failed',
    ],
  ])('says that a bill has been made of a document that is used up, %s', async (_, trouble, said, stage) => {
    const encloses = photos('照片')
    const cite = { ...create, cites: '/X/Cite', lines, needsLines: undefined, encloses }
    const data = { MainTable: [filled], SubTable: [] }
    // Both visits use the same path and id, which is how the second one can know what became of
    // the first.
    const open = (answer: object) => start(cite, { ...trouble, '/X/Cite': answer }, 'a/Used', { id: '7' })
    const { save, enclose, window } = await open({ code: 200, data })
    await enclose('first.jpg')
    await save()
    // Drops what the first visit said, so the match below sees the words of the second visit
    // alone.
    tips.dialogs.splice(0)
    window.back()
    const { form } = await open({ code: 500, message: '已被引用' })
    // The explanation may come as a dialog or as the message of the page, so both are joined
    // before they are matched.
    expect([...tips.dialogs.map(({ text }) => text), form.state.message].join()).toMatch(said)
    expect(form.state.stage).toBe(stage)
  })

  it('asks also after a bill without lines, of which nothing is kept', async () => {
    // There are no lines to keep as a draft here, so the doubt has to be remembered on its own.
    // Otherwise the next visit would save a second bill without asking.
    const open = () => start({ ...create, needsLines: undefined }, cut, 'a/BareCreate')
    const { form, save, window } = await open()
    Object.assign(form.values, filled)
    await save()
    await answerDialog(0)
    window.back()
    expect((await open()).form.unsaved.inDoubt).toBe(true)
  })

  it('asks no longer once a bill has been saved that was in doubt before it had lines', async () => {
    const bare = { ...create, needsLines: undefined }
    const { form, server, add, line, window, save } = await start(bare, cut, 'a/AskedCreate')
    Object.assign(form.values, filled)
    // The doubt is noted while the bill has no lines yet. The lines added afterwards make it a
    // draft, and the success at the end must clear both, or the next bill would be asked about for
    // no reason.
    await save()
    await answerDialog(0)
    await add(['M1'])
    line(0).type('InQuantity', '5')
    server.handlers['/X/Insert'] = { code: 200 }
    const saving = save()
    await settle()
    await answerDialog(0)
    expect(await saving).toEqual(['创建成功!'])
    window.back()
    const next = await start(bare, {}, 'a/AskedCreate')
    expect([next.form.unsaved.inDoubt, next.lines.length]).toEqual([false, 0])
  })

  it('waits for a save that was left behind, and brings no saved line back', async () => {
    const slow = later()
    const first = await written('a/LeftCreate', { '/X/Insert': () => slow.promise })
    void first.save()
    await settle()
    first.window.back()
    const { form, lines } = await start(create, {}, 'a/LeftCreate')
    // The earlier save may still succeed, so the page cannot tell yet whether the lines belong to
    // a stored bill. It waits, and after the success it starts empty.
    expect(form.state.stage).toBe('loading')
    slow.answer({ code: 200 })
    await settle()
    expect([form.state.stage, lines.length, first.told.mock.calls.length]).toEqual(['ready', 0, 1])
  })

  it.each([
    ['is saved', { code: 200 }, '创建成功!'],
    ['gets no answer', '', '没有收到答复'],
  ])('is named when it %s after its user has left it', async (_, answer, says) => {
    const slow = later()
    const definition = { ...create, title: '采购入库', needsLines: undefined }
    const { form, window } = await start(definition, { '/X/Insert': () => slow.promise }, 'a/NamedCreate')
    Object.assign(form.values, filled)
    const saving = form.insert()
    await settle()
    // The user goes back while the request is under way. The news then turns up on another page,
    // so it has to carry the title of the bill to be understood.
    window.backKey()
    slow.answer(answer)
    await saving
    expect(told()).toEqual([expect.stringContaining('采购入库：' + says)])
  })

  it('keeps unsaved lines of its own page until they are saved', async () => {
    const first = await start()
    await first.add(['M1', 'M2', 'M3'])
    first.line(2).type('InQuantity', '8')
    // The deletion waits for its dialog, so it must not be awaited before `answerDialog` has
    // pressed the button.
    void first.table.delect(first.lines[1]!)
    expect(await answerDialog(1)).toBe('是否要删除第2行货品？')
    first.window.back()

    // Another path has a draft of its own, even with the same definition: nothing of the first
    // page may appear there.
    const another = await start(create, {}, 'b/XCreate')
    expect(another.lines).toHaveLength(0)
    const { form, window, lines, line, save } = await start()
    // The deleted line is gone from the draft as well, and a quantity that was not typed comes
    // back as undefined rather than as 0.
    expect(lines.map(({ row }) => [row.MatInCode, row.InQuantity])).toEqual([
      ['M1', undefined],
      ['M3', '8'],
    ])
    expect(form.totals.value[0]).toEqual({ label: '数量', value: '8' })
    line(0).type('InQuantity', '1')
    Object.assign(form.values, filled)
    await save()
    // Faked timers let a delayed write run at once. A change that arrives after the save must not
    // write the saved line down again, as the last visit would then bring it back.
    vi.useFakeTimers()
    // A picker that was opened with the save answers after it.
    line(0).type('InQuantity', '2')
    vi.runAllTimers()
    vi.useRealTimers()
    window.back()
    expect((await start()).lines).toHaveLength(0)
  })

  it.each<[string, (begun: Begun) => unknown]>([
    ['the page has started anew', ({ window }) => window.reload()],
    ['a save is on its way', ({ form }) => void form.insert()],
  ])('opens no list of choices that comes when %s', async (_, meanwhile) => {
    // Two answers are held back separately, so that the list can arrive after the page has moved
    // on while the save is still open.
    const [list, saving] = [later(), later()]
    const begun = await start(
      { ...create, checks: {}, needsLines: undefined },
      { '/admin/getWareHouseHelp': () => list.promise, '/X/Insert': () => saving.promise },
    )
    void begun.form.fill(begun.field('WareHouseCode'))
    meanwhile(begun)
    await settle()
    list.answer(warehouses)
    await settle()
    expect(sheet.value).toBeUndefined()
    // Ends the save that one of the cases has started, so that nothing is left pending when the
    // test is over.
    saving.answer({ code: 200 })
    await settle()
  })

  it('saves no bill without the goods that are still on their way', async () => {
    const late = later()
    const { server, add, save } = await written('a/LateCreate')
    server.handlers['/X/Goods'] = () => late.promise
    const adding = add(['M2'])
    // The save begins while the second line is still on its way. It has to wait for it and then
    // stop at its empty quantity; sending at once would store a bill with one line too few.
    const saving = save()
    late.answer({ code: 200, rows: [goodsRow('M2')] })
    await adding
    expect([await saving, server.bodies('/X/Insert')]).toEqual([['第2条货品数量未填写'], []])
  })

  it('asks a refused or empty list of choices again at the next tap', async () => {
    const refused = { code: 500, message: '数据库忙' }
    const { server, form, choose } = await start(create, { '/admin/getWareHouseHelp': refused })
    await choose('WareHouseCode')
    // An empty text in the place of rows counts as no choices. Neither this answer nor the refusal
    // may be kept, or the third tap could not show the real list.
    server.handlers['/admin/getWareHouseHelp'] = { code: 200, rows: '' }
    await choose('WareHouseCode')
    expect(toasts()).toEqual(['数据库忙', '暂无数据!'])
    server.handlers['/admin/getWareHouseHelp'] = warehouses
    await choose('WareHouseCode', '原料库')
    expect(form.values.WareHouseName).toBe('原料库')
  })

  it.each<[string, boolean, (begun: Begun) => unknown]>([
    ['nothing has been filled in', false, () => {}],
    ['a field has been filled', true, ({ type }) => type('Fax', '1')],
    ['a field has been filled and emptied', false, ({ type }) => [type('Fax', '1'), type('Fax', '')]],
    ['there are goods, which are kept', false, ({ add }) => add(['M1'])],
    [
      'there are goods, which are not',
      true,
      async ({ add, line, window }) => {
        await add(['M1'])
        cram()
        line(0).type('InQuantity', '4')
        window.back()
        await settle()
      },
    ],
  ])('knows whether leaving would lose something: %s', async (_, expected, work) => {
    // Lines do not count as a loss as long as the draft has been written down; header fields do,
    // since they are not part of it. Without room for the draft the lines count as well.
    const begun = await start(create, {}, 'a/UnsavedCreate')
    await work(begun)
    expect(!!begun.window.entries?.unsaved()).toBe(expected)
  })

  it('knows that leaving loses nothing which has been saved', async () => {
    const { window, save } = await written('a/SavedCreate')
    expect(window.entries!.unsaved()).toBe(true)
    await save()
    expect(!!window.entries?.unsaved()).toBe(false)
  })

  it('tells of lines that come back, and takes them out at once, with those that were still to come', async () => {
    const first = await start(create, {}, 'a/BackCreate')
    await first.add(['M1', 'M2'])
    first.window.back()
    const late = later()
    const { form, lines, window, type, add, server } = await start(create, {}, 'a/BackCreate')
    // Counts the lines that were brought back, so the page can tell the user about them.
    expect(form.state.back).toBe(2)
    type('Fax', '1')
    server.handlers['/X/Goods'] = () => late.promise
    // The goods are asked for before the page is emptied and answered after it. They belong to
    // what was thrown away and must not turn up as a line.
    const adding = add(['M3'])
    await settle()
    void form.empty()
    await answerDialog(1)
    late.answer({ code: 200, rows: [goodsRow('M3')] })
    await adding
    // Emptying takes the lines but not the header: the fax number stays.
    expect([form.state.back, lines.length, form.values.Fax]).toEqual([0, 0, '1'])
    window.back()
    const again = await start(create, {}, 'a/BackCreate')
    expect(again.form.state.back).toBe(0)
  })

  it('stays for whoever looks at the list after a lost answer, and makes room for another bill', async () => {
    const { form, window, save, server, add } = await written('a/LookCreate', cut)
    // Before a save the draft may give way. From the moment the request leaves, and also after its
    // answer is lost, the page has to be held on to, as it alone can say which bill is in doubt.
    expect(window.entries!.kept()).toBe(false)
    const saving = save()
    expect(window.entries!.kept(), 'nothing is lost before the answer has come').toBe(true)
    await saving
    await answerDialog(0)
    expect(window.entries!.kept()).toBe(true)
    const late = later()
    server.handlers['/X/Goods'] = () => late.promise
    void add(['M2'])
    await settle()
    void form.empty()
    await answerDialog(1)
    // Emptying a bill in doubt starts the page anew, and goods that were asked for in the old
    // round must not reach the new one. The next visit then finds neither doubt nor lines.
    expect(window.round).toBe(1)
    late.answer({ code: 200, rows: [goodsRow('M2')] })
    await settle()
    form.unsaved.close()
    const { unsaved, state } = (await start(create, {}, 'a/LookCreate')).form
    expect([unsaved.inDoubt, state.back]).toEqual([false, 0])
  })

  describe('in two tabs', () => {
    const GONE = '已在其他窗口中打开、保存或清除'
    // A second tab shares the disk of the phone but has texts of its own. Replacing `ofTab` alone
    // is enough to act as one.
    const tab = () => usePhone({ ...phone, ofTab: textsInMemory() })
    // Writes the draft down without closing the page, so that another tab can find it while this
    // one stays open.
    const leave = ({ window }: Begun) => window.entries!.write!()
    const codes = ({ lines }: Begun) => lines.map(({ row }) => row.MatInCode)

    it('is gone where the other has taken it over', async () => {
      const first = await written('a/TabsCreate')
      // The draft must be on the disk before the tab changes, as the second page takes it over
      // from there.
      leave(first)
      tab()
      const second = await start(create, {}, 'a/TabsCreate')
      expect(codes(second)).toEqual(['M1'])
      leave(second)
      // The tap comes before the page has heard of it.
      await first.save()
      expect(await answerDialog(0)).toContain(GONE)
      // The first page sends nothing and begins a new round: the lines are now in the hands of the
      // other tab, and saving them here as well would store them twice.
      expect([second.server.bodies('/X/Insert'), first.window.round]).toEqual([[], 1])
    })

    it('is gone where the other has saved it, too', async () => {
      const first = await written('a/SavedCreate')
      leave(first)
      tab()
      const second = await start(create, {}, 'a/SavedCreate')
      Object.assign(second.form.values, filled)
      expect(await second.save()).toEqual(['创建成功!'])
      // Makes the page check whether its draft is still its own. It finds it saved elsewhere and
      // says so, without waiting for a tap.
      first.window.entries!.lookAgain!()
      await settle()
      expect([await answerDialog(0), first.window.round]).toEqual([expect.stringContaining(GONE), 1])
    })

    it.each([
      ['its lines come back to this one', 'once there may be a bill', true],
      ['this one stays empty', 'while nobody has saved it', false],
    ])('is gone here when the other is closed, and %s %s', async (_, __, isSaved) => {
      const first = await written('a/ClosedCreate')
      leave(first)
      // The texts of the first tab are kept, so that the test can return to it after acting as the
      // second one.
      const { ofTab } = phone
      tab()
      // The second tab loses its answer when it saves, which leaves the draft in doubt rather than
      // cleared.
      const second = await start(create, cut, 'a/ClosedCreate')
      Object.assign(second.form.values, filled)
      if (isSaved) await second.save()
      usePhone({ ...phone, ofTab })
      first.window.entries!.lookAgain!()
      await settle()
      tips.dialogs.splice(0)
      // The page starts anew by itself, and leaves the bill to the other.
      expect((await start(create, {}, 'a/ClosedCreate')).lines).toHaveLength(0)
      // By the second opening the lines are offered here if a bill may exist, together with the
      // doubt, so that somebody gets to ask about it. Without a save they stay away.
      const again = await start(create, {}, 'a/ClosedCreate')
      expect([again.lines.length, again.form.unsaved.inDoubt]).toEqual(isSaved ? [1, true] : [0, false])
    })

    it('is gone as soon as somebody types on a page that has heard nothing of it', async () => {
      const first = await written('a/DeafCreate')
      leave(first)
      // The list of windows is one array for the whole program, so its content is copied here and
      // put back in place later. After that the first page is on top again, as if the second tab
      // had never been heard of.
      const [...open] = windows
      tab()
      await start(create, {}, 'a/DeafCreate')
      windows.splice(0, windows.length, ...open)
      first.line(0).type('InQuantity', '6')
      // Typing writes the draft down, and it is this write that finds the other owner. It ends
      // some time after the key, so the test waits for the dialog instead of expecting it at once.
      await vi.waitFor(() => expect(tips.dialogs.at(-1)?.text).toContain(GONE))
      expect(first.window.round).toBe(1)
    })

    it('is gone with the page on which more was being chosen for it', async () => {
      const first = await written('a/AboveCreate')
      leave(first)
      // Opens the choice of goods above the bill and leaves it open. When the bill is lost, that
      // page must close too, or the goods chosen on it would have nowhere to go.
      void first.form.add(first.table)
      expect(first.window.isOnTop()).toBe(false)
      const [...open] = windows
      tab()
      leave(await start(create, {}, 'a/AboveCreate'))
      windows.splice(0, windows.length, ...open)
      first.window.entries!.lookAgain!()
      await settle()
      expect(await answerDialog(0)).toContain(GONE)
      expect(first.window.isOnTop()).toBe(true)
    })

    it('is not saved here when the other has taken it over while the save was waiting', async () => {
      const late = later()
      const begun = await written('a/WaitingCreate')
      // Goods that are still on their way keep the save waiting, which leaves a gap in which the
      // draft can change hands.
      begun.server.handlers['/X/Goods'] = () => late.promise
      void begun.add(['M2'])
      await settle()
      const saving = begun.save()
      leave(begun)
      const [found] = await unsent.find('bill/a/WaitingCreate')
      // Puts another page down as the owner of the draft, which is what a takeover leaves on the
      // disk. The save must look at the owner after its wait, not just before it.
      await unsent.change(found!.name, now => ({ ...now!, page: 'another' }))
      late.answer({ code: 200, rows: [] })
      await saving
      expect(begun.server.bodies('/X/Insert')).toEqual([])
      expect(await answerDialog(0)).toContain(GONE)
    })

    it('comes back to nobody when it is saved after the other has taken it over', async () => {
      const late = later()
      const { save } = await written('a/AfterAllCreate', { '/X/Insert': () => late.promise })
      const saving = save()
      await settle()
      const [found] = await unsent.find('bill/a/AfterAllCreate')
      // This time the request has already left when the draft changes hands. Its success still has
      // to clear the draft for the new owner, or the stored bill would come back as an unsaved
      // one.
      await unsent.change(found!.name, now => ({ ...now!, page: 'another' }))
      late.answer({ code: 200 })
      await saving
      tab()
      expect(codes(await start(create, {}, 'a/AfterAllCreate'))).toEqual([])
    })

    it('leaves each its own lines, also when one is saved and the other reloaded', async () => {
      const first = await start(create, {}, 'a/BothCreate')
      const { ofTab } = phone
      tab()
      const second = await start(create, {}, 'a/BothCreate')
      // The lines are put in only after both pages are open, so neither can take over a draft of
      // the other, and each writes one of its own under the same path.
      first.table.renew([goodsRow('M1')])
      leave(first)
      second.table.renew([goodsRow('M2')])
      leave(second)
      for (const { window } of [first, second]) window.entries!.lookAgain!()
      await settle()
      expect([codes(first), codes(second)]).toEqual([['M1'], ['M2']])
      second.line(0).type('InQuantity', '5')
      Object.assign(second.form.values, filled)
      await second.save()
      expect(second.server.bodies('/X/Insert')).toHaveLength(1)
      // The tab that has just saved must not pick up the lines of the other one, although they lie
      // under the same path. Back in the first tab they are still there.
      expect(codes(await start(create, {}, 'a/BothCreate')), 'the next bill begins').toEqual([])
      usePhone({ ...phone, ofTab })
      expect(codes(await start(create, {}, 'a/BothCreate'))).toEqual(['M1'])
    })
  })

  it('is still there after the holidays, whoever has looked at it', async () => {
    const { window } = await written('a/HolidaysCreate')
    window.back()
    // Only the date is faked, nine days ahead. Timers stay real, as opening a page depends on
    // them.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 9 * 86_400_000 })
    const counts = []
    // Looking twice shows that a visit neither uses the draft up nor lets it expire.
    for (let looks = 0; looks < 2; looks++) {
      const { window, lines } = await start(create, {}, 'a/HolidaysCreate')
      counts.push(lines.length)
      window.back()
    }
    vi.useRealTimers()
    expect(counts).toEqual([1, 1])
  })

  it('comes back to a tab that has looked for it before while the disk was silent', async () => {
    const first = await start(create, {}, 'a/SilentCreate')
    await first.add(['M1'])
    first.window.back()
    usePhone({ ...phone, ofTab: textsInMemory() })
    const found = []
    // The list is built before the loop starts, so its second entry is still the real `find`,
    // although the first round replaces it. A failed search must not be remembered as an empty
    // one.
    for (const find of [() => Promise.reject(new Error('silent')), phone.disk.find]) {
      phone.disk.find = find
      found.push((await start(create, {}, 'a/SilentCreate')).lines.length)
    }
    expect(found).toEqual([0, 1])
  })

  it('goes on when the phone has no room left for a draft, and keeps no part of it', async () => {
    const { window, line, add } = await start()
    await add(['M1'])
    // A complete draft is on the disk before the room runs out. When the new quantity cannot be
    // written, the older draft has to go as well, or the next visit would show outdated figures as
    // if they were the last ones.
    window.entries!.write!()
    cram()
    line(0).type('InQuantity', '4')
    window.back()
    await settle()
    expect(toasts()).toEqual(['手机存储已满，未保存的货品离开后不会保留'])
    expect((await start()).lines).toEqual([])
  })

  describe('on a phone that dies', () => {
    /** What a browser has not yet written down of its texts is lost. */
    function die() {
      // The disk is carried over while both kinds of texts start empty. What has to outlast a
      // crash must therefore be on the disk before the request leaves. The login is lost with the
      // texts and is made anew.
      usePhone({ ...phone, texts: { ...textsInMemory(), lasting: true }, ofTab: textsInMemory() })
      logIn()
    }
    it.each<[string, unknown, boolean, number, boolean]>([
      ['comes back in doubt before its save has an answer', new Promise(() => {}), false, 1, true],
      ['comes back as it was when it was refused', { code: 500 }, false, 1, false],
      ['does not come back when it has been saved', { code: 200 }, false, 0, false],
      ['is asked about when there was no room for its lines', new Promise(() => {}), true, 0, true],
    ])('%s', async (_, answer, isCrammed, lines, expected) => {
      // A promise that is never settled stands for a request under way when the phone dies. The
      // draft then has to be in doubt already, since no later step will get the chance to mark it.
      const { save } = await written('a/DeadCreate', { '/X/Insert': () => answer })
      // With no room for lines the bill cannot come back, but the short note of the doubt still
      // fits and is enough to ask about it.
      if (isCrammed) cram()
      void save()
      await settle()
      die()
      const { table, form } = await start(create, {}, 'a/DeadCreate')
      expect([table.lines.length, form.unsaved.inDoubt]).toEqual([lines, expected])
    })

    it('names the photos that did not go with a bill which has been saved', async () => {
      const definition = { ...create, encloses: photos('照片') }
      const open = (handlers = {}) => start(definition, handlers, 'a/PhotosCreate')
      const { add, line, type, enclose, save } = await open({
        '/admin/BX_ReimburseApply_UpPhoto2': () => new Promise(() => {}),
      })
      await add(['M1'])
      line(0).type('InQuantity', '5')
      for (const [key, value] of Object.entries(filled)) type(key, value)
      await enclose('first.jpg')
      void save()
      await settle()
      // The phone dies while the photo is being sent, after the bill itself has been saved. The
      // next visit must not bring the lines back but has to say that the photos are missing.
      die()
      const { lines } = await open()
      expect([lines, await answerDialog(0)]).toEqual([[], expect.stringMatching(/保存成功.*重新添加图片/s)])
      await open()
      expect(tips.dialogs, 'it is said once').toEqual([])
    })

    it('stays to be saved when only the phone has lost all that it kept', async () => {
      const { window, lines, save, server } = await written('a/ClearedCreate')
      window.entries!.write!()
      // In another tab somebody has logged in again.
      for (const { name } of await unsent.find()) await unsent.change(name, () => undefined)
      window.entries!.lookAgain!()
      await settle()
      expect([lines.length, tips.dialogs, window.round]).toEqual([1, [], 0])
      expect((await save()).concat(String(server.bodies('/X/Insert').length))).toEqual(['创建成功!', '1'])
    })
  })
})

describe('a stored bill being changed', () => {
  // Two lines of the same goods that differ only in their numbers, 3 and 5, so a mix-up between
  // them shows. Padded codes, numbers in place of texts, null and a date behind a switched-off
  // flag are there to see how they are sent back.
  const stored = {
    code: 200,
    data: {
      MainTable: [
        {
          ...filled,
          BillDate: '2020-01-01',
          InOutMainID: 7,
          InOutCode: 'WS-7',
          DeptCode: 'D9',
          IsCashSettlement: '1',
          Fax: null,
        },
      ],
      SubTable: [3, 5].map(InOutSubID => ({
        ...goodsRow('M1'),
        InOutSubID,
        InQuantity: 2,
        ApplyDeptCode: 'D3  ',
        IsReferCreate: 1,
        PurchaseMoney: 7.5,
        WareHouseCode: 'W9',
        IsGuaranteePeriod: 0,
        ProductDate: '2025-11-30',
      })),
    },
  }
  // The form asks for the stored bill as soon as it opens, so the answer has to be in place
  // beforehand. A function can be given to hold it back.
  const open = (answer: unknown = stored, definition = update) =>
    start(definition, { '/X/getOne': answer }, 'a/XUpdate', { id: '7' })
  // The same stored data serves as a cited document: it is read from another address and saved as
  // a new bill, not as a correction.
  const cite: FormDefinition = {
    ...{ ...update, corrects: undefined, cites: '/X/Cite' },
    saves: inserts('/X/Insert', 'again'),
  }

  it('is named where its save is refused only when its page has been left', async () => {
    const slow = later()
    const { server, window, save } = await open(stored, { ...update, title: '入库『修改』' })
    server.handlers['/X/Update'] = () => slow.promise
    const saving = save()
    await settle()
    window.back()
    slow.answer({ code: 500, message: '仓库已盘点' })
    expect(await saving).toEqual(['入库『修改』：仓库已盘点'])
  })

  it('sends back what it does not change, and removes the one line it was told to', async () => {
    const { server, told, table, lines, save } = await open()
    expect(lines[0]!.row.PurchaseMoney, 'money shows as it is sent').toBe('7.50')
    const asked = lines[1]!
    // Two taps ask about the same line twice, and both questions are confirmed. Just that line may
    // go; removing by place would take the other one with the second answer.
    for (let tap = 0; tap < 2; tap++) void table.delect(asked)
    for (let tap = 0; tap < 2; tap++) await answerDialog(1)
    expect([await save(), told.mock.calls.length]).toEqual([['修改成功!'], 1])
    const [sent] = server.bodies('/X/Update')
    // The date becomes today's although 2020 was stored, null goes out as an empty text, and the
    // ticked flag as the number 1. The department is the stored one, not that of the user.
    expect(sent!.map).toMatchObject({
      BillDate: today(),
      InOutMainID: '7',
      DeptCode: 'D9',
      PersonCode: '',
      Fax: '',
      IsCashSettlement: 1,
    })
    // Codes lose the blanks they were padded with, and the bill number is copied from the header
    // into the line. The stored line number stays 3, so the server can tell which line is meant.
    expect(linesOf(sent)).toMatchObject([
      {
        InOutSubID: '3',
        ApplyDeptCode: 'D3',
        IsReferCreate: '1',
        InOutMainID: '7',
      },
    ])
  })

  // The stored quantity is the number 2 and the field gives texts, so typing 3 and then 2 again
  // has to count as no change.
  it.each<[string, boolean, (begun: Begun) => unknown]>([
    ['looked at', false, () => {}],
    ['typed into', true, ({ line }) => line(0).type('InQuantity', '3')],
    ['as they were again', false, ({ line }) => ['3', '2'].map(text => line(0).type('InQuantity', text))],
    ['somewhere else', true, ({ line }) => line(0).choose('LocationCode', { code: 'L2', name: '二排' })],
    ['fewer', true, ({ table, lines }) => [table.delect(lines[0]!), answerDialog(1)][1]],
  ])('knows whether its lines have been changed: %s', async (_, expected, work) => {
    const begun = await open()
    await work(begun)
    expect(begun.window.entries!.unsaved()).toBe(expected)
  })

  it('names lines by their place, whatever numbers the server knows them by', async () => {
    const { table, lines, line, save } = await open()
    // The second line has the number 5 on the server, but a user counts lines on the screen, so
    // both messages have to say 2.
    line(1).type('InQuantity', '')
    expect(await save()).toEqual(['第2条货品数量未填写'])
    void table.delect(lines[1]!)
    expect(await answerDialog(0)).toBe('是否要删除第2行货品？')
  })

  it('keeps all that its lines came with when it is made of cited documents, and numbers them anew', async () => {
    // The address is looked up by the code in the page's info. The code comes as the number 1 and
    // still has to find the key "1".
    const coded = { ...cite, cites: { '1': '/X/Cite' } }
    const ticked = { id: ['7', '8'], code: 1 }
    const { server, save } = await start(coded, { '/X/Cite': stored }, 'a/XCite', ticked)
    await save()
    expect(server.bodies('/X/Cite')[0]).toMatchObject({ id: ['7', '8'] })
    // The flag for this date is 0, so the line does not show it. It came with the cited document,
    // though, and must go into the new bill all the same.
    const ProductDate = '2025-11-30'
    expect(linesOf(server.bodies('/X/Insert')[0])).toMatchObject([
      { InOutSubID: '1', ProductDate },
      { InOutSubID: '2', ProductDate },
    ])
    // `constructor` is a name that plain objects inherit. Looking it up carelessly would find
    // something, so the test makes sure that only listed codes count and that nothing is asked.
    const unknown = await start(coded, {}, 'a/XCite', { id: '7', code: 'constructor' })
    expect(unknown.form.state.message).toBe('没有可打开的单据')
    expect(unknown.server.bodies('/X/Cite')).toEqual([])
  })

  it.each([
    { code: 500, message: '已全部引用' },
    { code: 200, data: { MainTable: [], SubTable: [] } },
  ])(
    'closes without a further word when a saved bill has left nothing to make another of: %j',
    async left => {
      // The first visit gets the document, the second what is left of it after the save. The
      // answers are used up in that order.
      const answers: unknown[] = [stored, left]
      const { window, save } = await start(cite, { '/X/Cite': () => answers.shift() }, 'a/XCite', { id: '7' })
      expect(await save()).toEqual(['创建成功!'])
      expect(windows.at(-1)).toBe(window)
      // Opens the form again in the same window, as happens after a save that starts the page
      // anew. With nothing left to cite it closes quietly, since the success has already been
      // told.
      await openForm({ definition: cite }, window.info, window)
      expect([toasts(), windows.includes(window)]).toEqual([[], false])
    },
  )

  it('is not saved before it has arrived', async () => {
    const slow = later()
    const { server, form, save } = await open(() => slow.promise)
    Object.assign(form.values, filled, { DeptCode: 'D' })
    // Saving while the bill is loading, and again after loading has failed, must send nothing, or
    // an empty bill would overwrite the stored one.
    await save()
    slow.answer({ code: 500, message: '单据已删除' })
    await settle()
    await save()
    expect([form.state.stage, form.state.message, server.bodies('/X/Update')]).toEqual([
      'failed',
      '单据已删除',
      [],
    ])
    server.handlers['/X/getOne'] = stored
    await form.begin()
    expect(form.state.stage).toBe('ready')
  })

  it.each([
    [update, {}],
    [update, { MainTable: [], SubTable: [] }],
    [{ ...update, scans: {} }, {}],
    [{ ...update, scans: {} }, { SubTable: [] }],
  ])(
    'saves nothing of a bill that came without its lines, its header, or the codes of which they were made',
    async (definition, tables) => {
      const { MainTable } = stored.data
      // The tables of a case are spread over a good header, so `MainTable` can be left, emptied or
      // joined by an empty `SubTable`. A missing table is no empty one: saving such a bill would
      // delete what the server failed to give.
      const { form } = await open({ code: 200, data: { MainTable, ...tables } }, definition)
      expect([form.state.stage, form.state.message]).toEqual(['failed', '服务器没有给出完整的单据'])
    },
  )

  it('has each line and photo once when the first answer was refused for what it lacked', async () => {
    const definition = { ...update, encloses: photos('照片') }
    const { form, server, lines } = await open(stored, definition)
    // The photo table is missing, so the bill is refused although its lines had arrived. Beginning
    // again must not add them to what the first attempt read: there are two lines, not four.
    expect(form.state.stage).toBe('failed')
    const ImageNoMarkingTable = [{ AttachmentGuid: 'A1' }]
    server.handlers['/X/getOne'] = { code: 200, data: { ...stored.data, ImageNoMarkingTable } }
    await form.begin()
    const enclosed = form.enclosed as unknown as EnclosedPhotos
    expect([lines.length, enclosed.photos.length]).toEqual([2, 1])
  })

  it('takes a table that comes as null for an empty one, and skips gaps between lines', async () => {
    // Null is a table without lines, which is fine, whereas a table that is left out altogether
    // makes the bill fail, as shown above.
    const opened = async (SubTable: unknown) => {
      const { form, lines } = await open({ code: 200, data: { ...stored.data, SubTable } })
      return [form.state.stage, lines.length]
    }
    expect(await opened(null)).toEqual(['ready', 0])
    expect(await opened([null, ...stored.data.SubTable])).toEqual(['ready', 2])
  })

  it('needs no lines of a document whose goods the server takes over as they are', async () => {
    const { MainTable } = stored.data
    const stages = []
    // The codes are missing from the answer both times. That is accepted only where `asCited` says
    // that the goods are taken over without being listed.
    for (const asCited of [true, undefined]) {
      const definition = { ...cite, scans: { asCited } }
      const handlers = { '/X/Cite': { code: 200, data: { MainTable } } }
      const { form } = await start(definition, handlers, 'a/XCite', { id: '7' })
      stages.push(form.state.stage)
    }
    expect(stages).toEqual(['ready', 'failed'])
  })

  it('sums no pieces of goods that are not counted in pieces any more', async () => {
    // Both lines hold 3 pieces, but one has its flag off. The total has to be 3, not 6.
    const SubTable = [0, 1].map(IsExistVisualUnit => ({
      ...goodsRow('M1'),
      IsExistVisualUnit,
      VisualUnitQuantity: 3,
    }))
    const { form } = await open({ code: 200, data: { ...stored.data, SubTable } })
    expect(form.totals.value).toContainEqual({ label: '件数', value: '3' })
  })

  it('gives a choice to the line that was tapped, also among lines of the same goods', async () => {
    const { line, lines } = await open()
    const asked = await line(1).choose('LocationCode', { code: 'L2', name: '二排' })
    // The warehouse sent along is W1 from the header, although the line itself says W9.
    expect(asked).toMatchObject({ title: '货位', WareHouseCode: 'W1' })
    expect(lines.map(({ row }) => [row.LocationCode, row.LocationName])).toEqual([
      [undefined, undefined],
      ['L2', '二排'],
    ])
    // The goods are the same in both lines, so the key cannot be taken from their code; a shared
    // one would let the choice land in the wrong line.
    expect(lines[0]!.key, 'the screen tells them apart').not.toBe(lines[1]!.key)
  })
})

it.each([
  [{ A: ['A'], B: ['B'] }, { A: [{ id: 'A' }] }],
  [{ A: null, B: ['B'] }, { B: [{ id: 'B' }] }],
  [{ A: [], B: [] }, { B: [] }],
])('takes and saves the first kind of lines that a document has: of %j', async (kinds, saved) => {
  const table = (table: string) => ({ table, title: '', fields: carried('id') })
  // Null has to stay null and not become an empty list, as one of the cases is about just that.
  const rows = Object.fromEntries(
    Object.entries(kinds).map(([kind, ids]) => [kind, ids && ids.map(id => ({ id }))]),
  )
  // Where both tables have rows, the first one wins and the other is left out of the body. Where
  // neither has any, B is sent empty, as the argument of `linesOfOneKind` says.
  const definition: FormDefinition = {
    ...{ title: '', header: [], corrects: '/X/getOne', saves: updates('/X/Update') },
    ...{ lines: [table('A'), table('B')], oneKind: true, body: linesOfOneKind('B') },
  }
  const server = serve({ '/X/getOne': { code: 200, data: { MainTable: [{}], ...rows } } })
  const { save } = await openForm({ definition }, { id: '7' })
  await save()
  const [sent] = server.bodies('/X/Update')
  // The lines travel as a JSON text inside the body, so they are parsed before they are compared.
  expect(JSON.parse(String(sent!.SubTable))).toEqual({ title: '', ...saved })
})

describe('a line written on a page of its own', () => {
  const remarked = remark('Remark', '备注')
  /** 确定 has been tapped while something is still being worked out, and the user has gone back. */
  async function left() {
    // Holds up the effect of the remark. The save has to wait for it, which leaves the user time
    // to go back first.
    const answer = later()
    const definition: FormDefinition = {
      title: '添加费用',
      header: [remarked],
      checks: { Remark: '请填写备注' },
      effects: [when(remarked, ({ values }) => answer.promise.then(told => (values.Remark = String(told))))],
      saves: { done: '', then: 'hand over' },
    }
    const claim = openPage('a/Claim')
    // The claim waits for what the line page hands over, so the promise must be taken before the
    // form is opened in the window it creates.
    const open = () => claim.answerOf('Line')
    const line = open()
    const { window, save, enter } = await openForm({ definition }, {}, windows.at(-1))
    enter('Remark', '出差')
    const saving = save()
    window.backKey()
    expect(windows.at(-1)).toBe(claim)
    return { answer, line, open, window, saving }
  }

  it('reaches the bill also when its user is there first, and once', async () => {
    const { answer, line, open, saving } = await left()
    // The user taps to open the line again before it has been worked out. The line must reach the
    // first request alone; the second gets undefined, so the claim does not end up with it twice.
    const again = open()
    answer.answer('出差三天')
    await saving
    expect([await line, await again, windows.length]).toEqual([{ Remark: '出差三天' }, undefined, 2])
  })

  it('is named when it could not be finished, and can be opened again as it was', async () => {
    const { answer, line, open, window } = await left()
    // The empty answer clears the remark, which then fails its check after the page has been left.
    // As nobody would see the field marked, a dialog names the page, and opening it again leads to
    // the very same window.
    answer.answer('')
    expect(await line).toBeUndefined()
    expect(await answerDialog(0)).toContain('“添加费用”还没有完成')
    void open()
    expect(windows.at(-1)).toBe(window)
  })
})

it('opens a record whose change is still on its way only when that has ended, and any other at once', async () => {
  const slow = later()
  serve({ '/X/Update': () => slow.promise })
  const definition: FormDefinition = {
    title: '',
    header: [remark('Remark', '备注')],
    saves: updates('/X/Update'),
  }
  // The record is known by its `RelatedID`. Only record 3 has a change under way, so record 4 must
  // not wait.
  const open = (RelatedID: number) => openForm({ definition }, { info: { RelatedID } })
  const { window, save } = await open(3)
  const saving = save()
  await settle()
  window.back()
  const [{ form: again }, { form: beside }] = [await open(3), await open(4)]
  // Loading record 3 now could show it as it was before the change, and saving it again would then
  // undo that change.
  expect([again.state.stage, beside.state.stage]).toEqual(['loading', 'ready'])
  slow.answer({ code: 200 })
  await saving
  await settle()
  expect(again.state.stage).toBe('ready')
})

it('offers what belongs to another choice, and takes back what belonged to the former one', async () => {
  const chosen = { code: 'M1', name: '轴承', also: { UnitCode: 'PCS' } }
  const product: Field = {
    ...{ key: 'MatInCode', name: 'MaterialName', label: '产品' },
    editor: { by: 'own', chooses: () => Promise.resolve(chosen) },
  }
  const bom = looked('BOM', 'BOM单号', 'BOM', ['MatInCode'])
  const shift = dependent('PartyEntry', '班次', 'ProductLineCode')
  const { form, server, choose } = await start(
    {
      ...create,
      header: [product, ...carried('UnitCode', 'ProductLineCode'), bom, shift],
      effects: [when(product, empties(bom))],
    },
    { '/admin/getBOM_Help': { code: 200, rows: [{ BOMCode: 'B1', BOMMainID: '8' }] } },
  )
  // A former BOM is set by hand, with code and name. Choosing a product has to empty both, since
  // the list belongs to the product.
  Object.assign(form.values, { ProductLineCode: 'L1', BOMCode: 'B0', BOMName: '旧' })
  await choose('MatInCode')
  expect(form.values).toMatchObject({ MatInCode: 'M1', UnitCode: 'PCS', BOMCode: '', BOMName: '' })

  await choose('BOMCode', 'BOM编号B1;工艺编号')
  // The request carries the product that has just been chosen, so the list offers what belongs to
  // it.
  expect(server.bodies('/admin/getBOM_Help')).toMatchObject([{ MatInCode: 'M1' }])
  expect(form.values).toMatchObject({ BOMCode: 'B1', BOMMainID: '8' })
  await choose('BOMCode', NONE)
  // Taking the choice back also clears the id that came along with it; left behind, it would be
  // sent with an empty code.
  expect(form.values, 'with all that came along').toMatchObject({ BOMCode: '', BOMMainID: '' })

  const asked = await choose('PartyEntryCode', { code: '2', name: '夜班' })
  // The production line goes with the request as `RelyInfo`, so the shifts are those of L1.
  expect(asked).toMatchObject({ id: 'PartyEntry', title: '班次', urlName: 'PartyEntry', RelyInfo: 'L1' })
  expect(form.values).toMatchObject({ PartyEntryCode: '2', PartyEntryName: '夜班' })
  await choose('PartyEntryCode', NONE)
  expect(form.values).toMatchObject({ PartyEntryCode: '', PartyEntryName: '' })
})

it('lets a save go without what could not be looked up, once its user knows of it', async () => {
  const unit = typed('Unit', '业务单元')
  const server = serve({ '/X/Company': () => Promise.reject(new Error('cut')) })
  // The last argument names what is looked up, for the message when that fails.
  const effects = [when(unit, () => ask('/X/Company'), '公司机构')]
  const saves = inserts('/X/Insert', 'again')
  const { save, enter } = await openForm({ definition: { title: '', header: [unit], effects, saves } })
  const missing = '没有查到公司机构，请核对后再保存'
  // Each new unit starts a new lookup, so having been warned about the first says nothing about
  // the second. The save after the loop is the second one for 二部 and goes through.
  for (const text of ['一部', '二部']) {
    enter('Unit', text)
    await settle()
    expect((await save()).at(-1), 'in sight, and of each choice anew').toBe(missing)
  }
  expect(server.bodies('/X/Insert')).toEqual([])
  expect(await save()).toEqual(['创建成功!'])
})

it('keeps a save waiting once for an answer that does not come, unless the bill lacks what it would tell', async () => {
  // The faked clock also moves along with the real one, so short waits inside the form still end
  // by themselves, while the minute-long ones are skipped by hand.
  vi.useFakeTimers({ shouldAdvanceTime: true })
  const [unit, company] = [typed('Unit', '业务单元'), typed('Company', '公司机构')]
  const hangs = () => new Promise((_, reject) => setTimeout(() => reject(new Error('cut')), 60_000))
  const server = serve({ '/X/Company': hangs })
  const definition: FormDefinition = {
    title: '',
    header: [unit, company],
    effects: [when(unit, () => ask('/X/Company'), '公司机构')],
    checks: { Company: required },
    saves: inserts('/X/Insert', 'again'),
  }
  const { save, enter } = await openForm({ definition })
  enter('Unit', '一部')
  // The first save waits out the minute and then warns. The second would be let through after that
  // warning, but the company is required and still empty, so it is the check that stops it.
  for (const said of ['没有查到公司机构，请核对后再保存', '请填写公司机构']) {
    const saving = save()
    await vi.advanceTimersByTimeAsync(60_000)
    expect((await saving).at(-1)).toBe(said)
  }
  enter('Company', '总厂')
  // No time is skipped here: with the company typed in, the save needs nothing from the lookup and
  // must not wait for it. The count below shows that it has not asked again.
  expect(await save()).toEqual(['创建成功!'])
  expect(server.bodies('/X/Company')).toHaveLength(2)
  vi.useRealTimers()
})
