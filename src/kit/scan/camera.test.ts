import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { Page } from '../../lib/pages'
import { post } from '../../lib/server'
import { windows, type PageWindow } from '../../lib/windows'
import { codeAfterCode, oneCode } from './camera'
import type { CameraDefinition } from '../definitions/camera'
import { later, loggedInPhone, logIn, openPage, serve, settle, told } from '../../testing'

const posts = (code: string) => post('/Scan', { code })

let below: PageWindow
beforeEach(() => {
  loggedInPhone()
  below = openPage('a/Below')
})

function open<Answer>(page: Page<CameraDefinition>, extras = {}) {
  const answer = below.answerOf<Answer>('camera', extras)
  const window = windows.at(-1)!
  return { answer, window, ...page.definition!.reads(window) }
}

it('hands one code back, or none', async () => {
  const page = oneCode('', '')
  const read = open<string>(page)
  read.take('A1')
  expect(await read.answer).toBe('A1')
  const left = open<string>(page)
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
  const { answer, window, take, state } = open<boolean>(codeAfterCode({ title: '', posts, lists: '条码:' }), {
    hears,
  })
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
    const { take, state, line } = open(codeAfterCode({ title: '', posts, lists: '条码:' }))
    // Whoever does not wait for it may read a code once more.
    for (const code of ['A', 'B', 'C', 'B']) void take(code)
    await wait(9000)
    expect([sent(server).length, line!.codes.length, line!.stuck]).toEqual([4, 3, '网络不给力，请稍后再试'])
    server.handlers['/Scan'] = { code: 200 }
    await wait()
    expect([line!.codes, [...state!.texts!].sort()]).toEqual([[], ['条码:A', '条码:B', '条码:C']])
  })

  it('are sent once where each counts: one more on the server tells that a code went in', async () => {
    const got: string[] = []
    const server = serve()
    const count = () => post('/Count', {}).then(() => got.length)
    const { take } = open(codeAfterCode({ title: '', posts, count, lists: '#' }))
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
  ])('wait until the page is opened again, and %s', async (_, present, codes, said) => {
    const page = codeAfterCode({ title: '', posts, once: true })
    const server = serve({ '/Scan': cut })
    const { take, window } = open(page, { codes: ['OLD'] })
    void take('B')
    await wait(0)
    window.back()
    await wait(10_000)
    expect([sent(server).length, told()]).toEqual([1, [expect.stringContaining('再打开扫码页面')]])
    const again = serve()
    open(page, { codes: present })
    await wait(0)
    expect(sent(again)).toEqual(codes)
    expect(told().filter(text => text !== '扫码成功')).toEqual(said)
  })

  it('go on where the app was closed, and never in the name of others', async () => {
    const phone = loggedInPhone()
    below = openPage('a/Below')
    let got = 4
    const page = codeAfterCode({ title: '', posts, count: () => Promise.resolve(got) })
    serve({ '/Scan': () => later().promise })
    const { take } = open(page)
    for (const code of ['A', 'B', 'C']) {
      void take(code)
      await wait(9)
    }
    const openAs = async (user?: object) => {
      logIn(user)
      const server = serve()
      below = openPage('a/Below')
      open(page)
      await wait(0)
      return sent(server)
    }
    expect(await openAs({ UserName: 'U02' })).toEqual([])
    got = 5
    expect(await openAs(), 'one has come').toEqual(['B', 'C'])
    expect(await phone.disk.find('')).toEqual([])
  })
})

it('sends no code twice where each counts once', async () => {
  const server = serve()
  const { take } = open(codeAfterCode({ title: '', posts, once: true }), { codes: ['OLD'] })
  for (const code of ['OLD', 'A', 'A']) await take(code)
  expect(server.bodies('/Scan')).toEqual([{ code: 'A' }])
})
