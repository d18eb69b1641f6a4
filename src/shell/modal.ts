/** A native dialog keeps the focus inside and the page behind it still. */
export const vModal = {
  mounted: (element: HTMLDialogElement) => element.showModal(),
}
