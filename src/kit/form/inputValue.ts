import { isBlank, plainNumber } from '../../lib/numbers'
import { short } from '../show'
import { watchSyncEffect, type Directive } from 'vue'

const watching = new WeakMap<HTMLInputElement, () => void>()

/**
 * Shows a value in an input, which follows it by itself: drawing a whole line anew for each typed digit takes a
 * cheap phone too long.
 */
export const vValue: Directive<HTMLInputElement, () => string | number | undefined> = {
  beforeMount(input, { value: read }) {
    const write = () => {
      const value = read()
      // Servers keep blanks for nothing: what is typed must not stand beside them.
      const text = isBlank(value) ? '' : String(value)
      if (input.value !== text)
        input.value = input.inputMode === 'decimal' ? short(plainNumber(text) ?? text) : text
    }
    watching.set(input, watchSyncEffect(write))
    // What is put right at once may become what stood there before.
    input.addEventListener('input', write)
  },
  unmounted: input => watching.get(input)?.(),
}
