/*
 * Follows goods out to a processor and back in again. The document to cite and its packs are
 * looked up once, when the module loads, and the scanner is made before the phone because the
 * phone takes its arguments. The first half cites that document and scans a pack of each of two
 * goods; the second half writes a receipt by hand for the same processor, then corrects and
 * submits it.
 */
import { expect, it } from 'vitest'
import type { Package } from '../demo/packages.ts'
import { firstToCite, nameOf } from './documents.ts'
import {
  addGoods,
  button,
  choose,
  cite,
  decide,
  goodsLeft,
  goTo,
  openNewest,
  pick,
  refused,
  save,
} from './forms.ts'
import { phones } from './phone.ts'
import { scanner } from './scanner.ts'

const { document, packs } = firstToCite('KFDelegateOut', 'TrustSend')
const [code, processor] = [String(document.TrustSendCode), String(document.BaccName)]
const [first, second] = packs.map(([pack]) => pack) as [Package, Package]
const { args, scan } = scanner()
const phone = phones({ args })

it('sends goods to a processor and receives them back', async () => {
  const page = await phone.openAsKeeper('#/WareHouse/KFDelegateOutReferTrustSend')
  // What is left to send is noted before the document is cited, as only the comparison after
  // saving shows that the issue was counted against it.
  const agreed = await goodsLeft(page, code)
  await cite(page, code)
  await scan(page, '添加', [first, second])
  await refused(page, '请填写委外性质', '委外性质')
  await choose(page, '委外性质', '工序委外')
  await save(page)
  expect(await goodsLeft(page, code)).not.toEqual(agreed)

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

  // A stored bill is corrected like a purchase, of which nobody has told more than the supplier yet.
  await goTo(page, 'WareHouse/KFDelegateDeliver')
  // The goods are named so that the receipt just written is opened. Its number is kept for the
  // submission at the end.
  const receipt = await openNewest(page, nameOf(first))
  await button(page, '修改').click()
  await refused(page, '请填写开票类型', '开票类型')
  await choose(page, '开票类型', '增值税专用发票')
  await choose(page, '采购类型', '委外加工')
  // 20 × 1.5 = 30.00. The amount is looked for in the form and again after saving, when it comes
  // from the stored bill.
  await page.getByLabel('数量').fill('20')
  await page.getByLabel('单价').fill('1.5')
  await page.getByText('金额 30.00').waitFor()
  await save(page, '修改成功!')
  await page.getByText('金额 30.00').waitFor()
  await decide(page, '提交', receipt)
})
