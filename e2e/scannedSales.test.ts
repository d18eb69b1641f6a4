import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import type { Row } from '../demo/answers.ts'
import { createDemo } from '../demo/demo.ts'
import { packageRow, packages, packagesOf, type Package } from '../demo/packages.ts'
import { camera } from './film.ts'
import { button, choose, decide, goTo, openNewest, save } from './forms.ts'
import { phones } from './phone.ts'

const keeper = { userName: 'U0012', dbName: 'HX_ERP' }

/** The first delivery note that can be cited, two packages of its goods, and one of others. */
function deliveryNote() {
  const { post } = createDemo()
  const [note] = post('/erp/BarKFSellOut/ReferDelivery', { ...keeper, page: 1 }).rows!
  const { SubTable } = post('/erp/BarKFSellOut/DeliveryCreate', { ...keeper, id: note!.DeliveryMainID })
    .data as { SubTable: Row[] }
  const goods = SubTable.map(line => String(line.MatInCode).trim())
  const [first, second] = packagesOf(goods[0]!) as [Package, Package]
  const foreign = packages.find(pack => !goods.includes(pack.goods))!
  return { code: String(note!.DeliveryCode).trim(), customer: String(note!.BaccName), first, second, foreign }
}

const { code, customer, first, second, foreign } = deliveryNote()
const name = String(packageRow(first).MaterialName)
const { args, sees } = camera()
const phone = phones({ args })

/** Holds packages before the camera, one after another. */
async function show(page: Page, ...held: Package[]) {
  sees([
    { seconds: 1 },
    ...held.map(({ code }) => ({ code: { bcid: 'code128', text: code } as const, seconds: 4 })),
    { seconds: 30 },
  ])
  await button(page, '扫码添加').click()
}

/** Ends the scanning once so many codes are there. */
async function done(page: Page, ...had: Package[]) {
  await expect.poll(() => page.locator('.scan-list li').count(), { timeout: 15_000 }).toBe(had.length)
  await button(page, '完成').click()
  const codes = page.locator('.window:not(.covered) .batch small')
  await expect.poll(() => codes.allTextContents()).toEqual(had.map(({ code }) => code))
}

it('issues what a delivery note names and nothing else, corrects the bill, and submits it', async () => {
  const page = await phone.openAsKeeper('#/WareHouseBar/KFSellOutReferDelivery')
  await page.getByText(code).click()
  await button(page, '创建').click()
  await page.getByText('待扫货品').waitFor()
  await show(page, foreign, first)
  await page.getByRole('dialog').getByText('不在引用的单据中').waitFor({ timeout: 15_000 })
  await button(page, '确定').click()
  await done(page, first)
  await save(page)
  await page.getByText(code).waitFor({ state: 'detached' })

  await goTo(page, 'WareHouseBar/KFSellOut')
  const bill = await openNewest(page, name)
  await page.getByText(code).first().waitFor()
  await button(page, '修改').click()
  await show(page, second)
  await done(page, first, second)
  await button(page, '更多信息').click()
  await choose(page, '提货方式', '客户自提')
  await save(page, '修改成功!')
  await page.getByText('客户自提').last().waitFor()
  await page.getByText(customer).last().waitFor()
  await decide(page, '提交', bill)
})
