/**
 * Resolves when the next frame has been drawn, at once where nothing draws. Beginning a call or touching the
 * address takes a cheap phone longer than drawing a page, so the page goes first.
 */
export const drawn = () =>
  new Promise<void>(resolve => {
    if (typeof requestAnimationFrame === 'undefined') resolve()
    else requestAnimationFrame(() => setTimeout(resolve))
  })
