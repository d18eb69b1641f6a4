import type { Row } from '../answers.ts'
import { isCode } from '../masters.ts'
import { random } from '../random.ts'

const comma = (figure: string) => figure.replace(/\B(?=(\d{3})+\.)/g, ',')

/**
 * Many hands have written the server: each controller tells flags, figures and codes in a way of its own.
 * A price may come as "12,800.00".
 */
export function dialectOf(controller: string) {
  const { one, likely } = random('words of ' + controller)
  const flag = one([(on: boolean) => on, Number, (on: boolean) => String(Number(on)), String])
  const figuresAsTexts = likely(0.5)
  const padded = likely(0.5)

  function word(field: string, value: unknown) {
    if (typeof value === 'boolean') return flag(value)
    if (typeof value === 'number' && figuresAsTexts) {
      if (field.endsWith('Price')) return comma(value.toFixed(4))
      if (/(Quantity|Money)$/.test(field)) return value.toFixed(field.endsWith('Money') ? 2 : 4)
    }
    return padded && typeof value === 'string' && value && isCode(field) ? value.padEnd(10) : value
  }
  /** Everything that an answer holds, in the controller's words. */
  function say<Said>(said: Said, field = ''): Said {
    if (Array.isArray(said)) return said.map(item => say<unknown>(item, field)) as Said
    if (said === null || typeof said !== 'object') return word(field, said) as Said
    const told: Row = {}
    for (const [key, value] of Object.entries(said)) told[key] = say<unknown>(value, key)
    return told as Said
  }
  return say
}
