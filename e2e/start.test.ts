/*
 * Opens the app without a login and checks the greeting and title.
 */
import { expect, it } from 'vitest'
import { phones } from './phone'

const phone = phones()

it('greets a new user with the guide', async () => {
  const page = await phone.open()
  await page.getByText('欢迎').waitFor()
  expect(await page.title()).toBe('企业移动管理')
})
