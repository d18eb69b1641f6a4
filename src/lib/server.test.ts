/*
 * Puts a made-up web server in the place of `fetch` and checks what becomes of calls: their ids,
 * how often they are sent and which outcome is told. Answers count as kept only after one has come
 * with `X-Answers`, so several tests make a first `change` just for that and look at the next
 * call. Where pauses and time-outs matter, fake timers carry them.
 */
import { expect, it, vi } from 'vitest'
import { loggedInPhone, logIn } from '../testing'
import { ask, change, outcomeOf, post } from './server'

/** A web server that answers so; gives the ids that have come. */
function gate(status = 200, answer = '{"code":200}') {
  const ids: unknown[] = []
  vi.stubGlobal('fetch', (_: string, { headers }: { headers: Record<string, string> }) => {
    ids.push(headers['X-Request-Id'])
    // Status 0 plays a broken line. Each call gets a new Response, as a body can be read only
    // once.
    return status ? Promise.resolve(new Response(answer, { status })) : Promise.reject(new TypeError())
  })
  return ids
}

it('gives an id of its own to each call that changes something, where the app comes from', async () => {
  loggedInPhone()
  const ids = gate()
  for (const call of [change, change, post, ask]) await call('/X/Insert', {})
  expect(ids.map(id => typeof id)).toEqual(['string', 'string', 'string', 'undefined'])
  // Three different ids and the one `undefined` of the question make four.
  expect(new Set(ids).size).toBe(4)

  loggedInPhone({ comesFrom: () => false })
  await change('/X/Insert')
  expect(ids.at(-1)).toBeUndefined()
})

it.each([
  ['a save', 'kept', 3, 'done', change],
  ['a question', 'kept', 3, 'done', ask],
  ['a save', 'not kept', 1, 'unsure', change],
  ['a save without an id', 'kept', 1, 'unsure', change, { comesFrom: () => false }],
] as const)(
  'sends %s again whose answer got lost where answers are %s: %i times, and it is %s',
  async (_, are, times, is, call, changes: object = {}) => {
    loggedInPhone(changes)
    vi.useFakeTimers()
    const ids: unknown[] = []
    // The call being sent is counted already: the first is answered, the second and third get
    // lost, the fourth is answered. So a call that is repeated goes out three times, any other
    // once.
    const isLost = () => ids.length > 1 && ids.length < 4
    vi.stubGlobal('fetch', (_: string, { headers }: { headers: Record<string, string> }) => {
      ids.push(headers['X-Request-Id'])
      if (isLost()) return Promise.reject(new TypeError())
      return Promise.resolve(
        new Response('{"code":200}', { headers: are === 'kept' ? { 'X-Answers': are } : {} }),
      )
    })
    await change('/X/Insert')
    const outcome = outcomeOf(call('/X/Insert'))
    await vi.runAllTimersAsync()
    expect(await outcome).toMatchObject({ is })
    // A repeat must bear the id of its first try, or the web server could not know it again.
    expect(ids.slice(1)).toEqual(Array(times).fill(ids[1]))
    vi.useRealTimers()
  },
)

it.each([200, 700])('sends nothing again for somebody who has logged out %i ms after it', async time => {
  loggedInPhone()
  vi.useFakeTimers()
  const answer = () => Promise.resolve(new Response('{"code":200}', { headers: { 'X-Answers': 'kept' } }))
  const send = vi.fn(answer)
  vi.stubGlobal('fetch', send)
  await change('/X/Insert')
  send.mockImplementation(() => new Promise((_, reject) => setTimeout(reject, 500)))
  void change('/X/Insert')
  // After 200 ms the call is still under way. After 700 ms it has failed, at 500, and waits for
  // the full second before the next try. Another login must stop it in both states.
  await vi.advanceTimersByTimeAsync(time)
  logIn({ UserName: 'U02' })
  await vi.runAllTimersAsync()
  expect(send).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})

it.each([
  ['a bill', 500, 'done'],
  ['a photo, which takes minutes to carry,', 1_400_000, 'unsure'],
])('sends %s again when all connections have gone silent, if that is quick', async (_, size, is) => {
  loggedInPhone()
  vi.useFakeTimers()
  // Fake timers do not move the built-in time-out, so it is rebuilt here upon `setTimeout`.
  vi.spyOn(AbortSignal, 'timeout').mockImplementation(time => {
    const patience = new AbortController()
    setTimeout(() => patience.abort(), time)
    return patience.signal
  })
  let calls = 0
  vi.stubGlobal('fetch', (_: string, { signal }: { signal: AbortSignal }) => {
    // A browser has six, and sends on another of them.
    const isSilent = ++calls > 1 && calls < 8
    return new Promise((resolve, reject) => {
      signal.onabort = reject
      // This must come before the answer, since a promise keeps what settles it first: the last
      // send of the photo would be answered, but its signal has already run out.
      if (signal.aborted) reject(new TypeError())
      if (!isSilent) resolve(new Response('{"code":200}', { headers: { 'X-Answers': 'kept' } }))
    })
  })
  await change('/X/Insert')
  const outcome = outcomeOf(change('/X/Insert', { photo: 'x'.repeat(size) }))
  // The bill leaves each of six silent connections after 6 s and is answered at 36 s. The photo is
  // too large for that: its first try lasts 60 s plus 1,400,000 / 10 ms, about 200 s. Five more
  // fail at once and wait 1 s each, so the last send fails at about 205 s.
  await vi.advanceTimersByTimeAsync(is === 'done' ? 37_000 : 210_000)
  // A call that is still pending loses to `undefined`, so the test fails here instead of hanging.
  expect(await Promise.race([outcome, undefined])).toMatchObject({ is })
  vi.restoreAllMocks()
  vi.useRealTimers()
})

it('lets an answer that has begun to come take its time', async () => {
  loggedInPhone()
  vi.useFakeTimers()
  const headers = { 'X-Answers': 'kept' }
  const send = vi.fn((_: string, { signal }: { signal: AbortSignal }) => {
    const slowly = new ReadableStream({
      start(body) {
        signal.onabort = () => body.error(new TypeError())
        setTimeout(() => {
          body.enqueue(new TextEncoder().encode('{"code":200}'))
          body.close()
        }, 9000)
      },
    })
    return Promise.resolve(new Response(slowly, { headers }))
  })
  vi.stubGlobal('fetch', send)
  // The first round only teaches that answers are kept. The second runs under the 6 s limit for
  // silence, which must end with the arrival of the headers: if it went on, it would abort the
  // body, which takes 9 s.
  for (let time = 0; time < 2; time++) {
    const outcome = outcomeOf(change('/X/Insert'))
    await vi.advanceTimersByTimeAsync(9000)
    expect(await outcome).toMatchObject({ is: 'done' })
  }
  expect(send).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})

it('asks for no answer again that broke off: the web server may have lost it, too', async () => {
  loggedInPhone()
  const headers = { 'X-Answers': 'kept' }
  const broken = () => new ReadableStream({ start: body => body.error(new TypeError()) })
  const answers = ['{"code":200}', broken(), '{"code":200}']
  vi.stubGlobal('fetch', () => Promise.resolve(new Response(answers.shift(), { headers })))
  await change('/X/Insert')
  expect(await outcomeOf(change('/X/Insert'))).toMatchObject({ is: 'unsure' })
  // A repeat would have taken the third answer. Only the fetch itself is tried again, while this
  // call fails later, when its text is read.
  expect(answers).toHaveLength(1)
})

// The 502 brings a body that would pass for success, so the status has to decide. `{}` is read
// without an error and becomes unsure only because it has no code.
it.each([
  ['an error of the web server', 502, '{"code":200}', 'unsure', '服务器累了'],
  ['a page that tells of maintenance', 200, '<!doctype html>', 'unsure', '服务器累了'],
  ['what says neither yes nor no', 200, '{}', 'unsure', '服务器累了'],
  ['nothing', 200, 'null', 'unsure', '服务器累了'],
  ['a broken line', 0, '', 'unsure', '网络不给力'],
  ['a refusal', 200, '{"code":500,"message":"工件登录已完工"}', 'refused', '工件登录已完工'],
])('takes %s for what it is', async (_, status, answer, is, reason) => {
  loggedInPhone()
  gate(status, answer)
  expect(await outcomeOf(change('/X/Insert'))).toMatchObject({ is, reason: expect.stringContaining(reason) })
})

it('gives a large call the minutes that a poor line takes to carry it', async () => {
  loggedInPhone()
  gate()
  const patience = vi.spyOn(AbortSignal, 'timeout')
  for (const photo of ['', 'x'.repeat(1_400_000)]) await change('/X/Insert', { photo })
  const [brief = 0, long = 0] = patience.mock.calls.flat()
  expect(brief).toBeLessThan(61_000)
  // 100 kbit/s are 12.5 bytes a millisecond, which asks for 172 s. The call gets 60,000 +
  // 1,400,000 / 10 ms, a little over 200 s.
  expect(long, 'at 100 kbit/s').toBeGreaterThan(1_400_000 / 12.5 + 60_000)
})
