/*
 * The tests open lists over a pretend server that answers by path and logs what it was sent, then
 * compare the rows shown, the request bodies and the round of the window. Answers that must come
 * late are held back by hand, so a test can let something else happen while a request is on its
 * way. A bill's page above the list reports with tell(): with true for a mere correction, without
 * it when something was done. What follows depends on whether the user has come back by then, so
 * the order of openRow, comeBack, tell and settle matters in nearly every test that uses them.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { goodsOf } from '../../bills/goods'
import type { Row } from '../../lib/server'
import { tips } from '../../lib/tips'
import { windows } from '../../lib/windows'
import type { ListDefinition, LineLookUp } from '../definitions/list'
import { typed } from '../fields'
import { period } from './filter'
import { subLists, unfolding } from './sublist'
import { billList } from './list'
import { openList, openRefer } from '../testing'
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
} from '../../testing'

/**
 * Most tests take this definition as it is or spread it and change a few keys. The order of the
 * filters shows in the request: period() yields billDateStart and billDateEnd, then come InOutCode
 * and CompanyID, whose start value is one blank.
 */
const definition: ListDefinition = {
  title: '收货',
  path: '/X/getList',
  counts: '/X/getStatusDetail',
  status: 'Receive',
  tabs: { 待提交: '01', 已提交: '03' },
  filters: [...period('日期'), typed('InOutCode', '单据号'), { ...typed('CompanyID', '公司'), start: ' ' }],
  id: 'InOutMainID',
  row: { title: 'InOutCode', pairs: {} },
  opens: { page: 'XDetails', extras: ['InOutMainID'] },
  totals: { 合计: 'sum' },
}

/** Three pages of two rows each, told apart by tab and filter. */
const threePages = (body: Record<string, unknown>) => ({
  code: 200,
  total: 6,
  pageCount: 3,
  sum: `${body.ReceiveStatusCode}${body.InOutCode}`,
  rows: [1, 2].map(row => ({ InOutMainID: `${body.ReceiveStatusCode}${body.InOutCode}${body.page}${row}` })),
})

/**
 * Opens the list and hands back what the tests look at. A test passes its own answer or function
 * for the rows, while the counts stay the same throughout. One status code ends in a blank and the
 * other entry has no count, so both oddities go through each list opened here.
 */
async function start(getList: unknown = threePages) {
  const server = serve({
    '/X/getList': getList,
    '/X/getStatusDetail': {
      code: 200,
      data: [{ ReceiveStatusCode: '03 ', ReceiveStatusCount: 7 }, { ReceiveStatusCode: '09' }],
    },
  })
  const { list, window } = await openList({ definition }, 'a/X')
  // ids is a function so that it reads the pages at the moment of the call; a plain array would
  // keep the rows of the first page.
  return { server, window, list, ids: () => list.list.pages.flat().map(row => row.InOutMainID) }
}

// Some tests below switch to fake timers, and a later test that waits in real time would hang if
// they stayed in force.
afterEach(() => void vi.useRealTimers())

describe('a list of bills', () => {
  beforeEach(() => void loggedInPhone())

  it('asks with every key in order, and pages to the end and no further', async () => {
    const { server, list, ids } = await start()
    const [first] = server.bodies('/X/getList')
    // The entries are compared as a list because toEqual on two objects ignores the order of their
    // keys, and the order is part of what is tested here. The blanks for billDateEnd and CompanyID
    // are the start values of their filters, sent because nothing has been applied yet.
    expect(Object.entries(first!)).toEqual([
      ['userName', 'U01'],
      ['ReceiveStatusCode', '01'],
      ['dbName', 'db'],
      ['page', 1],
      ['billDateStart', ''],
      ['billDateEnd', ' '],
      ['InOutCode', ''],
      ['CompanyID', ' '],
      ['uuid', 'D1'],
      ['unitType', 'HX'],
    ])
    // '03 ' has lost its blank, 7 has become a text, and '09', which came without a count, is left
    // out.
    expect(list.state.counts).toEqual({ '03': '7' })
    // There are three pages and the first is already there, so of five pulls two bring a page and
    // three must ask for nothing. An id reads as tab, filter, page and row: '01', an empty
    // InOutCode, page 2 and row 1 make '0121'.
    for (let pull = 0; pull < 5; pull++) await list.next()
    expect(ids()).toEqual(['0111', '0112', '0121', '0122', '0131', '0132'])
    expect(server.bodies('/X/getList').map(body => body.page)).toEqual([1, 2, 3])
    expect(list.list.nomore).toBe(true)
    await list.refresh()
    expect(ids()).toEqual(['0111', '0112'])
  })

  it('drops the answer of a tab or a filter that was left meanwhile', async () => {
    const slow = later()
    // Only the first tab without a filter is held back; the second tab is answered at once, so its
    // rows are there before the older answer arrives.
    const { list, ids } = await start((body: Record<string, unknown>) =>
      body.ReceiveStatusCode === '01' && !body.InOutCode ? slow.promise : threePages(body),
    )
    list.turnTo('03')
    await settle()
    // If this late answer were taken, the ids would begin with 'old' and the total would be 'old'.
    // The expected '0311' and '03' can only come from the tab that is open.
    slow.answer(threePages({ ReceiveStatusCode: 'old', InOutCode: '', page: 1 }))
    await settle()
    expect([ids(), list.totals.value]).toEqual([['0311', '0312'], { 合计: '03' }])
    list.turnTo('01')
    // This is looked at in the same breath as the turn, before an answer can arrive: the old rows
    // and their totals must go at once, not when the new ones come.
    expect([ids(), list.totals.value], 'nothing is summed up of rows that have gone').toEqual([[], {}])
  })

  it('sends a filter from the apply on, empty dates too, and keeps it over a reset', async () => {
    const { server, list } = await start()
    // Typing changes the layer alone, so the log still holds the one request from the opening. The
    // blanks around A7 are there to be trimmed by the apply.
    list.filters.layer.InOutCode = ' A7 '
    expect(server.bodies('/X/getList')).toHaveLength(1)
    list.filters.apply()
    // The reset empties the entry fields but not the values in force, so the turn to the other tab
    // still sends A7.
    list.filters.reset()
    await settle()
    list.turnTo('03')
    await settle()
    // After an apply the end date and the company go out as empty texts, no longer as the one
    // blank they started with.
    const expected = { billDateStart: '', billDateEnd: '', InOutCode: 'A7', CompanyID: '', page: 1 }
    expect(server.bodies('/X/getList').slice(1)).toMatchObject([
      expected,
      { ...expected, ReceiveStatusCode: '03' },
    ])
  })

  // A broken connection is told in a general sentence, a refusal in the server's own words. The
  // function makes the rejected promise only when it is called, so none lies about unhandled
  // before the request is made.
  it.each([
    ['does not come', () => Promise.reject(new Error('offline')), '网络不给力，请稍后再试'],
    ['is refused', () => ({ code: 500, message: '数据库忙' }), '数据库忙'],
  ])('keeps its rows when a page %s, and gets it at the next try', async (_, fail, reason) => {
    let fails = false
    const { list, ids, server } = await start((body: Record<string, unknown>) =>
      fails ? fail() : threePages(body),
    )
    fails = true
    await list.next()
    // nomore has to stay false here, or the next pull would take the list for finished and never
    // ask for the page that failed.
    expect([list.list.failed, list.list.nomore, ids().length]).toEqual([reason, false, 2])
    expect(server.bodies('/X/getStatusDetail')).toHaveLength(1)
    fails = false
    await list.next()
    expect(ids()).toHaveLength(4)
    expect(server.bodies('/X/getStatusDetail'), 'which may have been missing, too').toHaveLength(2)
  })

  it('starts anew after something was done to a bill, not after a correction or a mere look', async () => {
    const { list, window, server } = await start()
    list.turnTo('03')
    await settle()
    // The id goes in as the number 5 and reaches the page above as the text '5'.
    list.openRow({ InOutMainID: 5 })
    const above = windows.at(-1)!
    expect([above.path, above.info]).toEqual(['a/XDetails', { InOutMainID: '5' }])
    await comeBack()
    const asked = () => server.bodies('/X/getList').map(({ ReceiveStatusCode }) => ReceiveStatusCode)
    expect([window.round, asked()]).toEqual([0, ['01', '03']])
    // The list is in front again, so the bill is looked up by one more request for the same tab,
    // and the round stays 0.
    above.tell(true)
    await settle()
    expect([window.round, asked()], 'the bill is looked up again').toEqual([0, ['01', '03', '03']])
    above.tell()
    await settle()
    expect([window.round, list.state.tab], 'its user has come back by then').toEqual([0, '03'])
    // With another bill open, a word from the earlier page no longer moves the round. Only the
    // page opened last does, which is why the two calls of tell() end differently.
    list.openRow({ InOutMainID: 6 })
    above.tell()
    expect(window.round, 'and opened the next').toBe(0)
    windows.at(-1)!.tell()
    expect(window.round).toBe(1)
  })

  it('tells the page of a bill how far that is, until something is done there', async () => {
    const { list } = await start()
    list.turnTo('03')
    list.openRow({ InOutMainID: 5 })
    const above = windows.at(-1)!
    // The status is copied before tell(), because the page's own field is emptied by it.
    const { status } = above
    above.tell()
    expect([status, above.status]).toEqual(['已提交', ''])
  })

  it('keeps a filter that is being filled in while something is done to its rows', async () => {
    const { list, window, server } = await start()
    const accept = { label: '接收', path: '/X/Accept', done: '接收成功!' }
    list.openRow({ InOutMainID: 5 })
    const above = windows.at(-1)!
    await comeBack()
    const slow = later()
    server.handlers['/X/Accept'] = () => slow.promise
    // The action isn't awaited yet, since its answer is held back until further down and waiting
    // here would never end.
    const accepting = list.act(accept, list.list.pages[0]![0]!)
    await settle()
    // The bill's page and the action on the row both report while the filter layer is open and
    // another page has been asked for an answer. A new round would take away what is being typed,
    // so the round must stay 0 and the layer open.
    list.filters.show(true)
    list.filters.layer.InOutCode = 'A7'
    void window.answerOf('Companies')
    above.tell()
    slow.answer({ code: 200 })
    await accepting
    await settle()
    expect([window.round, list.filters.open.value, windows.length]).toEqual([0, true, 3])
  })

  it.each([
    ['on the tab that shows it now', (list: ReturnType<typeof billList>) => list.turnTo('03')],
    ['after a pull', (list: ReturnType<typeof billList>) => void list.refresh()],
  ])('shows what has become of a bill while the list was on its way: %s', async (_, asks) => {
    // Both answers hold the same bill, once without and once with a remark, so the remark tells
    // which of them the list has shown in the end.
    const [was, is] = [{ InOutMainID: 5 }, { InOutMainID: 5, Remark: '已收' }].map(row => ({
      code: 200,
      pageCount: 1,
      rows: [row],
    }))
    const { list, server } = await start(was)
    list.openRow(was!.rows[0]!)
    const above = windows.at(-1)!
    await comeBack()
    const slow = later()
    // The handler is changed twice: the request already under way gets the old bill, and what is
    // asked after tell() gets the new one. The old answer is let through last, when it could do
    // the most harm.
    server.handlers['/X/getList'] = () => slow.promise
    asks(list)
    await settle()
    server.handlers['/X/getList'] = is
    above.tell()
    await settle()
    slow.answer(was)
    await settle()
    expect(list.list.pages).toEqual([is!.rows])
  })

  it('counts anew when a bill far down was corrected, and asks for its page alone', async () => {
    const { list, server, ids } = await start()
    await list.next()
    const [first, second] = list.list.pages
    list.openRow(second![0]!)
    const { round } = list.list
    server.calls.splice(0)
    // Each row now comes with a remark, so a page that was fetched again can be told from one that
    // was left alone: the second page has remarks, the first has none.
    server.handlers['/X/getList'] = (body: Record<string, unknown>) => {
      const answer = threePages(body)
      return { ...answer, rows: answer.rows.map(row => ({ ...row, Remark: '加急' })) }
    }
    windows.at(-1)!.tell(true)
    expect(ids(), 'nothing is taken away meanwhile').toHaveLength(4)
    await settle()
    // The request for the counts has no page, hence the undefined. The corrected bill stood on
    // page 2, and that page alone is asked for.
    expect(server.calls.map(({ path, body }) => [path, body.page])).toEqual([
      ['/X/getStatusDetail', undefined],
      ['/X/getList', 2],
    ])
    expect([ids().length, list.list.round, list.list.pages[0]]).toEqual([4, round, first])
    expect(list.list.pages[1]).toEqual(second!.map(row => ({ ...row, Remark: '加急' })))
    await list.next()
    expect([server.calls.at(-1)!.body.page, ids().length]).toEqual([3, 6])
  })

  it('says what narrows it, and shows everything again with one tap', async () => {
    const { list, server } = await start()
    Object.assign(list.filters.layer, { InOutCode: 'WS', billDateStart: '2026-01-01' })
    list.filters.apply()
    // The two dates share one label and are joined by 至, so a start without an end leaves the 至 at
    // the end. The company was left empty and isn't named.
    expect(list.filters.narrowing.value).toEqual(['日期 2026-01-01至', '单据号 WS'])
    list.filters.clear()
    await settle()
    expect(list.filters.narrowing.value).toEqual([])
    expect(server.bodies('/X/getList').at(-1)).toMatchObject({ InOutCode: '', billDateStart: '' })
  })

  // A refusal without a message gets a stock sentence. With code 200, missing rows count as a
  // failure unless the total is 0 or rows is plainly null; a total of 3 without rows can't be
  // believed.
  it.each([
    [{}, '服务器没有接受，也没有说明原因'],
    [{ code: 500, rows: [] }, '服务器没有接受，也没有说明原因'],
    [{ code: 200 }, '服务器没有给出列表'],
    [{ code: 200, total: 3 }, '服务器没有给出列表'],
    [{ code: 200, total: 0 }, ''],
    [{ code: 200, rows: null }, ''],
  ])('takes %j for an empty list only where the server says so', async (answer, failed) => {
    const { list } = await start(answer)
    expect([list.list.failed, list.list.nomore]).toEqual([failed, !failed])
  })
})

describe('a list that changes while it is read', () => {
  beforeEach(() => void loggedInPhone())

  /** Sixteen bills with letters for ids, two on a page; five pages have been read, and two bills ticked. */
  async function read(bills = 'ABCDEFGHIJKLMNOP') {
    // Tests change this object while the list is open, and the handler reads it at each request.
    // fails is the number of the page that breaks; 0 breaks none, since pages count from 1.
    const now = { bills, fails: 0 }
    const server = serve({
      '/X/getList': ({ page }: { page: number }) => {
        if (page === now.fails) throw new Error('cut')
        // Page 2 takes the letters from index 2 up to 4, which gives C and D.
        const rows = [...now.bills.slice(page * 2 - 2, page * 2)].map(InOutMainID => ({ InOutMainID }))
        return { code: 200, total: now.bills.length, pageCount: Math.ceil(now.bills.length / 2), rows }
      },
    })
    const { list, window } = await openList({ definition: { ...definition, rowsActions: {} } })
    // Five pages of two make the bills A to J. The loop counts on each pull bringing a page, so
    // the bills passed in must fill at least five pages.
    while (list.list.pages.length < 5) await list.next()
    const { marks } = list.ticks!
    const rows = () => list.list.pages.flat()
    const lettersOf = (rows: Row[]) => rows.map(({ InOutMainID }) => InOutMainID).join('')
    for (const row of rows()) if ('BH'.includes(String(row.InOutMainID))) marks.mark(row)
    return {
      ...{ now, list, window, rows, server },
      /** The bills that are shown and those that are ticked. */
      shown: () => [rows(), marks.chosen.value].map(lettersOf),
      /** The pages that have been asked for since the last look. */
      asked: () => server.calls.splice(0).flatMap(({ body }) => (body.page as number) ?? []),
    }
  }

  // With X in front, page 6 holds J and K, and J is already shown, so only K is added. With B
  // gone, page 6 holds L and M and K would be skipped, so the pages are read again from the first
  // and B's tick goes with it. In the last case the total stays 16, so the number of bills alone
  // doesn't show that they have moved.
  it.each([
    ['has come', 'XABCDEFGHIJKLMNOP', ['ABCDEFGHIJK', 'BH'], [6]],
    ['has gone', 'ACDEFGHIJKLMNOP', ['ACDEFGHIJKLM', 'H'], [6, 1, 2, 3, 4, 5, 6]],
    ['has come for one that has gone', 'XABCDEFGHIJKLMNO', ['ABCDEFGHIJK', 'BH'], [6]],
  ])('has each bill once and misses none where one %s', async (_, bills, shown, pages) => {
    // Inside these tests, it is the opened list with its helpers and hides the function of the
    // same name.
    const it = await read()
    it.asked()
    const { round } = it.list.list
    it.now.bills = bills
    await it.list.next()
    expect([it.shown(), it.asked(), it.list.list.round]).toEqual([shown, pages, round])
  })

  it.each([
    ['before the next page is asked for', false],
    ['while the next page is on its way', true],
  ])('shows the last bill that has moved up %s', async (_, isLate) => {
    const it = await read('ABCDEFGHIJK')
    const slow = later()
    const answer = it.server.handlers['/X/getList'] as (body: object) => object
    // Only page 6 waits. Once A has gone, ten bills fill five pages, so K has moved from page 6 to
    // page 5 and page 6 comes back empty.
    it.server.handlers['/X/getList'] = async (body: { page: number }) => {
      if (body.page === 6) await slow.promise
      return answer(body)
    }
    it.list.openRow(it.rows()[4]!)
    it.now.bills = 'BCDEFGHIJK'
    const reading = isLate && it.list.next()
    windows.at(-1)!.tell(true)
    await settle()
    await settle()
    slow.answer(undefined)
    // In the late case the pull is already under way and is awaited; otherwise it starts only now.
    await (reading || it.list.next())
    expect([it.shown()[0], it.list.list.nomore]).toEqual(['BCDEFGHIJK', true])
  })

  it('stays whole when a page does not come, and then asks for what is left', async () => {
    const it = await read()
    it.asked()
    Object.assign(it.now, { bills: 'ACDEFGHIJKLMNOP', fails: 5 })
    await it.list.next()
    // The rows A to J stay as they were, with L and M from page 6 behind them. K is still missing,
    // and the failure shown tells the user that the list isn't complete.
    expect([it.shown(), it.list.list.failed]).toEqual([['ABCDEFGHIJLM', 'BH'], '网络不给力，请稍后再试'])
    it.now.fails = 0
    it.asked()
    // Pages 1 to 4 came well the last time and aren't asked for again; the pull takes up at the
    // page that broke.
    await it.list.next()
    expect([it.shown(), it.asked()]).toEqual([
      ['ACDEFGHIJKLM', 'H'],
      [5, 6],
    ])
  })

  it('shows a corrected bill where it now stands, if need be when the user has come back', async () => {
    const it = await read()
    const correct = async () => {
      it.list.openRow(it.rows()[5]!)
      it.asked()
      windows.at(-1)!.tell(true)
      await settle()
      await settle()
      return it.asked()
    }
    it.now.bills = 'FABCDEGHIJKLMNOP'
    // F stood on page 3 and is now the first bill. Its old page is asked for first, then the pages
    // on either side, and as it is on none of them, the five pages are read from the start.
    expect([await correct(), it.shown()[0]]).toEqual([[3, 2, 4, 1, 2, 3, 4, 5], 'FABCDEGHIJ'])
    await comeBack()
    it.now.fails = 3
    // While the bill's page is still above the list, the failure is kept quiet and the rows stay.
    // Coming back starts another try, and only when that fails too is the user told.
    expect([await correct(), toasts(), it.shown()[0]]).toEqual([[3, 1, 2, 3, 4], [], 'FABCDEGHIJ'])
    await comeBack()
    expect([it.asked(), toasts()]).toEqual([[1, 2, 3, 4], ['网络不给力，请稍后再试']])
    it.now.fails = 0
    await it.list.next()
    expect([it.asked(), it.list.list.failed]).toEqual([[1, 2, 3, 4, 5], ''])
  })
})

it.each([
  ['have no id', undefined],
  ['are lines of one document', true],
] as const)(
  'sums up all rows that %s, and the one that has moved from page to page once',
  async (_, ofLine) => {
    loggedInPhone()
    // Rows 2 and 3 differ in their number alone: it is one row that slid from the first page to
    // the second. Counted once, the sum is 5 + 8 + 8 = 21, not 29. P3 has the same amount but
    // another person, so it must count.
    const rows = [
      [1, 'P1', 5],
      [2, 'P2', 8],
      [3, 'P2', 8],
      [4, 'P3', 8],
    ].map(([RowNumberID, PersonCode, Money]) => ({ XID: '7', RowNumberID, PersonCode, Money }))
    serve({
      '/X/getList': ({ page }: Row) => ({
        ...{ code: 200, total: 4, pageCount: 2 },
        rows: page === 1 ? rows.slice(0, 2) : rows.slice(2),
      }),
    })
    const { list } = await openList({
      definition: {
        ...{ title: '', path: '/X/getList', filters: [], id: ofLine && 'XID' },
        ...{ row: { ofLine, title: 'PersonCode', pairs: {} }, sums: { 金额: 'Money' } },
      },
    })
    await list.next()
    expect(list.sums.value).toEqual([{ label: '金额', value: '21.00' }])
  },
)

it('does something to a row at once, and shows what has come of it', async () => {
  loggedInPhone()
  const release = { label: '下达', path: '/X/Release', confirm: '下达{Code}？', done: '下达成功!' }
  const rows = ['0.1', '0.2'].map(Quantity => ({
    InOutMainID: 'I' + Quantity,
    Code: 'P' + Quantity,
    Quantity,
  }))
  const { server, window } = await start({ code: 200, rows, pageCount: 1 })
  const { list } = await openList({ definition: { ...definition, sums: { 数量: 'Quantity' } } }, window)
  // Plain addition of 0.1 and 0.2 in floating point would show 0.30000000000000004.
  expect(list.sums.value).toEqual([{ label: '数量', value: '0.3' }])
  const answers = [{ code: 500, message: '缺料' }, { code: 200 }]
  server.handlers['/X/Release'] = () => answers.shift()
  const { round } = window
  const rounds = []
  // Button 1 declines and sends nothing, the first 0 meets the refusal, the second succeeds. That
  // makes two requests, and only the last round goes up.
  for (const button of [1, 0, 0]) {
    const acting = list.act(release, rows[0]!)
    // A second action while the first still asks for confirmation is dropped, so there is one
    // dialog, and it names the first row.
    void list.act(release, rows[1]!)
    expect(tips.dialogs.map(({ text }) => text)).toEqual(['下达P0.1？'])
    tips.dialogs[0]!.close(button)
    await acting
    rounds.push(window.round - round)
  }
  expect(server.bodies('/X/Release').map(({ InOutMainID }) => InOutMainID)).toEqual(['I0.1', 'I0.1'])
  expect(rounds).toEqual([0, 0, 1])
  expect(toasts()).toEqual(['缺料', '下达成功!'])
})

it('does nothing twice to a row, and nothing to the one that has moved up into its place', async () => {
  loggedInPhone()
  const accept = { label: '接收', path: '/X/Accept', done: '接收成功!' }
  const row = { InOutMainID: 'I7' }
  const { server, window } = await start({ code: 200, rows: [row], pageCount: 1 })
  const slow = later()
  server.handlers['/X/Accept'] = () => slow.promise
  async function open(kind?: string) {
    return (await openList({ definition: { ...definition, kind, rowActions: [accept] } }, window)).list
  }
  const accepting = (await open()).act(accept, row)
  // The same list is opened again in the same window while the action is under way. What is known
  // of the row has to outlive the first list, or the second would send the action once more.
  const openedAgain = await open()
  const { length } = windows
  openedAgain.openRow(row)
  expect(windows, 'what it leads to would be out of date').toHaveLength(length)
  const again = openedAgain.act(accept, row)
  const ofAnotherKind = await open('Other')
  ofAnotherKind.openRow(row)
  expect(windows, 'which may have the same id').toHaveLength(length + 1)
  await comeBack()
  slow.answer({ code: 200 })
  await Promise.all([accepting, again])
  expect(window.round).toBeGreaterThan(0)
  // Even a list opened after the success, whose server still returns the row, sends nothing for
  // it.
  await (await open()).act(accept, row)
  expect(server.bodies('/X/Accept')).toHaveLength(1)
  expect(toasts()).toEqual(['接收成功!'])
})

it('does nothing to the row that has moved up into the place of one that was decided on above the list', async () => {
  loggedInPhone()
  const accept = { label: '接收', path: '/X/Accept', done: '接收成功!' }
  let rows = [{ InOutMainID: 'I7' }, { InOutMainID: 'I8' }]
  const { server, window } = await start(() => ({ code: 200, rows, pageCount: 1 }))
  const { list } = await openList({ definition: { ...definition, rowActions: [accept] } }, window)
  list.openRow(rows[0]!)
  const above = windows.at(-1)!
  await comeBack()
  rows = rows.slice(1)
  above.tell()
  await settle()
  expect([window.round, list.list.pages.flat()]).toEqual([0, rows])
  // I8 has just taken the place of I7, so a tap meant for I7 would hit it.
  await list.act(accept, rows[0]!)
  expect(server.bodies('/X/Accept')).toEqual([])
})

it('does nothing to a row that has just moved up, however long the list takes to come', async () => {
  loggedInPhone()
  vi.useFakeTimers()
  const accept = { label: '接收', path: '/X/Accept', done: '接收成功!' }
  let rows = [{ InOutMainID: 'I7' }, { InOutMainID: 'I8' }]
  const server = serve({
    '/X/getList': () =>
      new Promise(answer => setTimeout(() => answer({ code: 200, rows, pageCount: 1 }), 1500)),
  })
  const list = billList({ ...definition, counts: undefined, rowActions: [accept] }, openPage('a/X'))
  list.start()
  await vi.advanceTimersByTimeAsync(3000)
  rows = rows.slice(1)
  void list.renew()
  // The shorter list arrives exactly now, 1500 ms after it was asked for, so the tap below falls
  // into the moment when the rows move.
  await vi.advanceTimersByTimeAsync(1500)
  expect(list.list.pages.flat()).toEqual(rows)
  void list.act(accept, rows[0]!)
  await vi.advanceTimersByTimeAsync(3000)
  expect(server.bodies('/X/Accept')).toEqual([])
  void list.act(accept, rows[0]!)
  await vi.advanceTimersByTimeAsync(3000)
  expect(server.bodies('/X/Accept')).toHaveLength(1)
})

it('takes taps again a second after a row has left, and at once where the list has begun anew below a page', async () => {
  loggedInPhone()
  vi.useFakeTimers()
  let rows = ['I7', 'I8', 'I9'].map(InOutMainID => ({ InOutMainID }))
  const getList = () =>
    new Promise(answer => setTimeout(() => answer({ code: 200, rows, pageCount: 1 }), 700))
  serve({ '/X/getList': getList })
  const window = openPage('a/X')
  async function open() {
    const accept = { label: '接收', path: '/X/Accept', done: '接收成功!' }
    const list = billList({ ...definition, counts: undefined, rowActions: [accept] }, window)
    list.start()
    await vi.advanceTimersByTimeAsync(700)
    return list
  }
  const list = await open()
  const isBusy = async (after: number) => {
    await vi.advanceTimersByTimeAsync(after)
    return list.busy.value
  }
  list.openRow(rows[0]!)
  const above = windows.at(-1)!
  above.back()
  rows = rows.slice(1)
  // The new rows come after 700 ms. At 600 ms nothing has moved, at 800 ms taps are held off, and
  // at 1800 ms, more than a second after the move, they count again.
  above.tell()
  // Then the whole list comes again, and moves nothing.
  expect([await isBusy(600), await isBusy(200), await isBusy(1000)]).toEqual([false, true, false])

  list.openRow(rows[0]!)
  windows.at(-1)!.tell()
  expect([window.round, (await open()).busy.value]).toEqual([1, false])
})

it('does nothing to a row that is no longer what its user has seen', async () => {
  loggedInPhone()
  const accept = { label: '接收', path: '/X/Accept', done: '接收成功!' }
  const row = { InOutMainID: 'I7', RowNumberID: 2, Quantity: 5 }
  // Each answer carries a copy, so changing the row here alters what the server will say next and
  // not what the list already shows.
  const { server, window } = await start(() => ({ code: 200, rows: [{ ...row }], pageCount: 1 }))
  const card = { title: '{RowNumberID} 单号-{InOutCode}', pairs: { 数量: 'Quantity' } }
  const { list } = await openList({ definition: { ...definition, row: card, rowActions: [accept] } }, window)
  const act = () => list.act(accept, list.list.pages[0]![0]!)
  row.Quantity = 6
  void act()
  await settle()
  expect(await answerDialog(0)).toContain('单据已有变化')
  expect(server.bodies('/X/Accept')).toEqual([])
  // The number of a row changes when another one leaves, so a difference there alone must not stop
  // the action, though the title shows it.
  row.RowNumberID = 1
  await act()
  expect(server.bodies('/X/Accept'), 'it is the same after another has gone').toHaveLength(1)
})

it('does something to a row on another connection when one has gone silent since it was shown', async () => {
  loggedInPhone()
  const { server, window } = await start()
  const accept = { label: '接收', path: '/X/Accept', done: '接收成功!' }
  const { list } = await openList({ definition: { ...definition, rowActions: [accept] } }, window)
  await silenceNext()
  vi.useFakeTimers()
  void list.act(accept, list.list.pages[0]![0]!)
  await vi.advanceTimersByTimeAsync(7000)
  expect(server.bodies('/X/Accept')).toHaveLength(1)
})

it('unfolds what a row holds, and folds it when the rows are drawn anew', async () => {
  loggedInPhone()
  const { list, server } = await start()
  const goods = (...texts: string[]) => ({
    code: 200,
    data: { ReturnTable: texts.map(ReferSubMaterialInfo => ({ ReferSubMaterialInfo })) },
  })
  const answers = [
    goods('轴承 <b>', '齿轮'),
    { code: 901, message: '没有货品' },
    { code: 500, message: '已删除' },
  ]
  server.handlers['/X/Goods'] = () => answers.shift()
  const subs = subLists(goodsOf('/X/Goods'), () => list.list.round)
  // The first id is also the name of something that plain objects inherit, so a lookup in one
  // would find it before anything was opened.
  for (const id of ['constructor', '2', '3']) await subs.toggle(id)
  expect([...subs.open]).toEqual([
    ['constructor', ['轴承 <b>', '齿轮']],
    ['3', '已删除'],
  ])
  expect(toasts()).toEqual(['没有货品'])
  await subs.toggle('3')
  await list.next()
  // Reading a further page leaves the round alone and the goods stay unfolded; the refresh below
  // starts a new round and folds them.
  expect([...subs.open.keys()]).toEqual(['constructor'])
  await list.refresh()
  await settle()
  expect(subs.open.size).toBe(0)
})

it('looks up what is known of a line, each time anew, and for that line alone', async () => {
  loggedInPhone()
  const slow = later()
  // The answers are functions, so that the promise that fails is made only when its turn comes.
  const answers = [
    () => ({ data: { Stock: [{ Name: '原料库', Now: '12.50' }] } }),
    () => ({ code: 200, data: { Stock: '' } }),
    () => slow.promise,
    () => ({ code: 500, message: '无权查看' }),
    () => Promise.reject(new Error('cut')),
  ]
  const server = serve({ '/X/Stock': () => answers.shift()!() })
  const lookUp: LineLookUp = {
    ...{ label: '库存', path: '/X/Stock', by: ['MatInCode', 'CompanyID'] },
    ...{ table: 'Stock', text: '{Name} {Now}', none: '暂无库存' },
  }
  const [one, other] = [1, 2].map(() => unfolding(lookUp))
  async function tap({ toggle, lines } = one!) {
    void toggle({ MatInCode: 'M1', CompanyID: 4, Quantity: 3 })
    await settle()
    return lines() ?? 'folded'
  }
  expect([await tap(), await tap(other)]).toEqual([['原料库 12.50'], '暂无库存'])
  // Only the keys named in by are sent along with the usual ones: Quantity stays out, and the
  // number 4 goes as a text.
  expect(server.bodies('/X/Stock')[0]).toEqual({
    ...{ dbName: 'db', userName: 'U01', MatInCode: 'M1', CompanyID: '4', uuid: 'D1', unitType: 'HX' },
  })
  // The line was open, so the first tap folds it, the second asks and waits, and the third folds
  // it during the wait. The answer that comes afterwards must not open it again.
  expect([await tap(), await tap(), await tap()]).toEqual(['folded', '加载中...', 'folded'])
  slow.answer({ data: { Stock: [{ Name: '太晚' }] } })
  await settle()
  expect(one!.lines()).toBeUndefined()
  expect([await tap(), await tap(), await tap()]).toEqual(['无权查看', 'folded', 'folded'])
  expect(toasts()).toEqual(['网络不给力，请稍后再试'])
  expect(other!.lines()).toBe('暂无库存')
})

it('has a row looked over anew at each tap', async () => {
  loggedInPhone()
  const { server } = await start()
  const answers = [{ code: 200 }, { code: 901, message: '稍后再查' }, { code: 500, message: '缺轴承' }]
  server.handlers['/X/Check'] = () => answers.shift()
  const subs = subLists({ label: '齐套', path: '/X/Check', key: 'PlanID', allWell: '齐全' })
  const told = []
  // The state is noted twice for each tap, before and after the answer. The second answer brings
  // no result, so the earlier one stands again; the third names what is missing.
  for (let tap = 0; tap < 3; tap++) {
    const looking = subs.toggle('7')
    told.push(subs.open.get('7'))
    await looking
    told.push(subs.open.get('7'))
  }
  expect(told).toEqual(['加载中...', '齐全', '加载中...', '齐全', '加载中...', '缺轴承'])
  expect(server.bodies('/X/Check')[0]).toMatchObject({ PlanID: '7' })
  toasts()

  const slow = later()
  answers.push(slow.promise as never, { code: 200 })
  const earlier = subs.toggle('7')
  await subs.toggle('7')
  slow.answer({ code: 500, message: '旧' })
  await earlier
  expect(subs.open.get('7'), 'the latest look counts').toBe('齐全')
})

describe('a page of documents to cite', () => {
  const refer = async (changes = {}) => {
    const server = serve({
      '/X/Refer': { code: 200, pageCount: 1, rows: [1, 2, 3].map(id => ({ id, money: id * 10 })) },
    })
    const definition = {
      ...{ title: '', path: '/X/Refer', filters: [typed('Code', '单据号')], id: 'id' },
      ...{ row: { title: 'id', pairs: {} }, makes: { page: 'XCite', code: '1' }, ...changes },
    }
    const { refer: page, window } = await openRefer({ definition })
    return { server, window, page }
  }
  beforeEach(() => void loggedInPhone())

  it('hands over one id as a text, or all that are ticked in the order of the list', async () => {
    const one = await refer()
    one.page.getCheckBoxValues()
    expect(windows.at(-1)).toBe(one.window)
    // Without many, the second tick takes the place of the first, so only id 2 is handed over.
    for (const row of one.page.list.pages[0]!.slice(0, 2)) one.page.marks.mark(row)
    one.page.getCheckBoxValues()
    expect(windows.at(-1)!.info).toEqual({ id: '2', code: '1' })

    const listed = await refer({ inArray: true })
    listed.page.marks.mark(listed.page.list.pages[0]![1]!)
    listed.page.getCheckBoxValues()
    expect(windows.at(-1)!.info).toEqual({ id: ['2'], code: '1' })

    const many = await refer({ many: true, gives: '{id},{money}', makes: { page: 'XCite', code: 2 } })
    const [first, , third] = many.page.list.pages[0]!
    // The ticks are set in the order third, first, but the ids go out as the list has them, each
    // filled into the pattern of gives.
    for (const row of [third!, first!]) many.page.marks.mark(row)
    many.page.getCheckBoxValues()
    expect(windows.at(-1)!.info).toEqual({ id: ['1,10', '3,30'], code: 2 })
    const above = windows.at(-1)!
    // One that doesn't fit has the bill refused.
    above.tell(true)
    await comeBack()
    const kept = () => [many.window.round, many.page.marks.chosen.value.length]
    expect(kept()).toEqual([0, 2])
    above.tell()
    await settle()
    expect(kept(), 'a late save takes no ticks that were set since').toEqual([0, 2])
    // Here the bill's page is still above the list when it reports, so the round goes up, unlike
    // after the return above.
    many.page.getCheckBoxValues()
    windows.at(-1)!.tell()
    expect(many.window.round).toBe(1)
  })

  it('offers no document of which a bill has been made, though it was left meanwhile and opened again', async () => {
    const { page } = await refer()
    page.marks.mark(page.list.pages[0]![0]!)
    page.getCheckBoxValues()
    const bill = windows.at(-1)!
    const again = await refer()
    // The second list was loaded while the document was still there, so it can only become empty
    // by asking again once the bill reports.
    again.server.handlers['/X/Refer'] = { code: 200, total: 0, rows: [] }
    bill.tell()
    await settle()
    expect(again.page.list.pages.flat()).toEqual([])
  })

  it('keeps its ticks until its rows are drawn anew', async () => {
    const { server, page } = await refer()
    const [, second] = page.list.pages[0]!
    page.marks.mark(second!)
    const answer = server.handlers['/X/Refer']
    server.handlers['/X/Refer'] = () => {
      throw new Error('offline')
    }
    await page.refresh()
    expect(page.marks.chosen.value).toEqual([second])
    server.handlers['/X/Refer'] = answer
    await page.next()
    // The three requests are the opening, the refresh that broke and this pull. The ticks outlast
    // both of the latter and go only with the refresh that succeeds.
    expect([server.bodies('/X/Refer').length, page.marks.chosen.value]).toEqual([3, [second]])
    await page.refresh()
    expect(page.marks.chosen.value).toEqual([])
  })
  it('goes on under the same filters where one document after the other is cited', async () => {
    const { server, page, window } = await refer({ keepsFilters: true })
    page.filters.layer.Code = 'R5'
    page.filters.apply()
    await settle()
    page.marks.mark(page.list.pages[0]![0]!)
    page.getCheckBoxValues()
    windows.at(-1)!.tell()
    await comeBack()
    // The third request follows from the bill that was made: it carries R5 again, and the list
    // drops its tick without starting a new round.
    expect(server.bodies('/X/Refer').map(({ Code }) => Code)).toEqual(['', 'R5', 'R5'])
    expect([window.round, page.marks.chosen.value]).toEqual([0, []])
  })
})
