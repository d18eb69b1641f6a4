import { isBlank } from '../../lib/numbers'
import { readable } from '../show'
import { watchSyncEffect, type Directive } from 'vue'

const watching = new WeakMap<HTMLInputElement, () => void>()

/**
 * Shows a value in an input, which follows it by itself: drawing a whole line anew for each typed digit takes a
 * cheap phone too long. `arg` names its field.
 */
export const vValue: Directive<HTMLInputElement, () => string | number | undefined> = {
  beforeMount(input, { value: read, arg = '' }) {
    let isComposing = false
    const write = () => {
      const value = read()
      // Chinese keyboards would put what they are just writing there once more: １２ became 1122.
      if (isComposing) return
      // Servers keep blanks for nothing: what is typed must not stand beside them.
      const text = isBlank(value) ? '' : String(value)
      if (input.value === text) return
      if (input !== document.activeElement) return void (input.value = readable(text, arg))
      // Who is still typing goes on where he is. Where all was selected, he replaces what has come.
      const behind = input.value.length - input.selectionEnd!
      const isSelected = !input.selectionStart && !behind
      input.value = text
      input.setSelectionRange(isSelected ? 0 : text.length - behind, text.length - behind)
    }
    watching.set(input, watchSyncEffect(write))
    // What is put right at once may become what stood there before.
    input.addEventListener('input', write)
    for (const moment of ['compositionstart', 'compositionend'])
      input.addEventListener(moment, () => {
        isComposing = moment === 'compositionstart'
        write()
      })
  },
  unmounted: input => watching.get(input)?.(),
}
