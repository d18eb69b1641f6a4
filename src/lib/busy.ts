import { ref } from 'vue'
import { tell } from './server'

/**
 * Lets a page do one thing at a time: while a save or an action is on its way, further taps do nothing.
 * A call without an answer is told to the user, and the page stays as it was.
 */
export function oneAtATime() {
  const busy = ref(false)
  async function alone(work: () => Promise<void>) {
    if (busy.value) return
    busy.value = true
    try {
      await work()
    } catch (failure) {
      tell(failure)
    } finally {
      busy.value = false
    }
  }
  return { busy, alone }
}
