/*
 * Checks how warehouse bills for purchases and sales are shown, sent and corrected. Forms are
 * opened against served answers, filled in and inserted; the header and lines are then parsed out
 * of the JSON text in SubTable, since these bills send both there. The tables of cases run one
 * body of steps against two pages, so a change to such a body has to suit both.
 */
import { beforeEach, expect, it } from 'vitest'
import { told } from '../kit/show'
import { openDetails, openForm } from '../kit/testing'
import { loggedInPhone, serve, toasts } from '../testing'
import { KFSellExitUpdate } from './KFSellExit'
import { KFSellOutCiteCreate, KFSellOutCreate } from './KFSellOut'
import { KFStockInCreate, KFStockInDetails } from './KFStockIn'

// Without void, a function returned by the login would be run by vitest after each test.
beforeEach(() => void loggedInPhone())

it('tells of which orders it is a part, in their order, also where only its lines know', async () => {
  // The lines give D2, D1, D1 and an empty number, which must become 'D2,D1': first appearance
  // decides the order, and repeats and blanks drop out. The padded 'S1  ' is on the lines alone
  // and is told once, trimmed.
  const ofOrder = (PurchaseOrderCode: string) => ({ PurchaseOrderCode, RewindingCode: 'S1  ' })
  const MainTable = [{ PurchaseOrderCode: 'D2', ReferBillCode: 'D2,D1' }]
  const data = { MainTable, SubTable: ['D2', 'D1', 'D1', ''].map(ofOrder) }
  serve({ '/KFStockIn/getOne': { code: 200, data } })
  const { details, definition } = await openDetails(KFStockInDetails, { InOutMainID: '7' })
  const shown = told(definition.header, details.header.value).map(({ label, value }) => [label, value])
  expect(shown).toEqual(
    expect.arrayContaining([
      ['采购订单号', 'D2,D1'],
      ['到货单号', 'S1'],
    ]),
  )
  // ReferBillCode holds just the two order numbers told already, so no label for cited numbers may
  // appear.
  expect(shown.flat()).not.toContain('引用单号')
})

it('sends its header among its lines, whose weight is their quantity', async () => {
  const goods = {
    ...{ MatInCode: 'A', UnitCode: 'KG', UnitBaseRate: 5 },
    ...{ IsExistVisualUnit: 0, IsBatchManage: 0, IsGuaranteePeriod: 1 },
  }
  const server = serve({ '/admin/getMaterial_Cg_JudgeReturn': { code: 200, rows: [goods] } })
  const { form, definition, add, line } = await openForm(KFStockInCreate)
  await add(['A'])
  line(0).type('InQuantity', '2.5')
  line(0).type('PurchasePrice', '4')
  // A missing required value would stop the insert. ||= fills only what is still empty, so
  // DeptCode keeps the D01 that is expected below.
  for (const key of Object.keys(definition.checks!)) form.values[key] ||= '1'
  await form.insert()

  const { SubTable, ...identity } = server.bodies('/KFStockIn/Insert')[0]!
  // Nothing but the identity stands beside SubTable; a header sent as map, as the outsourcing
  // bills do, would fail here.
  expect(Object.keys(identity)).toEqual(['dbName', 'userName', 'uuid', 'unitType'])
  const sent = JSON.parse(String(SubTable)) as { data: object[]; Maindata: object[] }
  expect(Object.keys(sent)).toEqual(['ttt', 'data', 'maindata', 'Maindata'])
  expect(Object.keys(sent.Maindata[0]!)).toHaveLength(55)
  expect(sent.Maindata).toMatchObject([{ InOutMainID: '', DeptCode: 'D01', IsCashSettlement: 0 }])
  // The money is 2.5 × 4 = 10.00, and both weights repeat the quantity because weighedAs is given
  // it.
  expect(sent.data).toMatchObject([
    {
      ProductNumber: ' ',
      ProductDate: '',
      InOutSubID: '1',
      InQuantity: '2.5000',
      PurchaseMoney: '10.00',
      IsReferCreate: 0,
      NetWeightQuantity: '2.5000',
      ComWeightQuantity: '2.5000',
      PartBoxNumber: 0,
    },
  ])
  // toMatchObject would not notice a superfluous key, hence the separate check that ifMissing:
  // null drops the key instead of sending 0.
  expect(sent.data[0], 'goods that are not counted in pieces have none').not.toHaveProperty(
    'VisualUnitQuantity',
  )
})

it.each([
  [
    'makes a new bill of what it cites',
    KFSellOutCiteCreate,
    '/KFSellOut/DeliveryCreate',
    '/KFSellOut/Insert',
    ['ttt', 'data', 'maindata', 'Maindata'],
    { DeptCode: 'D9', PersonCode: 'P01', TrafficPaymentCode: '', DeliveryCode: '', IsCashSettlement: 0 },
    { InOutSubID: '1', IsReferCreate: 1, NetMoistureRate: 0, PartBoxNumber: 0 },
  ],
  [
    'sends a corrected bill back as it was stored',
    KFSellExitUpdate,
    '/KFSellExit/getOne',
    '/KFSellExit/Update',
    ['ttt', 'data', 'Maindata'],
    {
      ...{ BillDate: '2024-05-06', DeptCode: 'D9', PersonCode: 'P9', TrafficPaymentCode: '到付' },
      ...{ AddInOutCode: 'R7', IsCashSettlement: '1' },
    },
    { InOutSubID: '77', IsReferCreate: 'true', NetMoistureRate: 0, PartBoxNumber: 3, ApplyDeptCode: 'D2' },
  ],
])('%s', async (_, page, load, save, tables, header, line) => {
  // The flags come as a boolean, as text and as a number, so that reading them does not depend on
  // one spelling.
  const stored = {
    ...{ InOutMainID: '7', BillDate: '2024-05-06', DeptCode: 'D9', PersonCode: 'P9' },
    ...{ TrafficPaymentCode: '到付', DeliveryCode: 'F1', AddInOutCode: 'R7' },
    ...{ IsCashSettlement: true, IsEntrustWork: 'True', IsNonStockBusiness: 0 },
  }
  const goods = { InOutSubID: '77', MatInCode: 'A', OutQuantity: 2, IsReferCreate: true, PartBoxNumber: 3 }
  const server = serve({
    [load]: { code: 200, data: { MainTable: [stored], SubTable: [{ ...goods, ApplyDeptCode: 'D2' }] } },
  })
  const { form, definition } = await openForm(page, { id: ['7'], code: 2 })
  for (const key of Object.keys(definition.checks!)) form.values[key] ||= '1'
  await form.insert()

  const sent = JSON.parse(String(server.bodies(save)[0]!.SubTable)) as { data: object[]; Maindata: object[] }
  expect(Object.keys(sent)).toEqual(tables)
  // asFlag turns 'True' into '1' and 0 into '0' on both pages, whereas IsCashSettlement differs by
  // page and stands in the cases.
  expect(sent.Maindata).toMatchObject([{ ...header, IsEntrustWork: '1', IsNonStockBusiness: '0' }])
  expect(sent.data).toMatchObject([line])
})

it.each([
  [KFStockInCreate, 'PurchasePrice'],
  [KFSellOutCreate, 'InTaxPrice'],
])('asks to look at what was agreed with another partner, and has it again for him', async (page, price) => {
  const goods = { MatInCode: 'A', UnitBaseRate: 1 }
  serve({ '/admin/getMaterial_Cg_JudgeReturn': { code: 200, rows: [goods] } })
  const { form, add, choose, line, table } = await openForm(page)
  await choose('BaccCode', { code: 'G1', name: '甲' })
  await add(['A'])
  line(0).enter(price, '4')
  form.values.SettleCode = '02'
  // Empties the messages gathered so far, so that the loop sees only those caused by changing the
  // partner.
  toasts()
  const told = []
  // G2 is new and brings a request to look again; G1 is the partner for whom price and settlement
  // were entered, so going back to him must be silent. The values stay in both rounds.
  for (const code of ['G2', 'G1']) {
    await choose('BaccCode', { code, name: code })
    told.push([toasts(), table.lines[0]!.row[price], form.values.SettleCode])
  }
  expect(told).toEqual([
    [[expect.stringMatching(/^请核对结算方式、(含税)?单价$/)], '4', '02'],
    [[], '4', '02'],
  ])
})
