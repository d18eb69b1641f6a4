import { expect, it } from 'vitest'
import { sent } from '../kit/form/record'
import { goods, inQuantity } from './lines'

it.each([
  ['not counted in pieces', { IsExistVisualUnit: 0, VisualUnitQuantity: '' }, ' '],
  ['not counted in pieces any more', { IsExistVisualUnit: 0, VisualUnitQuantity: 3 }, '3.00'],
  ['counted in pieces, and have none yet', { IsExistVisualUnit: 1, VisualUnitQuantity: '' }, '0.00'],
])('sends the pieces of goods that are %s', (_, row, pieces) => {
  expect(sent(goods(inQuantity), row, {}).VisualUnitQuantity).toBe(pieces)
})
