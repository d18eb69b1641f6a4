/*
 * Runs a queue on a faked clock against servers that fail, and checks what is tried, what stays
 * and what is never sent. Each case hands the queue its own dealing function, which records the
 * codes and then throws or hangs. The cases turn on what happens between a try and its end:
 * another user logs in, a code is given up, or another tab holds the same code.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { NoAnswer } from '../../lib/server'
import { phone } from '../../platform'
import { loggedInPhone, logIn } from '../../testing'
import { codeQueue } from './queue'

beforeEach(() => {
  loggedInPhone()
  vi.useFakeTimers()
})
afterEach(() => void vi.useRealTimers())
/**
 * Lets promises settle between timers, too, which the queue's retries depend on.
 */
const wait = (time: number) => vi.advanceTimersByTimeAsync(time)

/** A queue before a server that is away, as the phone notices after a second. */
function open() {
  const tried: string[] = []
  const queue = codeQueue('A', async ({ code }) => {
    tried.push(code)
    await wait(1000)
    throw new NoAnswer('away')
  })
  return { queue, tried }
}

// A third entry would be a retry that went on under U02.
it('tries nothing in the name of the next user', async () => {
  const { queue, tried } = open()
  void queue.take('A')
  await wait(5000)
  logIn({ UserName: 'U02' })
  await wait(10_000)
  expect(tried).toEqual(['A', 'A'])
})

it('sends nothing for a user who has gone before it was known whether the phone has room', async () => {
  // The disk fails only after two seconds, when U02 has long been logged in.
  phone.disk.change = () => new Promise((_, fail) => setTimeout(fail, 2000))
  const sent: string[] = []
  const queue = codeQueue('A', async code => void ((await queue.note(code, 0)) && sent.push(code.code)))
  void queue.take('A')
  logIn({ UserName: 'U02' })
  await wait(10_000)
  expect(sent).toEqual([])
})

it('has nothing left to try where all has been given up meanwhile', async () => {
  const { queue, tried } = open()
  void queue.take('A')
  // Given up while its first try is under way. That try still fails, but the code has left the
  // list by then, so the failure is swallowed and nothing is stuck.
  void queue.giveUp(queue.state.codes)
  await wait(10_000)
  expect([tried, queue.state]).toMatchObject([['A'], { codes: [], stuck: '' }])
})

it.each([2, 3])(
  'has a code sent once that %s tabs hold, though all but the last are closed meanwhile',
  async count => {
    // Never gets an answer, and so leaves its code on the disk for the tabs to find.
    void codeQueue('X', () => new Promise(() => {})).take('A')
    const sent: string[] = []
    async function tab(_: unknown, place: number) {
      let tries = 0
      const queue = codeQueue('X', async scanned => {
        // From its second try on, each tab but the last hangs for good, as if closed.
        if (tries++ && place < count - 1) await new Promise(() => {})
        const now = sent.length
        // With `after` at 0 and one code there now, the server has it: 1 > 0 ends the matter
        // without sending again.
        if (scanned.after !== undefined && now > scanned.after) return
        await queue.note(scanned, now)
        sent.push(scanned.code)
        throw new NoAnswer('lost')
      })
      await queue.collect()
      return queue
    }
    const tabs = await Promise.all(Array.from({ length: count }, tab))
    // One after the other, so that the second tab still believes the code unsent when it notes it,
    // finds the first tab's note of 0 on the disk, and has to wait.
    for (const { goOn } of tabs) await goOn()
    await wait(10_000)
    expect([sent, tabs.at(-1)!.state.codes]).toEqual([['A'], []])
  },
)
