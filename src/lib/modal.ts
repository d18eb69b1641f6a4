import { shallowReactive } from 'vue'

/** The native dialogs that are open, the one on top last: all else on the screen is dead to a tap. */
export const modals = shallowReactive<HTMLDialogElement[]>([])

/** A native dialog keeps the focus inside and the page behind it still, and gives the focus back when it closes. */
export const vModal = {
  mounted(element: HTMLDialogElement) {
    element.showModal()
    modals.push(element)
  },
  beforeUnmount(element: HTMLDialogElement) {
    element.close()
    modals.splice(modals.indexOf(element), 1)
  },
}
