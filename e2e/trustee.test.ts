/*
 * Takes one package of the demo data through receipt, sale, move and issue to production. The
 * package is chosen when the module loads: its goods must have a name of their own, because the
 * tests find goods and bills by name, and some receiving note and some picking request must ask
 * for them. Tests that begin from another document cite it first and then scan the package; the
 * sale is filled in by hand. Each test reads the saved bill again, or the request that was sent.
 */
import { expect, it } from 'vitest'
import { packageRow, packages } from '../demo/packages.ts'
import { listed, nameOf } from './documents.ts'
import {
  addGoods,
  button,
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
} from './forms.ts'
import { phones } from './phone.ts'
import { scanner } from './scanner.ts'

/** The documents on the first page that ask for some goods, by their numbers. */
const asking = (refer: string, number: string, MaterialCode: unknown) =>
  listed(refer, { MaterialCode }).map(row => String(row[number]))

/**
 * Collects the different goods that bear a name. Several packages of the same goods count once, so
 * a size of 1 means that the name is unambiguous, not that there is a single package.
 */
const goodsNamed = (name: string) =>
  new Set(packages.flatMap(pack => (nameOf(pack) === name ? [pack.goods] : [])))

/** A package of goods that no others share their name with, wanted by a receiving note and a picking request. */
const wanted = packages
  .map(pack => ({ pack, name: nameOf(pack), row: packageRow(pack) }))
  .filter(({ name }) => goodsNamed(name).size === 1)
  .map(({ pack, name, row: { MaterialCode: number, SpeciModel: size } }) => ({
    pack,
    name,
    size: String(size),
    notes: asking('/NKStockIn/ReferRewinding', 'RewindingCode', number),
    requests: asking('/NKPickingOut/ReferPickApprise', 'PickAppriseCode', number),
  }))
  .find(({ notes, requests }) => notes.length && requests.length)!

/**
 * The two belong together: scan() shows codes to the camera that args set up, so the phone has to
 * be started with these very args.
 */
const { args, scan } = scanner()
const phone = phones({ args })

it('receives what a receiving note announces, by scanning it', async () => {
  const page = await phone.openAsKeeper('#/Trustee/NKStockInReferRewinding')
  const note = wanted.notes[0]!
  const announced = await goodsLeft(page, note)
  await cite(page, note)
  await scan(page, '添加', [wanted.pack])
  await save(page)
  // What is left is compared with the state before the receipt, so goodsLeft() must have been read
  // before the note was cited.
  expect(await goodsLeft(page, note)).not.toEqual(announced)
  await goTo(page, 'Trustee/NKStockIn')
  await openNewest(page, wanted.name)
  expect(await headOfBill(page)).toMatch(new RegExp('到货单号\\s*' + note))
})

it('sells by hand with price and tax, corrects the bill, submits it, takes it back and closes it', async () => {
  const page = await phone.openAsKeeper('#/Trustee/NKSellOutCreate')
  await choose(page, '销售类型', '国内销售')
  await choose(page, '仓库', '成品库')
  await choose(page, '开票类型', '增值税专用发票')
  await pick(page, '客户', '西安渭河泵业有限公司')
  await addGoods(page, wanted.name)
  await page.getByLabel('数量').fill('12.5')
  await page.getByLabel('含税单价').fill('2.26')
  await page.getByLabel('税率').fill('13')
  // 12.5 × 2.26 = 28.25. The price includes tax already, so the 13 percent are not added on top.
  await page.getByText('金额 28.25').waitFor()
  await save(page)

  await goTo(page, 'Trustee/NKSellOut')
  const code = await openNewest(page, wanted.name)
  await button(page, '修改').click()
  // What is typed after a tap takes the place of the figure.
  await page.getByLabel('含税单价').click()
  await page.keyboard.type('3')
  await save(page, '修改成功!')
  // The 3 has replaced 2.26 instead of being put beside it: 12.5 × 3 = 37.50.
  await page.getByText('金额 37.50').waitFor()
  const [update] = await phone.sent('/erp/NKSellOut/Update')
  expect(linesOf(update)).toMatchObject([
    {
      OutQuantity: '12.5000',
      InTaxPrice: '3.0000',
      InTaxMoney: '37.50',
      TaxRate: '13.00',
      IsReferCreate: '0',
    },
  ])

  await decide(page, '提交', code)
  // A submitted bill has moved to another tab, where it must be opened again before it can be
  // taken back.
  await tab(page, '已提交').click()
  await page.getByText(code).click()
  await decide(page, '撤回', code)
  // Here the goods are closed, not the whole bill, so the question names them by name and size
  // instead of by the bill's number.
  await decide(page, '关闭', `${wanted.name} ${wanted.size}`, '货品')
  await page.locator('.bill-line').getByText('已关闭').waitFor()
  await button(page, '修改').click()
  await lines(page).getByText('已关闭').waitFor()
})

it('issues goods in one warehouse and receives them in the other', async () => {
  const page = await phone.openAsKeeper('#/Trustee/NKMoveOutCreate')
  await pick(page, '经办人', '丁小军')
  await choose(page, '调出仓库', '成品库')
  await choose(page, '调入仓库', '半成品库')
  await choose(page, '业务类型', '仓间调出')
  await addGoods(page, wanted.name)
  await page.getByLabel('数量').fill('4')
  await save(page)
  await goTo(page, 'Trustee/NKMoveOut')
  const issue = await openNewest(page, wanted.name)
  await decide(page, '提交', issue)

  await goTo(page, 'Trustee/NKMoveInReferMoveOut')
  await cite(page, issue)
  await scan(page, '添加', [wanted.pack])
  await save(page)
  await goTo(page, 'Trustee/NKMoveIn')
  await openNewest(page, wanted.name)
  const head = await headOfBill(page)
  expect(head).toContain(issue)
  expect(head).toMatch(/调出仓库\s*成品库\s*调入仓库\s*半成品库/)
})

it('issues to production what a request asks for', async () => {
  const page = await phone.openAsKeeper('#/Trustee/NKPickingOutReferPickApprise')
  await cite(page, wanted.requests[0]!)
  await scan(page, '添加', [wanted.pack])
  // The first attempt leaves out the business type on purpose. The scanned package must outlive
  // the refusal, since it is not scanned again before the bill is saved.
  await button(page, '保存').click()
  await page.getByText('请填写业务类型').waitFor()
  await choose(page, '业务类型', '补料')
  await save(page)
  await goTo(page, 'Trustee/NKPickingOut')
  await openNewest(page, wanted.name)
  expect(await headOfBill(page)).toContain(wanted.requests[0]!)
})
