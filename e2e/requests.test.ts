/*
 * Tests what a workshop asks for and what it hands over. The first test writes a material request
 * for a task, with a place and batch for its goods, and takes it through correction, submission,
 * withdrawal and deletion. The second hands over finished and assembled goods. Besides the pages,
 * both check the bodies that were sent, where quantities are text with four decimals.
 */
import { expect, it } from 'vitest'
import {
  button,
  cards,
  choose,
  decide,
  goTo,
  lines,
  linesOf,
  openNewest,
  refused,
  save,
  tab,
} from './forms.ts'
import { phones, small } from './phone.ts'

const phone = phones()

it('asks for the material of a task, each from its warehouse, and takes the request back', async () => {
  const page = await phone.openAsKeeper('#/main')
  await page.getByText('生产报工').click()
  await button(page, '选择任务领料').click()
  await button(page, '创建').click()
  await page.getByText('请选择单据!').waitFor()
  await cards(page, '行星减速机').first().click()
  await button(page, '创建').click()

  const places = lines(page, '行星架组件').getByRole('button', { name: '仓库' })
  await places.filter({ hasText: '请选择' }).waitFor()
  await places.click()
  const place = page.getByRole('dialog').getByText('原材料库 A架4层')
  // The batch is the last word of the entry, read before the tap. It must then show in the line
  // and be sent as its ProductNumber.
  const batch = (await place.textContent())!.split(' ').at(-1)!
  await place.click()
  await lines(page, '行星架组件').getByText('A架4层').waitFor()
  await lines(page, '行星架组件').getByText(batch).waitFor()
  // The quantity is emptied on purpose. The missing request type is reported first, and only once
  // it is chosen does the form complain about the third line.
  await lines(page, '深沟球轴承').getByLabel('数量').fill('')
  await refused(page, '请填写申请类型', '申请类型')
  await choose(page, '申请类型', '生产领料')
  await refused(page, '第3条货品数量未填写', '数量')
  await lines(page, '深沟球轴承').getByLabel('数量').fill('12.5')
  await lines(page, '深沟球轴承').getByRole('button', { name: '仓库' }).click()
  await page.getByRole('dialog').getByText('临时周转仓库').click()
  // The total covers all four lines: 10 for the first, 12.5 for the third, and so 50 for the other
  // two together.
  await page.getByText('数量 72.5').waitFor()
  await save(page)

  const [sent] = await phone.sent('/erp/SCPickApprise/Insert')
  // Arrays must match in length here, so the empty object says that there is a fourth line without
  // saying what it holds. The third line was given a warehouse without a shelf, hence its empty
  // LocationCode.
  expect(linesOf(sent)).toMatchObject([
    { WareHouseCode: 'W01', LocationCode: 'W01-A4', ProductNumber: batch, Quantity: '10.0000' },
    { PickAppriseSubID: '2', LocationCode: expect.stringMatching(/^W/) as string },
    { LocationCode: '', Quantity: '12.5000' },
    {},
  ])

  // The task has been asked for now.
  await page.getByRole('button', { name: /未领料\s*5/ }).waitFor()
  await goTo(page, 'Production/SCPickApprise')
  const code = await openNewest(page)
  await page.getByText('A架4层').waitFor()
  await button(page, '修改').click()
  await lines(page, '行星架组件').getByLabel('数量').fill('3')
  await save(page, '修改成功!')
  await decide(page, '提交', code)
  await tab(page, '待出库').click()
  await page.getByText(code).click()
  // The request has to be withdrawn before it is deleted, as it was submitted above.
  await decide(page, '撤回', code)
  await decide(page, '删除', code)
  // Waiting for some card proves that the list is loaded; on a page still empty the count below
  // would be 0 for the wrong reason.
  await cards(page).first().waitFor()
  expect(await page.getByText(code).count()).toBe(0)
})

it('hands over the finished goods of several tasks, and what has been assembled', async () => {
  const page = await phone.openAsKeeper('#/Production/SCDeliveryOutReferTask', small)
  for (const place of [0, 1]) await cards(page).nth(place).click()
  await button(page, '创建').click()
  const second = lines(page).nth(1)
  // A quantity of 0 is refused with the same words as an empty one.
  await second.getByLabel('数量').fill('0')
  await refused(page, '第2条货品数量未填写', '数量')
  await second.getByLabel('数量').fill('2')
  await save(page)
  const [handed] = await phone.sent('/erp/SCDeliveryOut/Insert')
  expect(linesOf(handed)).toMatchObject([{ IngoingSubID: '1' }, { IngoingSubID: '2', OutQuantity: '2.0000' }])

  await goTo(page, 'Production/SCSimplifyOutReferTask')
  await cards(page).first().click()
  await button(page, '创建').click()
  await page.getByLabel('废品数量').fill('1')
  await choose(page, '存放位置', '线边仓')
  await save(page)
  const [assembled] = await phone.sent('/erp/SCSimplifyOut/Insert')
  expect(assembled!.map).toMatchObject({ VerifyScrapQuantity: '1' })
})
