import { expect, it, vi } from 'vitest'
import { ref, type DirectiveBinding } from 'vue'
import { inPlainSigns } from '../../lib/numbers'
import { vValue } from './inputValue'

it('leaves what a Chinese keyboard is just writing alone until that is done', () => {
  const figure = ref('')
  const input = Object.assign(new EventTarget(), { value: '', selectionEnd: 0, setSelectionRange() {} })
  vi.stubGlobal('document', { activeElement: input })
  const { beforeMount } = vValue as {
    beforeMount: (input: object, binding: Partial<DirectiveBinding>) => void
  }
  beforeMount(input, { value: () => figure.value })
  const happens = (moment: string) => {
    if (moment === 'input') figure.value = inPlainSigns(input.value)
    input.dispatchEvent(new Event(moment))
    return input.value
  }
  happens('compositionstart')
  input.value = '１，'
  expect([happens('input'), figure.value, happens('compositionend')]).toEqual(['１，', '1.', '1.'])
})
