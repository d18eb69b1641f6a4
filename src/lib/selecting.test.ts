import { expect, it, vi } from 'vitest'
import { selectAll } from './selecting'

it.each([
  ['5', 2],
  ['1', 1],
])('selects a field again after the tap, but nothing that has been typed since: %s', (value, times) => {
  vi.useFakeTimers()
  const field = Object.assign(new EventTarget(), { value: '5', select: vi.fn() })
  selectAll(field as unknown as HTMLInputElement)
  field.dispatchEvent(new Event('click'))
  field.value = value
  vi.runAllTimers()
  expect(field.select).toHaveBeenCalledTimes(times)
})
