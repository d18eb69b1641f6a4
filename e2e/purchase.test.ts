/*
 * Walks through purchasing in two independent tests. The first writes a requisition starting from
 * the main menu, corrects it, looks at the stock and submits it. The second takes in part of an
 * order and then cites the receipt in an inspection, so the number of the receipt links its two
 * halves. Both finish their bills through the same helper for auditing.
 */
import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import {
  addGoods,
  button,
  cards,
  choose,
  cite,
  goTo,
  lines,
  numberIn,
  openNewest,
  pick,
  refused,
  save,
  tab,
} from './forms.ts'
import { phones } from './phone.ts'

const phone = phones()

/**
 * Submits the bill that is open. The confirmation names the bill, so a code belonging to another
 * one would leave the wait hanging until it fails. last() allows for an earlier success message
 * that is still on the page.
 */
async function audit(page: Page, code: string) {
  await button(page, '审核').click()
  await page.getByText(`确认要提交单号${code}吗？`).waitFor()
  await button(page, '确定').click()
  await page.getByText('提交成功!').last().waitFor()
}

it('writes a requisition, corrects it, looks at the stock, and lets it go', async () => {
  const page = await phone.openAsKeeper('#/main')
  await page.getByText('采购管理').click()
  await page.getByText('采购申请', { exact: true }).click()
  await button(page, '新建').click()
  await refused(page, '请填写采购类型', '采购类型')
  await choose(page, '采购类型', '生产采购')
  await choose(page, '采购组织', '总部采购中心')
  await choose(page, '业务单元', '减速机事业部')
  await button(page, '保存').click()
  await page.getByText('请选择货品').waitFor()
  await addGoods(page, '304不锈钢板')
  await addGoods(page, '接近开关')
  await lines(page, '304不锈钢板').getByLabel('数量').fill('141.3')
  await lines(page, '接近开关').getByLabel('数量').fill('8')
  await lines(page, '304不锈钢板').getByLabel('需求日期').click()
  await page.locator('.wheels').waitFor()
  await button(page, '确定').click()
  // The date was chosen in the line of the steel plate, yet it must show up in this one as well,
  // which had none of its own. The digit in the pattern tells a filled date from the bare label.
  await lines(page, '接近开关')
    .getByLabel(/需求日期 \d/)
    .waitFor()
  await save(page)
  // Before saving the total was 141.3 + 8 = 149.3; 0 shows that the form has been emptied.
  await page.getByText('数量 0').waitFor()

  await page.goBack()
  const code = await openNewest(page)
  await button(page, '修改').click()
  await lines(page, '接近开关').getByLabel('数量').fill('12')
  await save(page, '修改成功!')
  // 141.3 + 12 = 153.3, so the corrected line counts and the other has kept its quantity.
  await page.getByText('数量 153.3').waitFor()
  await button(page, '库存信息').first().click()
  await page
    .getByText(/仓库 .+当前库存 [\d.]+千克/)
    .first()
    .waitFor()
  // The same button folds the stock away again.
  await button(page, '库存信息').first().click()
  await expect.poll(() => page.getByText('当前库存').count()).toBe(0)
  await audit(page, code)
  await tab(page, '审批中').click()
  await page.getByText(code).waitFor()
})

it('takes in what has been ordered, and inspects it', async () => {
  const page = await phone.openAsKeeper('#/Purchase/CGRewindingReferOrder')
  await button(page, '创建').click()
  await page.getByText('请选择单据!').waitFor()
  // The number is noted now, since only part of this order is taken in and it must still head the
  // list afterwards.
  const order = await numberIn(cards(page).first())
  for (const place of [0, 1]) await cards(page).nth(place).getByRole('checkbox').check()
  await button(page, '创建').click()
  await refused(page, '请填写开票类型', '开票类型')
  await choose(page, '开票类型', '增值税专用发票')
  await pick(page, '仓库', '原材料库')
  // A locator is looked up at each use, so this one also serves the first line of the inspection
  // page further down.
  const line = lines(page).first()
  await line.getByLabel('检验').check()
  await line.getByLabel('数量').fill('4')
  await save(page)

  // The list stands where the form was.
  const note = await openNewest(page)
  // The anchors make sure that exactly 4 was stored; 40 or 14 would not match.
  await page
    .locator('.pairs div')
    .filter({ hasText: /^数量4$/ })
    .waitFor()
  await audit(page, note)
  await page.goBack()
  // The rest is still to come.
  await expect.poll(() => numberIn(cards(page).first())).toBe(order)

  await goTo(page, 'Purchase/CGInspectReferRewinding')
  await cite(page, note)
  // Only the 4 taken in are waiting for inspection: 5 is refused, 3 is accepted.
  await line.getByLabel('可接收量').fill('5')
  await refused(page, '可接收量不可大于待检数量!', '可接收量')
  await line.getByLabel('可接收量').fill('3')
  await choose(page, '检验结果', '让步接收')
  await save(page)
  await goTo(page, 'Purchase/CGInspect')
  const inspection = await openNewest(page)
  await page.getByText('让步接收').waitFor()
  await audit(page, inspection)
})
