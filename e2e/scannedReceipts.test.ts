import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { packageRow, packages, packagesOf, type Package } from '../demo/packages.ts'
import { camera } from './film.ts'
import { button, choose, decide, goTo, openNewest, pick, save } from './forms.ts'
import { phones } from './phone.ts'

const { args, sees } = camera()
const phone = phones({ args })

/** Three packages of the same goods. */
const [first, second, third] = packagesOf(packages[0]!.goods) as [Package, Package, Package]
const name = String(packageRow(first).MaterialName)

/** Holds packages before the camera, one after another, until the bill has the codes that are told. */
async function scan(page: Page, is: '添加' | '移除', held: Package[], had: Package[]) {
  sees([
    { seconds: 1 },
    ...held.map(({ code }) => ({ code: { bcid: 'code128', text: code } as const, seconds: 3 })),
    { seconds: 30 },
  ])
  await button(page, `扫码${is}`).click()
  await expect.poll(() => page.locator('.scan-list li').count(), { timeout: 12_000 }).toBe(had.length)
  await button(page, '完成').click()
  const codes = page.locator('.window:not(.covered) .batch small')
  await expect.poll(() => codes.allTextContents()).toEqual(had.map(({ code }) => code))
}

it('receives goods by scanning, corrects the codes of the bill, and submits it', async () => {
  const page = await phone.openAsKeeper('#/TrusteeBar/NKStockInBarCreate')
  await choose(page, '受托性质', '寄售代管')
  await choose(page, '业务单元', '苏州销售中心')
  await pick(page, '客户', '青岛海瀚纺织机械有限公司')
  await choose(page, '业务类型', '来料入库')
  await choose(page, '仓库', '成品库')
  await scan(page, '添加', [first, second], [first, second])
  await scan(page, '移除', [first], [second])
  await save(page)

  await goTo(page, 'TrusteeBar/NKStockIn')
  const code = await openNewest(page, name)
  await button(page, '修改').click()
  await scan(page, '添加', [third], [second, third])
  await scan(page, '移除', [second], [third])
  await save(page, '修改成功!')
  await button(page, '条码').click()
  await page.getByText(third.code).waitFor()
  expect(await page.getByText(second.code).count()).toBe(0)
  await page.getByText('青岛海瀚纺织机械有限公司').last().waitFor()
  await decide(page, '提交', code)
})
