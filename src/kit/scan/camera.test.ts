import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { post } from '../../lib/server'
import { windows, type PageWindow } from '../../lib/windows'
import { codeAfterCode, oneCode } from './camera'
import type { CodeReader } from '../definitions/camera'
import { dismissDialog, tips } from '../../lib/tips'
import { later, loggedInPhone, logIn, openPage, serve, settle, told } from '../../testing'

const posts = (code: string) => post('/Scan', { code })

let below: PageWindow
beforeEach(() => {
  loggedInPhone()
  below = openPage('a/Below')
})

function open<Answer>(reads: (window: PageWindow) => CodeReader, extras = {}) {
  const answer = below.answerOf<Answer>('camera', extras)
  const window = windows.at(-1)!
  return { answer, window, ...reads(window) }
}
/** A page that sends code after code. */
function page(count = () => Promise.resolve(0)) {
  const reader = codeAfterCode({ path: 'camera', posts, count })
  return Object.assign((window: PageWindow) => reader().on(window), { reader })
}

it('hands one code back, or none', async () => {
  const { reads } = oneCode('', '').definition!
  const read = open<string>(reads)
  read.take('A1')
  expect(await read.answer).toBe('A1')
  const left = open<string>(reads)
  left.window.back()
  expect(await left.answer).toBeUndefined()
})

it('sends code after code, also when the page has been left', async () => {
  const slow = later()
  const server = serve({
    '/Scan': ({ code }: { code: string }) =>
      code === 'B' ? { code: 500, message: '不是任务' } : slow.promise,
  })
  const { window, take } = open(page())
  await take('B')
  expect(told()).toEqual(['不是任务'])
  for (const code of ['A', 'C']) void take(code)
  await settle()
  expect(server.bodies('/Scan')).toEqual([{ code: 'B' }, { code: 'A' }])
  window.back()
  slow.answer({ code: '200' })
  await settle()
  expect([server.bodies('/Scan').at(-1), told()]).toEqual([{ code: 'C' }, ['扫码成功', '扫码成功']])
})

describe('codes without an answer', () => {
  beforeEach(() => void vi.useFakeTimers())
  afterEach(() => void vi.useRealTimers())
  const cut = () => Promise.reject(new Error('cut'))
  const wait = (time = 3000) => vi.advanceTimersByTimeAsync(time)
  const sent = ({ bodies }: ReturnType<typeof serve>) => bodies('/Scan').map(({ code }) => code)

  it('wait, and are asked about one at a time until there is one', async () => {
    const server = serve({ '/Scan': cut })
    const { take, queue } = open(page())
    // Whoever does not wait for it may read a code once more.
    for (const code of ['A', 'B', 'C', 'B']) void take(code)
    await wait(9000)
    expect([sent(server).length, queue!.codes.length, queue!.stuck]).toEqual([4, 3, '网络不给力，请稍后再试'])
    server.handlers['/Scan'] = { code: 200 }
    await wait()
    expect([queue!.codes, told()]).toEqual([[], ['扫码成功', '扫码成功', '扫码成功']])
  })

  it('are sent once where each counts: one more on the server tells that a code went in', async () => {
    const got: string[] = []
    const server = serve()
    const count = () => post('/Count', {}).then(() => got.length)
    const { take } = open(page(count))
    const codes = ['A', 'B', 'C', 'D', 'E', 'F', 'G']
    for (const [place, code] of codes.entries()) {
      const [comes, answers] = [place % 3 !== 1, place % 3 === 0]
      server.handlers['/Scan'] = (sent: { code: string }) => {
        if (comes) got.push(sent.code)
        return answers ? { code: 200 } : cut()
      }
      void take(code)
      await wait(1000)
    }
    await wait(30_000)
    expect([...got].sort()).toEqual(codes)
  })

  it('go in by themselves when the page has been left, before anything is done with them', async () => {
    const reports = page()
    const server = serve({ '/Scan': cut })
    const { take, window } = open(reports)
    for (const code of ['A', 'B']) void take(code)
    await wait(0)
    window.back()
    await wait(0)
    expect(told()).toEqual(['这些条码还没有处理，会自动继续：\nA\nB'])
    const { areIn } = reports.reader()
    const asked = areIn()
    await wait(0)
    expect(tips.dialogs.at(-1)!.text).toContain('A\nB\n要放弃这些条码吗？')
    dismissDialog()
    expect(await asked).toBe(false)
    server.handlers['/Scan'] = { code: 200 }
    expect([await areIn(), told()]).toEqual([false, ['扫码成功', '扫码成功', '请核对后再继续']])
    expect(await areIn()).toBe(true)
  })

  it('go on where the app was closed, and never in the name of others', async () => {
    const phone = loggedInPhone()
    below = openPage('a/Below')
    let got = 4
    const queue = page(() => Promise.resolve(got))
    serve({ '/Scan': () => later().promise })
    const { take } = open(queue)
    for (const code of ['A', 'B', 'C']) {
      void take(code)
      await wait(9)
    }
    const openAs = async (user?: object) => {
      logIn(user)
      const server = serve()
      below = openPage('a/Below')
      open(queue)
      await wait(0)
      return sent(server)
    }
    expect(await openAs({ UserName: 'U02' })).toEqual([])
    got = 5
    expect(await openAs(), 'one has come').toEqual(['B', 'C'])
    expect(await phone.disk.find('')).toEqual([])
  })
})
