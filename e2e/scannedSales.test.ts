import { expect, it } from 'vitest'
import type { Package } from '../demo/packages.ts'
import { firstToCite, nameOf } from './documents.ts'
import { button, choose, cite, decide, goTo, headOfBill, openNewest, save, usedUp } from './forms.ts'
import { phones } from './phone.ts'
import { scanner } from './scanner.ts'

const { document, packs, foreign } = firstToCite('BarKFSellOut', 'Delivery')
const [code, customer] = [String(document.DeliveryCode), String(document.BaccName)]
const [first, second] = packs[0] as [Package, Package]
const { args, scan, scanAfterForeign } = scanner()
const phone = phones({ args })

it('issues what a delivery note names and nothing else, corrects the bill, and submits it', async () => {
  const page = await phone.openAsKeeper('#/WareHouseBar/KFSellOutReferDelivery')
  await cite(page, code)
  await scanAfterForeign(page, foreign, first)
  await save(page)
  await usedUp(page, code)

  await goTo(page, 'WareHouseBar/KFSellOut')
  const bill = await openNewest(page, nameOf(first))
  expect(await headOfBill(page)).toContain(code)
  await button(page, '修改').click()
  await scan(page, '添加', [second], [first, second])
  await button(page, '更多信息').click()
  await choose(page, '提货方式', '客户自提')
  await save(page, '修改成功!')
  await page.getByText('客户自提').last().waitFor()
  await page.getByText(customer).last().waitFor()
  await decide(page, '提交', bill)
})
