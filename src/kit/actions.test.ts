/*
 * Checks that `agreed` answers false once the document has changed, with a question open or
 * without one, and that it closes no dialog but its own.
 */
import { expect, it } from 'vitest'
import { ref } from 'vue'
import { alert, tips } from '../lib/tips'
import { loggedInPhone, openPage, settle } from '../testing'
import { agreed } from './actions'

it.each([
  ['takes its question back', '确认提交吗？'],
  ['goes no further', undefined],
])('%s when a document changes, and leaves alone what else is to be read', async (_, confirm) => {
  loggedInPhone()
  const price = ref(1)
  const seen = {
    name: 'DD-7',
    look: () => Promise.resolve(() => (price.value = 2)),
    news: () => (price.value === 1 ? [] : ['单价 2']),
  }
  const going = agreed(openPage('a/X'), seen, { confirm })
  // Opened after the question, so it is the topmost: closing whatever lies last would take this
  // one away.
  void alert('条码不存在')
  await settle()
  expect(tips.dialogs.map(({ text }) => text)).toEqual(['条码不存在', expect.stringContaining('单价 2')])
  expect(await going).toBe(false)
})
