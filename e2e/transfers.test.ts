import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import type { Row } from '../demo/answers.ts'
import { addGoods, button, choose, decide, goTo, numberIn, openNewest, pick, refused, save } from './forms.ts'
import { phones } from './phone.ts'

const phone = phones()

const goods = '深沟球轴承'

const linesOf = (sent?: Row) => (JSON.parse(String(sent?.SubTable)) as { data: Row[] }).data

/** Makes a bill of one document, which is not offered again afterwards. */
async function cite(page: Page, refer: string, document: string, fill: () => Promise<void>) {
  await goTo(page, 'WareHouse/' + refer)
  await page.getByText(document).click()
  await button(page, '创建').click()
  await page.locator('.form-line').first().waitFor()
  await fill()
  await save(page)
  await button(page, '创建').waitFor()
  await expect.poll(() => page.getByText(document).count()).toBe(0)
}

it('moves what somebody has applied for from one warehouse to the other', async () => {
  const page = await phone.openAsKeeper('#/main', { width: 360, height: 640 })
  await page.getByText('仓库管理').click()
  await button(page, '新建调拨申请').click()
  await choose(page, '调出仓库', '原材料库')
  await choose(page, '调入仓库', '半成品库')
  await addGoods(page, goods)
  await refused(page, '第1条货品数量未填写', '数量')
  await page.getByLabel('数量').fill('20')
  await pick(page, '货位', 'C架8层')
  await save(page)

  await goTo(page, 'WareHouse/KFApplyMove')
  const application = await openNewest(page, goods)
  await page.getByText('申请数量 20').waitFor()
  await decide(page, '提交', application)

  await cite(page, 'KFMoveOutReferApplyMove', application, async () => {
    await refused(page, '请填写经办人', '经办人')
    await pick(page, '经办人', '丁小军')
    await choose(page, '业务类型', '仓间调出')
    await page.getByLabel('数量').fill('15')
  })
  const [issued] = await phone.sent('/erp/KFMoveOut/Insert')
  expect(issued!.map).toMatchObject({ ReferBillCode: application, CompanyID: '01' })
  expect(linesOf(issued)).toMatchObject([
    { OutQuantity: '15.0000', NetWeightQuantity: '15.0000', LocationCode: 'W01-C8' },
  ])

  await goTo(page, 'WareHouse/KFMoveOut')
  const issue = await openNewest(page, goods)
  await decide(page, '提交', issue)
  await cite(page, 'KFMoveInReferMoveOut', issue, () => Promise.resolve())

  await goTo(page, 'WareHouse/KFMoveIn')
  await openNewest(page, goods)
  const header = page.locator('.pairs').filter({ hasText: issue })
  expect(await header.innerText()).toMatch(/调出仓库\s*原材料库\s*调入仓库\s*半成品库/)
  await page.getByText('数量 15').waitFor()
})

it('hands out the material that production has asked for, and takes back what is left of it', async () => {
  const page = await phone.openAsKeeper('#/WareHouse/KFPickingOutReferPrivate')
  const request = await numberIn(page.locator('.row-card').first())
  await cite(page, 'KFPickingOutReferPrivate', request, async () => {
    await pick(page, '领料员', '丁小军')
    await choose(page, '仓库', '原材料库')
    await choose(page, '业务类型', '生产领料')
  })
  await goTo(page, 'WareHouse/KFPickingOut')
  await page.locator('.row-card').first().click()
  await page.getByText(request).waitFor()
  const material = (await page.locator('.line-head strong').first().textContent())!

  await goTo(page, 'WareHouse/KFPickingBackCreate')
  await pick(page, '经办人', '丁小军')
  await choose(page, '仓库', '原材料库')
  await addGoods(page, material)
  await page.getByLabel('数量').fill('0.5')
  await save(page)
  await goTo(page, 'WareHouse/KFPickingBack')
  const code = await openNewest(page, material)
  await decide(page, '提交', code)
})
