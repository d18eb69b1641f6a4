/*
 * Leads bills through form and list: one is made, corrected, submitted, taken back and deleted;
 * hundreds are scrolled through and filtered; and a list is watched while a second phone deletes a
 * bill. The first test goes in one line, as each step needs the state left by the step before. The
 * list tests first scroll until enough bills are loaded, and then follow single bills by number,
 * not by place.
 */
import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import {
  addGoods,
  button,
  cards,
  choose,
  decide,
  goTo,
  numberIn,
  openNewest,
  pick,
  save,
  tab,
  takesTyping,
  top,
} from './forms.ts'
import { phones } from './phone.ts'

const phone = phones()

it('makes a bill by hand, corrects it, sends it off, takes it back and deletes it', async () => {
  const page = await phone.openAsKeeper('#/Trustee/NKDelegateDeliverCreate')
  // Used twice, because leaving the page loses these fields.
  const fillHeader = async () => {
    await choose(page, '采购类型', '生产采购')
    await choose(page, '仓库', '原材料库')
    await choose(page, '开票类型', '增值税普通发票')
    await pick(page, '供应商', '常州鼎力紧固件厂')
  }
  await fillHeader()
  // A picker left without a choice changes nothing.
  await page.getByRole('button', { name: '供应商' }).click()
  await page.getByText('无锡锡南铝业有限公司').click()
  await page.goBack()
  await page.getByText('常州鼎力紧固件厂').waitFor()

  await addGoods(page, '40Cr圆钢')
  await page.getByLabel('数量').fill('12.5')
  await page.getByLabel('单价').fill('4')
  await page.getByText('金额 50.00').waitFor()

  // Leaving in the middle keeps the lines, not the header.
  await page.goBack()
  await button(page, '是').click()
  await goTo(page, 'Trustee/NKDelegateDeliverCreate')
  await page.getByText('金额 50.00').waitFor()
  await fillHeader()

  // The network breaks during the save, and comes back.
  await page.context().setOffline(true)
  await button(page, '保存').click()
  await page.getByText('网络不给力').waitFor()
  await page.context().setOffline(false)
  // Slow enough for the second tap to fall into the running save.
  await phone.trouble('/erp/NKDelegateDeliver/Insert', { delay: 800, times: 1 })
  await button(page, '保存').dblclick()
  await button(page, '保存中...').waitFor()
  expect(await takesTyping(page.getByLabel('数量')), 'it would be lost').toBe(false)
  await page.getByText('创建成功!').waitFor()
  // One call alone: the attempt without network never got to the server, and the second tap sent
  // nothing.
  expect(await phone.sent('/erp/NKDelegateDeliver/Insert')).toHaveLength(1)
  await page.getByText('金额 0.00').waitFor()

  await goTo(page, 'Trustee/NKDelegateDeliver')
  const code = await openNewest(page, '40Cr圆钢')
  await top(page).getByText(code).dblclick()
  expect(await page.evaluate(() => String(getSelection())), 'to be copied').toContain(code)
  await button(page, '修改').click()
  // A tap selects the figure, and typing replaces it.
  await page.getByLabel('数量').tap()
  await page.keyboard.type('20')
  await save(page, '修改成功!')
  // 20 times 4; had the typing been added to the old 12.5, the amount would differ.
  await page.getByText('金额 80.00').waitFor()

  await decide(page, '提交', code)
  await tab(page, '已提交').click()
  await page.getByText(code).click()
  await decide(page, '撤回', code)
  await decide(page, '删除', code)
  await cards(page).first().waitFor()
  expect(await page.getByText(code).count()).toBe(0)
})

/** Scrolls down a list until so many bills stand there. */
async function scrollFor(page: Page, many: number) {
  // Has no end of its own: with fewer bills than asked for it goes on until the test's time is up.
  while ((await cards(page).count()) < many) {
    await cards(page).last().scrollIntoViewIfNeeded()
    await page.waitForTimeout(80)
  }
}

it('scrolls through hundreds of bills, finds one by its number, and shows all again', async () => {
  const page = await phone.openAsKeeper('#/Trustee/NKDelegateDeliver')
  const bills = cards(page)
  await scrollFor(page, 100)
  const code = await numberIn(bills.nth(77))
  await button(page, '筛选').click()
  await page.getByLabel('单据号').fill(code)
  await button(page, '确认').click()
  await expect.poll(() => bills.count()).toBe(1)
  await bills.press('Enter')
  await page.getByText('联系信息').waitFor()
  await page.goBack()
  // The way back from a bill must not drop the filter.
  await expect.poll(() => bills.count()).toBe(1)

  await button(page, '筛选').click()
  await page.getByLabel('单据号').fill('没有')
  await button(page, '确认').click()
  await page.getByText('暂无数据').waitFor()
  expect(await page.getByText('没有更多了').count()).toBe(0)
  await page.getByText('单据号 没有').waitFor()
  await button(page, '重置').click()
  // A second card proves that the filter for 没有 is gone.
  await bills.nth(1).waitFor()
})

it('has each bill once and stays where it is while a colleague deletes one above', async () => {
  const page = await phone.openAsKeeper('#/Trustee/NKDelegateDeliver')
  const colleague = await phone.openAsKeeper('#/Trustee/NKDelegateDeliver')
  await scrollFor(page, 60)
  const code = await openNewest(colleague)
  await decide(colleague, '删除', code)

  // Holds the next page back, so that the place of the last card can be measured before the list
  // changes.
  await phone.trouble('/erp/NKDelegateDeliver/getList', { delay: 500 })
  // Only near the end is the next page asked for, and the list learns of it.
  const last = cards(page, await numberIn(cards(page).last()))
  await last.scrollIntoViewIfNeeded()
  const before = await last.boundingBox()
  await expect.poll(() => cards(page, code).count()).toBe(0)
  const after = await last.boundingBox()
  expect(Math.abs(after!.y - before!.y)).toBeLessThan(3)
  const numbers = await cards(page).locator('.row-number').allTextContents()
  // A number that stands twice makes the set smaller than the list.
  expect(new Set(numbers).size).toBe(numbers.length)
})
