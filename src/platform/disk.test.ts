/*
 * Checks that texts changed while the disk is silent survive closing and reopening, and that a
 * late removal spares a newer text. Fake timers run the waiting, so `outcome` must move the clock.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { newDisk } from './testing'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** What has come of something a while later. */
async function outcome<T>(work: Promise<T>) {
  // Caught before the clock moves, so a failure during the wait comes back as its message.
  const ended = work.catch((failure: Error) => failure.message)
  // Longer than the 2000 ms of `PATIENCE`, so a silent disk has been given up by then.
  await vi.advanceTimersByTimeAsync(5000)
  return ended
}

it('keeps on a silent disk what it has known, and tells where it knows nothing', async () => {
  const phone = newDisk()
  const { disk, close } = phone.open()
  await outcome(disk.change('A', () => '1'))
  expect(await outcome(disk.find(''))).toEqual([['A', '1']])
  phone.is('silent')
  await outcome(disk.change('A', text => text + '2'))
  expect(await outcome(disk.find(''))).toEqual([['A', '12']])
  close()
  const next = phone.open()
  expect(await outcome(next.disk.find('A'))).toEqual([['A', '12']])
  expect(await outcome(next.disk.find('B'))).toBe('The disk is silent')
  await outcome(Promise.resolve(phone.is('well')))
  expect(await outcome(next.disk.find('B'))).toEqual([])
})

it('takes out with what was to go nothing that has come in its place', async () => {
  const phone = newDisk()
  const { disk, close } = phone.open()
  phone.is('silent')
  await outcome(disk.change('A', () => undefined))
  close()
  const next = phone.open().disk
  // Not awaited, so the change below queues ahead of the removal that this search starts in its
  // own turn. That removal then finds '1' waiting and puts it back.
  void outcome(next.find(''))
  await outcome(next.change('A', () => '1'))
  await outcome(Promise.resolve(phone.is('well')))
  expect(await outcome(next.find(''))).toEqual([['A', '1']])
})
