/*
 * Walks a loan through its bills: application, payment, application for repayment and receipt,
 * each made from the number of the one before. The first test carries those numbers along and
 * checks what is still owed in the lists at the end. The second pays back on a page already filled
 * with what the user owes, and sends one amount too high before one that is accepted.
 */
import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import {
  button,
  cards,
  choose,
  cite,
  decide,
  enter,
  lines,
  numberIn,
  openNewest,
  pick,
  refused,
  review,
  save,
  tab,
  today,
  top,
} from './forms.ts'
import { phones, small } from './phone.ts'

const phone = phones()
const newest = (page: Page) => numberIn(cards(page).first())

/** Begins a new bill with the document of this number; gives what waits until the list below shows the bill. */
async function makeOf(page: Page, document: string) {
  // Read before the new bill exists, since the returned function waits for a number other than
  // this.
  const before = await newest(page)
  await button(page, '新建').click()
  await cite(page, document)
  return async () => {
    // The form closes by itself, down to what could be cited.
    await page.waitForURL(/Refer/)
    await page.goBack()
    await expect.poll(() => newest(page)).not.toBe(before)
  }
}

it('lends somebody money and gets part of it back', async () => {
  const page = await phone.openAsKeeper('#/main', small)
  // Looks at the first card alone and goes back, so it must be called where the entrances are.
  const owes = async (entrance: string, status: string, money: string) => {
    await enter(page, entrance)
    await tab(page, status).click()
    await cards(page)
      .first()
      .getByText('剩余金额' + money)
      .waitFor()
    await page.goBack()
  }
  await page.getByText('借款还款', { exact: true }).click()

  await enter(page, '借款申请')
  await button(page, '新建').click()
  await refused(page, '请填写借款金额！', '借款金额')
  await page.getByLabel('借款金额').fill('3000')
  await pick(page, '费用类别', '差旅费')
  await choose(page, '业务单元', '减速机事业部')
  await today(page, '借款日期')
  await today(page, '还款日期')
  await save(page, '新增完成!')
  const application = await openNewest(page)
  await decide(page, '提交', application, '单号')
  await page.goBack()

  await enter(page, '借款支付')
  const paid = await makeOf(page, application)
  await refused(page, '请填写付款账户', '付款账户')
  await choose(page, '付款账户', '建行一般户')
  await page.getByText('建设银行开发区支行').waitFor()
  await save(page, '新增完成!')
  // To be called after the save only, which makes the form leave for the page of what could be
  // cited.
  await paid()
  const loan = await review(page)
  await page.goBack()
  await owes('借款申请', '已支付', '3000')

  await enter(page, '还款申请')
  const applied = await makeOf(page, loan)
  await choose(page, '业务单元', '减速机事业部')
  await page.getByLabel('还款金额').fill('1200.5')
  await top(page).locator('.cell', { hasText: '还款金额' }).getByText('1200.5').waitFor()
  await save(page)
  await applied()
  const repayment = await openNewest(page)
  await decide(page, '提交', repayment, '单号')
  await page.goBack()

  await enter(page, '还款收款')
  const received = await makeOf(page, repayment)
  await choose(page, '收款账号', '工行基本户')
  await save(page)
  await received()
  await review(page)
  await page.goBack()

  // 3000 lent less 1200.5 paid back leaves 1799.5, in the application as in the payment.
  await owes('借款申请', '已支付', '1799.5')
  await owes('借款支付', '待还款', '1799.5')
  await button(page, '借款支付查询').click()
  await cards(page, loan).getByText('剩余金额1799.5').waitFor()
})

it('pays back in one step what the user owes', async () => {
  const page = await phone.openAsKeeper('#/reimburse/AddRepayApply', small)
  const total = page.locator('.cell', { hasText: '还款金额' })
  const first = lines(page).first().getByLabel('还款金额', { exact: true })
  await lines(page).first().scrollIntoViewIfNeeded()
  // Both figures come from the page itself, so the test doesn't depend on how much the demo data
  // owe.
  const owed = Number(await first.inputValue())
  const all = Number((await total.textContent())!.replace('还款金额', ''))
  await button(page, '还款金额减一').first().click()
  await total.getByText(String(all - 1)).waitFor()
  // One more than is owed on this line must be refused, with the line's place in the message.
  await first.fill(String(owed + 1))
  await button(page, '保存并提交').click()
  await page.getByText(/^第1行：金额超过借款支付/).waitFor()
  await button(page, '确定').click()
  await first.fill('0.5')
  await button(page, '保存并提交').click()
  await page.getByText('还款申请保存提交完成!').waitFor()
  // Both presses reach the server, the refused one and the one with 0.5.
  const sent = await phone.sent('/erp/admin/BX_RepayApply_InsertSubmit')
  expect(sent).toHaveLength(2)
})
