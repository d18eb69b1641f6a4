/*
 * Puts `vValue` on a bare event target that passes for the focused input, and watches text and
 * selection while the figure behind it changes. No page is drawn: changing the ref makes the
 * directive write at once, and events are sent by hand.
 */
import { expect, it, vi } from 'vitest'
import { ref, type DirectiveBinding } from 'vue'
import { inPlainSigns } from '../../lib/numbers'
import { vValue } from './inputValue'

/** A figure, and the input in which somebody is just typing it. */
function typing() {
  const figure = ref('')
  // Unlike in a browser, setting `value` here leaves the selection alone, so what a test reads was
  // set by the directive or by the test itself.
  const input = Object.assign(new EventTarget(), {
    value: '',
    selectionStart: 0,
    selectionEnd: 0,
    setSelectionRange: (selectionStart: number, selectionEnd: number) =>
      void Object.assign(input, { selectionStart, selectionEnd }),
  })
  // Must be the active element, or `vValue` would write the readable form and leave the selection
  // untouched.
  vi.stubGlobal('document', { activeElement: input })
  const { beforeMount } = vValue as {
    beforeMount: (input: object, binding: Partial<DirectiveBinding>) => void
  }
  beforeMount(input, { value: () => figure.value })
  return { figure, input }
}

it('leaves what a Chinese keyboard is just writing alone until that is done', () => {
  const { figure, input } = typing()
  const happens = (moment: string) => {
    if (moment === 'input') figure.value = inPlainSigns(input.value)
    input.dispatchEvent(new Event(moment))
    return input.value
  }
  happens('compositionstart')
  input.value = '１。'
  // The order counts: the figure is already 1. while the input still shows １。, and only the last
  // event lets it through.
  expect([happens('input'), figure.value, happens('compositionend')]).toEqual(['１。', '1.', '1.'])
})

it('lets typing take the place of a figure that has come where all was selected, and else go on where it was', () => {
  const { figure, input } = typing()
  const comes = (text: string) => {
    figure.value = text
    return [input.selectionStart, input.selectionEnd]
  }
  // An empty input counts as all selected, so 16.416 comes selected from 0 to 6, and 9 in its
  // place from 0 to 1.
  expect([comes('16.416'), comes('9')]).toEqual([
    [0, 6],
    [0, 1],
  ])
  input.setSelectionRange(1, 1)
  // The caret stood 0 signs from the end of 9, so it stands 3 - 0 = 3 in 9.5.
  expect(comes('9.5')).toEqual([3, 3])
})
