import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'
import type { Row } from '../demo/answers.ts'
import { createDemo } from '../demo/demo.ts'
import { button, choose, decide, numberIn, pick, refused, save } from './forms.ts'
import { phones } from './phone.ts'

const phone = phones()
const small = { width: 360, height: 640 }
const top = (page: Page) => page.locator('.window:not(.covered)')
const cards = (page: Page) => top(page).locator('.row-card')
const lines = (page: Page) => top(page).locator('.form-line')

/** What is far below is drawn once the user comes near. */
async function secondLine(page: Page) {
  await lines(page).first().scrollIntoViewIfNeeded()
  return lines(page).nth(1)
}

/** Opens an entrance of the module, and ticks the first document there with the next of the same partner. */
async function tickTwo(page: Page, entrance: string) {
  await page.getByText('收付管理').click()
  await button(page, entrance).click()
  const partner = await cards(page).first().getByText('有限公司').first().textContent()
  const ofOne = cards(page).filter({ hasText: partner! })
  const codes = []
  for (const card of [ofOne.first(), ofOne.nth(1)]) {
    await card.getByRole('checkbox').check()
    codes.push((await numberIn(card)).split('-')[1]!)
  }
  await button(page, '创建').click()
  await secondLine(page)
  return codes
}

it('books part of what a customer owes, and leaves the rest open', async () => {
  const page = await phone.openAsKeeper('#/main', small)
  const [paid = '', open = ''] = await tickTwo(page, '日常应收收款')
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
  await cards(page).filter({ hasText: open }).waitFor()
  expect(await cards(page).filter({ hasText: paid }).count()).toBe(0)
})

it('books money against several documents, and says into which account it came', async () => {
  const who = { userName: 'U0012', dbName: 'HX_ERP' }
  const { rows } = createDemo().post('/erp/HPIncept/ReferDebtors', { ...who, page: 1 })
  const ofOne = (row: Row) => rows!.filter(({ BaccCode }) => BaccCode === row.BaccCode)
  const claims = ofOne(rows!.find(row => ofOne(row).length > 2)!).slice(0, 3)
  const id = claims.map(({ DebtorsID, ReceivableMoney }) => `${DebtorsID},${ReceivableMoney}`)
  const info = encodeURIComponent(JSON.stringify({ id, code: 2 }))
  const page = await phone.openAsKeeper(`#/Accounts/HPInceptCiteCreate?info=${info}`)

  const lines = page.locator('.form-line')
  await lines.first().scrollIntoViewIfNeeded()
  await lines.filter({ hasText: String(claims[2]!.DebtorsCode) }).waitFor()
  for (const [place, money] of ['1000', '2，000。5', '一百'].entries())
    await lines.nth(place).getByLabel('收款金额').fill(money)
  await refused(page, '第3条收款金额“一百”不是数字', '收款金额')
  await lines.nth(2).getByLabel('收款金额').fill('100')
  await page.getByText('合计 3100.50').waitFor()
  await page.getByLabel('收款金额').first().fill('')
  await refused(page, '请填写申请金额', '收款金额')
  await page.getByLabel('收款金额').first().fill('3100.5')
  await choose(page, '收款账户', '建行一般户')
  await page.getByText('建设银行开发区支行').waitFor()
  await save(page)

  const [sent] = await phone.sent('/erp/HPIncept/Insert')
  expect(sent!.map).toMatchObject({ InceptMoney: '3100.5', TradingAccountCode: '02', BankCode: '02' })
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
  const remark = async (text: string) => {
    const line = await secondLine(page)
    await line.getByRole('button', { name: '备注' }).click()
    await page.getByRole('dialog').getByRole('textbox').fill(text)
    await button(page, '确定').click()
  }
  await tickTwo(page, '日常应付申请')
  await remark('月底前付清')
  await save(page)
  await page.goBack()
  await button(page, /^付款申请\D*\d+/).click()
  const code = (await numberIn(cards(page).first())).split('—')[1]!
  await cards(page).first().click()
  await button(page, '日常应付').click()
  await page.getByText('月底前付清').waitFor()

  await button(page, '修改').click()
  await remark('分两次付')
  await lines(page).nth(1).getByLabel('申请金额').fill('500')
  await save(page, '修改成功!')
  await button(page, '日常应付').click()
  await page.getByText('分两次付').waitFor()
  await page.getByText('500.00', { exact: true }).waitFor()

  await decide(page, '提交', code)
  await page.getByRole('navigation').getByText('待审批').click()
  await cards(page).filter({ hasText: code }).click()
  await decide(page, '撤回', code)
  await button(page, '提交').waitFor()
  await page.goBack()
  await cards(page).filter({ hasText: code }).getByText('待提交').waitFor()
})

it('writes a payment by hand, and corrects it', async () => {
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
  await save(page)
  await page.goBack()
  await cards(page).first().getByText('860.00').click()
  await button(page, '修改').click()
  await page.getByLabel('付款金额').fill('870')
  await save(page, '修改成功!')
  await top(page).getByText('870.00').waitFor()
})
