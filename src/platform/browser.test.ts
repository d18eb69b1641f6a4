import { expect, it } from 'vitest'
import { modelOf } from './browser'

it.each([
  ['(Linux; Android 13; PGT-AN10 Build/HUAWEIPGT; wv) AppleWebKit/537.36', 'PGT-AN10'],
  ['(Linux; U; Android 9; zh-cn; Redmi Note 7 Build/PKQ1) AppleWebKit/537.36', 'Redmi Note 7'],
  ['(iPhone; CPU iPhone OS 17_0 like Mac OS X) AppleWebKit/605.1.15', 'iPhone'],
  ['(Android 13; Mobile; rv:109.0) Gecko/115.0', ''],
])('reads the model of the phone from %s', (system, model) => {
  expect(modelOf(`Mozilla/5.0 ${system}`)).toBe(model)
})
