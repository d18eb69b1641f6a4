/*
 * Checks that missing places count as 0, that only the first number makes a step major, and that
 * an older server gives undefined.
 */
import { expect, it } from 'vitest'
import { compareVersion } from './versions'

it.each([
  ['1.2.3', '1.2.3', undefined],
  ['1.2', '1.2.0', undefined],
  ['1.9.0', '1.10', 'minor'],
  ['1.2', '1.2.0.1', 'minor'],
  ['1.9', '2.0', 'major'],
  ['2.0', '1.9.9', undefined],
  ['1.0', '', undefined],
])('from %s to %s is a step: %s', (local, server, step) => {
  expect(compareVersion(local, server)).toBe(step)
})
