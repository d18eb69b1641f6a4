/*
 * Follows a decision on ticked rows from the ticks to what the user reads about it. A test opens a
 * list, marks rows and calls run: an action with an opinion opens a form that asked.confirm sends,
 * one with a confirm text asks by a dialog. The handlers read variables of the test, so assigning
 * to these changes documents at the server while the list still shows the old ones. An answer held
 * back by later arrives at a chosen step, so the order of steps matters. window.round counts how
 * often the list has started anew.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { documentOf, isTouched, touch } from '../../lib/busy'
import { signOfWaiting, tips } from '../../lib/tips'
import { windows, type PageWindow } from '../../lib/windows'
import { answerDialog, later, loggedInPhone, serve, settle, toasts, told } from '../../testing'
import type { Action } from '../actions'
import type { ListDefinition } from '../definitions/list'
import { openList } from '../testing'

/**
 * {count} is the number of ticked rows and {Code} comes from the row, as in 审批 5 张单据 and HT1审批完成!.
 */
const approve: Action = {
  label: '审批',
  path: '/X/approval',
  opinion: '审批 {count} 张单据',
  done: '{Code}审批完成!',
}
const recall: Action = {
  label: '撤回',
  path: '/X/recall',
  confirm: '确认要撤回吗？',
  done: '{Code}撤回完成!',
}
/**
 * billList builds field names from status: Approval gives ApprovalStatusCode and
 * ApprovalStatusCount, with which the handler for the counts has to answer. The keys of
 * rowsActions are the codes in tabs, and the first of these, 01, is the tab on which the list
 * opens.
 */
const definition: ListDefinition = {
  title: '',
  path: '/X/getList',
  counts: '/X/getStatusDetail',
  status: 'Approval',
  tabs: { 待审批: '01', 审批中: '02' },
  filters: [],
  id: 'MainID',
  row: { title: 'Code', pairs: {} },
  opens: { page: 'XDetails' },
  rowsActions: { '01': [approve], '02': [recall] },
}

beforeEach(() => void loggedInPhone())

/**
 * MainID is a number here but goes out as text, and the space behind NodeID is not sent: the first
 * test expects N1.
 */
const rows = [1, 2, 3, 4, 5, 6].map(id => ({
  MainID: id,
  NodeID: `N${id} `,
  StepID: `S${id}`,
  Code: `HT${id}`,
}))

/**
 * The handlers of a test are spread last, so its own getList replaces the one that answers the
 * same six rows whatever page or tab is asked for.
 */
async function start(handlers = {}, at?: PageWindow) {
  const server = serve({ '/X/getList': { code: 200, pageCount: 1, rows }, ...handlers })
  const { list, window } = await openList({ definition }, at)
  const ticks = list.ticks!
  return { server, window, list, ticks, run: ticks.run }
}

it('sends five ticked ones one after another, and then shows all that still waits, with its ticks', async () => {
  const slow = later()
  // What still waits at the server. An approval takes its bill out, so the list shrinks from six
  // rows on two pages to two rows on one.
  let left = rows
  const { server, window, list, ticks, run } = await start({
    '/X/getList': ({ page }: { page: number }) => ({
      code: 200,
      pageCount: Math.ceil(left.length / 3),
      rows: left.slice(page * 3 - 3, page * 3),
    }),
    '/X/getStatusDetail': () => ({
      code: 200,
      data: [{ ApprovalStatusCode: '01', ApprovalStatusCount: left.length }],
    }),
    '/X/approval': ({ id }: Record<string, unknown>) => {
      // The refused bill stays in left. Bill 1 leaves it as soon as it is sent, though its answer
      // is held back.
      if (id === '3') return { code: 500, message: '价格已变，请重新核对' }
      left = left.filter(row => String(row.MainID) !== id)
      return id === '1' ? slow.promise : { code: '200' }
    },
  })
  // Opening brings the first three rows; places 3 and 4 below need the second page.
  await list.next()
  expect(list.state.counts).toEqual({ '01': '6' })
  const shown = list.list.pages.flat()
  // Ticked as 5, 3, 1, 4, 2, but sent as 1 to 5: the order is that of the rows, not of the taps.
  for (const place of [4, 2, 0, 3, 1]) ticks.marks.mark(shown[place]!)
  await run(approve)
  ticks.asked.opinion.ApproveText = '同意，请月底前付清'
  // The choice goes out as IsPass. Turning it to 0 replaces the words of consent with 不同意.
  ticks.asked.choose(0)
  expect([ticks.asked.heading.value, ticks.asked.opinion.ApproveText]).toEqual(['审批 5 张单据', '不同意'])
  ticks.asked.opinion.ApproveText = '价格偏高'
  // An opinion of the user's own outlives every change of choice; the last one, 0, is what counts.
  for (const choice of [0, 1, 0] as const) ticks.asked.choose(choice)
  expect([ticks.asked.opinion.ApproveText, window.entries!.unsaved()]).toEqual(['价格偏高', true])
  // The second confirm comes while bill 1 has no answer yet and must not send anything.
  void ticks.asked.confirm()
  void ticks.asked.confirm()
  await settle()
  expect(server.bodies('/X/approval')).toHaveLength(1)
  // Bill 5 is held from the start, though its turn comes last, while bill 6 was not ticked. The
  // path ends in getOne instead of getList and still names the same document, so other pages know
  // that it is busy.
  expect(['1', '5', '6'].map(id => isTouched(documentOf('/X/getOne', id)))).toEqual([true, true, false])
  expect([signOfWaiting()?.text, window.entries!.unsaved()]).toEqual(['正在处理 1/5', false])
  slow.answer({ code: 200 })
  await settle()
  await settle()
  const sent = server.bodies('/X/approval')
  // A refusal ends only its own bill: 4 and 5 are sent after 3 was turned down.
  expect(sent.map(({ id }) => id)).toEqual(['1', '2', '3', '4', '5'])
  expect(sent[0]).toEqual({
    userName: 'U01',
    dbName: 'db',
    id: '1',
    NodeID: 'N1',
    StepID: 'S1',
    IsPass: 0,
    ApproveText: '价格偏高',
    uuid: 'D1',
    unitType: 'HX',
  })
  const done = (code: string) => `${code}审批完成!`
  // What was done is told first and what was refused last, so HT3 comes after HT5.
  expect(await answerDialog(0)).toBe(
    [done('HT1'), done('HT2'), done('HT4'), done('HT5'), 'HT3：价格已变，请重新核对'].join('\n'),
  )
  // HT6 was never ticked, so the one tick left is that of HT3. The form stays open for it with the
  // opinion as written, ready to be sent again.
  expect(list.list.pages.flat().map(row => row.Code)).toEqual(['HT3', 'HT6'])
  expect(ticks.marks.chosen.value.map(row => row.Code)).toEqual(['HT3'])
  expect([ticks.asked.heading.value, window.entries!.unsaved()]).toEqual(['审批 1 张单据', true])
  // Round 0 shows that the rows were looked up in place; the count has gone from 6 to 2 with them.
  expect([window.round, list.state.counts, ticks.asked.opinion.ApproveText]).toEqual([
    0,
    { '01': '2' },
    '价格偏高',
  ])
})

it('decides on all that was confirmed though its list has been left, and says what has come of it', async () => {
  const slow = later()
  // One promise answers all six requests, so the first holds up the rest until it is settled.
  const { server, window, ticks, run } = await start({ '/X/approval': () => slow.promise })
  const tell = vi.spyOn(window, 'tell')
  ticks.marks.markAll(true)
  await run(approve)
  const deciding = ticks.asked.confirm()
  await settle()
  // Left with the first request on its way. The other five must still go out, as the user has
  // agreed to them.
  window.back()
  slow.answer({ code: 200 })
  await deciding
  expect(await answerDialog(0)).toBe(rows.map(({ Code }) => `${Code}审批完成!`).join('\n'))
  // The pages that led here are told once for the whole run, not once for each bill.
  expect([server.bodies('/X/approval').length, tell.mock.calls.length]).toEqual([6, 1])
  // Documents have to be let go even though their list is gone, or they would stay busy wherever
  // they are shown.
  expect(isTouched(documentOf('/X/getOne', '2'))).toBe(false)
})

// The decision starts in a window that is closed before the answer comes. Its outcome has to reach
// the list that is open by then, which billList finds with nowOpen(window).
it.each(['on the list', 'by their buttons', 'on their page'])(
  'shows what was decided %s, though the list was opened again',
  async where => {
    let waiting = rows
    const slow = later()
    const { window, list, ticks, run } = await start({
      '/X/getList': () => ({ code: 200, pageCount: 1, rows: waiting }),
      '/X/approval': () => slow.promise,
    })
    if (where === 'on the list') {
      ticks.marks.markAll(true)
      await run(approve)
      void ticks.asked.confirm()
    } else if (where === 'by their buttons') void list.act({ ...approve, opinion: undefined }, rows[0]!)
    else {
      // The page above is already left when its tell is called; the callback given to openNew
      // still passes the news on.
      list.openRow(rows[0]!)
      const above = windows.at(-1)!
      void slow.promise.then(() => above.tell())
      above.back()
    }
    await settle()
    window.back()
    const again = await openList({ definition }, window.path)
    expect(again.list.list.pages).toEqual([rows])
    // The new list has loaded the old rows, so it can become empty only by asking again once the
    // decision is answered.
    waiting = []
    slow.answer({ code: 200 })
    for (let turn = 0; turn < 3; turn++) await settle()
    expect(again.list.list.pages.flat()).toEqual([])
    tips.dialogs.splice(0)
  },
)

it('stops where the server is silent, names the rest, and ticks what still waits as it was', async () => {
  // Rows come as fresh objects with every answer, so a tick can't hang on the object: it has to
  // follow the MainID, by which rowsBy knows a row.
  let waiting = structuredClone(rows)
  const { list, ticks, run, window, server } = await start({
    '/X/getList': () => ({ code: 200, pageCount: 1, rows: structuredClone(waiting) }),
    '/X/recall'({ id }: Record<string, unknown>) {
      // Bill 1 is answered but stays in waiting until the call for bill 2 removes both.
      if (id !== '2') return { code: 200 }
      // It has been carried out, and the answer lost.
      waiting = waiting.slice(2)
      throw new Error('cut')
    },
  })
  ticks.marks.markAll(true)
  // Not awaited, because the dialog has to be answered before the action can go on.
  void run(recall)
  expect(await answerDialog(0)).toBe('确认要撤回吗？')
  await settle()
  // Nobody knows what became of bill 2, so 3 to 6 are not sent at all.
  expect(server.bodies('/X/recall')).toHaveLength(2)
  const left = ['HT3', 'HT4', 'HT5', 'HT6']
  expect(await answerDialog(0)).toBe(
    [
      ...['HT1撤回完成!', 'HT2：没有收到答复，可能已经生效'],
      ...left.map(code => code + '：没有处理，因为前一张没有收到答复'),
    ].join('\n'),
  )
  const codes = [list.list.pages.flat(), ticks.marks.chosen.value].map(rows => rows.map(row => row.Code))
  // HT2 was reported as unsure, but the rows looked up afterwards no longer have it, so its tick
  // goes as well. The four that were not sent keep theirs.
  expect([window.round, tips.dialogs.length, ...codes]).toEqual([0, 0, left, left])
})

describe('documents that somebody else works on', () => {
  // now is what the server holds. It is cloned for every answer, so that changing it leaves the
  // rows on the screen as they were. All six start out ticked.
  async function open(handlers = {}, at?: PageWindow) {
    const now = structuredClone(rows)
    const getList = () => ({ code: 200, pageCount: 1, rows: structuredClone(now) })
    const opened = await start({ '/X/getList': getList, ...handlers }, at)
    opened.ticks.marks.markAll(true)
    return { now, ...opened, codes: () => opened.ticks.marks.chosen.value.map(row => row.Code) }
  }

  it('lose their tick, and the question about them ends and names them', async () => {
    const { now, list, ticks, run, codes, server } = await open()
    await run(approve)
    // HT2 moves on to another step and HT6 disappears: two kinds of change, each with its own
    // words in the message.
    now[1]!.StepID = 'S9'
    now.pop()
    await list.renew()
    expect(await answerDialog(0)).toBe(
      '单据已有变化，请核对后再处理：\nHT2 已不在原来的审批步骤\nHT6 已不在列表中',
    )
    // The form closes although four ticks are still good, for the user was asked about six.
    expect([ticks.asked.state.open, codes()]).toEqual([false, ['HT1', 'HT3', 'HT4', 'HT5']])

    void run(recall)
    now[0]!.StepID = 'S9'
    await list.renew()
    expect(await answerDialog(0)).toContain('HT1')
    expect([tips.dialogs, server.bodies('/X/recall')], 'nobody has agreed to the rest alone').toEqual([
      [],
      [],
    ])

    // HT3 changes with no question open, so its tick goes without a word.
    now[2]!.StepID = 'S9'
    await list.renew()
    expect([tips.dialogs, codes()], 'nothing was asked').toEqual([[], ['HT4', 'HT5']])
  })

  it.each([approve, recall])('are looked up while the question about them is read: $label', async action => {
    const { now, run, ticks, codes, server } = await open()
    // Changed after the list was loaded, and nobody renews it: run itself has to look the rows up
    // while the question stands.
    now[1]!.StepID = 'S9'
    void run(action)
    await settle()
    expect([await answerDialog(0), codes().length]).toEqual([expect.stringContaining('HT2'), 5])
    expect([tips.dialogs, ticks.asked.state.open, server.bodies(action.path)]).toEqual([[], false, []])
  })

  it('are looked for where new ones have moved them, on their pages and no others', async () => {
    // One letter is one bill, with two to a page.
    let [bills, asked] = ['ABCDEFGHIJKL', [] as number[]]
    const { list, ticks, run, server } = await start({
      '/X/getList'({ page }: { page: number }) {
        asked.push(page)
        // The id is in capitals whatever the Code, so f is still the bill F, with another number.
        const rows = [...bills.slice(page * 2 - 2, page * 2)].map(Code => ({
          MainID: Code.toUpperCase(),
          Code,
        }))
        return { code: 200, total: bills.length, pageCount: Math.ceil(bills.length / 2), rows }
      },
    })
    // Five pages show A to J; K and L are not loaded.
    while (list.list.pages.length < 5) await list.next()
    async function decide(...codes: string[]) {
      for (const row of list.list.pages.flat()) if (codes.includes(String(row.Code))) ticks.marks.mark(row)
      // Emptied after the ticks, so that it holds what this decision asks for and not what loading
      // the list did.
      asked = []
      void run(recall)
      for (let turn = 0; turn < 3; turn++) await settle()
      const pages = asked
      const { length } = server.bodies('/X/recall')
      const question = await answerDialog(0)
      tips.dialogs.splice(0)
      ticks.marks.clear()
      return [question, server.bodies('/X/recall').length - length, pages]
    }
    bills = 'XYZ' + bills
    const moved = '单据已有变化，请核对后再处理：\n'
    // J was on page 5. Three new bills push it from index 9 to 12, which is page 7. The search
    // starts where it stood and goes outwards by turns: 5, 4, 6, 3, 7.
    expect(await decide('J')).toEqual(['确认要撤回吗？', 1, [5, 4, 6, 3, 7]])
    bills = bills.replace('F', 'f')
    // F is at index 8 by now, so page 5 is enough. Its number has changed since it was ticked, and
    // nothing is sent.
    expect(await decide('F')).toEqual([moved + 'F 单号：F → f', 0, [5]])
  })

  it('are not drawn anew where they are only written otherwise', async () => {
    const { now, list, run } = await open()
    const { pages } = list.list
    // A space at the end and a null where there was no field tell nothing new.
    for (const row of now) Object.assign(row, { Code: row.Code + ' ', Remark: null })
    await run(approve)
    await settle()
    // Compares the array itself, not its content: new pages with equal rows would fail.
    expect(list.list.pages).toBe(pages)
  })

  it('are decided on while the list goes on loading below the question', async () => {
    const answer = { code: 200, pageCount: 2, rows }
    const { list, ticks, run, server } = await start({ '/X/getList': answer })
    const slow = later()
    // Page 1, with the ticked rows, comes late, and page 2 never. The decision may wait for the
    // first but not for the second.
    server.handlers['/X/getList'] = ({ page }: { page: number }) =>
      page === 1 ? slow.promise : new Promise(() => {})
    ticks.marks.markAll(true)
    void run(recall)
    void list.next()
    void answerDialog(0)
    slow.answer(answer)
    await settle()
    await settle()
    expect(server.bodies('/X/recall')).toHaveLength(rows.length)
  })

  it.each([
    ['refused', () => ({ code: 500, message: '已由他人处理，请刷新后重试' })],
    ['carried out without an answer', () => Promise.reject(new Error('cut'))],
  ])('are not decided on a second time as they are now: %s', async (_, answer) => {
    const { now, list, ticks, run, codes } = await open({
      '/X/approval'() {
        // The step changes whether the server refuses or its answer is lost, so the row looked up
        // afterwards is no longer the one that was decided on.
        now[0]!.StepID = 'S9'
        return answer()
      },
    })
    ticks.marks.clear()
    ticks.marks.mark(list.list.pages[0]![0]!)
    await run(approve)
    ticks.asked.opinion.ApproveText = '价格偏高'
    await ticks.asked.confirm()
    expect(await answerDialog(0)).toMatch(/^HT1：/)
    // The tick is gone and the form closed, so a second confirm can't send HT1 in its new step
    // with the old opinion. No second dialog tells of the change, as the first has named the bill.
    expect([tips.dialogs, codes(), ticks.asked.state.open]).toEqual([[], [], false])
    expect(ticks.asked.opinion.ApproveText, 'it still waits').toBe('价格偏高')
  })

  it.each([
    ['decided on', false, [[], 6]],
    [
      'left alone where they have changed',
      true,
      [['HT1、HT2、HT3、HT4、HT5、HT6：单据已有变化，请核对后再处理：'], 0],
    ],
  ])('are %s as was confirmed when their list is left at once', async (_, changes, outcome) => {
    for (const action of [approve, recall]) {
      const { now, run, ticks, window, server } = await open()
      const slow = later()
      // Holds back the look-up that run starts, so the user agrees and leaves before it is known
      // whether anything has changed.
      server.handlers['/X/getList'] = () => slow.promise
      void run(action)
      await settle()
      if (action.opinion) void ticks.asked.confirm()
      else await answerDialog(0)
      for (let keys = 0; keys < 2; keys++) window.backKey()
      // One missing bill holds back all six: the agreement was to the whole.
      if (changes) now.pop()
      slow.answer({ code: 200, pageCount: 1, rows: now })
      for (let turn = 0; turn < 4; turn++) await settle()
      // Drops the texts that tell of success and keeps the first line of the others.
      const firstLines = told().flatMap(text => (text.includes('完成') ? [] : text.split('\n')[0]))
      expect([windows.includes(window), firstLines, server.bodies(action.path).length]).toEqual([
        false,
        ...outcome,
      ])
    }
  })

  it('keep their ticks when a pull from before brings its answer, and are decided on as the question says', async () => {
    const { list, ticks, run, codes, server } = await open()
    ticks.marks.clear()
    const answer = server.handlers['/X/getList'] as () => unknown
    const slow = later()
    // Only the pull gets the late answer; the look-up that run starts finds the usual handler
    // again.
    server.handlers['/X/getList'] = () => slow.promise
    const pulling = list.refresh()
    server.handlers['/X/getList'] = answer
    for (const row of list.list.pages[0]!.slice(0, 2)) ticks.marks.mark(row)
    await run(approve)
    // Its rows were asked for before the two ticks were set, and arrive while the form is open.
    // They must not wipe the ticks.
    slow.answer(answer())
    await pulling
    expect([ticks.asked.heading.value, codes()]).toEqual(['审批 2 张单据', ['HT1', 'HT2']])
    await ticks.asked.confirm()
    expect(server.bodies('/X/approval').map(({ id }) => id)).toEqual(['1', '2'])
  })

  it('are decided on though the list is asked for anew while they are looked up', async () => {
    const { list, ticks, run, server } = await open()
    const answer = server.handlers['/X/getList'] as () => unknown
    const slow = later()
    // Set before run, since that is when the rows are looked up; confirm then has to wait for this
    // answer.
    server.handlers['/X/getList'] = () => slow.promise
    await run(approve)
    const deciding = ticks.asked.confirm()
    server.handlers['/X/getList'] = answer
    // A renewal overtakes the look-up. The late answer still has to let the decision go on, or
    // confirm would never end.
    void list.renew()
    slow.answer(answer())
    await deciding
    expect(server.bodies('/X/approval')).toHaveLength(6)
  })

  it('keep their ticks while a page that was left brings its answer below a question', async () => {
    const before = await open()
    before.list.openRow(before.list.list.pages[0]![0]!)
    const details = windows.at(-1)!
    details.back()
    // Starts the list anew, hence round 1 below. The details page was opened from the list before
    // that.
    before.window.reload()
    const { now, ticks, run, codes, window } = await open({}, before.window)
    await run(approve)
    now.shift()
    // The message goes to the list that is open now. As it has ticks, hears looks the rows up
    // again instead of reloading, so the round stays at 1 and five ticks are left.
    details.tell()
    await settle()
    expect(await answerDialog(0)).toContain('HT1')
    expect([window.round, ticks.asked.state.open, codes().length]).toEqual([1, false, 5])
  })
})

it('lets the user read more results than pass by as toasts', async () => {
  const { ticks, run, window } = await start()
  ticks.marks.markAll(true)
  await run(approve)
  await ticks.asked.confirm()
  expect(await answerDialog(0)).toMatch(/^(HT\d审批完成!\n?){6}$/)
  // Nothing is left to decide, so the list starts anew. Six results come in one dialog; a single
  // success is told as a toast in a later test.
  expect([window.round, toasts()]).toEqual([1, []])
})

it('keeps a filter that is being filled in when all that was ticked is done', async () => {
  const { list, ticks, run, window } = await start()
  ticks.marks.markAll(true)
  // An open filter makes stays() true, so the list is renewed in place and what is being filled in
  // is not lost.
  list.filters.show(true)
  await run(approve)
  await ticks.asked.confirm()
  expect([window.round, list.filters.open.value, ticks.asked.state.open]).toEqual([0, true, false])
})

it('leaves a document alone on which another decision is on its way', async () => {
  const { server, list, ticks, run } = await start()
  const slow = later()
  // Stands for a decision made elsewhere, which holds HT1 until slow is answered.
  const deciding = touch(documentOf('/X/getOne', '1'), () => slow.promise)
  ticks.marks.mark(list.list.pages[0]![0]!)
  await run(approve)
  await ticks.asked.confirm()
  expect([await answerDialog(0), server.bodies('/X/approval')]).toEqual(['HT1：正在处理', []])
  slow.answer(undefined)
  await deciding
  // The form was left open with its tick, so the same confirm goes through once the document is
  // free.
  await ticks.asked.confirm()
  expect(toasts()).toEqual(['HT1审批完成!'])
})

it('keeps ticks and opinion when the server is out of reach', async () => {
  const { ticks, run, window } = await start({
    '/X/approval': () => Promise.reject(new Error('offline')),
  })
  ticks.marks.markAll(true)
  await run(approve)
  ticks.asked.opinion.ApproveText = '价格偏高'
  await ticks.asked.confirm()
  // The rows are looked up and found unchanged, so the user can confirm again without ticking or
  // writing anew.
  expect([ticks.marks.chosen.value.length, ticks.asked.state.open, ticks.asked.opinion.ApproveText]).toEqual([
    6,
    true,
    '价格偏高',
  ])
  expect(window.round).toBe(0)
})

it('asks for no opinion on nothing, and forgets the ticks of rows that have left', async () => {
  const { list, ticks, run } = await start()
  ticks.marks.markAll(true)
  expect([ticks.marks.chosen.value.length, ticks.marks.all.value]).toEqual([6, true])
  // The handler gives the same six rows for both tabs, so it is the change of tab that clears the
  // ticks, not missing rows.
  list.turnTo('02')
  await settle()
  list.turnTo('01')
  await settle()
  await run(approve)
  expect([ticks.marks.chosen.value.length, toasts(), ticks.asked.state.open]).toEqual([
    0,
    ['请选择单据!'],
    false,
  ])
})

describe('several kinds that come at once', () => {
  /** Each kind counts its documents by itself. */
  const waiting = ['A', 'B', 'C'].map(kind => ({ id: 7, kind, Code: kind + 7 }))
  // {kind} is filled in from the row, so B7 is recalled at /B/recall.
  const [approveAny, recallAny] = [approve, recall].map(action => ({
    ...action,
    path: action.path.replace('/X', '/{kind}'),
  }))
  // Without tabs the current tab is the empty string, which is why the actions stand under that
  // key.
  const ofAllKinds: ListDefinition = {
    ...{ title: '', path: '/X/getAll', filters: [], id: 'id', apart: '{kind}{id}' },
    ...{ row: { title: 'Code', pairs: {} }, opens: { page: 'XDetails' } },
    rowsActions: { '': [approveAny!, recallAny!] },
    // With gathers the list comes whole in one answer and has no pages to ask for.
    gathers: ({ Waiting }) => Waiting,
  }

  async function open(handlers = {}) {
    const desk = { Waiting: waiting }
    serve({ '/X/getAll': () => ({ code: 200, data: desk }), ...handlers })
    const { list, window } = await openList({ definition: ofAllKinds })
    const { marks, asked, run } = list.ticks!
    const rows = () => list.list.pages.flat()
    return {
      ...{ desk, list, window, asked, run, rows },
      tick: (...kinds: string[]) =>
        rows().forEach(row => kinds.includes(String(row.kind)) && marks.mark(row)),
      ticked: () => marks.chosen.value.map(({ kind }) => kind),
    }
  }

  it('keep the tick of what is left, and of nothing else with the same id', async () => {
    const { tick, run, ticked } = await open({ '/B/recall': () => Promise.reject(new Error('cut')) })
    tick('A', 'B')
    void run(recallAny!)
    await answerDialog(0)
    await settle()
    // A7 is still on the desk, but it was done and loses its tick; B7 is unsure and keeps it.
    expect(await answerDialog(0)).toMatch(/^A7撤回完成!\nB7：没有收到答复/)
    expect(ticked()).toEqual(['B'])
  })

  it('keep their place after a decision, on the rows or above them, and begin the next opinion anew', async () => {
    const { desk, list, window, rows, tick, run, asked, ticked } = await open()
    const { round } = list.list
    const places = () => [
      window.round,
      list.list.round,
      rows()
        .map(({ kind }) => kind)
        .join(''),
    ]
    tick('B')
    await run(approveAny!)
    asked.choose(0)
    // Answers from here on lack B, so the renewal after the decision finds A and C.
    desk.Waiting = waiting.filter(({ kind }) => kind !== 'B')
    await asked.confirm()
    // The refusal chosen for B must not carry over: the next opinion begins with 同意.
    expect([ticked(), asked.state.open, asked.opinion.ApproveText]).toEqual([[], false, '同意'])
    expect(places()).toEqual([0, round, 'AC'])

    list.openRow(rows()[1]!)
    // C is the row that was opened, and A is the one that goes. Looking up C alone would miss
    // that, so renew asks for the whole list where it gathers.
    desk.Waiting = waiting.slice(2)
    windows.at(-1)!.tell()
    await settle()
    expect(places()).toEqual([0, round, 'C'])
  })
})
