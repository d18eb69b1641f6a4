/** So long a scanner takes for a letter at most; no hand types six of them as fast. */
const LETTER = 50
const SHORTEST = 6
/** So long nothing comes after its last letter. */
const SILENCE = 200
/** So much counts of a longer pause within a code. */
const HESITATION = 2 * LETTER

/** The scanner ends its codes with a key, as it has done before: then it may hesitate as long as it likes. */
let endsWithKey = false

/**
 * Knows what a hardware scanner types into a field from what a hand does. Its code takes the place of whatever stood
 * there, and `ended` is called for scanners that do not end it with the Enter key. What a hand has typed is for the
 * hand to end. `listeners` belong to the field.
 */
export function scannerInto(ended: (field: HTMLInputElement) => void) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let isCode = false
  /** What a scanner has typed after a pause within its code; no hand ends that as fast with a key. */
  let isRest = false
  /** When the key was pressed whose letter comes next: a busy page gets to know of it later. */
  let pressed: number | undefined
  /** What one hand or scanner types: when it began and went on, and how many letters stood before it and behind it. */
  let typed: { first: number; last: number; before: number; behind: number } | undefined
  const lettersIn = ({ value }: HTMLInputElement) =>
    typed ? value.slice(typed.before, value.length - typed.behind) : ''
  const isQuick = (letters: number) => !!typed && typed.last - typed.first <= LETTER * (letters - 1)

  /** Silence is counted in short rests: after a busy moment what is overdue comes first, and then what was typed in it. */
  function listen(field: HTMLInputElement, left = SILENCE) {
    timer = setTimeout(() => (left > LETTER ? listen(field, left - LETTER) : ended(field)), LETTER)
  }

  function forget() {
    clearTimeout(timer)
    isCode = isRest = false
    typed = undefined
  }

  return {
    listeners: {
      keydown({ key, timeStamp }: KeyboardEvent) {
        const isLetter = key.length === 1 || key === 'Unidentified'
        pressed = isLetter ? timeStamp : undefined
        const isAtOnce = isRest && timeStamp - typed!.last <= LETTER
        endsWithKey ||= (isCode || isAtOnce) && /^(Enter|Tab)$/.test(key)
      },
      beforeinput({ target, timeStamp }: Event) {
        const field = target as HTMLInputElement
        const now = pressed ?? timeStamp
        const pause = typed ? now - typed.last : 0
        if (pause >= SILENCE) {
          const { length } = lettersIn(field)
          // A scanner that hesitates goes on with its code. A hand does so after each letter.
          if (isQuick(length) && (length > 1 || field.value.length === 1)) typed!.first += pause - HESITATION
          else typed = undefined
        }
        const { value, selectionStart, selectionEnd } = field
        const behind = value.length - (selectionEnd ?? value.length)
        typed ??= { first: now, last: now, before: selectionStart ?? 0, behind }
      },
      input(event: Event) {
        const field = event.target as HTMLInputElement
        const now = pressed ?? event.timeStamp
        pressed = undefined
        clearTimeout(timer)
        if (!typed || (event as InputEvent).inputType?.startsWith('delete')) return forget()
        typed.last = now
        const { length } = lettersIn(field)
        isRest = length > 1 && isQuick(length)
        isCode = length >= SHORTEST && isRest
        if (isCode && !endsWithKey) listen(field)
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
