/*
 * Runs `selectAll` on a fake field, a plain EventTarget with a value and two selection ends. The
 * tests play taps by their events and then read those ends. A click selects only through a timer,
 * so the fake timers must run before its result shows.
 */
import { expect, it, vi } from 'vitest'
import { selectAll } from './selecting'

/** A field of which a tap leaves nothing selected. */
function openField(value: string) {
  vi.useFakeTimers()
  const field = Object.assign(new EventTarget(), {
    ...{ value, selectionStart: 0, selectionEnd: 0 },
    select() {
      Object.assign(field, { selectionStart: 0, selectionEnd: field.value.length })
    },
    type(text: string) {
      Object.assign(field, { value: text, selectionStart: text.length, selectionEnd: text.length })
    },
  })
  const end = () => {
    Object.assign(field, { selectionStart: 0, selectionEnd: 0 })
    field.dispatchEvent(new Event('click'))
  }
  selectAll(field as unknown as HTMLInputElement)
  end()
  return {
    field,
    tap() {
      field.dispatchEvent(new Event('pointerdown'))
      end()
      vi.runAllTimers()
    },
    isSelected: () => field.selectionEnd === field.value.length,
  }
}

it('selects a field with every tap but the one into what is selected, which places the cursor', () => {
  const { field, tap, isSelected } = openField('5')
  vi.runAllTimers()
  expect(isSelected()).toBe(true)
  field.type('12')
  // After the typing the cursor stands at 2, so the first tap selects 0 to 2. The second finds all
  // of that selected and leaves the cursor, the third finds 0 to 0 and selects again.
  const selected = [1, 2, 3].map(() => {
    tap()
    return isSelected()
  })
  expect(selected, 'after each tap').toEqual([true, false, true])
  field.dispatchEvent(new Event('blur'))
  tap()
  expect(isSelected(), 'by a field that has been left').toBe(false)
})

it('selects nothing that has been typed since the tap', () => {
  const { field } = openField('5')
  // This comes before the timer has run, which then finds another value than '5' and leaves the
  // cursor at 1.
  field.type('1')
  vi.runAllTimers()
  expect(field.selectionStart).toBe(1)
})
