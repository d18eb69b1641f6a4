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
  let held = ''
  let first = 0
  let mended = false

  return (event: Event) => {
    const field = event.target as HTMLInputElement
    const { value } = field
    // Some keyboards compose what they type, so an event tells less than the field.
    const goesOn = held && value !== held && value.startsWith(held)
    if ((event as InputEvent).inputType?.startsWith('delete')) mended = true
    else if (!goesOn) {
      first = event.timeStamp
      mended = false
    }
    held = value
    clearTimeout(timer)
    const quick = !mended && event.timeStamp - first <= LETTER * value.length
    if (quick && value.length >= SHORTEST) timer = setTimeout(() => ended(field), SILENCE)
  }
}
