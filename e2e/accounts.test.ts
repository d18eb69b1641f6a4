/*
 * Plays the keeper of the accounts on a phone: money received, payments applied for and payments
 * written by hand. The tests reach a form through the menu, a list or an address that already
 * names the documents, fill it, and then check either what the pages show or what was sent to the
 * server. Expected amounts and codes are partly read from the lists of the demo or from the form
 * itself, so they follow its data. Lines are drawn late, which is why the tests scroll before they
 * touch the second one.
 */
import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import type { Row } from '../demo/answers.ts'
import { listed } from './documents.ts'
import {
  button,
  cards,
  choose,
  cite,
  decide,
  enter,
  lines,
  openNewest,
  pick,
  refused,
  save,
  tab,
  top,
  twoOfOne,
  withInfo,
} from './forms.ts'
import { phones, small } from './phone.ts'

const phone = phones()

/** What is far below is drawn once the user comes near. */
async function secondLine(page: Page) {
  // The locator returned is looked up only when it is used, so it may be handed out before the
  // second line is drawn.
  await lines(page).first().scrollIntoViewIfNeeded()
  return lines(page).nth(1)
}

/** Makes a bill of two documents behind an entrance, the first that are of the same partner. */
async function citeTwo(page: Page, entrance: string) {
  // Starts from the main page and ends with the second line in reach. The callers rely on the
  // second code belonging to the second line.
  await page.getByText('收付管理').click()
  await button(page, entrance).click()
  const codes = await twoOfOne(page)
  await cite(page, ...codes)
  await secondLine(page)
  return codes
}

it('books part of what a customer owes, and leaves the rest open', async () => {
  const page = await phone.openAsKeeper('#/main', small)
  const [paid = '', open = ''] = await citeTwo(page, '日常应收收款')
  // The line comes filled with what is left of the document. One more than that must be refused:
  // with 5000 left, 5001 is too much. The 1000 booked afterwards has to be less than what is left,
  // or the document would not stay open.
  const left = Number(await lines(page).nth(1).getByLabel('收款金额').inputValue())
  await lines(page)
    .nth(1)
    .getByLabel('收款金额')
    .fill(String(left + 1))
  await button(page, '保存').click()
  await page.getByText(`第2行：金额超过日常应收单${open}剩余的${left}`).waitFor()
  await button(page, '确定').click()
  await lines(page).nth(1).getByLabel('收款金额').fill('1000')
  await save(page)
  // This wait comes first because `count` does not wait: in a list not yet drawn, the settled
  // document would be missing too.
  await cards(page, open).waitFor()
  expect(await cards(page, paid).count()).toBe(0)
})

it('settles what a customer pays, typed right before the save, and asks when it is more than he owes, or not he', async () => {
  const { ReceivableCode: code, BaccName, NoInceptMoney } = listed('/HPIncept/ReferReceivable').at(-1)!
  const owed = Number(NoInceptMoney)
  const page = await phone.openAsKeeper('#/Accounts/HPInceptReferReceivable', small)
  await cite(page, String(code))
  const paid = page.getByLabel('收款金额').first()
  // The total shows that the document has arrived in the form, before anything is changed.
  await page.getByText(`合计 ${owed.toFixed(2)}`).waitFor()
  const another = '青岛海瀚纺织机械有限公司'
  await pick(page, '客户', another)
  // Only the amount above is raised, the line keeps what is owed: with 800 owed, the message sets
  // 900.00 against 800.00.
  await paid.fill(String(owed + 100))
  await button(page, '保存').click()
  const [above, below] = [owed + 100, owed].map(money => money.toFixed(2))
  await page.getByText(`收款金额 ${above} 与明细合计 ${below} 不一致`).waitFor()
  await page.getByText(`客户 ${another} 与明细中的 ${String(BaccName)} 不一致`).waitFor()
  await button(page, '取消').click()
  await pick(page, '客户', String(BaccName))
  await paid.fill('')
  // Typed key by key, as `fill` would set the value in one go, and saved without leaving the field
  // first.
  await paid.click()
  // Many phones have no other decimal key.
  await page.keyboard.type('100,5')
  await save(page)
  // `more` has to be empty: the attempt that was cancelled must not have sent anything.
  const [{ map, SubTable } = {}, ...more] = await phone.sent('/erp/HPIncept/Insert')
  expect([map, more]).toMatchObject([{ InceptMoney: '100.5' }, []])
  // Only the amount above was typed, yet the line has followed it from the whole debt down to
  // 100.50.
  expect(SubTable).toContain('"InceptMoney":"100.50"')
})

it('books money against several documents, and says into which account it came', async () => {
  const rows = listed('/HPIncept/ReferDebtors')
  // Rows of the same partner. The first partner with at least three gives the claims, and without
  // such a one the test breaks off here.
  const ofOne = (row: Row) => rows.filter(({ BaccCode }) => BaccCode === row.BaccCode)
  const claims = ofOne(rows.find(row => ofOne(row).length > 2)!).slice(0, 3)
  // Each claim goes into the address as its id and its money, joined by a comma.
  const id = claims.map(({ DebtorsID, ReceivableMoney }) => `${DebtorsID},${ReceivableMoney}`)
  const page = await phone.openAsKeeper(withInfo('#/Accounts/HPInceptCiteCreate', { id, code: 2 }))

  await lines(page).first().scrollIntoViewIfNeeded()
  await lines(page, String(claims[2]!.DebtorsCode)).waitFor()
  // The second amount has a full-width comma and a full-width stop, and must be read as 2000.5.
  // The third is no number until it is replaced by 100, which makes 1000 + 2000.5 + 100 = 3100.50.
  for (const [place, money] of ['1000', '2，000。5', '一百'].entries())
    await lines(page).nth(place).getByLabel('收款金额').fill(money)
  await refused(page, '第3条收款金额“一百”不是数字', '收款金额')
  await lines(page).nth(2).getByLabel('收款金额').fill('100')
  await page.getByText('合计 3100.50').waitFor()
  await page.getByLabel('收款金额').first().fill('')
  await refused(page, '请填写申请金额', '收款金额')
  await page.getByLabel('收款金额').first().fill('3100.5')
  await choose(page, '收款账户', '建行一般户')
  await page.getByText('建设银行开发区支行').waitFor()
  await save(page)

  const [sent] = await phone.sent('/erp/HPIncept/Insert')
  expect(sent!.map).toMatchObject({ InceptMoney: '3100.5', TradingAccountCode: '02', BankCode: '02' })
  // Compared as a whole, so a further field in the lines would fail. The amounts are matched by
  // place, which also holds the lines to the order of the claims.
  expect(JSON.parse(String(sent!.SubTable))).toEqual({
    title: '',
    InceptDebtorsTable: claims.map(({ DebtorsID }, place) => ({
      InceptID: '',
      DebtorsID,
      InceptMoney: ['1000.00', '2000.50', '100.00'][place],
    })),
  })
})

it('applies for a payment, says what each part is for, and takes the application back', async () => {
  const page = await phone.openAsKeeper('#/main', small)
  // Asks for the second line each time, since the form for changes is another one and has to be
  // scrolled again.
  const remark = async (text: string) => {
    const line = await secondLine(page)
    await line.getByRole('button', { name: '备注' }).click()
    await page.getByRole('dialog').getByRole('textbox').fill(text)
    await button(page, '确定').click()
  }
  await citeTwo(page, '日常应付申请')
  await remark('月底前付清')
  await save(page)
  await page.goBack()
  await enter(page, '付款申请')
  const code = await openNewest(page)
  await tab(page, '日常应付').click()
  await page.getByText('月底前付清').waitFor()

  await button(page, '修改').click()
  await remark('分两次付')
  await lines(page).nth(1).getByLabel('申请金额').fill('500')
  await save(page, '修改成功!')
  await tab(page, '日常应付').click()
  await page.getByText('分两次付').waitFor()
  // Without `exact`, an amount such as 1500.00 would do as well.
  await page.getByText('500.00', { exact: true }).waitFor()

  await decide(page, '提交', code)
  await tab(page, '待审批').click()
  await cards(page, code).click()
  await decide(page, '撤回', code)
  // The recall has come through once the application can be handed in again; only then is the list
  // worth looking at.
  await button(page, '提交').waitFor()
  await page.goBack()
  await cards(page, code).getByText('待提交').waitFor()
})

it('writes a payment by hand, and pays somebody else then, but not to the same account', async () => {
  const page = await phone.openAsKeeper('#/Accounts/HPPayment', small)
  await button(page, '新建').click()
  await refused(page, '请填写业务单元', '业务单元')
  await choose(page, '业务单元', '减速机事业部')
  await choose(page, '付款类型', '预付款')
  await pick(page, '费用类别', '运输费')
  for (const partner of ['供应商', '业务单位']) await pick(page, partner, '青岛海瀚纺织机械有限公司')
  await refused(page, '请填写开票单位', '开票单位')
  await pick(page, '开票单位', '青岛海瀚纺织机械有限公司')
  await page.getByLabel('付款金额').fill('860')
  await page.getByLabel('银行账户').fill('6222017')
  await save(page)
  await page.goBack()
  await cards(page).first().getByText('860.00').click()
  await button(page, '修改').click()
  await page.getByLabel('付款金额').fill('870')
  await pick(page, '供应商', '重庆嘉陵江农机有限公司')
  // The notice is part of the button's name. Waiting for it makes sure that the account is cleared
  // before the save.
  await button(page, '联系人信息填写 已清空银行账户').waitFor()
  await save(page, '修改成功!')
  await top(page).getByText('870.00').waitFor()
  const [{ map } = {}] = await phone.sent('/erp/HPPayment/Update')
  // Only 供应商 was picked anew, but both codes have changed with it, and the account number typed
  // for the former partner is gone.
  expect(map).toMatchObject({ BaccCode: 'K0003', TaxBaccCode: 'K0003', BankAccountNumber: '' })
})
