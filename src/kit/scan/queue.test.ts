import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { NoAnswer } from '../../lib/server'
import { loggedInPhone, logIn } from '../../testing'
import { codesLeft, noteSent, scannedCode } from './codes'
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
  const queue = codeQueue('A', {
    async deals({ code }) {
      tried.push(code)
      await new Promise(resolve => setTimeout(resolve, 1000))
      throw new NoAnswer('away')
    },
    goesOn: () => true,
  })
  return { queue, tried }
}

it('tries nothing in the name of the next user', async () => {
  const { queue, tried } = open()
  void queue.take({ code: 'A' })
  await wait(5000)
  logIn({ UserName: 'U02' })
  await wait(10_000)
  expect(tried).toEqual(['A', 'A'])
})

it('has nothing left to try where all has been given up meanwhile', async () => {
  const { queue, tried } = open()
  void queue.take({ code: 'A' })
  queue.drop()
  await wait(10_000)
  expect([tried, queue.state]).toEqual([['A'], { codes: [], stuck: '' }])
})

it('leaves a code to the tab that sends it first', async () => {
  const own = scannedCode('X', 'A')
  await own.isKept
  const [theirs] = await codesLeft('X')
  expect([await noteSent(theirs!, 4), await noteSent(own, 4)]).toEqual([true, false])
})
