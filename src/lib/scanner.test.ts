import { beforeEach, expect, it, vi } from 'vitest'
import { scannerInto } from './scanner'

beforeEach(() => void vi.useFakeTimers())

const CODE = 'GJ2604000001'
type Key = [letter: string, after: number]
const typedIn = (text: string, after: number): Key[] => [...text].map(letter => [letter, after])
const scanned = typedIn(CODE, 8)

/** Types into a field in which some text stands, with the cursor at a place of it, or with all of it selected. */
function typing(value: string, selected: [from: number, to: number], ended: (text: string) => void) {
  const { listeners, textOf } = scannerInto(field => ended(textOf(field)))
  const target = { value, selectionStart: selected[0], selectionEnd: selected[1] }
  let timeStamp = 0
  return {
    textOf: () => textOf(target as HTMLInputElement),
    type(keys: Key[]) {
      for (const [data, after] of keys) {
        timeStamp += after
        vi.advanceTimersByTime(after)
        const inputType = data ? 'insertText' : 'deleteContentBackward'
        const event = { target, inputType, timeStamp } as unknown as Event
        listeners.beforeinput(event)
        const from = data ? target.selectionStart : target.selectionStart - 1
        target.value = target.value.slice(0, from) + data + target.value.slice(target.selectionEnd)
        target.selectionStart = target.selectionEnd = from + data.length
        listeners.input(event)
      }
    },
  }
}

it.each<[string, Key[], boolean]>([
  ['a scanner', scanned, true],
  [
    'a scanner while the page was busy',
    [...scanned.slice(0, 6), ...typedIn(CODE[6]!, 180), ...scanned.slice(7)],
    true,
  ],
  ['a scanner that puts the code in at once', [[CODE, 0]], true],
  [
    'a scanner after a hand',
    [...typedIn('GJ2', 300), ['', 90], ...typedIn('G', 700), ['', 400], ...scanned],
    true,
  ],
  ['a quick hand', typedIn(CODE, 90), false],
  ['a hand that mends a code', [[CODE, 0], ['', 60], ...typedIn('2', 90)], false],
  ['a hand that begins quickly', typedIn(CODE.slice(0, 3), 20), false],
])('%s ends its code: %#', (_, keys, ends) => {
  const ended = vi.fn()
  const { type } = typing('', [0, 0], ended)
  type(keys)
  expect(ended).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1000)
  expect(ended.mock.calls).toEqual(ends ? [[CODE]] : [])
})

it.each([
  [4, 4],
  [2, 2],
  [0, 4],
])('takes a scanned code in place of what stands in the field, typed from letter %i to %i', (from, to) => {
  const ended = vi.fn()
  const { type, textOf } = typing('GJ26', [from, to], ended)
  vi.advanceTimersByTime(1000)
  type(scanned)
  // The scanner ends its code with the Enter key.
  expect(textOf()).toBe(CODE)
  vi.advanceTimersByTime(1000)
  expect(ended).not.toHaveBeenCalled()
})
