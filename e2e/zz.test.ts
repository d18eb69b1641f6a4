/*
 * Picks 29 October in the date dialog of a form on a 360 × 640 screen and takes three pictures on
 * the way. It compares nothing, so it fails only when a step cannot be carried out.
 */
import { it } from 'vitest'
import { phones } from './phone.ts'
const phone = phones()
it('looks', async () => {
  const page = await phone.openAsKeeper('#/reimburse/BXReimburseApplyCreate', { width: 360, height: 640 })
  await page.getByRole('button', { name: /^单据日期|单据日期/ }).click()
  await page.waitForTimeout(400)
  await page.screenshot({ path: '/tmp/s1.png' })
  await page.getByRole('option', { name: '10月', exact: true }).click()
  await page.waitForTimeout(800)
  await page.getByRole('option', { name: '29日', exact: true }).click()
  await page.waitForTimeout(800)
  await page.screenshot({ path: '/tmp/s2.png' })
  await page.getByRole('button', { name: '确定' }).click()
  await page.waitForTimeout(300)
  await page.screenshot({ path: '/tmp/s3.png' })
}, 60000)
