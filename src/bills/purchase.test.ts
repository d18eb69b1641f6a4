/*
 * Runs a new purchase bill through its form: what it asks for before it saves, what exactly it
 * sends, and how tax rates follow the billing type. The tests share one bill definition, and each
 * logs in and sets up its own served answers before opening a fresh form. They then fill in header
 * and lines, and look at the messages, the request body or the rows of the table.
 */
import { expect, it } from 'vitest'
import { linesOf, openForm } from '../kit/testing'
import { today } from '../lib/dates'
import { loggedInPhone, serve } from '../testing'
import { purchaseCard, purchaseChecks, purchaseHeader, purchaseLines } from './purchase'
import { stockBill } from './stockBill'

const bill = stockBill({
  ...{ name: '采购入库', controller: '/X', status: 'StockIn', shows: purchaseCard },
  ...{ header: purchaseHeader, lines: purchaseLines('Contract'), checks: purchaseChecks },
})

it('asks for supplier, terms and warehouse, one after the other', async () => {
  loggedInPhone()
  serve({})
  const { form, save } = await openForm(bill.create())
  const asked = []
  // Saving comes before filling, so each round collects the complaint about the field that it then
  // fills. The fourth field is filled after the last save, so no complete bill is ever sent here.
  for (const key of ['BaccCode', 'BillingTypeCode', 'PurchaseTypeCode', 'WareHouseCode']) {
    asked.push(...(await save()))
    form.values[key] = '01'
  }
  expect(asked).toEqual(['请填写供应商', '请填写开票类型', '请填写采购类型', '请填写仓库'])
})

it('sends its header and lines whole, in their order', async () => {
  loggedInPhone()
  const goods = { UnitCode: 'PCS', UnitBaseRate: 10, IsExistVisualUnit: true }
  const server = serve({
    '/admin/getMaterial_Cg_JudgeReturn': ({ MatInCode }: { MatInCode: string[] }) => ({
      code: 200,
      rows: MatInCode.map(MatInCode => ({ MatInCode, ...goods })),
    }),
  })
  const { form, window, add, line, save } = await openForm(bill.create())
  await add(['M1', ' M1', 'M2'])
  line(0).type('PurchasePrice', '2.5')
  line(0).type('InQuantity', '3')
  line(1).type('InQuantity', '1')
  const filled = { BaccCode: 'S1', BillingTypeCode: '01', PurchaseTypeCode: '02', WareHouseCode: 'W1' }
  Object.assign(form.values, filled, { Remark: ' 急 ', IsCashSettlement: 1 })
  // The elements are evaluated in order, so the round is read only after the save has finished.
  expect([await save(), window.round]).toEqual([['创建成功!'], 1])

  const [{ SubTable, map, ...identity } = {}] = server.bodies('/X/Insert')
  expect(Object.keys(identity)).toEqual(['dbName', 'userName', 'uuid', 'unitType'])
  const empty = (...keys: string[]) => keys.map(key => [key, ''])
  // Comparing entries instead of objects makes the order of the keys count, which `toEqual`
  // ignores in an object.
  expect(Object.entries(map!)).toEqual([
    ['BillDate', today()],
    ...empty('InOutMainID', 'InOutCode'),
    ['GenerationTypeNumber', 'ManuallyCreate'],
    ['DeptCode', 'D01'],
    ['PersonCode', 'P01'],
    ['PurchaseTypeCode', '02'],
    ['CountermanCode', ''],
    ['WareHouseCode', 'W1'],
    ['BillingTypeCode', '01'],
    ...empty('PaymentTermCode', 'TransferWayCode', 'SettleCode'),
    ['BaccCode', 'S1'],
    ...empty('ProjectCode', 'ReferBillCode', 'ArriveAddress', 'ContactPerson', 'TelephoneCode'),
    ...empty('MobileTeleCode', 'PostCode', 'PostAddress', 'Fax', 'Email'),
    ['IsCashSettlement', 1],
    ['Remark', ' 急 '],
  ])
  const [first, ...more] = linesOf({ SubTable })
  expect(more).toMatchObject([{ MatInCode: 'M2' }])
  // The pieces come from the typed quantity and the rate, 3 / 10 = 0.30, and the money from
  // quantity and price, 3 × 2.5 = 7.50. Unknown piece units go out as a single blank, unlike the
  // other empty fields, and the flag goes out as text.
  expect(Object.entries(first!)).toEqual([
    ['InOutSubID', '1'],
    ['MatInCode', 'M1'],
    ['UnitCode', 'PCS'],
    ['UnitBaseRate', '10'],
    ['InQuantity', '3.0000'],
    ['RemarkSub', ''],
    ['IsExistVisualUnit', 'true'],
    ['VisualUnitCode', ' '],
    ['VisualUnitBaseRate', ' '],
    ['VisualUnitQuantity', '0.30'],
    ...empty('LocationCode', 'ProductNumber', 'ProductDate', 'InvalidityDate'),
    ...empty('ApplyDeptCode', 'ApplyPersonCode', 'ProjectCode'),
    ['IsReferCreate', 0],
    ...empty('ContractMainID', 'ContractSubID', 'ContractCode'),
    ['PurchasePrice', '2.5000'],
    ['PurchaseMoney', '7.50'],
    ['TaxRate', '0.00'],
    ['InOutMainID', ''],
  ])
})

it('taxes nothing without an invoice, and each line as before once there is one', async () => {
  loggedInPhone()
  const rates: Record<string, number> = { M1: 13, M2: 9, M3: 6, M4: 9, M5: 6 }
  serve({
    '/admin/getMaterial_Cg_JudgeReturn': ({ MatInCode }: { MatInCode: string[] }) => ({
      code: 200,
      rows: MatInCode.map(MatInCode => ({ MatInCode, TaxRate: rates[MatInCode] })),
    }),
    '/admin/getBillingTypeHelp': {
      code: 200,
      rows: ['01', '02', '03'].map(code => ({ BillingTypeCode: code, BillingTypeName: code })),
    },
  })
  // Billing type 03 stands for no invoice here; 01 and 02 both bring the rates of the goods back.
  const { add, choose, line, table } = await openForm(bill.create())
  const taxes = () => table.lines.map(({ row }) => row.TaxRate)
  await add(['M1'])
  await choose('BillingTypeCode', '03')
  await add(['M2', 'M3'])
  // M1 had its 13 before the type was chosen, while M2 and M3 came after it; all three are set to
  // nothing.
  expect(taxes()).toEqual([0, 0, 0])
  line(2).enter('TaxRate', '3')
  await choose('BillingTypeCode', '01')
  expect(taxes(), 'what has been typed stays').toEqual([13, 9, '3'])
  line(0).enter('TaxRate', '0')
  await add(['M4'])
  await choose('BillingTypeCode', '02')
  // Typed rates are strings and those set by the form are numbers, so '0' shows that the typed
  // nothing of M1 was not replaced by its 13. M4, added under an invoice, has its 9 at once.
  expect(taxes(), 'also nothing').toEqual(['0', 9, '3', 9])
  await choose('BillingTypeCode', '03')
  line(1).enter('TaxRate', '1')
  await add(['M5'])
  // Type 03 has overridden even the typed 3 of M3, but the 1 typed afterwards stands, and adding
  // M5 does not disturb it.
  expect(taxes()).toEqual(['0', '1', 0, 0, 0])
  await choose('BillingTypeCode', '03')
  // Choosing the same type again applies it anew, which clears that 1 as well.
  expect(taxes(), 'chosen once more').toEqual(['0', 0, 0, 0, 0])
})
