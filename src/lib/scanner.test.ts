import { beforeEach, expect, it, vi } from 'vitest'
import { scannerEnds } from './scanner'

beforeEach(() => void vi.useFakeTimers())

const CODE = 'GJ2604000001'
type Key = [letter: string, after: number]
const typedIn = (text: string, after: number): Key[] => [...text].map(letter => [letter, after])

it.each<[string, Key[], boolean]>([
  ['a scanner', typedIn(CODE, 8), true],
  [
    'a scanner while the page was busy',
    [...typedIn(CODE.slice(0, 6), 8), ...typedIn(CODE[6]!, 180), ...typedIn(CODE.slice(7), 8)],
    true,
  ],
  ['a scanner that puts the code in at once', [[CODE, 0]], true],
  ['a quick hand', typedIn(CODE, 90), false],
  ['a hand that mends a code', [[CODE, 0], ['', 60], ...typedIn('2', 90)], false],
  ['a hand that begins quickly', typedIn(CODE.slice(0, 3), 20), false],
])('%s ends its code: %#', (_, keys, ends) => {
  const ended = vi.fn()
  const listen = scannerEnds(ended)
  const target = { value: '' }
  let timeStamp = 0
  for (const [data, after] of keys) {
    timeStamp += after
    vi.advanceTimersByTime(after)
    target.value = data ? target.value + data : target.value.slice(0, -1)
    const inputType = data ? 'insertText' : 'deleteContentBackward'
    listen({ target, data: data || null, inputType, timeStamp } as unknown as Event)
  }
  expect(ended).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1000)
  expect(ended).toHaveBeenCalledTimes(Number(ends))
})
