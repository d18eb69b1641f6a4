/*
 * Sets a keeper and a manager before the same payment and lets their changes cross. Both tests
 * begin with together(), which yields the two pages and the number of the payment. One side then
 * saves a correction while the other still shows the old figures, and the test follows what the
 * late side is told before it may go on.
 */
import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import { button, decide, openNewest, save, top } from './forms.ts'
import { phones } from './phone.ts'

const phone = phones()

/** Two people of the firm look at the same payment. */
async function together() {
  const people = [
    await phone.openAsKeeper('#/Accounts/HPPayment'),
    await phone.openAsManager('#/Accounts/HPPayment'),
  ]
  const [code] = await Promise.all(people.map(page => openNewest(page)))
  return [...people, code!] as [Page, Page, string]
}
async function correct(page: Page, field: string, value: string) {
  await button(page, '修改').click()
  await top(page).getByLabel(field).first().fill(value)
}
const sees = (page: Page, text: string) => top(page).getByText(text).first().waitFor()

it('shows a manager who decides what a colleague has just corrected', async () => {
  const [keeper, manager, code] = await together()
  await correct(keeper, '付款金额', '4000')
  await save(keeper, '修改成功!')

  await button(manager, '提交').click()
  await manager.getByText(/付款金额：[\d.]+ → 4000\.00/).waitFor()
  await button(manager, '确定').click()
  await sees(manager, '4000.00')
  // The 确定 before this took note of the change and nothing more: no Check request has gone out, so
  // the manager has to decide once more.
  expect(await phone.sent('/erp/HPPayment/Check')).toEqual([])
  await decide(manager, '提交', code)
})

it('takes nothing back that a colleague has stored while both were correcting', async () => {
  const [keeper, manager] = await together()
  await correct(keeper, '票据编号', 'PJ0117')
  await correct(manager, '付款金额', '1111')
  await save(manager, '修改成功!')

  await button(keeper, '保存').click()
  await keeper.getByText(/付款金额：[\d.]+ → 1111\.00/).waitFor()
  // The one Update is the manager's. The keeper's tap on 保存 sent none.
  expect(await phone.sent('/erp/HPPayment/Update')).toHaveLength(1)
  await button(keeper, '重新载入').click()
  await expect.poll(() => top(keeper).getByLabel('付款金额').first().inputValue()).toBe('1111.00')
  await top(keeper).getByLabel('票据编号').fill('PJ0117')
  await save(keeper, '修改成功!')
  await sees(keeper, '1111.00')
  await sees(keeper, 'PJ0117')
})
