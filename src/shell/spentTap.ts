import { watch } from 'vue'
import { drawn } from '../lib/drawing'
import { modals } from '../lib/modal'
import { windows } from '../lib/windows'

/** The second of two quick taps is not meant for what the first has opened or uncovered in its place. */
export function catchSpentTaps() {
  const shield = document.createElement('i')
  shield.className = 'spent-tap'
  shield.popover = 'manual'
  let left = ''
  let top = ''
  addEventListener('click', ({ clientX, clientY }) => ([left, top] = [clientX + 'px', clientY + 'px']), true)

  let spent = 0
  const front = () => windows.at(-1)
  watch([front, () => front()?.round, () => front()?.covers.at(-1), () => modals.at(-1)], async () => {
    await drawn()
    Object.assign(shield.style, { left, top })
    // It must lie in the dialog on top to be reached by a tap, and above what the dialog shows.
    const above = modals.at(-1) ?? document.body
    above.append(shield)
    shield.showPopover?.()
    clearTimeout(spent)
    spent = window.setTimeout(() => shield.remove(), 300)
  })
}
