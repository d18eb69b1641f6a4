import Big from 'big.js'

Big.DP = 10
Big.RM = Big.roundHalfUp

/** What people type into a number field, or a server sends: "", " ", "12.50", 3. */
export type Amount = string | number | null | undefined

const NUMBER = /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?$/i

/** The number in a field; 0 where there is none. */
export function numberOf(value: Amount): Big {
  const text = String(value ?? '').trim()
  return new Big(NUMBER.test(text) ? text : 0)
}

export const isZero = (value: Amount) => numberOf(value).eq(0)

/** Rounds half up to `digits` decimals and keeps them all: 3 becomes "3.0000". */
export const formatnumber = (value: Amount, digits: number) => numberOf(value).toFixed(digits)

const plain = (value: Big) => value.toFixed()

export const times = (one: Amount, other: Amount) => plain(numberOf(one).times(numberOf(other)))

/** Undefined where the divisor is missing or 0. */
export const dividedBy = (one: Amount, other: Amount) =>
  isZero(other) ? undefined : plain(numberOf(one).div(numberOf(other)))

/**
 * The exact sum. Short decimals are added as whole numbers of their smallest unit, which keeps a bill of
 * hundreds of lines as quick as one of three.
 */
export function sum(values: Iterable<Amount>): string {
  let units = 0
  let rest = new Big(0)
  for (const value of values) {
    const number = typeof value === 'number' ? value : Number(value ?? 0)
    const scaled = Math.round(number * 1e6)
    if (Math.abs(scaled) < 1e14 && scaled / 1e6 === number) units += scaled
    else rest = rest.plus(numberOf(value))
  }
  return plain(rest.plus(new Big(units).div(1e6)))
}
