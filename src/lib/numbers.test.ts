/*
 * Pins how typed or sent text becomes an exact decimal, through rounding, arithmetic and parsing.
 * Results are compared as strings, so a lost digit or trailing zero fails.
 */
import { expect, it } from 'vitest'
import { dividedBy, formatnumber, numberOf, plainNumber, sum, times } from './numbers'

it('rounds half up in decimals and keeps the digits', () => {
  // The double lies just below 1.005 and would round to 1.00; Big gets its text instead.
  expect(formatnumber(1.005, 2)).toBe('1.01')
  expect(formatnumber('3', 4)).toBe('3.0000')
  expect(formatnumber(-2.5, 0)).toBe('-3')
  for (const nothing of ['', ' ', undefined, null, 'x', '1,5,2'])
    expect(formatnumber(nothing, 2)).toBe('0.00')
})

it('adds and multiplies exactly', () => {
  expect(sum([0.1, '0.2'])).toBe('0.3')
  expect(sum(['1.5', '', 2, 'x', null])).toBe('3.5')
  // The first two go through Big, being too fine or too large for millionths.
  expect(sum(['0.00000001', '123456789012.5', '0.1', '-0.1'])).toBe('123456789012.50000001')
  // In millionths this total passes 2^53, hence the BigInt.
  expect(sum(Array(1500).fill('99999999.99'))).toBe('149999999985')
  expect(times('0.1', '3')).toBe('0.3')
  expect(dividedBy('1', '8')).toBe('0.125')
  expect(dividedBy('1', '0')).toBeUndefined()
})

it.each([
  ['+3', '3'],
  ['＋３。5', '3.5'],
  ['+1,234.', '1234'],
  ['1,234.5', '1234.5'],
  ['2,375', '2375'],
  ['0,125', '0.125'],
  ['-1，5', '-1.5'],
  ['12,50', '12.50'],
  ['1234,567', '1234.567'],
  [',5', '.5'],
  ['1,23.4', undefined],
  ['1.250.', undefined],
  [',', undefined],
  ['.5', '.5'],
  ['1E-07', '1E-07'],
  ['6E1234567890', undefined],
  ['3+', undefined],
  ['＋', undefined],
])('reads %s as people type it, or a server or a scanner', (typed, expected) => {
  expect(plainNumber(typed)).toBe(expected)
  // Big throws on text it can't parse, so refused text must become 0 first.
  expect(() => numberOf(typed)).not.toThrow()
})

it('makes no sum of figures of which one is hidden', () => {
  expect([sum(['1.5', '***', '2']), formatnumber('***', 2)]).toEqual(['***', '***'])
})
