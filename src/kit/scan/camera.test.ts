import { beforeEach, describe, expect, it, vi } from 'vitest'
import type { Page } from '../../lib/pages'
import { post } from '../../lib/server'
import { windows, type PageWindow } from '../../lib/windows'
import { codeAfterCode, oneCode, type CodesRead } from './camera'
import type { CameraDefinition } from '../definitions/camera'
import { answerDialog, later, loggedInPhone, logIn, openPage, serve, settle, told } from '../../testing'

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
  const { answer, window, take, state } = open<CodesRead>(codeAfterCode({ title: '', posts, lists: '条码:' }))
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
  expect(await answer).toEqual({
    accepted: ['A', 'C'].map(code => ({ code, answer: { code: '200', data: { n: 1 } } })),
    unsure: false,
  })
  expect(state!.texts).toEqual(['条码:A', '条码:C'])
})

it('does not send again by itself what may have done its work', async () => {
  const server = serve({ '/Scan': () => Promise.reject(new Error('cut')) })
  const { answer, window, take } = open<CodesRead>(codeAfterCode({ title: '', posts, doubt: '可能已报工' }))
  await take('A')
  window.back()
  expect([told(), (await answer)!.unsure, server.calls.length]).toEqual([['可能已报工'], true, 1])
})

it.each([
  ['could not leave the phone', '可能已报工', '有网络时再打开扫码页面，会自动继续'],
  ['were only asked about', undefined, '这些条码没有处理完成，请核对'],
])('sends codes again that %s, and names those that are left', async (_, doubt, says) => {
  vi.useFakeTimers()
  let works = false
  loggedInPhone({ online: () => works || !doubt })
  below = openPage('a/Below')
  serve({ '/Scan': () => (works ? { code: 200 } : Promise.reject(new Error('cut'))) })
  const hears = vi.fn()
  const page = codeAfterCode({ title: '', posts, doubt, lists: '条码:' })
  const { answer, window, take, state } = open<CodesRead>(page, { hears })
  for (const code of ['A', 'B', 'C']) await take(code)
  expect([told(), state!.waiting]).toEqual([['网络不给力，请稍后再试'], ['A', 'B', 'C']])
  works = true
  // Whoever does not wait for it may read a code once more.
  await take('B')
  await vi.advanceTimersByTimeAsync(3000)
  expect([state!.waiting, state!.texts]).toEqual([[], ['条码:B', '条码:A', '条码:C']])
  expect(hears).toHaveBeenCalledTimes(3)

  works = false
  await take('D')
  told()
  window.back()
  works = true
  await vi.advanceTimersByTimeAsync(10_000)
  expect((await answer)!.accepted).toHaveLength(3)
  expect(told()).toEqual([expect.stringContaining(says + '：\nD')])
  vi.useRealTimers()
})

it('sends no code twice where each counts once', async () => {
  const server = serve()
  const { take } = open(codeAfterCode({ title: '', posts, once: true }), { codes: ['OLD'] })
  for (const code of ['OLD', 'A', 'A']) await take(code)
  expect(server.bodies('/Scan')).toEqual([{ code: 'A' }])
})

describe('codes that wait when the phone dies', () => {
  const cut = () => Promise.reject(new Error('cut'))
  const scan = (page: Page<CameraDefinition>, codes: string[], present: string[] = []) => {
    const { take, ...opened } = open<CodesRead>(page, { codes: present })
    for (const code of codes) void take(code)
    return opened
  }
  /** The app begins anew, with nothing but what the phone's disk has. */
  const die = () => {
    logIn()
    below = openPage('a/Below')
  }

  it.each([
    ['sent, unless they may have done their work', '可能已报工', ['A', 'B', 'C'], ['B', 'C']],
    ['asked about again', undefined, ['A', 'B', 'C'], ['A', 'B', 'C']],
  ])('are %s', async (_, doubt, codes, sent) => {
    const phone = loggedInPhone()
    die()
    const page = codeAfterCode({ title: '', posts, doubt })
    serve({ '/Scan': () => later().promise })
    scan(page, codes)
    await settle()
    logIn({ UserName: 'U02' })
    const server = serve()
    below = openPage('a/Below')
    scan(page, [])
    await settle()
    expect(server.calls, 'nothing goes out in the name of others').toEqual([])
    die()
    scan(page, [])
    await settle()
    expect(
      server
        .bodies('/Scan')
        .map(({ code }) => code)
        .sort(),
    ).toEqual(sent)
    if (doubt) expect(await answerDialog(0)).toBe(doubt)
    expect(await phone.disk.find('')).toEqual([])
  })

  it.each([
    ['go on with the bill for which they were read', ['OLD', 'NEW'], ['B'], []],
    ['are named where that has gone', [], [], ['这些条码没有处理完成，请核对：\nB']],
  ])('%s', async (_, present, sent, said) => {
    const page = codeAfterCode({ title: '', posts, once: true })
    serve({ '/Scan': cut })
    scan(page, ['B'], ['OLD'])
    await settle()
    told()
    die()
    const server = serve()
    const { state } = scan(page, [], present)
    await settle()
    expect([server.bodies('/Scan').map(({ code }) => code), state!.waiting]).toEqual([sent, []])
    expect(told().filter(text => text !== '扫码成功')).toEqual(said)
  })
})
