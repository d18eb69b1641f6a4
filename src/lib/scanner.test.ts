/*
 * Plays keys into a made-up field on a fake clock, to check when scannerInto takes typed text for
 * a finished scan and which text it gives. A code can end in two ways: by the silence after it,
 * which calls `ended`, or by Enter, after which the test reads textOf. Each press goes through
 * keydown, beforeinput, the edit and input, in that order. What one typing teaches carries over to
 * the next within a test.
 */
import { beforeEach, expect, it, vi } from 'vitest'

let scannerInto: typeof import('./scanner').scannerInto
beforeEach(async () => {
  vi.useFakeTimers()
  // Without a new module, what an earlier test has taught would decide the later ones.
  vi.resetModules()
  ;({ scannerInto } = await import('./scanner'))
})

const CODE = 'GJ2604000001'
/**
 * The pause in milliseconds comes before the letter. An empty letter is a backspace, and a longer
 * text arrives in one piece.
 */
type Key = [letter: string, after: number]
const typedIn = (text: string, after: number): Key[] => [...text].map(letter => [letter, after])
const scanned = typedIn(CODE, 8)

/** Types into a field in which some text stands, with the cursor at a place of it, or with all of it selected. */
function typing(value: string, selected: [from: number, to: number], ended: (text: string) => void) {
  const { listeners, textOf } = scannerInto(field => ended(textOf(field)))
  const target = { value, selectionStart: selected[0], selectionEnd: selected[1] }
  let timeStamp = 0
  const press = (key: string) => listeners.keydown({ key, timeStamp } as KeyboardEvent)
  return {
    /** The scanner ends its code with a key. */
    enter(after = 0) {
      timeStamp += after
      press('Enter')
      return textOf(target as HTMLInputElement)
    },
    /** On a busy page each letter comes later than the one before, and tells when its key was pressed. */
    type(keys: Key[], late = 0) {
      for (const [place, [data, after]] of keys.entries()) {
        timeStamp += after
        // The clock moves before the key is pressed, so timers that fall due in the pause run
        // first.
        vi.advanceTimersByTime(after)
        if (data.length === 1) press(data)
        const inputType = data ? 'insertText' : 'deleteContentBackward'
        // Only the input events are stamped late: at 90 the twelfth letter comes 990 ms after its
        // keydown, while the keydowns stay 8 ms apart.
        const event = { target, inputType, timeStamp: timeStamp + place * late } as unknown as Event
        // Listeners see the field here as it was before the letter, and at input as it is after
        // it.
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
    'a scanner that hesitates',
    [...scanned.slice(0, 1), [CODE[1]!, 500], ...scanned.slice(2, 5), [CODE[5]!, 900], ...scanned.slice(6)],
    true,
  ],
  ['a scanner that puts the code in at once', [[CODE, 0]], true],
  [
    'a scanner after a hand',
    [...typedIn('GJ2', 300), ['', 90], ...typedIn('G', 700), ['', 400], ...scanned],
    true,
  ],
  [
    'a scanner after a hand that goes on',
    [...typedIn('GJ2', 300), [CODE[0]!, 700], ...scanned.slice(1)],
    true,
  ],
  ['a quick hand', typedIn(CODE, 90), false],
  ['a slow hand', typedIn(CODE, 300), false],
  ['a hand that mends a code', [[CODE, 0], ['', 60], ...typedIn('2', 90)], false],
  ['a hand that begins quickly', typedIn(CODE.slice(0, 3), 20), false],
])('%s ends its code: %#', (_, keys, ends) => {
  const ended = vi.fn()
  const { type } = typing('', [0, 0], ended)
  type(keys)
  // Even the pause of 900 ms within a code must not have ended it.
  expect(ended).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1000)
  expect(ended.mock.calls).toEqual(ends ? [[CODE]] : [])
})

it('counts from the keys, however late the page gets to know of them', () => {
  const ended = vi.fn()
  typing('', [0, 0], ended).type(scanned, 90)
  vi.advanceTimersByTime(1000)
  expect(ended.mock.calls).toEqual([[CODE]])
})

it('takes no busy moment within a code for the silence behind it', () => {
  const ended = vi.fn()
  const { type } = typing('', [0, 0], ended)
  type(scanned.slice(0, 9))
  // The page goes on with what is overdue, and gets to know of the keys only then.
  vi.advanceTimersToNextTimer()
  // Running the timer moved the clock but not timeStamp, so the tenth key is still stamped 8 ms
  // after the ninth.
  type(scanned.slice(9))
  vi.advanceTimersByTime(1000)
  expect(ended.mock.calls).toEqual([[CODE]])
})

it.each([
  [4, 4],
  [2, 2],
  [0, 4],
])('takes a scanned code in place of what stands in the field, typed from letter %i to %i', (from, to) => {
  const ended = vi.fn()
  const { type, enter } = typing('GJ26', [from, to], ended)
  vi.advanceTimersByTime(1000)
  type(scanned)
  // With the cursor at 2 the field itself holds GJ, the code and 26; textOf must give the code
  // alone.
  expect(enter()).toBe(CODE)
  vi.advanceTimersByTime(1000)
  expect(ended).not.toHaveBeenCalled()
})

const hesitating: Key[] = [...scanned.slice(0, 9), [CODE[9]!, 400], ...scanned.slice(10)]

it.each([
  ['has ended one with a key', scanned],
  ['has ended the rest of one with a key', hesitating],
])('lets no silence end the codes of a scanner that %s', (_, keys) => {
  const first = typing('', [0, 0], () => {})
  first.type(keys)
  first.enter()
  const ended = vi.fn()
  const { type, enter } = typing('', [0, 0], ended)
  type(hesitating)
  // A pause of 1000 ms ends a code elsewhere, but here an Enter has already been seen to end one,
  // so the text grows on to its own Enter.
  type([['-', 1000], ...typedIn('20', 8)])
  expect([enter(), ended.mock.calls]).toEqual([CODE + '-20', []])
})

it('learns nothing from a hand that ends with a key what it has typed quickly', () => {
  const ended = vi.fn()
  const hand = typing('', [0, 0], ended)
  hand.type(typedIn(CODE.slice(0, 3), 20))
  // Enter comes 90 ms after letters 20 ms apart, where a scanner's follows at once. The next scan
  // must therefore still end by silence.
  hand.enter(90)
  typing('', [0, 0], ended).type(scanned)
  vi.advanceTimersByTime(1000)
  expect(ended.mock.calls).toEqual([[CODE]])
})
