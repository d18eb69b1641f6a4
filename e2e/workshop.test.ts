/*
 * Follows 40Cr圆钢 from one workshop's store to another's: an issue of 30 is submitted, 29.5 of it
 * is received, and the account page must show both. The numbers of the two bills tie the steps
 * together, so each bill is saved and submitted before the next step looks for it.
 */
import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { addGoods, button, cards, choose, cite, decide, goTo, openNewest, save } from './forms.ts'
import { phones } from './phone.ts'

const phone = phones()

/**
 * Returns the bill's number, by which later steps find it again.
 */
async function submitNewest(page: Page) {
  const code = await openNewest(page, '40Cr圆钢')
  await decide(page, '提交', code)
  return code
}

it('issues goods to another workshop, receives them there, and sums up both', async () => {
  const page = await phone.openAsKeeper('#/WorkShop/YZMoveOut')
  await button(page, '新建').click()
  await choose(page, '仓库', '机加工车间线边库')
  await choose(page, '业务类型', '调拨发货')
  await addGoods(page, '40Cr圆钢')
  await page.getByLabel('数量').fill('30')
  await save(page)
  await goTo(page, 'WorkShop/YZMoveOut')
  const issue = await submitNewest(page)

  await goTo(page, 'WorkShop/YZMoveIn')
  await button(page, '选择出库单').click()
  await cite(page, issue)
  await page.getByText('40Cr圆钢').waitFor()
  await page.getByLabel('数量').fill('29.5')
  // Saved without a warehouse on purpose, to see that the form asks for one.
  await button(page, '保存').click()
  await page.getByText('请填写仓库').waitFor()
  await choose(page, '仓库', '装配车间线边库')
  await save(page)
  // The rest may come later.
  await cite(page, issue)
  // 30 − 29.5 leaves 0.5, with however many zeros after it. Polling allows for a field that is
  // filled in late.
  await expect.poll(() => page.getByLabel('数量').inputValue()).toMatch(/^0\.50*$/)
  await goTo(page, 'WorkShop/YZMoveIn')
  const receipt = await submitNewest(page)

  await goTo(page, 'WorkShop/YZInOutAccount')
  // A row that isn't drawn yet has no text to be read.
  expect(await cards(page, issue).textContent()).toMatch(/出库数量 30 [^]*机加工车间线边库/)
  await cards(page, receipt).click()
  await page.getByText('车间收发详情').waitFor()
  expect(await page.locator('.bill-head').innerText()).toMatch(/入库数量\s*29\.5 [^]*装配车间线边库/)
})
