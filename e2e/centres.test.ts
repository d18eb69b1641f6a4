import { expect, it } from 'vitest'
import type { Row } from '../demo/answers.ts'
import { button, decide, goTo, numberIn, openNewest, pick, refused, save } from './forms.ts'
import { phones } from './phone.ts'

const phone = phones()

it('receives goods from a customer and sends them on to another centre', async () => {
  const page = await phone.openAsKeeper('#/main', { width: 360, height: 640 })
  await page.getByText('中心调拨').click()
  await button(page, '接收客户来料').click()
  const first = page.locator('.row-card').first()
  const document = (await numberIn(first)).replace(/.*单据号-/, '')
  await first.locator('strong').click()
  const goods = (await page.locator('.line-head strong').first().textContent())!
  await button(page, '接收').last().click()
  await page.getByText('接收成功!').waitFor()
  await expect.poll(() => button(page, '接收').filter({ visible: true }).count()).toBe(0)
  await page.goBack()
  await first.waitFor()
  await expect.poll(() => page.getByText(document).count()).toBe(0)

  await goTo(page, 'SFLC/SNTransferIn')
  const received = (await openNewest(page, goods)).replace(/.*单据号—/, '')
  await page.getByText(document).waitFor()
  expect(await button(page, '修改').count()).toBe(0)
  await decide(page, '提交', received)

  await goTo(page, 'SFLC/SNTransferOutReferPrivate')
  await page.getByText(received).click()
  await button(page, '创建').click()
  await page.locator('.form-line').first().waitFor()
  await refused(page, '请填写经办人', '经办人')
  await pick(page, '经办人', '丁小军')
  await save(page)
  await button(page, '创建').waitFor()
  await expect.poll(() => page.getByText(received).count()).toBe(0)

  const [issued] = await phone.sent('/erp/SNTransferOut/Insert')
  const { data } = JSON.parse(String(issued!.SubTable)) as { data: Row[] }
  expect(data[0]).toMatchObject({ IngoingCode: received, ApplyDeptCode: '' })
  await goTo(page, 'SFLC/SNTransferOut')
  const sent = await openNewest(page, goods.replace(/（.*/, ''))
  await decide(page, '提交', sent)
})
