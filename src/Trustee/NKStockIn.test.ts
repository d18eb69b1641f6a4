/*
 * Checks how stored receipts are shown and corrected, by driving the details and update pages
 * against a served reply. Each test calls open, which answers getOne with one header and one line
 * of goods, then goes through the details page to the form. Tests of corrections save and compare
 * what was posted to /NKStockIn/Update. The GenerationTypeNumber handed to open decides whether
 * the form has the entrusted shape or that of a purchase.
 */
import { beforeEach, expect, it } from 'vitest'
import type { BillLine } from '../kit'
import { told } from '../kit/show'
import { linesOf, openDetails, openForm } from '../kit/testing'
import { windows } from '../lib/windows'
import { loggedInPhone, serve } from '../testing'
import { NKStockInDetails, NKStockInUpdate } from './NKStockIn'

// Vitest takes a function returned from this hook for a cleanup, so void discards the result.
beforeEach(() => void loggedInPhone())

/** Opens the stored receipt, and the page that corrects it. */
async function open(GenerationTypeNumber: string, header: object, goods: object) {
  // The given header is spread last, so a test can add fields or replace the defaults.
  const MainTable = [
    { InOutMainID: '7', GenerationTypeNumber, DeptCode: 'D1', WareHouseCode: 'W1', ...header },
  ]
  // Goods also override the defaults; a line holds 200 pieces unless a test says otherwise.
  const SubTable = [{ InOutSubID: 70, MatInCode: 'M1', UnitCode: 'PCS', InQuantity: 200, ...goods }]
  const data = { MainTable, SubTable, InOutBarTable: [] }
  const server = serve({ '/NKStockIn/getOne': { code: 200, data } })
  const { details } = await openDetails(NKStockInDetails, { InOutMainID: '7' })
  // This must come before the form is opened: it adds the window whose info the update page needs
  // to choose its shape.
  details.update()
  const form = await openForm(NKStockInUpdate, windows.at(-1)!.info, windows.at(-1))
  // A function, because nothing has been posted yet when open returns; call it after save.
  return { ...form, details, sent: () => server.bodies('/NKStockIn/Update')[0] }
}

const nature = { EntrustTypeCode: '01', BusinessTypeID: 'B1', CompanyID: '1', BaccCode: 'K1' }

it('corrects a receipt made by hand as it has been made: its money and its customer stand on its lines', async () => {
  const price = { InTaxPrice: '0.35', InTaxMoney: '70.00', NetWeightQuantity: 9, BaccCode: 'K1' }
  // The same 0.35 and 70 under the purchase names, as numbers instead of text, to show that both
  // pairs are sent in one format and stay equal.
  const sameMoney = { PurchasePrice: 0.35, PurchaseMoney: 70 }
  const { line, choose, save, sent, table } = await open('ManuallyCreate', nature, { ...price, ...sameMoney })
  // Half of the 200 pieces at 0.35 each makes 35.00, down from 70.00.
  line(0).enter('InQuantity', '100')
  expect(table.totals.value).toContainEqual({ label: '金额', value: '35.00' })
  // The customer is changed in the header only, yet the line must carry K2 too, since its BaccCode
  // follows the header.
  await choose('BaccCode', { code: 'K2', name: '江平' })
  expect(await save()).toEqual(['修改成功!'])

  // The stored receipt has none of these purchase fields; they are still expected in the request,
  // with empty values or 0.
  const purchase = { PurchaseTypeCode: '', BillingTypeCode: '', ProjectCode: '', IsCashSettlement: 0 }
  expect(sent()!.map).toMatchObject({ ...nature, ...purchase, BaccCode: 'K2' })
  expect(linesOf(sent())).toMatchObject([
    {
      ...{ InOutSubID: '70', InQuantity: '100.0000', InTaxPrice: '0.3500', InTaxMoney: '35.00' },
      ...{
        NetWeightQuantity: '9.00',
        BaccCode: 'K2',
        RewindingMainID: '',
        PurchasePrice: '0.3500',
        PurchaseMoney: '35.00',
      },
    },
  ])
})

// The entered price is absent in one case and zero in the other. Both must fall back to the
// purchase price, so a zero counts as not filled in.
it.each([{}, { InTaxPrice: 0, InTaxMoney: '0.00' }])(
  'keeps the pieces and the money of a receipt made by hand in step, which is told as that of a purchase beside %j',
  async asEntered => {
    const { line, save, sent } = await open('ManuallyCreate', nature, {
      ...{ PurchasePrice: '0.35', PurchaseMoney: '70.00', UnitBaseRate: 100, VisualUnitQuantity: 2 },
      ...asEntered,
    })
    line(0).enter('InQuantity', '100')
    await save()
    // 100 pieces at a UnitBaseRate of 100 make 1.00 unit, and 100 times 0.35 makes 35.00.
    const half = { VisualUnitQuantity: '1.00', PurchasePrice: '0.3500', PurchaseMoney: '35.00' }
    expect(linesOf(sent())).toMatchObject([half])
  },
)

// The purchase fields follow the entered ones only where the stored line had them; otherwise they
// stay empty even after the money has been worked out anew.
it('gives a receipt made by hand no purchase price that it never had', async () => {
  const { line, save, sent } = await open('ManuallyCreate', nature, {
    InTaxPrice: '0.35',
    InTaxMoney: '70.00',
  })
  line(0).enter('InQuantity', '100')
  await save()
  expect(linesOf(sent())).toMatchObject([{ InTaxMoney: '35.00', PurchasePrice: '', PurchaseMoney: '' }])
})

it('corrects a receipt made of a note as a purchase', async () => {
  const terms = { BaccCode: 'K1', BillingTypeCode: '01', PurchaseTypeCode: '02' }
  const { save, sent } = await open('ReferCreate', terms, { PurchasePrice: 2, PurchaseMoney: 400 })
  expect(await save()).toEqual(['修改成功!'])
  // EntrustTypeCode belongs to the entrusted header alone, so its absence proves that the purchase
  // shape was used.
  expect(sent()!.map).not.toHaveProperty('EntrustTypeCode')
  expect(linesOf(sent())[0]).toMatchObject({ PurchaseMoney: '400.00' })
})

// The first case has both prices, and the purchase price of 2 wins over the entered 9. The second
// has only the entered pair, which is then told under the same labels.
it.each([
  [{ PurchasePrice: 2, PurchaseMoney: 400, InTaxPrice: 9 }, '单价 2.00 金额 400.00'],
  [{ InTaxPrice: 2, InTaxMoney: 400 }, '单价 2.00 金额 400.00'],
])('tells one price and its money of goods with %j', async (goods, prices) => {
  const { details } = await open('ReferCreate', {}, goods)
  const [section] = details.sections.value as { line: BillLine }[]
  // The quantity is repeated here because open adds its default of 200 to the served line, not to
  // goods.
  const line = told(section!.line.pairs, { InQuantity: 200, ...goods })
  expect(line.map(({ label, value }) => `${label} ${value}`).join(' ')).toBe(`数量 200 ${prices}`)
  expect(details.totals.value).toContainEqual({ label: '金额', value: '400.00' })
})
