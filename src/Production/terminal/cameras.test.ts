import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { dismissDialog, tips } from '../../lib/tips'
import { windows } from '../../lib/windows'
import { later, loggedInPhone, logIn, openPage, serve, settle, told } from '../../testing'
import { saoma, toReports } from './cameras'

beforeEach(() => void loggedInPhone())

/** Opens the page that sends code after code. */
function open() {
  // Reading from the window also collects and sends the codes left from before, so opening the
  // page is enough to resume them.
  openPage('Production/SCScanYielding').openNew('saoma')
  const window = windows.at(-1)!
  return { window, ...saoma.definition!.reads(window) }
}

const SCAN = '/SCScanYielding/ScanBar'
/** A server that has so many reports. */
const serveReports = (count = () => 0, handlers = {}) =>
  serve({
    '/SCScanYielding/Initialize': () => ({ code: 200, data: { MainTable: Array(count()).fill({}) } }),
    ...handlers,
  })
const sent = ({ bodies }: ReturnType<typeof serve>) => bodies(SCAN).map(({ BasicBarcode }) => BasicBarcode)

it('sends code after code, also when the page has been left', async () => {
  const slow = later()
  const server = serveReports(undefined, {
    // `A` and `C` share one promise: `C` must not be sent while `A` is unanswered, and goes
    // through at once when it is.
    [SCAN]: ({ BasicBarcode }: { BasicBarcode: string }) =>
      BasicBarcode === 'B' ? { code: 500, message: '不是任务' } : slow.promise,
  })
  const { window, take } = open()
  await take('B')
  expect(told()).toEqual(['不是任务'])
  for (const code of ['A', 'C']) void take(code)
  await settle()
  expect(sent(server)).toEqual(['B', 'A'])
  window.back()
  slow.answer({ code: '200' })
  await settle()
  expect([sent(server).at(-1), told()]).toEqual(['C', ['扫码成功', '扫码成功']])
})

describe('codes without an answer', () => {
  beforeEach(() => void vi.useFakeTimers())
  afterEach(() => void vi.useRealTimers())
  // A rejected request leaves open whether the code went in, unlike a refusal, which settles it.
  const cut = () => Promise.reject(new Error('cut'))
  const wait = (time = 3000) => vi.advanceTimersByTimeAsync(time)

  it('wait, and are asked about one at a time until there is one', async () => {
    const server = serveReports(undefined, { [SCAN]: cut })
    const { take, queue } = open()
    // Whoever does not wait for it may read a code once more.
    for (const code of ['A', 'B', 'C', 'B']) void take(code)
    await wait(9000)
    // The count of reports stays 0, so no code can pass for done and all three stay queued; the
    // second `B` was dropped because `B` was still waiting.
    expect([sent(server).length, queue!.codes.length, queue!.stuck]).toEqual([4, 3, '网络不给力，请稍后再试'])
    server.handlers[SCAN] = { code: 200 }
    await wait()
    expect([queue!.codes, told()]).toEqual([[], ['扫码成功', '扫码成功', '扫码成功']])
  })

  it('are sent again where the server refuses to list no reports', async () => {
    const none = { code: 500, message: '没有扫码数据' }
    // The refused list counts as 0 reports, before the first sending and after it. As 0 is not
    // more than the noted 0, `A` is sent again.
    const server = serve({ '/SCScanYielding/Initialize': none, [SCAN]: cut })
    void open().take('A')
    await wait(0)
    server.handlers[SCAN] = { code: 200 }
    await wait()
    expect([sent(server), told()]).toEqual([['A', 'A'], ['扫码成功']])
  })

  it('are sent once where each counts: one more on the server tells that a code went in', async () => {
    const got: string[] = []
    const server = serveReports(() => got.length)
    const { take } = open()
    const codes = ['A', 'B', 'C', 'D', 'E', 'F', 'G']
    for (const [place, code] of codes.entries()) {
      // Places 0, 3 and 6 go in and are answered, 1 and 4 are lost, 2 and 5 go in without an
      // answer. A handler serves whichever code is sent while it is set, retries included.
      const [comes, answers] = [place % 3 !== 1, place % 3 === 0]
      server.handlers[SCAN] = (body: { BasicBarcode: string }) => {
        if (comes) got.push(body.BasicBarcode)
        return answers ? { code: 200 } : cut()
      }
      void take(code)
      await wait(1000)
    }
    // The handler of place 6 stays set; it takes codes in and answers, so whatever still waits can
    // finish.
    await wait(30_000)
    expect([...got].sort()).toEqual(codes)
  })

  it('go in by themselves when the page has been left, before anything is done with them', async () => {
    const server = serveReports(undefined, { [SCAN]: cut })
    const { take, window } = open()
    for (const code of ['A', 'B']) void take(code)
    await wait(0)
    window.back()
    await wait(0)
    expect(told()).toEqual(['这些条码还没有处理，会自动继续：\nA\nB'])
    const { areIn } = toReports()
    const asked = areIn()
    await wait(0)
    expect(tips.dialogs.at(-1)!.text).toContain('A\nB\n要放弃这些条码吗？')
    dismissDialog()
    expect(await asked).toBe(false)
    server.handlers[SCAN] = { code: 200 }
    // Nothing is left after this call, yet it gives false so that the user checks the result
    // first; only the next call gives true.
    expect([await areIn(), told()]).toEqual([false, ['扫码成功', '扫码成功', '请核对后再继续']])
    expect(await areIn()).toBe(true)
  })

  it('go on where the app was closed, and never in the name of others', async () => {
    const phone = loggedInPhone()
    let got = 4
    serveReports(() => got, { [SCAN]: () => later().promise })
    const { take } = open()
    for (const code of ['A', 'B', 'C']) {
      void take(code)
      await wait(9)
    }
    const openAs = async (user?: object) => {
      logIn(user)
      const server = serveReports(() => got)
      open()
      await wait(0)
      return sent(server)
    }
    expect(await openAs({ UserName: 'U02' })).toEqual([])
    // `A` was noted at 4 reports, so 5 tell that it went in, and only `B` and `C` are sent.
    got = 5
    expect(await openAs(), 'one has come').toEqual(['B', 'C'])
    expect(await phone.disk.find('')).toEqual([])
  })
})
