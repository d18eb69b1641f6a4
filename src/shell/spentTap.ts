import { watch } from 'vue'
import { drawn } from '../lib/drawing'
import { modals } from '../lib/modal'
import { windows } from '../lib/windows'

/** The second of two quick taps is not meant for what the first has opened, uncovered or unfolded in its place. */
export function catchSpentTaps() {
  const shield = document.createElement('i')
  shield.className = 'spent-tap'
  shield.popover = 'manual'
  let left = ''
  let top = ''
  let spent = 0
  async function catchNext() {
    await drawn()
    Object.assign(shield.style, { left, top })
    // It must lie in the dialog on top to be reached by a tap, and above what the dialog shows.
    const above = modals.at(-1) ?? document.body
    above.append(shield)
    shield.showPopover?.()
    clearTimeout(spent)
    spent = window.setTimeout(() => shield.remove(), 300)
  }

  const front = () => windows.at(-1)
  watch([front, () => front()?.round, () => front()?.covers.at(-1), () => modals.at(-1)], catchNext)
  addEventListener(
    'click',
    ({ clientX, clientY, target }) => {
      ;[left, top] = [clientX + 'px', clientY + 'px']
      if ((target as Element).closest('[aria-expanded], summary')) void catchNext()
    },
    true,
  )
}
