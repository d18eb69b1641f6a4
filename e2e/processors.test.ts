import { expect, it } from 'vitest'
import { matrixText, packageRow, type Package } from '../demo/packages.ts'
import { firstToCite } from './documents.ts'
import { cameraSees } from './film.ts'
import { addGoods, button, choose, decide, goTo, openNewest, pick, refused, save } from './forms.ts'
import { phones } from './phone.ts'

const { document, packs } = firstToCite('KFDelegateOut', 'TrustSend', 'InvoiceMainID')
const [code, processor] = [String(document.InvoiceCode), String(document.BaccName)]
const [first, second] = packs.map(([pack]) => pack) as [Package, Package]
const nameOf = (pack: Package) => String(packageRow(pack).MaterialName)
const phone = phones({
  args: cameraSees([
    { seconds: 1 },
    { code: { bcid: 'code128', text: first.code }, seconds: 3 },
    { code: { bcid: 'datamatrix', text: matrixText(second) }, seconds: 3 },
  ]),
})

it('sends goods to a processor and receives them back', async () => {
  const page = await phone.openAsKeeper('#/WareHouse/KFDelegateOutReferTrustSend')
  await page.getByText(code).click()
  await button(page, '创建').click()
  await button(page, '扫码添加').click()
  for (const pack of [first, second])
    await page
      .locator('.scan-list li')
      .filter({ hasText: nameOf(pack) })
      .waitFor()
  await button(page, '完成').click()
  await page.locator('.batch-lines li').nth(1).waitFor()
  await refused(page, '请填写委外性质', '委外性质')
  await choose(page, '委外性质', '工序委外')
  await save(page)
  // What has been sent is not offered again.
  await button(page, '创建').waitFor()
  await expect.poll(() => page.getByText(code).count()).toBe(0)

  await goTo(page, 'WareHouse/KFDelegateOut')
  const issue = await openNewest(page, nameOf(second))
  await page.getByText(processor).last().waitFor()
  await decide(page, '提交', issue)

  await goTo(page, 'WareHouse/KFDelegateDeliverCreate')
  await choose(page, '仓库', '半成品库')
  await choose(page, '业务单元', '减速机事业部')
  await pick(page, '委外单位', processor)
  await choose(page, '委外性质', '工序委外')
  await addGoods(page, nameOf(first))
  await page.getByLabel('数量').fill('12.5')
  expect(await page.getByLabel('单价').count(), 'no price is sent').toBe(0)
  await save(page)

  // A stored bill is corrected like a purchase, of which nobody has told anything yet.
  await goTo(page, 'WareHouse/KFDelegateDeliver')
  const receipt = await openNewest(page, nameOf(first))
  await button(page, '修改').click()
  await refused(page, '请填写供应商', '供应商')
  await pick(page, '供应商', processor)
  await choose(page, '开票类型', '增值税专用发票')
  await choose(page, '采购类型', '委外加工')
  await page.getByLabel('数量').fill('20')
  await page.getByLabel('单价').fill('1.5')
  await page.getByText('金额 30.00').waitFor()
  await save(page, '修改成功!')
  await page.getByText('金额 30.00').waitFor()
  await decide(page, '提交', receipt)
})
