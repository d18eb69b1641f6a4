/** So long a scanner takes for a letter at most; no hand types six of them as fast. */
const LETTER = 50
const SHORTEST = 6
/** So long nothing comes after its last letter. */
const SILENCE = 200

/**
 * Knows what a hardware scanner types into a field from what a hand does. Its code takes the place of whatever stood
 * there, and `ended` is called for scanners that do not end it with the Enter key. What a hand has typed is for the
 * hand to end. `listeners` belong to the field.
 */
export function scannerInto(ended: (field: HTMLInputElement) => void) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let isCode = false
  /** When the letters since the last pause began and went on, and how many stood before and behind them. */
  const letters = { first: 0, last: -Infinity, before: 0, behind: 0 }
  const lettersIn = ({ value }: HTMLInputElement) =>
    value.slice(letters.before, value.length - letters.behind)

  function forget() {
    clearTimeout(timer)
    isCode = false
    letters.last = -Infinity
  }

  return {
    listeners: {
      beforeinput({ target, timeStamp }: Event) {
        if (timeStamp - letters.last < SILENCE) return
        const { value, selectionStart, selectionEnd } = target as HTMLInputElement
        const behind = value.length - (selectionEnd ?? value.length)
        Object.assign(letters, { first: timeStamp, before: selectionStart ?? 0, behind })
      },
      input(event: Event) {
        const field = event.target as HTMLInputElement
        forget()
        if ((event as InputEvent).inputType?.startsWith('delete')) return
        letters.last = event.timeStamp
        const { length } = lettersIn(field)
        isCode = length >= SHORTEST && event.timeStamp - letters.first <= LETTER * length
        if (isCode) timer = setTimeout(() => ended(field), SILENCE)
      },
    },
    /** The text of a field that is done with. */
    textOf(field: HTMLInputElement) {
      const text = isCode ? lettersIn(field) : field.value
      forget()
      return text
    },
  }
}
