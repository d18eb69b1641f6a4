/*
 * Checks which pieces a goods line sends, from a bare row and after a typed value.
 */
import { expect, it } from 'vitest'
import { sent } from '../kit/form/record'
import { fillIn } from '../kit/form/rules'
import { goods, inQuantity } from './lines'
import { salesLines } from './sales'

// A flag of 0 does not drop pieces that are already noted: 3 is still sent, as 3.00.
it.each([
  ['not counted in pieces', { IsExistVisualUnit: 0, VisualUnitQuantity: '' }, ' '],
  ['not counted in pieces any more', { IsExistVisualUnit: 0, VisualUnitQuantity: 3 }, '3.00'],
  ['counted in pieces, and have none yet', { IsExistVisualUnit: 1, VisualUnitQuantity: '' }, '0.00'],
])('sends the pieces of goods that are %s', (_, row, pieces) => {
  expect(sent(goods(inQuantity), row, {}).VisualUnitQuantity).toBe(pieces)
})

it.each([
  [{ OutQuantity: '1' }, '0.33'],
  [{ VisualUnitQuantity: '1.125' }, '1.125'],
])('sends the pieces of sold goods as they stand there after %j', (typed, pieces) => {
  // One unit at rate 3 makes 0.333 pieces, cut to 0.33; typed pieces keep their third decimal.
  const { fields, rules = [] } = salesLines()
  const row = { UnitBaseRate: 3, IsExistVisualUnit: 1 }
  fillIn(row, typed, rules)
  expect(sent(fields, row, {}).VisualUnitQuantity).toBe(pieces)
})
