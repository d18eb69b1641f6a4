/*
 * Follows one purchase through three stages: receiving by scan, correcting the saved bill, and
 * returning part of it to the supplier. Each stage cites or reopens what the one before has saved,
 * so the steps cannot change places. The number read by openNewest carries the purchase into the
 * return, and the requests sent are compared at the end.
 */
import { expect, it } from 'vitest'
import { packages, packagesOf, type Package } from '../demo/packages.ts'
import { nameOf } from './documents.ts'
import {
  button,
  choose,
  cite,
  decide,
  goodsLeft,
  goTo,
  headOfBill,
  openNewest,
  pick,
  save,
  tab,
} from './forms.ts'
import { phones } from './phone.ts'
import { scanner } from './scanner.ts'

const { args, scan } = scanner()
const phone = phones({ args })

/** Three packages of the same goods. */
const [first, second, third] = packagesOf(packages[0]!.goods) as [Package, Package, Package]
const supplier = '苏州永盛特钢有限公司'

it('receives a purchase by scanning, corrects it, and sends part of it back', async () => {
  const page = await phone.openAsKeeper('#/WareHouseBar/KFStockInBarCreate')
  await pick(page, '供应商', supplier)
  await choose(page, '采购类型', '生产采购')
  await choose(page, '仓库', '原材料库')
  await scan(page, '添加', [first, second])
  await save(page)

  await goTo(page, 'WareHouseBar/KFStockIn')
  const code = await openNewest(page, nameOf(first))
  await button(page, '修改').click()
  await choose(page, '采购类型', '零星采购')
  // The last list names what the scanner must still show: first is held up and leaves, second
  // remains.
  await scan(page, '移除', [first], [second])
  await scan(page, '添加', [third], [second, third])
  await save(page, '修改成功!')
  await headOfBill(page)
  await page.getByText('零星采购').last().waitFor()
  await tab(page, '条码').click()
  await page.getByText(third.code).waitFor()
  // count() does not wait, so third has to be in sight first; a page not yet drawn would also
  // count 0.
  expect(await page.getByText(first.code).count()).toBe(0)
  await decide(page, '提交', code)

  await goTo(page, 'WareHouseBar/KFStockExitReferStockIn')
  await cite(page, code)
  await page.getByText(supplier).last().waitFor()
  await scan(page, '添加', [third])
  await save(page)
  // The bill held second and third. With third returned, the last number left is the quantity of
  // second.
  expect((await goodsLeft(page, code)).join()).toMatch(
    new RegExp(`^${nameOf(second)}.*${second.quantity}\\D+$`),
  )

  // Only what a supplier delivers is judged by whose it is.
  const begun = await phone.sent('/erp/CreateData')
  expect(begun.map(({ BillCode, BaccCode }) => [BillCode, !!BaccCode])).toEqual([
    ['KF11', true],
    ['KF11', false],
    ['KF11', false],
    ['KF12', false],
  ])
})
