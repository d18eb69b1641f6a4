import Big from 'big.js'

/** Quotients are at least as exact as the numbers that are sent. */
Big.DP = 20
Big.RM = Big.roundHalfUp

/** What people type into a number field, or a server sends: "", " ", "12.50", "1,234.5", 3. */
export type Amount = string | number | null | undefined

/** Servers write tiny figures as 1E-07. What a scanner types with a longer exponent is a code. */
const NUMBER = /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d\d?)?$/i
const IN_THOUSANDS = /^[+-]?[1-9]\d{0,2}(,\d{3})+(\.\d*)?$/

/** Chinese keyboards give digits and signs of full width, and a full stop of their own. */
export const inPlainSigns = (typed: string) =>
  typed
    .replace(/[！-～]/g, letter => String.fromCharCode(letter.charCodeAt(0) - 0xfee0))
    .replaceAll('。', '.')

/** Some keyboards have a comma as their only decimal key: it is a point wherever it can't part thousands. */
const withoutComma = (text: string) =>
  IN_THOUSANDS.test(text) ? text.replaceAll(',', '') : text.replace(/^([+-]?\d*),(?=\d*$)/, '$1.')

/** The text of a number as computers write it; undefined where there is none. */
export function plainNumber(value: Amount) {
  const typed = String(value ?? '').trim()
  const text = NUMBER.test(typed) ? typed : withoutComma(inPlainSigns(typed))
  return NUMBER.test(text) ? text.replace(/^\+|\.$/g, '') : undefined
}

export const isNumber = (value: Amount) => plainNumber(value) !== undefined

export const isBlank = (value: unknown) => String(value ?? '').trim() === ''

/** So a figure comes that the user may not see. What it would be a part of is told so, too. */
export const HIDDEN = '***'
export const isHidden = (value: Amount) => String(value ?? '').trim() === HIDDEN

/** The number in a field; 0 where there is none. */
export const numberOf = (value: Amount) => new Big(plainNumber(value) ?? 0)

export const isZero = (value: Amount) => numberOf(value).eq(0)

/** Rounds half up to `digits` decimals and keeps them all: 3 becomes "3.0000". */
export const formatnumber = (value: Amount, digits?: number) =>
  isHidden(value) ? String(value) : numberOf(value).toFixed(digits)

/** Money with two decimals, and a price with more where it has more: 148.00, 0.0235. */
export function formatMoney(value: Amount) {
  const money = numberOf(value)
  return formatnumber(value, money.eq(money.round(2)) ? 2 : undefined)
}

const plain = (value: Big) => value.toFixed()

export const times = (one: Amount, other: Amount) => plain(numberOf(one).times(numberOf(other)))
export const minus = (one: Amount, other: Amount) => plain(numberOf(one).minus(numberOf(other)))

/** Undefined where the divisor is missing or 0. */
export const dividedBy = (one: Amount, other: Amount) =>
  isZero(other) ? undefined : plain(numberOf(one).div(numberOf(other)))

/**
 * The exact sum. Short decimals are added as whole numbers of their smallest unit, which keeps a bill of
 * hundreds of lines as quick as one of three.
 */
export function sum(all: readonly Amount[]): string {
  let units = 0n
  let rest = new Big(0)
  for (const value of all) {
    const number = typeof value === 'number' ? value : Number(value ?? 0)
    const scaled = Math.round(number * 1e6)
    if (Math.abs(scaled) < 1e14 && scaled / 1e6 === number) units += BigInt(scaled)
    else if (isHidden(value)) return String(value)
    else rest = rest.plus(numberOf(value))
  }
  return plain(rest.plus(new Big(units).div(1e6)))
}
