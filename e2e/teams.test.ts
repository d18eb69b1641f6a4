import type { Locator, Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { button, decide, refused, save } from './forms.ts'
import { phones } from './phone.ts'

const phone = phones()
const goTo = (page: Page, name: string) => page.goto(`${phone.address}#/Production/${name}`)

const goods = '丝杠螺母座'

/** Makes a bill of the first two processes that wait for these goods. */
async function citeTwo(page: Page) {
  const waiting = page.locator('.row-card', { hasText: goods })
  for (const row of [0, 1]) await waiting.nth(row).getByRole('checkbox').check()
  await button(page, '创建').click()
  await page.locator('.form-line').nth(1).waitFor()
}

async function giveTo(line: Locator, worker: string) {
  await line.getByRole('button', { name: '生产工' }).click()
  await line.page().getByRole('dialog').getByText(worker).click()
}

/** Opens the newest bill of a list, and gives its number. */
async function openNewest(page: Page) {
  const newest = page.locator('.row-card').first()
  const title = await newest.locator('strong').innerText()
  await newest.click()
  await page.locator('.bill-line').first().waitFor()
  return /\w+$/.exec(title)![0]
}

it('gives two processes to workers, who report one piece as scrap', async () => {
  const page = await phone.openAsKeeper('#/main')
  await page.getByText('生产报工').click()
  await button(page, '选择班组任务派工').click()
  await citeTwo(page)
  const lines = page.locator('.form-line')
  await giveTo(lines.nth(1), '韩雪梅')
  await save(page)
  await goTo(page, 'SCTaskIndivid')
  await decide(page, '提交', await openNewest(page), '任务')

  await goTo(page, 'SCIndividYieldingReferTaskIndivid')
  await page.getByText('生产工:韩雪梅').first().waitFor()
  await citeTwo(page)
  const made = lines.nth(0).getByLabel('完工数量')
  const wanted = await made.inputValue()
  await lines
    .nth(0)
    .getByLabel('产出正品')
    .fill(String(Number(wanted) - 2))
  await made.fill('0')
  await refused(page, '的任务量未填写', '完工数量')
  await made.fill(wanted)
  await save(page)

  await goTo(page, 'SCIndividYielding')
  await button(page, '加工信息').first().click()
  await page.locator('.sub-lines li').nth(1).waitFor()
  const report = await openNewest(page)
  const inLines = (label: string) => page.locator('.bill-line div', { hasText: label }).locator('dd')
  await expect.poll(() => inLines('产出废品').allInnerTexts()).toEqual(['2', '0'])
  await button(page, '修改').click()
  await lines
    .nth(0)
    .getByLabel('产出正品')
    .fill(String(Number(wanted) - 1))
  await giveTo(lines.nth(0), '韩雪梅')
  await save(page, '修改成功!')
  await expect.poll(() => inLines('产出废品').allInnerTexts()).toEqual(['1', '0'])
  expect(await inLines('生产工').allInnerTexts()).toEqual(['韩雪梅', '韩雪梅'])

  await decide(page, '提交', report, '任务')
  await page.getByRole('navigation').getByText('已审核').click()
  await page.getByText(report).click()
  await button(page, '撤回').waitFor()
  expect(await button(page, '修改').count()).toBe(0)
})
