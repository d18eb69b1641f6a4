/*
 * Runs two chains of sales bills through the pages of a phone. The first leads from quotation to
 * order to delivery, the second from a return note to its transport and unloading. Each bill is
 * opened from its list to learn its number, submitted, and then cited by the next. Quantities are
 * changed on the way, which shows what remains to be cited and what is refused.
 */
import type { Page } from 'playwright-core'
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
  today,
} from './forms.ts'
import { phones } from './phone.ts'

const phone = phones()

/**
 * Opens a list under Sell and its newest bill, and returns the number that later steps cite. It
 * relies on the bill having just been saved.
 */
async function openNewestOf(page: Page, list: string) {
  await goTo(page, 'Sell/' + list)
  return openNewest(page)
}

async function citeFrom(page: Page, refer: string, code: string) {
  await goTo(page, 'Sell/' + refer)
  await cite(page, code)
}

it('offers goods, takes the order, and has them delivered', async () => {
  const page = await phone.openAsKeeper('#/main')
  await page.getByText('销售管理').click()
  await page.getByText('销售报价', { exact: true }).last().click()
  await button(page, '新建').click()
  await pick(page, '客户', '青岛海瀚纺织机械有限公司')
  await choose(page, '业务单元', '减速机事业部')
  await choose(page, '销售类型', '国内销售')
  await choose(page, '提货方式', '客户自提')
  await today(page, '有效期限')
  await addGoods(page, '行星减速机')
  // A locator is looked up anew at each use, so this one also serves the order and the delivery
  // forms further down.
  const line = lines(page)
  await line.getByLabel('数量').fill('5')
  await line.getByLabel('优惠率').fill('4')
  await line.getByLabel('交货期').fill('15')
  await save(page)

  const quotation = await openNewestOf(page, 'XSQuote')
  await decide(page, '提交', quotation, '单号')
  await citeFrom(page, 'XSSellOrderReferQuote', quotation)
  // Tried before the field is filled: the form must name the missing field. Once it is chosen, the
  // same form can be saved.
  await refused(page, '请填写开票类型', '开票类型')
  await choose(page, '开票类型', '增值税专用发票')
  await line.getByLabel('数量').fill('3')
  await save(page)
  // The rest can still be ordered.
  await cards(page, quotation).getByText('2 台').waitFor()
  const [ticked] = await phone.sent('/erp/XSSellOrder/QuoteCreate')
  // The ticked line is sent with the 5 that were quoted, not with the 3 that are ordered
  // afterwards.
  expect(ticked!.id).toEqual([expect.stringMatching(/^\d+,1,5\.0000$/)])

  const order = await openNewestOf(page, 'XSSellOrder')
  expect(await headOfBill(page)).toContain(quotation)
  await decide(page, '提交', order, '单号')
  await citeFrom(page, 'XSDeliveryReferOrder', order)
  await choose(page, '开票类型', '增值税专用发票')
  await pick(page, '仓库', '成品库 W03')
  // The order holds 3, so 4 must be refused with the number that is left; 3 then passes.
  await line.getByLabel('数量').fill('4')
  await button(page, '保存').click()
  await page.getByText('剩余的3').waitFor()
  await button(page, '确定').click()
  await line.getByLabel('数量').fill('3')
  await save(page)
  // The last request is taken because the attempt with 4 may have been sent as well.
  const sent = (await phone.sent('/erp/XSDelivery/Insert')).at(-1)!
  expect(sent.map).toMatchObject({ OrderCode: order, ContractMainID: '' })
  expect(linesOf(sent)).toMatchObject([
    { DeliverySubID: '1', Quantity: '3.0000', DeliveryDate: ' ', OrderCode: order, OrderSubID: '1' },
  ])

  await openNewestOf(page, 'XSDelivery')
  await page.getByText(order).last().waitFor()
})

it('takes goods back, from the note that is put right to the ramp', async () => {
  const page = await phone.openAsKeeper('#/Sell/XSRejectReferDelivery')
  const delivery = await numberIn(cards(page).first())
  await cite(page, delivery)
  await choose(page, '开票类型', '不开票')
  await page.getByLabel('退货原因').fill('噪声超标')
  // Used on three forms: 2 is entered on the new note, 1 on its correction, and 1 is read when the
  // return is cited.
  const quantity = lines(page).first().getByLabel('数量')
  await quantity.fill('2')
  await save(page)

  const note = await openNewestOf(page, 'XSReject')
  expect(await headOfBill(page)).toContain(delivery)
  await button(page, '修改').click()
  await quantity.fill('1')
  await page.getByLabel('退货原因').fill('噪声超标，返厂检修')
  await save(page, '修改成功!')
  await page.getByText('噪声超标，返厂检修').waitFor()
  const [corrected] = await phone.sent('/erp/XSReject/Update')
  expect(corrected!.map).toMatchObject({ RejectCode: note, DeliveryCode: delivery })
  await decide(page, '提交', note, '单号')

  await citeFrom(page, 'XSReturningReferReject', note)
  // The cited quantity must be the corrected 1, not the 2 that was saved first.
  expect(await quantity.inputValue()).toBe('1')
  await save(page)
  const returning = await openNewestOf(page, 'XSReturning')
  await decide(page, '提交', returning, '单号')
  await citeFrom(page, 'XSUnloadingReferReturning', returning)
  await save(page)
  // All of it is being unloaded now.
  await expect.poll(() => cards(page, returning).count()).toBe(0)
  const [unloaded] = await phone.sent('/erp/XSUnloading/Insert')
  // The unloading cites the returning bill, yet must still carry the number of the note at the
  // start of the chain.
  expect(unloaded!.map).toMatchObject({ RejectCode: note, ReturningCode: returning })
})
