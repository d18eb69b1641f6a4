/*
 * Takes one package through application, issue and receipt. Each bill cites the number of the one
 * before, so a bill must be saved and submitted before the next can begin. The citing pages are
 * also checked for having used up what they cited.
 */
import { expect, it } from 'vitest'
import { packages } from '../demo/packages.ts'
import { nameOf } from './documents.ts'
import {
  button,
  choose,
  cite,
  decide,
  goTo,
  headOfBill,
  openNewest,
  pick,
  save,
  tab,
  usedUp,
} from './forms.ts'
import { phones, small } from './phone.ts'
import { scanner } from './scanner.ts'

const pack = packages[0]!
const goods = nameOf(pack)
const { args, scan } = scanner()
const phone = phones({ args })

it('moves what somebody has applied for, scanned at every step', async () => {
  const page = await phone.openAsKeeper('#/main', small)
  await page.getByText('仓库扫码').click()
  await button(page, '扫码调拨申请').click()
  await scan(page, '添加', [pack])
  await choose(page, '调出仓库', '原材料库')
  await choose(page, '调入仓库', '半成品库')
  await save(page)

  await goTo(page, 'WareHouseBar/KFApplyMove')
  const application = await openNewest(page, goods)
  // The quantity first comes from the scanned package; seeing it here proves that the 3 below is a
  // later correction.
  await page.getByText(`数量 ${pack.quantity}`).first().waitFor()
  await button(page, '修改').click()
  await page.getByLabel('数量').fill('3')
  await save(page, '修改成功!')
  await page.getByText('数量 3').first().waitFor()
  await decide(page, '提交', application)

  await goTo(page, 'WareHouseBar/KFMoveOutReferApplyMove')
  await cite(page, application)
  await scan(page, '添加', [pack])
  await pick(page, '经办人', '丁小军')
  await choose(page, '业务类型', '仓间调出')
  await save(page)
  await usedUp(page, application)
  await goTo(page, 'WareHouseBar/KFMoveOut')
  const issue = await openNewest(page, goods)
  await decide(page, '提交', issue)

  await goTo(page, 'WareHouseBar/KFMoveInReferMoveOut')
  await cite(page, issue)
  await scan(page, '添加', [pack])
  await save(page)
  await usedUp(page, issue)
  await goTo(page, 'WareHouseBar/KFMoveIn')
  await openNewest(page, goods)
  const head = await headOfBill(page)
  expect(head).toContain(issue)
  // The warehouses were chosen in the application alone, so they must have come through both
  // citations. The pattern allows line breaks between labels and values.
  expect(head).toMatch(/调出仓库\s*原材料库\s*调入仓库\s*半成品库/)
  await tab(page, '条码').click()
  await page.getByText(pack.code).last().waitFor()
})
