/*
 * Issues goods against a delivery note taken from the demo data. The goods left on the note are
 * read before and after the first issue to prove that it was used in part. The bill is then
 * reopened, given the second package and submitted.
 */
import { expect, it } from 'vitest'
import { packagesOf, type Package } from '../demo/packages.ts'
import { firstToCite, nameOf } from './documents.ts'
import { button, choose, cite, decide, goodsLeft, goTo, headOfBill, openNewest, save } from './forms.ts'
import { phones } from './phone.ts'
import { scanner } from './scanner.ts'

const { document, lines, foreign } = firstToCite('BarKFSellOut', 'Delivery')
const [code, customer] = [String(document.DeliveryCode), String(document.BaccName)]
/** Two packages of the same goods, both of which the customer wants. */
const [first, second] = lines
  .map(({ MatInCode, OutQuantity }) =>
    packagesOf(String(MatInCode).trim()).filter(({ quantity }) => 2 * quantity <= Number(OutQuantity)),
  )
  .find(halves => halves.length > 1) as [Package, Package]
const { args, scan, scanAfterForeign } = scanner()
const phone = phones({ args })

it('issues what a delivery note names and nothing else, corrects the bill, and submits it', async () => {
  const page = await phone.openAsKeeper('#/WareHouseBar/KFSellOutReferDelivery')
  const ordered = await goodsLeft(page, code)
  await cite(page, code)
  // The foreign package comes first: its refusal must be confirmed before the scanner goes on, and
  // it must not enter the list.
  await scanAfterForeign(page, foreign, first)
  await save(page)
  // The customer still waits for the rest.
  const left = await goodsLeft(page, code)
  // A package holds at most half of its line. Of 10 wanted, one of 5 leaves 5, so the line stays
  // but its text changes.
  expect(left).toHaveLength(ordered.length)
  expect(left).not.toEqual(ordered)

  await goTo(page, 'WareHouseBar/KFSellOut')
  const bill = await openNewest(page, nameOf(first))
  expect(await headOfBill(page)).toContain(code)
  await button(page, '修改').click()
  await scan(page, '添加', [second], [first, second])
  await button(page, '更多信息').click()
  await choose(page, '提货方式', '客户自提')
  await save(page, '修改成功!')
  await page.getByText('客户自提').last().waitFor()
  await page.getByText(customer).last().waitFor()
  await decide(page, '提交', bill)
})
