/*
 * Runs a document's details against a faked server and checks how they protect a decision: by
 * asking first, by reading the document once more before sending, and by holding it while
 * something is under way. Most cases open a page, change what the server will answer, run an
 * action, answer the dialogs, and then compare the requests, the toasts, the page's `round` and
 * the calls that its opener received. Holds, dialogs and windows are kept in shared modules, so a
 * case has to finish what it began. The cases at the end need no page: they check how rows are
 * matched and values are worded.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { documentOf, isTouched, touch } from '../../lib/busy'
import type { Row } from '../../lib/server'
import { signOfWaiting, tips } from '../../lib/tips'
import { windows } from '../../lib/windows'
import { closesLine, stockActions, unsubmitted } from '../../bills/decisions'
import type { BillAction, DetailsDefinition } from '../definitions/details'
import { amount, given, long, strong, valuesOf, yesNo } from '../show'
import {
  answerDialog,
  comeBack,
  later,
  loggedInPhone,
  openPage,
  serve,
  settle,
  silenceNext,
  toasts,
  told,
} from '../../testing'
import { openDetails } from '../testing'
import { billDetails } from './details'
import { heldBy } from './reading'
import { stateOf } from './road'

/**
 * The sum takes OutQuantity 0.1 from the first line, not the 7 beside it, and InQuantity 0.2 from
 * the second, whose OutQuantity is zero: 0.3 together. 1.005 has to be rounded up to 1.01 though
 * its binary value lies just below, and null adds nothing.
 */
const bill = (Checker: string) => ({
  code: 200,
  data: {
    MainTable: [{ InOutCode: 'WS-7', Checker }],
    SubTable: [
      { InOutSubID: 4, MaterialName: '<b>轴承</b>', OutQuantity: 0.1, InQuantity: 7, PurchaseMoney: 1.005 },
      { InOutSubID: 9, MaterialName: '螺栓', InQuantity: '0.2', OutQuantity: '0.0000', PurchaseMoney: null },
    ],
  },
})

/** A database may pad what is empty. */
async function start(handlers = {}, Checker = ' ') {
  // What a test hands over is spread last, so it can replace the reading of the bill, too.
  const server = serve({ '/X/getOne': bill(Checker), ...handlers })
  const list = openPage('a/X')
  // Stands for the list's ear: it is called when the details have something to tell their opener.
  // Inside this function it hides the `told` imported from the testing helpers, which is another
  // thing.
  const told = vi.fn()
  const window = list.openNew('XDetails', { InOutMainID: '7' }, told)!
  // The bill has none of the last three tables, and each shows another outcome. 付款方式 is shown and
  // counts as lacking, 提示 is shown but may be absent because it is optional, and 附件 is left out
  // because it is not `always` shown.
  const { details } = await openDetails(
    {
      definition: {
        title: '',
        id: 'InOutMainID',
        load: '/X/getOne',
        header: {},
        sections: [
          { title: '货品', table: 'SubTable', always: true, line: { title: '', pairs: {} } },
          // Some servers leave it out where there is none.
          { title: '付款方式', table: 'Plan', always: true, line: { title: '', pairs: {} } },
          { title: '提示', table: 'Tips', always: true, optional: true, line: { title: '', pairs: {} } },
          { title: '附件', table: 'Files', line: { title: '', pairs: {} } },
        ],
        totals: { table: 'SubTable', of: { 数量: '{OutQuantity|InQuantity}', 金额: ['PurchaseMoney', 2] } },
        actions: stockActions('/X'),
        edit: { page: 'XUpdate', when: unsubmitted },
      },
    },
    window.info,
    window,
  )
  // Takes the action from the whole set, whether or not it is on offer, so 撤回 can be run on an
  // unsubmitted bill.
  const run = (label: string) => details.run(stockActions('/X').find(action => action.label === label)!)
  return { server, window, details, told, run }
}

describe('the details of a bill', () => {
  beforeEach(() => void loggedInPhone())

  it('show what the bill has, its sums and what can be done with it', async () => {
    const { details, server } = await start()
    // The order of the keys is checked here, not only their presence: comparing whole objects
    // would not notice a change of order.
    expect(Object.keys(server.bodies('/X/getOne')[0]!)).toEqual([
      'dbName',
      'userName',
      'id',
      'uuid',
      'unitType',
    ])
    expect(details.sections.value.map(({ title }) => title)).toEqual(['货品', '付款方式', '提示'])
    const lacking = details.sections.value.filter(details.lacks).map(({ title }) => title)
    expect(lacking, 'what the server left out is not empty').toEqual(['付款方式'])
    expect(details.totals.value).toEqual([
      { label: '数量', value: '0.3' },
      { label: '金额', value: '1.01' },
    ])
    expect([details.actions.value.map(({ label }) => label), details.editable.value]).toEqual([
      ['删除', '提交'],
      true,
    ])
    const sent = await start({}, '李')
    expect([sent.details.actions.value.map(({ label }) => label), sent.details.editable.value]).toEqual([
      ['撤回'],
      false,
    ])
  })

  it('can be decided on without lines, but not while the lines have not come', async () => {
    const offered = async (tables: object) => {
      // `tables` comes last and may replace the header as well. A SubTable that is absent means
      // that the lines have not come; null or an empty array means that there are none, and then
      // the sums are 0 and 0.00.
      const data = { MainTable: [{ Checker: '' }], ...tables }
      const { details } = await start({ '/X/getOne': { code: 200, data } })
      const { actions, editable, totals } = details
      return [actions.value.length, editable.value, totals.value.map(({ value }) => value)]
    }
    expect(await offered({})).toEqual([0, false, []])
    expect(await offered({ SubTable: null })).toEqual([2, true, ['0', '0.00']])
    expect(await offered({ SubTable: [] })).toEqual([2, true, ['0', '0.00']])
    // A Checker that is missing or null differs from a blank one: one action remains instead of
    // two, and the bill can't be edited.
    for (const header of [{}, { Checker: null }]) {
      const unknown = await offered({ MainTable: [header], SubTable: [] })
      expect(unknown, 'nobody knows whether it has been submitted').toEqual([1, false, ['0', '0.00']])
    }
  })

  it('say that they wait where a correction is still being saved', async () => {
    const { server, run } = await start()
    const slow = later()
    // The hold is taken under another action and with the number 7, while the page reads by
    // /X/getOne and was opened with the text '7'. Both have to mean the same document, or the two
    // would not wait for each other.
    const saving = touch(documentOf('/X/Update', 7), () => slow.promise)
    void run('提交')
    expect([tips.dialogs, signOfWaiting()?.text]).toEqual([[], '正在处理...'])
    slow.answer(undefined)
    await saving
    await settle()
    // The end of the wait does not submit anything by itself.
    expect([signOfWaiting(), server.bodies('/X/Check')]).toEqual([undefined, []])
  })

  it('submit once, however often the user taps, and close', async () => {
    const slow = later()
    const { server, window, run, told } = await start({ '/X/Check': () => slow.promise })
    void run('提交')
    void run('提交')
    expect(tips.dialogs).toHaveLength(1)
    expect(await answerDialog(0)).toBe('确认要提交申请WS-7吗？')
    // A tap on another action is dropped as well while the request is out: no /X/Delete appears
    // among the calls below.
    void run('删除')
    await settle()
    expect(signOfWaiting()?.window, 'nobody wonders whether the tap has counted').toBe(window)
    slow.answer({ code: '200' })
    await settle()
    expect(signOfWaiting()).toBeUndefined()
    // The bill is read twice, once to show it and once more before the decision is sent. An action
    // that skipped the second reading would decide on what may be out of date.
    expect(server.calls.map(({ path }) => path)).toEqual(['/X/getOne', '/X/getOne', '/X/Check'])
    const ofWhom = { userName: 'U01', dbName: 'db' }
    expect(server.bodies('/X/Check')).toEqual([{ ...ofWhom, InOutMainID: '7', uuid: 'D1', unitType: 'HX' }])
    expect([toasts(), told.mock.calls.length, windows.length]).toEqual([['提交成功!'], 1, 2])
  })

  it('submit on another connection when one has gone silent since they were opened', async () => {
    const { server, run } = await start()
    await silenceNext()
    // The clock is faked only after the connection has been silenced, and is real again before the
    // check, so a failing check leaves no faked clock to later tests. Seven seconds then pass at
    // once, and the server must have got one submission, not two.
    vi.useFakeTimers()
    void run('提交')
    tips.dialogs[0]!.close(0)
    await vi.advanceTimersByTimeAsync(7000)
    vi.useRealTimers()
    expect(server.bodies('/X/Check')).toHaveLength(1)
  })

  it('stay open after a refusal, a second thought or a call that never left the phone', async () => {
    const { run, window, told, server } = await start({ '/X/Delete': { code: 500, message: '' } })
    // Only 0 consents. The first round is refused with an empty message, for which a text of the
    // page's own stands in; 1 and -1 send nothing.
    for (const button of [0, 1, -1]) {
      void run('删除')
      await answerDialog(button)
    }
    expect(toasts()).toEqual(['服务器没有接受，也没有说明原因'])
    loggedInPhone({ online: () => false })
    void run('删除')
    await answerDialog(0)
    // Still the one request from before: the call made offline did not reach the server.
    expect(server.bodies('/X/Delete')).toHaveLength(1)
    expect(toasts()).toEqual(['网络不给力，请稍后再试'])
    expect([window.round, told.mock.calls]).toEqual([0, []])
  })

  it('show what has come of an action without an answer, here and on the list', async () => {
    const { run, details, server, told } = await start({
      '/X/Delete'() {
        // The deletion takes effect before the connection breaks, so the reading that follows
        // finds the bill gone.
        server.handlers['/X/getOne'] = { code: 500, message: '单据已删除' }
        throw new Error('cut')
      },
    })
    void run('删除')
    await answerDialog(0)
    // This is a second dialog, after the one that asked for consent: it says that the action may
    // have taken effect. The page stays open to show what was found, and the list is told since it
    // may be out of date.
    expect(await answerDialog(0)).toContain('可能已经生效')
    expect([details.state.failed, details.actions.value]).toEqual(['单据已删除', []])
    expect([told.mock.calls.length, windows.length]).toEqual([1, 3])
  })

  it('tell the list also when they were left before the answer, and let nobody decide meanwhile', async () => {
    const slow = later()
    const first = await start({ '/X/Check': () => slow.promise })
    void first.run('提交')
    await answerDialog(0)
    // Leaving the page does not end the request, which goes on holding document 7. The page opened
    // next for the same bill must therefore wait with its first reading until the answer has come.
    first.window.back()
    const again = await start({ '/X/Check': { code: 200 } })
    expect(again.server.bodies('/X/getOne'), 'read when the answer is there').toEqual([])
    slow.answer({ code: 200 })
    await settle()
    expect([first.told.mock.calls.length, again.server.bodies('/X/getOne').length]).toEqual([1, 1])

    const other = later()
    const decided = touch(documentOf('/X/getOne', '7'), () => other.promise)
    void again.run('提交')
    expect(tips.dialogs, 'a list has come to it by now').toEqual([])
    other.answer(undefined)
    // Ends the hold on document 7, which later tests open as well.
    await decided
  })

  it('read the bill again after a recall, a closed line or a saved change, and show the list what it shows of them', async () => {
    const { run, window, details, server, told } = await start()
    // Not awaited, because it goes on only once the dialog below is answered. The line's number 4
    // is sent as the text '4'.
    void details.guanbi(closesLine('/X'), { InOutSubID: 4, MaterialName: '轴承', ProductNumber: 'B7' })
    expect(await answerDialog(0)).toBe('确认要关闭货品轴承 B7吗？此操作不能撤销。')
    expect(server.bodies('/X/Close')[0]).toMatchObject({ InOutMainID: '7', RequisiteSubID: '4' })
    details.update()
    // The page for corrections reports a saved change, which counts like the closed line before
    // it: one more reading of the bill and one more word to the list, so both counts stand at 2.
    windows.at(-1)!.tell()
    await comeBack()
    expect([window.round, told.mock.calls.length]).toEqual([2, 2])
    void run('撤回')
    await answerDialog(0)
    expect([window.round, told.mock.calls.length]).toEqual([3, 3])
  })

  it('offer once what changes nothing that they show, and tell the list', async () => {
    const server = serve({ '/X/getOne': bill('') })
    const told = vi.fn()
    const window = openPage('a/X').openNew('XDetails', { id: '7' }, told)!
    const accept: BillAction = { label: '接收', path: '/X/Accept', done: '', when: () => true, then: 'once' }
    const definition = { title: '', id: 'id', load: '/X/getOne', header: {}, sections: [], actions: [accept] }
    const details = billDetails(definition, window)
    // Started by hand, without the helper that opens details, so that the moment before the bill
    // arrives can be looked at.
    details.start()
    expect(details.actions.value, 'nobody accepts what is not shown yet').toEqual([])
    await settle()
    server.handlers['/X/Accept'] = { code: 500, message: '不可接收' }
    await details.run(accept)
    expect(details.actions.value).toEqual([accept])
    server.handlers['/X/Accept'] = { code: 200 }
    await details.run(accept)
    // After success the action disappears although the page is not read again, as `round` 0 shows.
    // After the refusal above it was still there for another try.
    expect([details.actions.value, window.round]).toEqual([[], 0])
    expect(told.mock.calls, 'who looks at one after the other keeps his filters').toEqual([[true]])

    server.handlers['/X/Accept'] = () => {
      throw new Error('cut')
    }
    // New details on the same window begin with the action on offer again. A lost answer withdraws
    // it just as success does, since a second acceptance might be one too many.
    const { details: unsure } = await openDetails({ definition }, window.info, window)
    await unsure.run(accept)
    expect(unsure.actions.value, 'it may have happened').toEqual([])
  })

  it('show a new record in the place of the one beside which it was made', async () => {
    const door = { label: '新建', page: 'XCreate', turns: true } as const
    const remove: BillAction = {
      ...{ label: '删除', path: '/X/Delete', done: '', when: () => true, then: 'close' },
    }
    const definition = {
      title: '',
      id: 'XID',
      load: '/X/getOne',
      header: {},
      sections: [],
      actions: [remove],
    }
    // The server gives back the id that it is asked for, so the header shows which record the page
    // stands for.
    const server = serve({
      '/X/getOne': ({ id }: Record<string, unknown>) => ({ code: 200, data: { MainTable: [{ XID: id }] } }),
    })
    const { details, window } = await openDetails({ definition }, { XID: '7' })
    // Coming back with nothing, or with an empty id, means that no record was made: the page keeps
    // 7 and is not read again.
    for (const answer of [undefined, '']) {
      void details.open(door, details.header.value)
      await comeBack(answer)
    }
    expect([window.info, window.round]).toEqual([{ XID: '7' }, 0])

    void details.open(door, details.header.value)
    await comeBack('8')
    // The same window now stands for 8 and is still the topmost; no second one has been opened
    // above it. The deletion below proves that actions, too, name the new record.
    expect([window.info, window.round, windows.at(-1)]).toEqual([{ XID: '8' }, 1, window])
    const { details: turned } = await openDetails({ definition }, window.info, window)
    await turned.run(remove)
    expect(server.bodies('/X/Delete')).toMatchObject([{ XID: '8' }])
  })

  it('show what the opener hands over when there is nothing to load', async () => {
    const server = serve()
    const definition = { title: '', id: 'id', header: {}, sections: [], actions: [] }
    // The header is what was handed over as `info` alone; the id beside it is not part of it.
    const { details } = await openDetails({ definition }, { id: '7', info: { Remark: '急' } })
    expect([details.header.value, server.calls]).toEqual([{ Remark: '急' }, []])
  })

  it('offer nothing for a bill that did not come', async () => {
    const { details } = await start({ '/X/getOne': { code: 500, message: '单据不存在' } })
    expect([details.state.failed, details.actions.value, details.editable.value]).toEqual([
      '单据不存在',
      [],
      false,
    ])
  })
})

describe('a document that waits for an opinion', () => {
  const approve: BillAction = {
    ...{ label: '审批', path: '/X/approval', opinion: '审批合同', done: '审批完成!' },
    ...{ when: ({ Decided }) => !Decided, then: 'stay' },
  }
  const definition = { title: '', id: 'id', load: '/X/getOne', header: {}, sections: [], actions: [approve] }

  async function open(answer: () => unknown) {
    loggedInPhone()
    // The same object is served at each reading, so a test can change it and the next reading
    // tells the change. NodeID and StepID have to come back with the opinion.
    const document: Row = { NodeID: 'N1', StepID: 'S1' }
    const server = serve({
      '/X/getOne': () => ({ code: 200, data: { MainTable: [document] } }),
      '/X/approval': answer,
    })
    const told = vi.fn()
    const opened = await openDetails({ definition }, { id: '7' }, openPage('a/X', { id: '7' }, told))
    return { document, server, told, ...opened }
  }

  it('keeps a refused one on the screen, and marks the list after an accepted one', async () => {
    // The handler reads this variable at each call, so giving it a new value changes the next
    // answer.
    let answer: object = { code: 500, message: '已由他人处理' }
    const { server, details, window, told } = await open(() => answer)
    await details.run(approve)
    details.asked.opinion.ApproveText = ''
    await details.asked.confirm()
    expect([toasts(), details.asked.state.open, told.mock.calls]).toEqual([['已由他人处理'], true, []])
    answer = { code: '200' }
    await details.asked.confirm()
    const opinion = { IsPass: 1, ApproveText: '' }
    expect(server.bodies('/X/approval')[1]).toMatchObject({ id: '7', NodeID: 'N1', StepID: 'S1', ...opinion })
    expect([toasts(), window.round, told.mock.calls.length]).toEqual([['审批完成!'], 1, 1])
  })

  it('keeps the words of one without an answer, while it shows what has come of it', async () => {
    const { details, told, window } = await open(() => Promise.reject(new Error('cut')))
    await details.run(approve)
    // A second tap must not ask for a second opinion: one question on leaving, further down, is
    // then enough to close the page.
    await details.run(approve)
    details.asked.opinion.ApproveText = '价格偏高'
    await details.asked.confirm()
    expect(await answerDialog(0)).toContain('可能已经生效')
    expect(told).toHaveBeenCalledTimes(1)
    // The opinion closes because the document has been read again, but its words stay: approval is
    // still on offer, so they may be needed.
    expect([details.asked.state.open, details.asked.opinion.ApproveText]).toEqual([false, '价格偏高'])
    window.backKey()
    expect(await answerDialog(1), 'two taps asked for one opinion').toContain('还没有保存')
    expect(windows).toHaveLength(1)
  })

  it('asks nobody to keep words that have arrived, though no answer said so', async () => {
    const { document, details, window } = await open(() => {
      // The approval arrives and only its answer is lost. The next reading finds Decided set, so
      // 审批 is no longer on offer, the words are not needed, and the back key closes the page
      // without a question.
      document.Decided = true
      return Promise.reject(new Error('cut'))
    })
    await details.run(approve)
    details.asked.opinion.ApproveText = '价格偏高'
    await details.asked.confirm()
    await answerDialog(0)
    window.backKey()
    expect(windows).toHaveLength(1)
  })
})

describe('a document that somebody else works on', () => {
  // Holds one of each kind of thing that can change under a reader: an amount in the header, lines
  // that can be closed, rows of another table that belong to them, approval steps, files, and an
  // action whose offer depends on the header.
  const definition: DetailsDefinition = {
    ...{ title: '', id: 'id', load: '/X/getOne', header: { 金额: amount('Money') } },
    sections: [
      {
        ...{ title: '明细', table: 'SubTable', action: closesLine('/X') },
        line: {
          title: '{Name}',
          pairs: {},
          holds: {
            title: '报价',
            table: 'Quotes',
            by: ['Name'],
            line: { title: 'Firm', pairs: { 单价: 'Price' } },
          },
        },
      },
      { title: '审批流程', table: 'FlowApproveTable', shows: 'road' },
      { title: '附件', table: 'Files', shows: 'files' },
    ],
    actions: [
      {
        label: '审核',
        path: '/X/Check',
        confirm: '审核吗？',
        done: '审核成功!',
        then: 'stay',
        // Stays on offer whatever the header says. When Done is set only 审批 goes, and that is told
        // as 审核、审批 → 审核.
        when: () => true,
      },
      { label: '审批', path: '/X/Check', opinion: '审批', done: '', then: 'stay', when: ({ Done }) => !Done },
    ],
  }
  // Taken by their places, so the order of the actions above must stay.
  const [check, approve] = definition.actions
  const refusal = { code: 500, message: '已由他人处理' }

  async function open(answer: object = { code: 200 }) {
    loggedInPhone()
    const document = {
      MainTable: [{ Money: 12000, StepID: 'S1', Done: false, Remark: '' }] as Row[],
      SubTable: [{ Name: '轴承' }, { Name: '齿轮', ClosedownFlag: '0' }] as Row[],
      FlowApproveTable: [{ StepStatusName: '待审批', ApproveDuration: '1分钟' }],
      Files: [{ FileCode: 'F1', FullFileName: '合同.pdf' }],
      Quotes: [
        { Name: '轴承', Firm: '恒达', Price: 3 },
        { Name: '齿轮', Firm: '恒达', Price: 8 },
      ],
    }
    const told = vi.fn()
    // Serves a copy each time. Without it the page would hold the very object that a test changes,
    // and old and new would never differ.
    const server = serve({
      '/X/getOne': () => ({ code: 200, data: structuredClone(document) }),
      '/X/Check': answer,
    })
    const opened = await openDetails({ definition }, { id: '7' }, openPage('a/X', { id: '7' }, told))
    return { document, told, server, ...opened, decided: () => server.bodies('/X/Check').length }
  }
  type Document = Awaited<ReturnType<typeof open>>['document']

  // Each row has a name, a change and the words expected for it. In the third, the two quotes swap
  // their goods: the line 轴承 had the one at 3.00 and now finds the one at 8.00. `Object.assign`
  // gives back an object, so what follows `&&` runs, too.
  it.each<[string, (document: Document) => unknown, string]>([
    ['another amount', ({ MainTable }) => (MainTable[0]!.Money = 4000), '金额：12000.00 → 4000.00'],
    ['another line', ({ SubTable }) => SubTable.push({ Name: '螺栓' }), '明细行数：2 → 3'],
    [
      'prices of other goods',
      ({ Quotes: [one, other] }) => Object.assign(one!, { Name: '齿轮' }) && (other!.Name = '轴承'),
      '明细第1行报价：恒达 3.00 → 恒达 8.00\n明细第2行报价：恒达 8.00 → 恒达 3.00',
    ],
    ['a closed line', ({ SubTable }) => (SubTable[1]!.ClosedownFlag = '1'), '明细第2行已关闭：否 → 是'],
    ['another file of that name', ({ Files }) => (Files[0]!.FileCode = 'F2'), '附件第1行文件：F1 → F2'],
    ['another step', ({ MainTable }) => (MainTable[0]!.StepID = 'S2'), '已不在原来的审批步骤'],
    ['nothing left to decide', ({ MainTable }) => (MainTable[0]!.Done = true), '可用操作：审核、审批 → 审核'],
  ])('is not decided on over what has changed: %s', async (_, corrects, news) => {
    const { document, details, decided, told } = await open()
    corrects(document)
    void details.run(check!)
    await settle()
    // The one dialog tells the news; the question 审核吗？ is not asked on top of it.
    expect(tips.dialogs, 'there is nothing to agree to any more').toHaveLength(1)
    expect(await answerDialog(0)).toBe('单据已有变化，请核对后再处理：\n' + news)
    // Nothing has been decided, the page already shows the new state, and the opener has been
    // told.
    expect([decided(), details.state.content, told.mock.calls]).toEqual([0, document, [[true]]])
    void details.run(check!)
    await answerDialog(0)
    expect(decided(), 'now it has been seen').toBe(1)
  })

  const cut = () => Promise.reject(new Error('cut'))
  // Each row has a change made while the reading before the decision is still held up, the number
  // of decisions that must reach the server, and the outcome told once the page is gone.
  it.each<[string, (it: Awaited<ReturnType<typeof open>>) => unknown, number, string]>([
    ['is decided on', () => {}, 1, '审核成功!'],
    [
      'says which one was refused',
      ({ server }) => (server.handlers['/X/Check'] = refusal),
      1,
      '已由他人处理',
    ],
    ['says which one is in doubt', ({ server }) => (server.handlers['/X/Check'] = cut), 1, '没有收到答复'],
    ['is left alone over what has changed', it => (it.document.MainTable[0]!.Money = 4), 0, '单据已有变化'],
    ['is left alone where nobody answers', it => (it.server.handlers['/X/getOne'] = cut), 0, '网络不给力'],
  ])('%s when its user has confirmed and gone back at once', async (_, change, decisions, outcome) => {
    // Both ways of consenting are tried, by a dialog and by an opinion. `approve` gets the wording
    // of `check` so that one expected outcome fits both.
    for (const action of [check!, { ...approve!, done: '审核成功!' }]) {
      const opened = await open()
      const { details, server, window, decided } = opened
      const looked = later()
      const answer = server.handlers['/X/getOne'] as () => unknown
      // A request that comes now waits for `looked`, then runs this handler once more, which by
      // then passes on to whatever is registered. That is how a change made meanwhile still
      // reaches a request already out. The real answer must be put back before `looked` is
      // answered, or the handler would go on calling itself without end.
      server.handlers['/X/getOne'] = () => looked.promise.then(server.handlers['/X/getOne'] as typeof answer)
      void details.run(action)
      await settle()
      if (action.opinion) void details.asked.confirm()
      else await answerDialog(0)
      for (let keys = 0; keys < 2; keys++) window.backKey()
      expect(isTouched(documentOf('/X/getOne', '7')), 'nobody else decides on it meanwhile').toBe(true)
      server.handlers['/X/getOne'] = answer
      change(opened)
      looked.answer(undefined)
      // The held reading has to end before a decision can be sent and its outcome told, so one
      // turn is not relied on.
      for (let turn = 0; turn < 4; turn++) await settle()
      // `told` is the imported helper here, not the opener's ear in `opened`. The message names
      // the document by the amount that its user agreed to: 12000.00 even where Money has become
      // 4.
      expect([windows.includes(window), decided(), told()[0]]).toEqual([
        false,
        decisions,
        expect.stringContaining('12000.00：' + outcome),
      ])
    }
  })

  it('is decided on where nothing has changed that anybody sees', async () => {
    const { document, details, decided } = await open()
    document.FlowApproveTable[0]!.ApproveDuration = '9分钟'
    // None of this is news: null for an empty remark or a false flag, a padded step, 12000 written
    // as '12000.00', a field that the definition does not show. The lines below come in another
    // order, and the duration of a step may grow.
    document.MainTable = [{ Remark: null, Done: null, StepID: 'S1 ', Money: '12000.00', ReadAt: '9:05' }]
    document.SubTable = [{ ClosedownFlag: null, Name: '齿轮 ' }, { Name: '轴承' }]
    void details.run(check!)
    await answerDialog(0)
    expect([decided(), tips.dialogs]).toEqual([1, []])
  })

  it('is gone only where the server refuses it again, as a busy one does not', async () => {
    const { server, details, decided } = await open()
    const answer = server.handlers['/X/getOne']!
    const busy = { code: 500, message: '系统繁忙' }
    // Answers busy once and puts the real handler back, so that a second reading finds the bill
    // and the decision goes through. Further down it stays busy, and the second refusal counts.
    server.handlers['/X/getOne'] = () => {
      server.handlers['/X/getOne'] = answer
      return busy
    }
    void details.run(check!)
    await answerDialog(0)
    expect([decided(), tips.dialogs]).toEqual([1, []])
    server.handlers['/X/getOne'] = busy
    void details.run(check!)
    await settle()
    expect([await answerDialog(0), decided()]).toEqual([expect.stringContaining('系统繁忙'), 1])
  })

  it('is looked up again where an opinion took long without an answer, and keeps its words', async () => {
    const { document, details, decided } = await open()
    await details.run(approve!)
    details.asked.opinion.ApproveText = '价格偏高'
    await settle()
    document.MainTable[0]!.Money = 4000
    // Pretends that a minute has passed since the document was looked up, so confirming must look
    // again and find 4000. The inner `Date.now()` still gives the real time, because a fresh spy
    // calls the original until it is given a value.
    const now = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 60_000)
    await details.asked.confirm()
    now.mockRestore()
    expect([decided(), details.asked.state.open]).toEqual([0, false])
    expect(await answerDialog(0)).toContain('单据已有变化')
    // Asking again brings back the words typed before, though the opinion was closed over the
    // change.
    await details.run(approve!)
    expect(details.asked.opinion.ApproveText).toBe('价格偏高')
  })

  it('is looked up again at the next try where the first look got no answer', async () => {
    const { server, details, decided } = await open()
    const found = server.handlers['/X/getOne']
    server.handlers['/X/getOne'] = () => Promise.reject(new Error('cut'))
    await details.run(approve!)
    await settle()
    await details.asked.confirm()
    // Nothing is sent and the opinion stays open, so confirming once more is enough when the
    // server can be reached again.
    expect([decided(), details.asked.state.open, toasts()]).toEqual([0, true, ['网络不给力，请稍后再试']])
    await settle()
    server.handlers['/X/getOne'] = found
    await details.asked.confirm()
    expect(decided()).toBe(1)
  })

  it('needs no opinion any more once somebody else has decided', async () => {
    const { document, details, decided, window } = await open()
    await details.run(approve!)
    details.asked.opinion.ApproveText = '价格偏高'
    await settle()
    // With Done set, 审批 is no longer on offer. The typed words have lost their purpose, and
    // leaving must not ask about them.
    document.MainTable[0]!.Done = true
    const now = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 60_000)
    await details.asked.confirm()
    now.mockRestore()
    expect([decided(), window.entries!.unsaved()]).toEqual([0, false])
  })

  it('shows after a refusal what it is now, and leaves no question about what it was', async () => {
    const { document, details, told } = await open({ code: 500, message: '已由他人处理，请刷新后重试' })
    await details.run(approve!)
    await settle()
    // The document changes before the refusal arrives, so the opinion is closed and the new amount
    // shown. Where the document is still the same after a refusal, the opinion stays open for
    // another try.
    document.MainTable[0]!.Money = 4000
    await details.asked.confirm()
    expect(toasts()).toEqual(['已由他人处理，请刷新后重试'])
    expect([details.header.value.Money, details.asked.state.open]).toEqual([4000, false])
    expect(told).toHaveBeenCalledWith(true)
  })

  it('is not decided on where nobody can tell what it is now', async () => {
    const { server, details, decided } = await open()
    server.handlers['/X/getOne'] = () => Promise.reject(new Error('cut'))
    void details.run(check!)
    await answerDialog(0)
    expect([decided(), toasts(), details.header.value.Money]).toEqual([0, ['网络不给力，请稍后再试'], 12000])
    // A missing answer leaves the old bill on the screen; a refusal at each reading takes it away,
    // with its actions. In neither case is anything decided.
    server.handlers['/X/getOne'] = { code: 500, message: '单据已删除' }
    void details.run(check!)
    await answerDialog(0)
    expect([decided(), details.state.failed, details.actions.value]).toEqual([0, '单据已删除', []])
  })
})

// IsPass outweighs the word when it is true. Otherwise the word decides, padded or not, and a step
// called 同意 whose flag is false contradicts itself and gets no state.
it.each([
  [{ IsPass: true, StepStatusName: '待审批' }, 'passed'],
  [{ IsPass: false, StepStatusName: '待审批' }, 'waiting'],
  [{ IsPass: false, StepStatusName: '不同意 ' }, 'refused'],
  [{ StepStatusName: '待流转' }, 'coming'],
  [{ IsPass: false, StepStatusName: '同意' }, undefined],
])('tells how far a document has come: %j', (row, state) => expect(stateOf(row)).toBe(state))

it('gathers the rows that belong to a line, by one key or by two', () => {
  const rows = [
    { a: 1, b: '1', n: 1 },
    { a: '1', b: 2, n: 2 },
    { a: 2, b: '1', n: 3 },
    { a: 1, b: 1, n: 4 },
  ]
  const below = { title: '', table: 'Below', line: { title: '', pairs: {} } }
  // Keys agree when they read the same, so 1 and '1' match. By `a` alone rows 1, 2 and 4 belong to
  // the line; with `b` row 2 drops out, because its 2 is not the line's 1.
  const held = (...by: string[]) =>
    heldBy({ ...below, by }, { a: '1', b: 1 }, table => (table === 'Below' ? rows : [])).map(({ n }) => n)
  expect([held('a'), held('a', 'b')]).toEqual([
    [1, 2, 4],
    [1, 4],
  ])
})

// The first three values count as yes, the other six as no, among them zero, the word 'false' and
// a missing field.
it('tells a flag as yes or no, whichever way the server writes it', () => {
  const flags = [true, '1', 'True', false, 0, 'false', '', null, undefined]
  expect(flags.map(on => valuesOf({ 质检: yesNo('on') }, { on })[0]!.value).join('')).toBe(
    '是是是否否否否否否',
  )
})

it('tells figures without the zeros that fill them up, times with two digits, and codes as they are', () => {
  // Quantity '12.0000' and MaterialCode '01.0010' look alike, so the field has to tell which zeros
  // may go. The name ending in 2:1 must not be taken for a time. In the combined text Money is
  // absent, so NowQuantity steps in with 2,511.
  const row = {
    Quantity: '12.0000',
    NowQuantity: '2,511.0000',
    TaxRate: '0.0500',
    InQuantity: '-100.0000',
    VisualUnitQuantity: '1980.00',
    PartBoxNumber: '30.5000',
    MakeDate: '2024-03-05 9:7',
    MaterialCode: '01.0010',
    ProductNumber: '2601.0010',
    SpeciModel: 'M3.1000',
    MaterialName: '减速机 1 2:1',
    UnitName: '件',
  }
  const told = valuesOf(
    { 货品: [...Object.keys(row), '{MaterialCode} {Quantity}{UnitName}，{Money|NowQuantity}'] },
    row,
  )
  expect(told.map(({ value }) => value)).toEqual([
    ...['12', '2,511', '0.05', '-100', '1980', '30.5', '2024-03-05 09:07'],
    ...['01.0010', '2601.0010', 'M3.1000', '减速机 1 2:1', '件'],
    '01.0010 12件，2,511',
  ])
})

it('tells a figure by that of its names under which there is one', () => {
  // A blank or a zero gives way to the other name, so the first two rows tell 5, while a real
  // figure such as 3 wins over the 5 behind it. A zero is told only where nothing better is there,
  // and no figure at all gives an empty text.
  const rows = [
    { OutQuantity: ' ', InQuantity: 5 },
    { OutQuantity: '0.0000', InQuantity: '5.0000' },
    { OutQuantity: '3', InQuantity: '5' },
    { OutQuantity: '0.0000' },
    {},
  ]
  const told = rows.map(row => valuesOf({ 数量: '{OutQuantity|InQuantity}' }, row)[0]!.value)
  expect(told).toEqual(['5', '5', '3', '0', ''])
})

it('tells money in one way, however the server writes it', () => {
  // Money gets at least two decimals and loses its thousands comma, while 0.0235 keeps all four.
  // What is no number, such as the asterisks, passes through unchanged, and a blank becomes empty.
  const told = ['2,412.3800', 148, '148.0', '0.0235', '-3', '***', ' '].map(
    InTaxPrice => valuesOf({ 单价: 'InTaxPrice' }, { InTaxPrice })[0]!.value,
  )
  expect(told).toEqual(['2412.38', '148.00', '148.00', '0.0235', '-3.00', '***', ''])
})

it('tells a value only of what has it', () => {
  // A flag of '0' drops 货位 altogether, although the row has a LocationName. A flag of 1 keeps 失效日期
  // even without a date, so its absence can be seen. One label may have several values, each told
  // in a row of its own.
  const pairs = {
    货位: given('IsExistLocation', 'LocationName'),
    失效日期: given('IsGuaranteePeriod', 'InvalidityDate'),
    备注: [long('Remark'), strong('{Money}元')],
  }
  const row = { IsExistLocation: '0', LocationName: 'A架', IsGuaranteePeriod: 1, Money: 3 }
  expect(valuesOf(pairs, row).map(({ label, value }) => [label, value])).toEqual([
    ['失效日期', ''],
    ['备注', ''],
    ['备注', '3.00元'],
  ])
})

it('tells the number of a cited document once', () => {
  const pairs = { 引用单号: { shown: 'ReferBillCode', repeats: true }, 订单号: 'OrderCode' } as const
  const labels = (ReferBillCode: string) =>
    valuesOf(pairs, { ReferBillCode, OrderCode: 'DD-7' }).map(({ label }) => label)
  // 引用单号 is dropped only where it says just what 订单号 says. 'DD-7,DD-8' names one document more, so
  // both are told.
  expect([labels('DD-7'), labels('DD-7,DD-8')]).toEqual([['订单号'], ['引用单号', '订单号']])
})
