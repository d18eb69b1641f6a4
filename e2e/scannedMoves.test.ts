/*
 * Moves goods in and out of production: issues against a request, issues without one, and receipts
 * of what production hands over. The request, its packs and a foreign pack are looked up when the
 * module loads, and the scanner comes first because the phone is started with its arguments. Saved
 * bills are then checked through the lists, through what a request has left, or through the bodies
 * sent.
 */
import { expect, it } from 'vitest'
import { firstToCite, nameOf } from './documents.ts'
import {
  button,
  cards,
  choose,
  cite,
  decide,
  goodsLeft,
  goTo,
  headOfBill,
  lines,
  linesOf,
  openNewest,
  pick,
  save,
  tab,
  top,
} from './forms.ts'
import { phones } from './phone.ts'
import { scanner } from './scanner.ts'

const { document, packs, foreign } = firstToCite('BarNKPickingOut', 'PickApprise')
const code = String(document.PickAppriseCode)
const wanted = packs[0]![0]!
const { args, scan, scanAfterForeign } = scanner()
const phone = phones({ args })

it('issues to production what it has asked for, and nothing else', async () => {
  const page = await phone.openAsKeeper('#/TrusteeBar/NKPickingOutReferPickApprise')
  // Taken before the issue, so that the same reading after saving can show that the request has
  // gone down.
  const asked = await goodsLeft(page, code)
  await cite(page, code)
  await scanAfterForeign(page, foreign, wanted)
  await save(page)
  expect(await goodsLeft(page, code)).not.toEqual(asked)
})

it('issues what is scanned without a request, though it is saved where receipts are', async () => {
  const page = await phone.openAsKeeper('#/TrusteeBar/NKPickingOutBarCreate')
  await scan(page, '添加', [wanted])
  await pick(page, '领料员', '郑凯')
  await choose(page, '仓库', '原材料库')
  await choose(page, '业务类型', '补料')
  await save(page)
  const [begun] = await phone.sent('/erp/CreateData')
  expect(begun).toMatchObject({ BillCode: 'NK51', BaccCode: '' })
  await goTo(page, 'TrusteeBar/NKPickingOut')
  const newest = cards(page).first()
  // The name is waited for before the tap, so that the card opened is the new bill and not one
  // that headed the list before.
  await newest.getByText('郑凯').waitFor()
  await newest.click()
  await page.getByText(nameOf(wanted)).first().waitFor()
})

it('accepts what production hands over, from its row and from its own page', async () => {
  // The name under which some menus know the page.
  const page = await phone.openAsKeeper('#/TrusteeBar/NKDeliveryInReferIngoing---')
  const rows = page.locator('.row-number')
  const accept = button(page, '接收')
  // Rows that moved down would bring what accepts them under the finger that has tapped 货品.
  const goods = cards(page).nth(2).getByRole('button', { name: '货品' })
  // The position is measured within the visible part of the page. Scrolling now keeps the tap from
  // scrolling itself, which would change the figures even if the row had stayed put.
  await goods.evaluate(it => it.scrollIntoView())
  const before = await goods.boundingBox()
  await goods.click()
  await cards(page).nth(2).locator('.sub-lines li').first().waitFor()
  expect(await goods.boundingBox()).toEqual(before)
  // Whoever taps what he reads opens nothing.
  await cards(page).nth(2).locator('.sub-lines li').first().click()

  // Both numbers are read up front: once the first row is gone, the same index points at another
  // one.
  const [first, second] = [(await rows.nth(0).textContent())!, (await rows.nth(1).textContent())!]
  // The goods are unfolded right below it.
  await accept.first().click({ position: { x: 30, y: 42 } })
  await page.getByText('接收成功!').waitFor()
  await page.getByText(first).waitFor({ state: 'detached' })

  await page.getByText(second).click()
  await page.getByText('产入申请单详情').waitFor()
  // The locator covers the whole page, rows included, so last() picks the button on the page just
  // opened. After the tap no such button may be left there.
  await accept.last().click()
  await expect.poll(() => top(page).getByRole('button', { name: '接收' }).count()).toBe(0)
  await button(page, '返回').last().click()
  await page.getByText(second).waitFor({ state: 'detached' })

  await goTo(page, 'TrusteeBar/NKDeliveryIn')
  await tab(page, '已提交').click()
  const receipt = await openNewest(page)
  // The second one was accepted last, so its receipt must be the newest and name the number it
  // came from.
  expect(await headOfBill(page)).toContain(second)

  // Less has come than production has said.
  await decide(page, '撤回', receipt)
  // The receipt was already submitted and is opened for correction only after its withdrawal.
  await button(page, '修改').click()
  await lines(page).first().getByLabel('数量').fill('2')
  await save(page, '修改成功!')
  const [corrected] = await phone.sent('/erp/BarNKDeliveryIn/Update')
  // The 2 typed above is sent with four decimals.
  expect(linesOf(corrected)[0]).toMatchObject({ InQuantity: '2.0000' })
})
