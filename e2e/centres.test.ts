/*
 * Follows goods through two centres as a keeper: they are received from a customer, submitted,
 * cited in a transfer to another centre and submitted again. The number and the goods' name read
 * at one step are what finds the document at the next, so the steps cannot change places.
 */
import { expect, it } from 'vitest'
import {
  button,
  cards,
  cite,
  decide,
  goTo,
  headOfBill,
  lines,
  linesOf,
  openNewest,
  pick,
  refused,
  save,
  usedUp,
} from './forms.ts'
import { phones, small } from './phone.ts'

const phone = phones()

it('receives goods from a customer and sends them on to another centre', async () => {
  const page = await phone.openAsKeeper('#/main', small)
  await page.getByText('中心调拨').click()
  await button(page, '接收客户来料').click()
  const document = await openNewest(page)
  const goods = (await page.locator('.line-head strong').first().textContent())!
  await button(page, '接收').last().click()
  await page.getByText('接收成功!').waitFor()
  // The button has to vanish once the goods are received, so that they cannot be received twice
  // from here.
  await expect.poll(() => button(page, '接收').filter({ visible: true }).count()).toBe(0)
  await page.goBack()
  await cards(page).first().waitFor()
  await expect.poll(() => page.getByText(document).count()).toBe(0)

  await goTo(page, 'SFLC/SNTransferIn')
  const received = await openNewest(page, goods)
  expect(await headOfBill(page)).toContain(document)
  expect(await button(page, '修改').count()).toBe(0)
  await decide(page, '提交', received)

  await goTo(page, 'SFLC/SNTransferOutReferPrivate')
  await cite(page, received)
  await lines(page).first().waitFor()
  await refused(page, '请填写经办人', '经办人')
  await pick(page, '经办人', '丁小军')
  await save(page)
  await usedUp(page, received)

  const [issued] = await phone.sent('/erp/SNTransferOut/Insert')
  // The request itself must name the received document, which the screen alone would not prove.
  expect(linesOf(issued)[0]).toMatchObject({ IngoingCode: received, ApplyDeptCode: '' })
  await goTo(page, 'SFLC/SNTransferOut')
  // Cuts the name at its first full-width bracket: 轴承（大） would become 轴承.
  const sent = await openNewest(page, goods.replace(/（.*/, ''))
  await decide(page, '提交', sent)
})
