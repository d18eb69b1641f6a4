import { ref } from 'vue'

/** How far a finger pulls before letting go asks anew, and how far the mark follows it. */
const ENOUGH = 64
const FARTHEST = 96

/**
 * Lets a finger at the top of a list pull it down to ask anew. It only watches the touches, so that
 * scrolling never waits for it.
 */
export function pullDown(isAtTop: () => boolean, refresh: () => unknown) {
  const pulled = ref(0)
  const refreshing = ref(false)
  let from: number | undefined

  return {
    pulled,
    refreshing,
    enough: () => pulled.value >= ENOUGH,
    start(touch: TouchEvent) {
      from =
        touch.touches.length === 1 && !refreshing.value && isAtTop() ? touch.touches[0]!.clientY : undefined
    },
    move(touch: TouchEvent) {
      if (from === undefined) return
      if (isAtTop()) pulled.value = Math.min(Math.max((touch.touches[0]!.clientY - from) / 2, 0), FARTHEST)
      else from = undefined
    },
    async end() {
      from = undefined
      const asks = pulled.value >= ENOUGH
      pulled.value = 0
      if (!asks) return
      refreshing.value = true
      try {
        await refresh()
      } finally {
        refreshing.value = false
      }
    },
  }
}
