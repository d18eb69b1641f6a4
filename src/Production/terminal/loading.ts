import { shallowReactive } from 'vue'
import { NoAnswer } from '../../lib/server'

/** What a page shows once the server has told it, or why it has not. */
export function loading<Told>(ask: () => Promise<Told>) {
  const state = shallowReactive({ told: undefined as Told | undefined, failed: '' })
  return {
    state,
    async load() {
      state.failed = ''
      try {
        state.told = await ask()
      } catch (failure) {
        if (!(failure instanceof NoAnswer)) throw failure
        state.failed = failure.message
      }
    },
  }
}
