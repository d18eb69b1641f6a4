/*
 * Runs queues whose calls get no answer on a fake clock, and checks when a code is tried again and
 * when it must not be. Each test compares the codes that went out with what the queue should still
 * do or hold.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { NoAnswer } from '../../lib/server'
import { loggedInPhone, logIn } from '../../testing'
import { codeQueue } from './queue'

beforeEach(() => {
  loggedInPhone()
  vi.useFakeTimers()
})
afterEach(() => void vi.useRealTimers())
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

it('tries nothing in the name of the next user', async () => {
  const { queue, tried } = open()
  void queue.take('A')
  // The first try fails after one second and the queue rests three, so the second falls within
  // these five. The login below comes before a third is due.
  await wait(5000)
  logIn({ UserName: 'U02' })
  await wait(10_000)
  expect(tried).toEqual(['A', 'A'])
})

it('has nothing left to try where all has been given up meanwhile', async () => {
  const { queue, tried } = open()
  void queue.take('A')
  // The first try is still on its way here. Its failure, a second later, must not mark an empty
  // queue as stuck.
  queue.end()
  await wait(10_000)
  expect([tried, queue.state]).toMatchObject([['A'], { codes: [], stuck: '' }])
})

it('has a code sent once, where two tabs hold it and the one that has sent it without an answer is closed', async () => {
  void codeQueue('X', () => new Promise(() => {})).take('A')
  const sent: string[] = []
  async function tab(isOpen: boolean) {
    const queue = codeQueue(
      'X',
      async scanned => {
        const now = sent.length
        // The closed tab noted 0 before it sent the code. The open one counts 1 by now, which is
        // more, so it takes the code as arrived.
        if (scanned.after !== undefined && now > scanned.after) return
        await queue.note(scanned, now)
        sent.push(scanned.code)
        throw new NoAnswer('lost')
      },
      () => isOpen,
    )
    await queue.collect()
    return queue
  }
  const [closed, open] = [await tab(false), await tab(true)]
  await closed.goOn()
  void open.goOn()
  await wait(10_000)
  expect([sent, open.state.codes]).toEqual([['A'], []])
})
