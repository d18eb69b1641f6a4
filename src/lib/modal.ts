import { shallowReactive } from 'vue'
import { drawn } from './drawing'

/** The native dialogs that are open, the one on top last: all else on the screen is dead to a tap. */
export const modals = shallowReactive<HTMLDialogElement[]>([])

const opened = new WeakMap<HTMLDialogElement, Element | null>()

/** A native dialog keeps the focus inside and the page behind it still, and gives the focus back when it closes. */
export const vModal = {
  mounted(element: HTMLDialogElement) {
    opened.set(element, document.activeElement)
    element.showModal()
    modals.push(element)
  },
  beforeUnmount(element: HTMLDialogElement) {
    element.close()
    modals.splice(modals.indexOf(element), 1)
    // The button that has opened it takes no focus until its page knows the answer.
    void drawn().then(() => {
      const opener = opened.get(element)
      if (document.activeElement === document.body && opener instanceof HTMLElement)
        opener.focus({ preventScroll: true })
    })
  },
}
