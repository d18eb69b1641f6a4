/*
 * Checks signs of waiting, dialogs and short messages by what stands in `tips`, without drawing a
 * page. That object is shared by all tests, so its lists are emptied before each one. Dialogs are
 * answered by calling their `close` with the number of a button, or -1 for going back.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { openPage, phoneInMemory } from '../testing'
import { alert, confirm, prompt, refuse, showTopTip, signOfWaiting, tips, toast, waiting } from './tips'
import { PageWindow } from './windows'

beforeEach(() => {
  phoneInMemory()
  Object.assign(tips, { waiting: [], dialogs: [], toasts: [] })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('shows a sign of waiting on its own page alone, and on every page when the whole app waits', () => {
  const list = openPage('a/list')
  const done = waiting(list, 'list')
  expect(signOfWaiting()?.text).toBe('list')
  const bill = list.openNew('bill')!
  expect(signOfWaiting(), 'the page above is free').toBeUndefined()
  waiting(PageWindow.create('a/tab', {}, {}, bill), 'part of the bill')
  expect(signOfWaiting()?.text).toBe('part of the bill')
  const updated = waiting(undefined, 'app')
  // This sign is newer than that of the app and must still give way to it; a dialog goes before
  // both.
  waiting(bill, 'bill')
  expect(signOfWaiting()?.text).toBe('app')
  void alert('a question comes first')
  expect(signOfWaiting()).toBeUndefined()
  tips.dialogs[0]!.close(0)
  updated()
  expect(signOfWaiting()?.text).toBe('bill')
  // The sign of the bill is never ended by its own function: leaving the page is enough to be rid
  // of it.
  bill.back()
  done()
  expect(signOfWaiting()).toBeUndefined()
})

it('knows which button confirms, and closes a dialog once', async () => {
  const answers = [
    ...[confirm('a'), confirm('b', ['取消', '立即升级'], 1)],
    ...[prompt('c', 'old'), prompt('d', 'old')],
  ]
  const [first, second, third, fourth] = tips.dialogs
  expect(tips.dialogs.map(({ buttons, yes }) => buttons[yes])).toEqual(['确定', '立即升级', '确定', '确定'])
  first!.close(0)
  // The second closing must neither change the answer `true` nor take away another dialog, so
  // three of four remain.
  first!.close(-1)
  expect(tips.dialogs).toHaveLength(3)
  second!.close(1)
  third!.input = 'new'
  third!.close(-1)
  fourth!.input = 'new'
  fourth!.close(0)
  expect(await Promise.all(answers), 'going back loses no text').toEqual([true, true, 'new', undefined])
})

it('leaves a refusal that takes time to read on the screen', () => {
  const long = '第3行货品的库存不足：可用12.5千克，本单需要40千克，请先办理调拨'
  for (const reason of ['已审核', long]) refuse(reason)
  expect([tips.toasts, tips.dialogs].map(all => all.map(({ text }) => text))).toEqual([['已审核'], [long]])
})

it('leaves a few words on the screen until they could be read there', async () => {
  vi.useFakeTimers()
  let isDark = true
  const frames: (() => void)[] = []
  // While the screen is dark, frames are only collected and none is drawn, so the ten minutes that
  // follow must not count as time to read.
  vi.stubGlobal('requestAnimationFrame', (draw: () => void) =>
    isDark ? frames.push(draw) : setTimeout(draw, 16),
  )
  toast('创建成功!')
  showTopTip('请输入密码')
  const said = () => [tips.toasts.length, tips.top]
  await vi.advanceTimersByTimeAsync(600_000)
  expect(said()).toEqual([1, '请输入密码'])
  isDark = false
  frames.forEach(draw => draw())
  // Time counts from the first frames drawn: both messages still stand after 2.4 s and are gone
  // after 3 s.
  await vi.advanceTimersByTimeAsync(2400)
  expect(said()).toEqual([1, '请输入密码'])
  await vi.advanceTimersByTimeAsync(600)
  expect(said()).toEqual([0, ''])
})
