import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { packageRow, packages } from '../demo/packages.ts'
import { cameraSees } from './film.ts'
import { button, choose, decide, goTo, openNewest, pick, save } from './forms.ts'
import { phones } from './phone.ts'

const [pack] = packages
const goods = String(packageRow(pack!).MaterialName)
const phone = phones({
  args: cameraSees([{ seconds: 1 }, { code: { bcid: 'code128', text: pack!.code }, seconds: 6 }]),
})

async function scan(page: Page) {
  await button(page, '扫码添加').click()
  await page.locator('.scan-list li', { hasText: goods }).waitFor({ timeout: 15_000 })
  await button(page, '完成').click()
  await page.locator('.batch-lines li', { hasText: goods }).waitFor()
}

/** Makes a bill of one document, whose goods are scanned; it is not offered again afterwards. */
async function cite(page: Page, refer: string, document: string, fill: () => Promise<void>) {
  await goTo(page, 'WareHouseBar/' + refer)
  await page.getByText(document).click()
  await button(page, '创建').click()
  await page.getByText('待扫货品').waitFor()
  await scan(page)
  await fill()
  await save(page)
  await page.getByText(document).waitFor({ state: 'detached' })
}

it('moves what somebody has applied for, scanned at every step', async () => {
  const page = await phone.openAsKeeper('#/main', { width: 360, height: 640 })
  await page.getByText('仓库扫码').click()
  await button(page, '扫码调拨申请').click()
  await scan(page)
  await choose(page, '调出仓库', '原材料库')
  await choose(page, '调入仓库', '半成品库')
  await save(page)

  await goTo(page, 'WareHouseBar/KFApplyMove')
  const application = await openNewest(page, goods)
  await page.getByText(`申请数量 ${pack!.quantity}`).waitFor()
  await button(page, '修改').click()
  await page.getByLabel('数量').fill('3')
  await save(page, '修改成功!')
  await page.getByText('申请数量 3').waitFor()
  await decide(page, '提交', application)

  await cite(page, 'KFMoveOutReferApplyMove', application, async () => {
    await pick(page, '经办人', '丁小军')
    await choose(page, '业务类型', '仓间调出')
  })
  await goTo(page, 'WareHouseBar/KFMoveOut')
  const issue = await openNewest(page, goods)
  await decide(page, '提交', issue)

  await cite(page, 'KFMoveInReferMoveOut', issue, () => Promise.resolve())
  await goTo(page, 'WareHouseBar/KFMoveIn')
  await openNewest(page, goods)
  const header = page.locator('.pairs').filter({ hasText: issue })
  expect(await header.innerText()).toMatch(/调出仓库\s*原材料库\s*调入仓库\s*半成品库/)
  await page.getByText('条码', { exact: true }).click()
  await page.getByText(pack!.code).last().waitFor()
})
