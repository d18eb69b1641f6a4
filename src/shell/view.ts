import { phone } from '../platform'

/** Pixels below which a page has no room to spare, and none for a bar beside the keyboard. */
const LOW = 540
const LOWEST = 400

/** Keeps pages, dialogs and toasts on what the keyboard leaves of the screen; the theme knows how. */
export function followView() {
  let before = 0
  phone.onView(({ above, below, height, keyboard }) => {
    const { style, classList } = document.documentElement
    style.setProperty('--above', above + 'px')
    style.setProperty('--below', below + 'px')
    classList.toggle('low', height < LOW)
    classList.toggle('barless', keyboard && height < LOWEST)
    // What is typed into may have been covered.
    if (keyboard && height !== before)
      requestAnimationFrame(() => document.activeElement?.scrollIntoView({ block: 'nearest' }))
    before = height
  })
}
