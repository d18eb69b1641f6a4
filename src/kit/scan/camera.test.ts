/*
 * Opens the one-code camera above a page that awaits its answer: taking a code closes the camera
 * and resolves to it, going back without one resolves to undefined.
 */
import { expect, it } from 'vitest'
import { windows } from '../../lib/windows'
import { loggedInPhone, openPage } from '../../testing'
import { oneCode } from './camera'

it('hands one code back, or none', async () => {
  loggedInPhone()
  const below = openPage('a/Below')
  function open() {
    const answer = below.answerOf<string>('camera')
    const window = windows.at(-1)!
    return { answer, window, ...oneCode('', '').definition!.reads(window) }
  }
  const read = open()
  read.take('A1')
  expect(await read.answer).toBe('A1')
  const left = open()
  left.window.back()
  expect(await left.answer).toBeUndefined()
})
