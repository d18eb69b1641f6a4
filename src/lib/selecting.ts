/**
 * Selects what a field holds as a tap brings the cursor there, so that typing replaces it. WebKit drops the
 * selection as the tap ends, and takes another one only after that.
 */
export function selectAll(field: HTMLInputElement) {
  field.select()
  const { value } = field
  // A busy phone takes what is typed before it comes to that: the next digit must not replace it.
  const again = () => setTimeout(() => field.value === value && field.select())
  field.addEventListener('click', again, { once: true })
  // The next tap places the cursor.
  field.addEventListener('pointerdown', () => field.removeEventListener('click', again), { once: true })
}
