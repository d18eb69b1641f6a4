/*
 * Plays a second tab by writing another username under open pages: requests are then held back,
 * and drafts stay with the user before until `takeOver()` runs.
 */
import { expect, it, vi } from 'vitest'
import { loggedInPhone, openPage, serve, settle } from '../testing'
import { ask, post } from './server'
import { baseStorage, runtimeStorage } from './stores'
import { identity, takeOver } from './user'

it('leaves its pages and drafts to a user when another tab logs somebody else in', async () => {
  const { packages } = loggedInPhone()
  const restart = vi.spyOn(packages, 'restart')
  const server = serve()
  openPage('Trustee/NKStockIn')
  runtimeStorage.setItem('modules', 'as they were')
  await ask('/X/Check')
  const [own] = server.calls.splice(0)
  expect([own!.body.userName, restart.mock.calls]).toEqual(['U01', []])

  const { userName } = identity()
  baseStorage.setItem('username', 'U02')
  void ask('/X/Check')
  void post('/X/Scan', { userName })
  runtimeStorage.setItem('modules', 'come meanwhile')
  await settle()
  // One restart for two requests: `restarting` is set by then.
  expect([server.calls, restart.mock.calls.length]).toEqual([[], 1])

  takeOver()
  expect(runtimeStorage.keys()).toEqual([])
  await ask('/X/Check')
  expect(server.calls[0]!.body.userName).toBe('U02')
  // What was written after the name had changed went to the owner of the pages, U01, so it is
  // found here again.
  baseStorage.setItem('username', 'U01')
  takeOver()
  expect(runtimeStorage.getItem('modules')).toBe('come meanwhile')
})
