import { it } from 'vitest'
import { packageRow, type Package } from '../demo/packages.ts'
import { firstToCite } from './documents.ts'
import { button, choose, decide, goTo, openNewest, save } from './forms.ts'
import { phones } from './phone.ts'
import { scanner } from './scanner.ts'

const { document, packs, foreign } = firstToCite('BarKFSellOut', 'Delivery')
const [code, customer] = [String(document.DeliveryCode), String(document.BaccName)]
const [first, second] = packs[0] as [Package, Package]
const name = String(packageRow(first).MaterialName)
const { args, show, done, scan } = scanner()
const phone = phones({ args })

it('issues what a delivery note names and nothing else, corrects the bill, and submits it', async () => {
  const page = await phone.openAsKeeper('#/WareHouseBar/KFSellOutReferDelivery')
  await page.getByText(code).click()
  await button(page, '创建').click()
  await page.getByText('待扫货品').waitFor()
  await show(page, '添加', [foreign, first])
  await page.getByRole('dialog').getByText('不在引用的单据中').waitFor({ timeout: 15_000 })
  await button(page, '确定').click()
  await done(page, [first])
  await save(page)
  await page.getByText(code).waitFor({ state: 'detached' })

  await goTo(page, 'WareHouseBar/KFSellOut')
  const bill = await openNewest(page, name)
  await page.getByText(code).first().waitFor()
  await button(page, '修改').click()
  await scan(page, '添加', [second], [first, second])
  await button(page, '更多信息').click()
  await choose(page, '提货方式', '客户自提')
  await save(page, '修改成功!')
  await page.getByText('客户自提').last().waitFor()
  await page.getByText(customer).last().waitFor()
  await decide(page, '提交', bill)
})
