import { expect, it } from 'vitest'
import { packageRow, type Package } from '../demo/packages.ts'
import { firstToCite } from './documents.ts'
import { cameraSees } from './film.ts'
import { button, choose, goTo, pick, save } from './forms.ts'
import { phones } from './phone.ts'

const { document, packs, foreign } = firstToCite('BarNKPickingOut', 'PickApprise')
const code = String(document.PickAppriseCode)
const wanted = packs[0]![0]!
const nameOf = (pack: Package) => String(packageRow(pack).MaterialName)
const phone = phones({
  args: cameraSees([
    { seconds: 1 },
    { code: { bcid: 'code128', text: foreign.code }, seconds: 4 },
    { code: { bcid: 'code128', text: wanted.code }, seconds: 6 },
  ]),
})

it('issues to production what it has asked for, and nothing else', async () => {
  const page = await phone.openAsKeeper('#/TrusteeBar/NKPickingOutReferPickApprise')
  await page.getByText(code).click()
  await button(page, '创建').click()
  await page.getByText('待扫货品').waitFor()
  await button(page, '扫码添加').click()
  await page.getByRole('dialog').getByText('不在引用的单据中').waitFor({ timeout: 15_000 })
  await button(page, '确定').click()
  const codes = page.locator('.scan-list li')
  await codes.filter({ hasText: nameOf(wanted) }).waitFor()
  expect(await codes.filter({ hasText: nameOf(foreign) }).count()).toBe(0)
  await button(page, '完成').click()
  await page.locator('.batch-lines li', { hasText: nameOf(wanted) }).waitFor()
  await save(page)
  await page.getByText(code).waitFor({ state: 'detached' })
})

it('issues what is scanned without a request, though it is saved where receipts are', async () => {
  const page = await phone.openAsKeeper('#/TrusteeBar/NKPickingOutBarCreate')
  await button(page, '扫码添加').click()
  await page.locator('.scan-list li', { hasText: nameOf(wanted) }).waitFor({ timeout: 15_000 })
  await button(page, '完成').click()
  await pick(page, '领料员', '郑凯')
  await choose(page, '仓库', '原材料库')
  await choose(page, '业务类型', '补料')
  await save(page)
  const [begun] = await phone.sent('/erp/CreateData')
  expect(begun).toMatchObject({ BillCode: 'NK51', BaccCode: '' })
  await goTo(page, 'TrusteeBar/NKPickingOut')
  const newest = page.locator('.row-card').first()
  await newest.getByText('郑凯').waitFor()
  await newest.click()
  await page.getByText(nameOf(wanted)).first().waitFor()
})

it('accepts what production hands over, from its row and from its own page', async () => {
  // The name under which some menus know the page.
  const page = await phone.openAsKeeper('#/TrusteeBar/NKDeliveryInReferIngoing---')
  const rows = page.locator('.row-number')
  const accept = button(page, '接收')
  const [first, second] = [(await rows.nth(0).textContent())!, (await rows.nth(1).textContent())!]
  await accept.first().click()
  await page.getByText('接收成功!').waitFor()
  await page.getByText(first).waitFor({ state: 'detached' })

  await page.getByText(second).click()
  await page.getByText('产入申请单详情').waitFor()
  await accept.last().click()
  await expect
    .poll(() => page.locator('.window:not(.covered)').getByRole('button', { name: '接收' }).count())
    .toBe(0)
  await button(page, '返回').last().click()
  await page.getByText(second).waitFor({ state: 'detached' })

  await goTo(page, 'TrusteeBar/NKDeliveryIn')
  await page.getByText('已提交').first().click()
  await page.locator('.row-card').first().click()
  await page.getByText(second).waitFor()
})
