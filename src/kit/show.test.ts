/*
 * Checks the text that show fills in from a single row.
 */
import { expect, it } from 'vitest'
import { show } from './show'

it('shows values between words, codes without their padding, and flags as 是 or 否', () => {
  // The blank after ZZ01 gets trimmed, and null leaves nothing for {gone}.
  const row = { name: '传动主轴', code: 'ZZ01 ', checked: '1', bucket: 0, gone: null }
  expect(show('{name}（{code}）质检{checked?}预备{bucket?}{gone?}{gone}', row)).toBe(
    '传动主轴（ZZ01）质检是预备否否',
  )
})
