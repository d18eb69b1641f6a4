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
function page(how: Partial<Parameters<typeof codeAfterCode>[0]> = {}) {
  const reader = codeAfterCode({ path: 'camera', posts, ...how })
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

it('sends code after code, and tells the page below when the last one has been answered', async () => {
  const slow = later()
  const server = serve({
    '/Scan': ({ code }: { code: string }) =>
      code === 'B' ? { code: 500, message: '不是任务' } : slow.promise,
  })
  const hears = vi.fn()
  const { answer, window, take, state } = open<boolean>(page({ lists: '条码:' }), { hears })
  await take('B')
  expect(told()).toEqual(['不是任务'])
  for (const code of ['A', 'C']) void take(code)
  await settle()
  expect(server.bodies('/Scan')).toEqual([{ code: 'B' }, { code: 'A' }])
  window.back()
  const closed = vi.fn()
  void answer.then(closed)
  await settle()
  expect(closed).not.toHaveBeenCalled()
  slow.answer({ code: '200', data: { n: 1 } })
  expect(await answer).toBe(true)
  expect(hears.mock.calls.flat()).toEqual(
    ['A', 'C'].map(code => ({ code, answer: { code: '200', data: { n: 1 } } })),
  )
  expect(state!.texts).toEqual(['条码:A', '条码:C'])
})

describe('codes without an answer', () => {
  beforeEach(() => void vi.useFakeTimers())
  afterEach(() => void vi.useRealTimers())
  const cut = () => Promise.reject(new Error('cut'))
  const wait = (time = 3000) => vi.advanceTimersByTimeAsync(time)
  const sent = ({ bodies }: ReturnType<typeof serve>) => bodies('/Scan').map(({ code }) => code)

  it('wait, and are asked about one at a time until there is one', async () => {
    const server = serve({ '/Scan': cut })
    const { take, state, queue } = open(page({ lists: '条码:' }))
    // Whoever does not wait for it may read a code once more.
    for (const code of ['A', 'B', 'C', 'B']) void take(code)
    await wait(9000)
    expect([sent(server).length, queue!.codes.length, queue!.stuck]).toEqual([4, 3, '网络不给力，请稍后再试'])
    server.handlers['/Scan'] = { code: 200 }
    await wait()
    expect([queue!.codes, [...state!.texts!].sort()]).toEqual([[], ['条码:A', '条码:B', '条码:C']])
  })

  it('are sent once where each counts: one more on the server tells that a code went in', async () => {
    const got: string[] = []
    const server = serve()
    const count = () => post('/Count', {}).then(() => got.length)
    const { take } = open(page({ count, lists: '#' }))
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

  it.each([
    ['go on with the bill for which they were read', ['OLD', 'NEW'], ['B'], []],
    ['are named where that has gone', [], [], ['这些条码没有处理完成，请核对：\nB']],
  ])('wait for a bill that has been closed, and %s', async (_, present, codes, said) => {
    const packages = page({ once: true })
    const server = serve({ '/Scan': cut })
    let isOpen = true
    const { take, window } = open(packages, { codes: ['OLD'], isOpen: () => isOpen })
    void take('B')
    await wait(0)
    window.back()
    isOpen = false
    await wait(10_000)
    expect([sent(server).length, told().length]).toEqual([1, 1])
    const again = serve()
    open(packages, { codes: present })
    await wait(0)
    expect(sent(again)).toEqual(codes)
    expect(told().filter(text => text !== '扫码成功')).toEqual(said)
  })

  it('go in by themselves when the page has been left, before anything is done with the bill', async () => {
    const packages = page()
    const server = serve({ '/Scan': cut })
    const hears = vi.fn()
    const { take, window } = open(packages, { hears })
    for (const code of ['A', 'B']) void take(code)
    await wait(0)
    window.back()
    await wait(0)
    expect(told()).toEqual(['这些条码还没有处理，会自动继续：\nA\nB'])
    const { areIn } = packages.reader()
    const asked = areIn()
    await wait(0)
    expect(tips.dialogs.at(-1)!.text).toContain('A\nB\n要放弃这些条码吗？')
    dismissDialog()
    expect(await asked).toBe(false)
    server.handlers['/Scan'] = { code: 200 }
    expect(await areIn()).toBe(true)
    expect(hears).toHaveBeenCalledTimes(2)
  })

  it('go on where the app was closed, and never in the name of others', async () => {
    const phone = loggedInPhone()
    below = openPage('a/Below')
    let got = 4
    const queue = page({ count: () => Promise.resolve(got) })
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

it.each([
  ['only once where each counts once', true, ['A']],
  ['as often as it is read where the server decides', undefined, ['OLD', 'A', 'A']],
] as const)('sends a code %s', async (_, once, codes) => {
  const server = serve()
  const { take } = open(page({ once }), { codes: ['OLD'] })
  for (const code of ['OLD', 'A', 'A']) await take(code)
  expect(server.bodies('/Scan').map(({ code }) => code)).toEqual(codes)
})
