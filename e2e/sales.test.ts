/*
 * Prices one quotation and follows the amount through a change of customer and of discount, up to
 * the line that is sent. The customer has to be chosen before goods can be added, and the required
 * fields are then filled in the order in which the form asks for them.
 */
import { expect, it } from 'vitest'
import { addGoods, button, choose, lines, linesOf, pick, refused, today } from './forms.ts'
import { phones } from './phone.ts'

const phone = phones()

it('prices a quotation for its customer, less what the seller takes off', async () => {
  const page = await phone.openAsKeeper('#/main')
  await page.getByText('销售管理').click()
  await button(page, '新建销售报价').click()
  await button(page, '选择货品').click()
  await page.getByText('选择货品前,请先填写客户').waitFor()
  await pick(page, '客户', '青岛海瀚纺织机械有限公司')
  await addGoods(page, '行星减速机')
  const line = lines(page)
  await line.getByLabel('数量').fill('3')
  // The digits are full-width, as a Chinese keyboard may type them, and must count as 10. The tap
  // on the next field then leaves this one.
  await line.getByLabel('优惠率').fill('１０')
  await line.getByLabel('交货期').click()
  await page.getByText('金额 6856.25').waitFor()
  await pick(page, '客户', '成都蜀山输送设备有限公司')
  // The other customer has another price, while the discount stays: 3 × 2673 × 0.9 = 7217.10.
  await page.getByText('金额 7217.10').waitFor()

  await refused(page, '请填写业务单元', '业务单元')
  await choose(page, '业务单元', '减速机事业部')
  await choose(page, '销售类型', '国内销售')
  await choose(page, '提货方式', '客户自提')
  await refused(page, '请填写有效期限', '有效期限')
  await today(page, '有效期限')
  await refused(page, '第1条货品交货期未填写', '交货期')
  await line.getByLabel('交货期').fill('30')
  // Where a tap on a button leaves the cursor in its field, the price follows all the same.
  await line.getByLabel('优惠率').fill('20')
  // The event is sent to the button without moving the focus, so the discount field is never left.
  // The price must still be 2673 × 0.8 = 2138.4.
  await button(page, '保存').dispatchEvent('click')
  await page.getByText('创建成功!').last().waitFor()
  await page.getByText('金额 0.00').waitFor()

  const [sent] = await phone.sent('/erp/XSQuote/Insert')
  expect(sent!.map).toMatchObject({
    BaccName: '成都蜀山输送设备有限公司',
    CompanyID: expect.stringMatching(/^01/) as string,
  })
  expect(linesOf(sent)).toMatchObject([
    { Quantity: '3.0000', SellingPrice: '2673.0000', FavorableRate: '20', InTaxPrice: '2138.4000' },
  ])
})
