/*
 * Runs `watchOver` on fake time against a server whose price, delay and failures a test changes
 * while the question is open. `ask` sets up both; its `confirm` drives the clock until `isSame()`
 * has answered, and gives the answer with the milliseconds it took.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { loggedInPhone, openPage, told } from '../testing'
import { watchOver } from './watching'

beforeEach(() => {
  loggedInPhone()
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/** A question about a price, and a server that takes `delay` milliseconds to tell it, or never does. */
function ask(delay: number) {
  const server = { price: 1, delay, looks: 0, fails: false }
  const shown = ref(server.price)
  const close = vi.fn()
  const watched = watchOver(
    openPage('a/X'),
    {
      name: 'DD-7',
      async look() {
        server.looks++
        // Everything is read as a look begins, so a change to `server` reaches the next look and
        // not one under way.
        const { price, fails } = server
        await new Promise(resolve => setTimeout(resolve, server.delay))
        if (fails) throw new Error('cut')
        return () => (shown.value = price)
      },
      news: () => (shown.value === 1 ? [] : [`价格 ${shown.value}`]),
    },
    close,
  )
  /** What comes of a confirmation, and how long its user waits. */
  async function confirm() {
    const [since, answer] = [Date.now(), watched.isSame().catch((failure: Error) => failure.message)]
    let is: unknown
    void answer.then(now => (is = now))
    await vi.advanceTimersByTimeAsync(0)
    // The clock goes in steps of 500, so a wait is rounded up: a look of 700 ms counts as 1000.
    while (is === undefined && Date.now() - since < 60_000) await vi.advanceTimersByTimeAsync(500)
    return [is, Date.now() - since]
  }
  return { server, close, watched, confirm, later: (time: number) => vi.advanceTimersByTimeAsync(time) }
}

it.each([100, 3000, 5000])('lets nobody wait after a minute where a look takes %i ms', async delay => {
  const { server, later, confirm } = ask(delay)
  await later(60_000)
  // Looks begin at 0 and then every 3000 ms, or every `delay` where that is longer: 21 for 100 and
  // 3000, 13 for 5000.
  expect(server.looks).toBe(Math.ceil(60_001 / Math.max(3000, delay)))
  expect(await confirm()).toEqual([true, 0])
  await later(60_000)
  expect(server.looks, 'nobody asks any more').toBeLessThan(22)
})

it('closes a question at once, and says why', async () => {
  const { server, close, later, confirm } = ask(100)
  await later(10_000)
  server.price = 2
  await later(3000)
  expect([close.mock.calls.length, told()]).toEqual([1, ['单据已有变化，请核对后再处理：\n价格 2']])
  expect(await confirm()).toEqual([false, 0])
})

it('waits for the first look, for one more where the last ones failed, and for none that hangs', async () => {
  expect(await ask(700).confirm()).toEqual([true, 1000])

  const cut = ask(100)
  cut.server.fails = true
  await cut.later(20_000)
  // A failed look sets `begun` to 0, so `isSame()` asks anew. When that fails too it throws before
  // `end()`, which leaves the question open for the next try.
  expect((await cut.confirm())[0]).toBe('cut')
  cut.server.fails = false
  expect((await cut.confirm())[0], 'the question still stands').toBe(true)

  const hanging = ask(100)
  await hanging.later(1000)
  hanging.server.delay = 50_000
  await hanging.later(20_000)
  // The second look began at 3000 and still hangs at 21000, longer than `OLD`, so the confirmation
  // below starts a look of its own.
  expect(hanging.server.looks, 'none begins before the last has ended').toBe(2)
  hanging.server.delay = 100
  expect(await hanging.confirm()).toEqual([true, 500])
})

it('leaves the server alone while nobody looks at the screen', async () => {
  const { server, later } = ask(100)
  let draw = () => {}
  // The frame is kept and not run, which holds the loop at `drawn()` after its first look.
  vi.stubGlobal('requestAnimationFrame', (frame: () => void) => (draw = frame))
  await later(60_000)
  expect(server.looks).toBe(1)
  draw()
  await later(0)
  expect(server.looks).toBe(2)
})
