/** So long a scanner takes for a letter at most; no hand types six of them as fast. */
const LETTER = 50
const SHORTEST = 6
/** So long nothing comes after its last letter. */
const SILENCE = 200

/**
 * Tells when a hardware scanner has typed a code into a field, for those that do not end it with the Enter key.
 * What a hand has typed, wholly or in part, is for the hand to end. The result listens to the field's input events.
 */
export function scannerEnds(ended: (field: HTMLInputElement) => void) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let first = 0
  let letters = 0

  return (event: Event) => {
    const field = event.target as HTMLInputElement
    const { data, inputType = '', isComposing } = event as InputEvent
    const typed = isComposing || inputType.startsWith('delete') ? 0 : (data ?? field.value).length
    // The field holds nothing else: a code begins.
    if (typed === field.value.length) {
      first = event.timeStamp
      letters = 0
    }
    letters += typed
    const quick = event.timeStamp - first <= LETTER * letters
    clearTimeout(timer)
    if (quick && letters === field.value.length && letters >= SHORTEST)
      timer = setTimeout(() => ended(field), SILENCE)
  }
}
