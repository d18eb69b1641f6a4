/*
 * Receives goods for a customer by scanning and changes the set of packages both before and after
 * the first save. The set goes from first and second to second, then to second and third, and ends
 * as third alone, which the saved bill must show.
 */
import { expect, it } from 'vitest'
import { packages, packagesOf, type Package } from '../demo/packages.ts'
import { nameOf } from './documents.ts'
import { button, choose, decide, goTo, openNewest, pick, save, tab } from './forms.ts'
import { phones } from './phone.ts'
import { scanner } from './scanner.ts'

const { args, scan } = scanner()
const phone = phones({ args })

/** Three packages of the same goods. */
const [first, second, third] = packagesOf(packages[0]!.goods) as [Package, Package, Package]

it('receives goods by scanning, corrects the codes of the bill, and submits it', async () => {
  const page = await phone.openAsKeeper('#/TrusteeBar/NKStockInBarCreate')
  await choose(page, '受托性质', '寄售代管')
  await choose(page, '业务单元', '苏州销售中心')
  await pick(page, '客户', '青岛海瀚纺织机械有限公司')
  await choose(page, '业务类型', '来料入库')
  await choose(page, '仓库', '成品库')
  await scan(page, '添加', [first, second])
  // Removing before the save leaves second alone, so the new bill is recognised by goods that all
  // three packages share.
  await scan(page, '移除', [first], [second])
  await save(page)

  await goTo(page, 'TrusteeBar/NKStockIn')
  const code = await openNewest(page, nameOf(first))
  await button(page, '修改').click()
  await scan(page, '添加', [third], [second, third])
  await scan(page, '移除', [second], [third])
  await save(page, '修改成功!')
  await tab(page, '条码').click()
  await page.getByText(third.code).waitFor()
  // Safe to read at once, because third's code has already appeared in the same list.
  expect(await page.getByText(second.code).count()).toBe(0)
  await page.getByText('青岛海瀚纺织机械有限公司').last().waitFor()
  await decide(page, '提交', code)
})
