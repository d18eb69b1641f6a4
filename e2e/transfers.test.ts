/*
 * Follows two chains of warehouse documents from end to end: application, issue and receipt for a
 * move between warehouses, then request, issue and return of production material. In the first
 * chain each document is submitted before the next one cites it, so the number that openNewest()
 * returns has to be carried along. The tests compare what the pages show with the bodies that were
 * sent to the server.
 */
import { expect, it } from 'vitest'
import {
  addGoods,
  button,
  cards,
  choose,
  cite,
  decide,
  goTo,
  headOfBill,
  lines,
  linesOf,
  numberIn,
  openNewest,
  pick,
  refused,
  save,
  usedUp,
} from './forms.ts'
import { phones, small } from './phone.ts'

const phone = phones()

const goods = '深沟球轴承'

it('moves what somebody has applied for from one warehouse to the other', async () => {
  const page = await phone.openAsKeeper('#/main', small)
  await page.getByText('仓库管理').click()
  await button(page, '新建调拨申请').click()
  await choose(page, '调出仓库', '原材料库')
  await choose(page, '调入仓库', '辅料刀具库')
  await addGoods(page, goods)
  await refused(page, '第1条货品数量未填写', '数量')
  await page.getByLabel('数量').fill('20')
  await pick(page, '货位', 'C架8层')
  await save(page)

  await goTo(page, 'WareHouse/KFApplyMove')
  const application = await openNewest(page, goods)
  await page.getByText('数量 20').first().waitFor()
  await decide(page, '提交', application)

  await goTo(page, 'WareHouse/KFMoveOutReferApplyMove')
  await cite(page, application)
  await page.getByLabel('数量').fill('15')
  await refused(page, '请填写经办人', '经办人')
  await pick(page, '经办人', '丁小军')
  await choose(page, '业务类型', '仓间调出')
  await save(page)
  // The rest can still be moved.
  await cite(page, application)
  // 20 were applied for and 15 have been issued, so the same application now proposes 20 - 15 = 5.
  await expect.poll(() => page.getByLabel('数量').inputValue()).toBe('5')
  const [issued] = await phone.sent('/erp/KFMoveOut/Insert')
  expect(issued!.map).toMatchObject({ ReferBillCode: application, CompanyID: '01' })
  // The shelf was picked in the application, as C架8层, and not again in the issue. W01-C8 here
  // shows that the line took it over from there.
  expect(linesOf(issued)).toMatchObject([
    { OutQuantity: '15.0000', NetWeightQuantity: '15.0000', LocationCode: 'W01-C8' },
  ])

  await goTo(page, 'WareHouse/KFMoveOut')
  const issue = await openNewest(page, goods)
  await decide(page, '提交', issue)
  await goTo(page, 'WareHouse/KFMoveInReferMoveOut')
  await cite(page, issue)
  await lines(page, goods).waitFor()
  await pick(page, '货位', 'B架2层')
  await save(page)
  await usedUp(page, issue)
  const [arrived] = await phone.sent('/erp/KFMoveIn/Insert')
  // The receipt stands on the shelf picked for it, B架2层 in the other warehouse, not on the one the
  // goods came from.
  expect(linesOf(arrived)).toMatchObject([{ LocationCode: 'W05-B2' }])

  await goTo(page, 'WareHouse/KFMoveIn')
  await openNewest(page, goods)
  const head = await headOfBill(page)
  expect(head).toContain(issue)
  expect(head).toMatch(/调出仓库\s*原材料库\s*调入仓库\s*辅料刀具库/)
  await page.getByText('数量 15').waitFor()
})

it('hands out the material that production has asked for, and takes back what is left of it', async () => {
  const page = await phone.openAsKeeper('#/WareHouse/KFPickingOutReferPrivate')
  const request = await numberIn(cards(page).first())
  // Its material lies in two warehouses; each keeper takes out what the other has.
  for (const others of [1, 0]) {
    // In the first round one line belongs to the other warehouse and is deleted, which leaves it
    // open in the request. The second round cites the same request, finds just that line and has
    // nothing to delete. After both the request is used up.
    await cite(page, request)
    const warehouse = await lines(page).first().locator('dd').first().innerText()
    await choose(page, '仓库', warehouse)
    const elsewhere = lines(page, '指定仓库')
    await expect.poll(() => elsewhere.count()).toBe(others)
    if (others) {
      await elsewhere.getByRole('button', { name: '删除' }).click()
      await button(page, '是').click()
    }
    await pick(page, '领料员', '丁小军')
    await choose(page, '业务类型', '生产领料')
    await save(page)
  }
  await usedUp(page, request)
  await goTo(page, 'WareHouse/KFPickingOut')
  await openNewest(page)
  expect(await headOfBill(page)).toContain(request)
  // The return below does not cite the issue, so the name of the material is read here, while the
  // issue is still open.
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
