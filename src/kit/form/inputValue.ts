import { watchSyncEffect, type Directive } from 'vue'

const watching = new WeakMap<HTMLInputElement, () => void>()

/**
 * Shows a value in an input, which follows it by itself: drawing a whole line anew for each typed digit takes a
 * cheap phone too long.
 */
export const vValue: Directive<HTMLInputElement, () => string | number | undefined> = {
  beforeMount(input, { value: read }) {
    const stop = watchSyncEffect(() => {
      const text = String(read() ?? '')
      if (input.value !== text) input.value = text
    })
    watching.set(input, stop)
  },
  unmounted: input => watching.get(input)?.(),
}
