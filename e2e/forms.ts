import type { Page } from 'playwright-core'

export const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })

/** Fills a field from its short list. */
export async function choose(page: Page, field: string, choice: string) {
  await page.getByRole('button', { name: field }).click()
  await page.getByRole('dialog').getByText(choice, { exact: true }).click()
}

/** Puts some goods on the bill. */
export async function addGoods(page: Page, name: string) {
  await button(page, '添加货品').click()
  await page.getByText(name).first().click()
  await button(page, '选择').click()
  await page.getByText('已选货品').click()
  await button(page, '确定').click()
}
