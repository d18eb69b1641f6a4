/*
 * Checks that two simultaneous calls over the same found notes tell the unfinished one once and
 * take it out of the store, while a bill with nothing `left` stays there untold.
 */
import { expect, it } from 'vitest'
import { loggedInPhone, told } from '../testing'
import { tellWhatIsLeft } from './left'
import { unsent } from './stores'

it('is told once, though the form and the start of the app find the note together', async () => {
  loggedInPhone()
  await unsent.change('photos 1', () => ({ says: '报销申请：图片还没有全部上传。', left: '图片' }))
  await unsent.change('bill 2', () => ({ says: '新建调拨出库 3行' }))
  const found = await unsent.find()
  await Promise.all([tellWhatIsLeft(found), tellWhatIsLeft(found)])
  expect(told()).toEqual([expect.stringContaining('报销申请：图片还没有全部上传。')])
  expect((await unsent.find()).map(({ name }) => name)).toEqual(['bill 2'])
})
