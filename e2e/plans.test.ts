/*
 * Drives one production plan through the app from start to finish: it is created from a sales
 * order, audited, released and made into a task. The steps hang on each other. The number read
 * after the first save finds the plan on the release page, is cited for the task, and must turn up
 * in the head of that task.
 */
import { expect, it } from 'vitest'
import {
  button,
  cards,
  choose,
  cite,
  goTo,
  headOfBill,
  openNewest,
  pick,
  refused,
  save,
  tab,
  today,
  usedUp,
} from './forms.ts'
import { addressShown, phones } from './phone.ts'

const phone = phones()

it('plans what a customer has ordered, looks its material over, releases it, and makes a task of it', async () => {
  const page = await phone.openAsKeeper('#/Production/SCPRCOrderReferSellOrder')
  await cards(page, '多级泵转子部件').first().click()
  await button(page, '创建').click()
  await page.getByLabel('计划量').waitFor()
  await refused(page, '请填写生产类型', '生产类型')
  await choose(page, '生产类型', '按单生产')
  await pick(page, '成本对象', '主轴系列')
  await page.getByLabel('生产批号').fill('P-0731')
  await page.getByLabel('计划量').fill('20')
  await page.getByLabel('废品率').fill('1.05')
  // The target below is read once, without waiting, so it has to be there as soon as this field is
  // left: 20 × 1.05 = 21.
  await page.getByLabel('废品率').blur()
  expect(await page.getByLabel('目标量').inputValue()).toBe('21')
  await today(page, '开工日期')
  await save(page)

  await goTo(page, 'Production/SCPRCOrder')
  const number = await openNewest(page, '多级泵转子部件')
  expect(await headOfBill(page)).toContain('P-0731')
  await button(page, '审核').click()
  await button(page, '弃审').waitFor()

  await goTo(page, 'Production/SCPRCOrderRelease')
  const plan = cards(page, number)
  await plan.getByText('齐套检查').click()
  const lacking = plan.getByText(/原料不齐：传动主轴/)
  await lacking.waitFor()
  const answer = { code: 500, message: '计划正在变更' }
  // Only the first release meets this answer. The second one, further down, goes through and takes
  // the plan off the list.
  await phone.trouble('/erp/SCPRCOrder/Release', { answer, times: 1 })
  const release = plan.getByRole('button', { name: '下达' })
  await release.click()
  await page.getByText(`确认要下达计划${number}吗？`).waitFor()
  // The wait begins before the click that leads to the request, since a quick answer could
  // otherwise be missed. It is awaited before the count below, so that the material check is
  // looked for in the renewed list and not in the old one.
  const renewed = page.waitForResponse('**/ReleaseQuery')
  await button(page, '确定').click()
  await page.getByText(answer.message).waitFor()
  await renewed
  await addressShown(page)
  expect(await lacking.count(), 'what has been looked over stays').toBe(1)
  await release.click()
  await button(page, '确定').click()
  await expect.poll(() => plan.count()).toBe(0)

  await goTo(page, 'Production/SCPRCTaskReferPRCOrder')
  await cite(page, number)
  await page.getByText('工序执行信息').waitFor()
  await save(page)
  await usedUp(page, number)

  await goTo(page, 'Production/SCPRCTask')
  await openNewest(page, '多级泵转子部件')
  expect(await headOfBill(page)).toContain(number)
  await tab(page, '工序执行').click()
  await page.getByText('工序-装配').waitFor()
})
