import { expect, it } from 'vitest'
import { createDemo } from '../demo/demo.ts'
import { button, pick, refused, save } from './forms.ts'
import { phones } from './phone.ts'

const phone = phones()

it('splits a report into good and scrap, once', async () => {
  const who = { userName: 'U0012', dbName: 'HX_ERP' }
  const [report] = createDemo().post('/erp/SCTaskVerify/ReferOutput', { ...who, page: 1 }).rows!
  const { TaskOutputMainID, TaskOutputSubID, DeliveryQuantity, BatchNumber } = report!
  const info = JSON.stringify({ id: [[TaskOutputMainID, TaskOutputSubID, TaskOutputSubID].join()] })
  const address = `#/Production/SCTaskVerifyCreate?info=${encodeURIComponent(info)}`

  const page = await phone.openAsKeeper(address)
  await page.getByText(String(BatchNumber)).waitFor()
  await page.getByText('暂无数据').waitFor()
  await page.getByLabel('废品量').fill('2.5')
  const good = String(Number(DeliveryQuantity) - 2.5)
  await page.locator('.cell', { hasText: '正品量' }).getByText(good, { exact: true }).waitFor()
  await button(page, '工序信息填写').click()
  await refused(page, '请填写质检人员', '质检员')
  await pick(page, '质检员', '潘晓东')
  const ofWork = page.locator('.form-line', { hasText: '工废' }).getByLabel('报废数量')
  await ofWork.fill('')
  await refused(page, '报废信息第2条报废数量未填写', '报废数量')
  await ofWork.fill('2.5')
  await save(page)

  const [sent] = await phone.sent('/erp/SCTaskVerify/Insert')
  expect(sent!.map).toMatchObject({ VerifyDeliveryQuantity: good, VerifyScrapQuantity: '2.5' })
  const { data } = JSON.parse(String(sent!.SubTable)) as { data: { ScrapVerifyQuantity: string }[] }
  expect(data.map(line => line.ScrapVerifyQuantity)).toEqual(['0', '2.5', '0', '0'])

  await page.goto('about:blank')
  await page.goto(phone.address + address)
  await page.getByText('已被引用').waitFor()
  expect(await button(page, '保存').isDisabled()).toBe(true)
})
