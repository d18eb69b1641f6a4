import { expect, it } from 'vitest'
import { createDemo } from '../demo/demo.ts'
import { choose, refused, save } from './forms.ts'
import { phones } from './phone.ts'

const phone = phones()

it('books money against several documents, and says into which account it came', async () => {
  const who = { userName: 'U0012', dbName: 'HX_ERP' }
  const { rows } = createDemo().post('/erp/HPIncept/ReferDebtors', { ...who, page: 1 })
  const claims = rows!.slice(0, 3)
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
