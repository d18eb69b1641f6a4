/**
 * Selects what a field holds as a tap brings the cursor there, so that typing replaces it, and again whenever it is
 * tapped later: only a tap into what is selected places the cursor.
 */
export function selectAll(field: HTMLInputElement) {
  field.select()
  let selects = true
  const left = new AbortController()
  const on = (event: string, does: () => void) => field.addEventListener(event, does, left)
  on('pointerdown', () => (selects = field.selectionStart !== 0 || field.selectionEnd !== field.value.length))
  on('click', () => {
    const { value } = field
    // WebKit takes a selection only after the tap. What is typed before that must not be replaced by the next digit.
    if (selects) setTimeout(() => field.value === value && field.select())
  })
  on('blur', () => left.abort())
}

/**
 * A tap leaves an invisible cursor in the text that it hits. As soon as something lies above that page, Chromium looks
 * through all of it for a better place, with each redraw. What has been selected stays, to be copied.
 */
export function dropCursors() {
  addEventListener(
    'click',
    () => {
      const selection = getSelection()
      if (selection?.isCollapsed && !document.activeElement?.matches(':read-write'))
        selection.removeAllRanges()
    },
    true,
  )
}
