import { shallowReactive } from 'vue'
import { NoAnswer } from './server'

/** What a page shows once the server has told it, or why it has not. What it has told before stays until then. */
export function loading<Content>(ask: () => Promise<Content>) {
  const state = shallowReactive({ content: undefined as Content | undefined, failed: '', loading: false })
  let latest = 0
  async function load() {
    const question = ++latest
    Object.assign(state, { failed: '', loading: true })
    try {
      const content = await ask()
      if (question === latest) state.content = content
    } catch (failure) {
      if (!(failure instanceof NoAnswer)) throw failure
      if (question === latest) state.failed = failure.message
    } finally {
      if (question === latest) state.loading = false
    }
  }
  return { state, load }
}
