import type { Page } from 'playwright-core'

/** Logs in; what the address asked for may then lie above the tab shell. */
export async function logIn(page: Page, user = 'wang', password = '123456') {
  await fillLogin(page, 'HX', user, password)
  await page.locator('.shell-bar').waitFor({ state: 'attached' })
}

export async function fillLogin(page: Page, company: string, user: string, password: string) {
  await page.getByLabel('企业代码').fill(company)
  await page.getByLabel('用户名').fill(user)
  await page.getByLabel('密码').fill(password)
  await page.getByRole('button', { name: '登录' }).click()
}
