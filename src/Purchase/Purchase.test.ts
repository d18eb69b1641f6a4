import { beforeEach, describe, expect, it } from 'vitest'
import { sheet } from '../lib/choose'
import { today } from '../lib/dates'
import { tips } from '../lib/tips'
import { windows } from '../lib/windows'
import { billForm } from '../kit/form/form'
import { billList } from '../kit/list/list'
import { comeBack, loggedInPhone, openPage, serve, settle } from '../testing'
import * as pages from '.'
import type { FormDefinition, ListDefinition } from '../kit'

type Name = keyof typeof pages
const identity = ['uuid', 'unitType']
const toasts = () => tips.toasts.splice(0).map(({ text }) => text)

async function start(page: Name, handlers = {}, info = {}) {
  const server = serve(handlers)
  const window = openPage('Purchase/' + page, info)
  const form = billForm(pages[page].definition as FormDefinition, window)
  form.start()
  await settle()
  const table = form.tables[0]!
  const fieldOf = (key: string) => table.definition.fields.find(field => field.key === key)!
  const type = (place: number, key: string, value: string) => {
    table.type(table.lines[place]!, fieldOf(key), value)
    table.leave(table.lines[place]!, fieldOf(key))
  }
  /** What a save has sent, with its lines read. */
  const saved = (path: string) => {
    const { map, SubTable, ...who } = server.bodies(path).at(-1)!
    const { data } = JSON.parse(String(SubTable)) as { data: Record<string, unknown>[] }
    return { map: map as Record<string, unknown>, data, who: Object.keys(who) }
  }
  return { server, window, form, table, fieldOf, type, saved }
}

beforeEach(() => {
  loggedInPhone()
  toasts()
})

describe('a requisition', () => {
  const goods = ({ MatInCode }: { MatInCode: string[] }) => ({
    code: 200,
    rows: MatInCode.map(code => ({
      ...{ MatInCode: code + ' ', MaterialName: code, UnitCode: '01', UnitBaseRate: 3 },
      ...{ IsExistVisualUnit: code === 'M1', SellOrderCode: 'XS1', RequisiteSubID: 77 },
    })),
  })
  const filled = { PurchaseTypeCode: '1', SupplyBranchCode: '2', BusinessTypeID: '3', CompanyID: '4' }

  async function written(...codes: string[]) {
    const page = await start('CGRequisiteCreate', { '/admin/getMaterial_Cg_JudgeReturn': goods })
    const add = async (...codes: string[]) => {
      const adding = page.form.add(page.table)
      await comeBack(codes)
      await adding
    }
    const needOn = async (place: number, day: string[]) => {
      const filling = page.table.fill(page.table.lines[place]!, page.fieldOf('RequireDate'))
      await settle()
      if (sheet.value?.kind === 'date') sheet.value.close(day.join('-'))
      await filling
    }
    const dates = () => page.table.lines.map(({ row }) => row.RequireDate ?? '')
    await add(...codes)
    return { ...page, add, needOn, dates }
  }

  it('needs new goods on the day of the first, until a line is taken out', async () => {
    const { table, add, needOn, dates } = await written('M1', 'M2', 'M3')
    await needOn(1, ['2026', '05', '01'])
    expect(dates()).toEqual(['2026-05-01', '2026-05-01', '2026-05-01'])
    await add('M4', 'M5')
    const deleting = table.delect(table.lines[1]!)
    expect(tips.dialogs.at(-1)!.text).toBe('是否要删除第2行货品？')
    tips.dialogs.at(-1)!.close(1)
    await deleting
    await needOn(2, ['2026', '06', '02'])
    expect(dates()).toEqual(['2026-05-01', '2026-05-01', '2026-06-02', ''])
  })

  it('is checked line by line for its quantities before its dates, and sent whole', async () => {
    const { form, table, type, saved } = await written('M1', 'M2', 'M3')
    Object.assign(form.values, filled, { ExigenceFlag: 1 })
    table.lines.splice(1, 1)
    type(0, 'Quantity', '10')
    await form.insert()
    expect(toasts()).toEqual(['第3条货品数量未填写'])
    type(1, 'Quantity', '2')
    await form.insert()
    expect(toasts()).toEqual(['第1条货品需求日期未填写'])
    for (const { row } of table.lines) row.RequireDate = '2026-05-01'
    await form.insert()
    const { map, data, who } = saved('/CGRequisite/Insert')
    expect(who).toEqual(['dbName', 'userName', ...identity])
    expect(Object.entries(map)).toEqual(
      Object.entries({
        BillDate: today(),
        GenerationTypeNumber: 'ManuallyCreate',
        DeptCode: 'D01',
        PersonCode: 'P01',
        PurchaseTypeCode: '1',
        ProjectCode: '',
        ExigenceFlag: 1,
        Remark: '',
        BusinessTypeID: '3',
        CompanyID: '4',
        SupplyBranchCode: '2',
      }),
    )
    expect(Object.entries(data[0]!)).toEqual(
      Object.entries({
        RequisiteSubID: '1',
        MatInCode: 'M1',
        UnitCode: '01',
        UnitBaseRate: '3',
        Quantity: '10.0000',
        RequireDate: '2026-05-01',
        RemarkSub: '',
        SellOrderMainID: '',
        SellOrderSubID: '',
        SellOrderCode: 'XS1',
        IsExistVisualUnit: '1',
        VisualUnitCode: '',
        VisualUnitBaseRate: '',
        VisualUnitQuantity: '3.33',
      }),
    )
    expect(data[1]).toMatchObject({ RequisiteSubID: '3', IsExistVisualUnit: '0' })
  })

  it.each([
    ['as it says', { GenerationTypeNumber: 'ReferCreate', GenerationTypeName: '引用创建' }, 'ReferCreate'],
    ['by hand where it says nothing', {}, 'ManuallyCreate'],
  ])('stays made %s when it is corrected', async (_, how, expected) => {
    const MainTable = [{ RequisiteMainID: 7, RequisiteCode: 'QG7', ...filled, PersonCode: 'P9', ...how }]
    const { form, saved } = await start('CGRequisiteUpdate', {
      '/CGRequisite/getOne': {
        code: 200,
        data: { MainTable, SubTable: [{ RequisiteSubID: 4, Quantity: 2 }] },
      },
    })
    form.values.DeptCode = 'D2'
    await form.insert()
    const { map, data } = saved('/CGRequisite/Update')
    expect(map).toMatchObject({ RequisiteMainID: '7', BillDate: today(), GenerationTypeNumber: expected })
    expect(map).not.toHaveProperty('RequisiteCode')
    expect(Object.keys(data[0]!).slice(0, 3)).toEqual(['RequisiteSubID', 'RequisiteMainID', 'MatInCode'])
    expect(data[0]).toMatchObject({ RequisiteSubID: '4', RequisiteMainID: '7', RequireDate: '' })
  })
})

/** What the server proposes for lines that have been ticked. */
const proposed = {
  ...{ MatInCode: 'M1 ', MaterialName: '钢板', PRUnitCode: '02', PRUnitName: '千克', PRUnitBaseRate: 3 },
  ...{ ReferQuantity: 10, Quantity: 99, UnitCode: '99', ProductNumber: '2601A', IsExistVisualUnit: true },
  ...{ OrderMainID: 5, OrderSubID: 2, OrderCode: 'DD5' },
}
const order = {
  ...{
    GenerationTypeNumber: 'ReferCreate',
    PurchaseTypeCode: '1',
    BaccCode: 'G1',
    BusinessTypeID: 3,
    CompanyID: 4,
  },
  ...{
    TransferWayCode: '7',
    WareHouseCode: 'W9',
    BillingTypeCode: '9',
    OrderCode: 'DD5',
    Remark: '急',
    DeptCode: 'D9',
  },
}

describe('a receiving note', () => {
  const SubTable = [8, 9].map(RewindingSubID => ({
    ...{ ...proposed, RewindingSubID, InTaxPrice: '2.5', InTaxMoney: 25, TaxRate: 13, IsInspect: true },
    ...{ VisualUnitQuantity: 3.3333, ApplyDeptCode: 'D3 ', IsReferCreate: 1 },
  }))

  it('takes over what the orders say of the goods, and gives way to the list', async () => {
    const { server, window, form, type, table, fieldOf, saved } = await start(
      'CGRewindingCiteCreate',
      { '/CGRewinding/OrderCreate': { code: '200', data: { MainTable: [order], SubTable } } },
      { id: ['5,2,10', '5,3,10'] },
    )
    expect(Object.entries(server.bodies('/CGRewinding/OrderCreate')[0]!)[2]).toEqual([
      'id',
      ['5,2,10', '5,3,10'],
    ])
    await form.insert()
    expect(toasts()).toEqual(['请填写开票类型'])
    Object.assign(form.values, { BillingTypeCode: '1', WareHouseCode: 'W1' })
    type(1, 'Quantity', '0')
    await form.insert()
    expect(toasts()).toEqual(['第2条货品数量未填写'])
    type(1, 'VisualUnitQuantity', '2')
    table.type(table.lines[1]!, fieldOf('IsInspect'), 0)
    await form.insert()

    const { map, data } = saved('/CGRewinding/Insert')
    expect(Object.entries(map)).toEqual(
      Object.entries({
        BillDate: today(),
        RewindingMainID: '',
        RewindingCode: '',
        GenerationTypeNumber: 'ReferCreate',
        DeptCode: 'D01',
        PersonCode: 'P01',
        PurchaseTypeCode: '1',
        BaccCode: 'G1',
        TransferWayCode: '7',
        SettleCode: '',
        PaymentTermCode: '',
        WareHouseCode: 'W1',
        BillingTypeCode: '1',
        OrderCode: '',
        Remark: '',
        BusinessTypeID: '3',
        CompanyID: '4',
      }),
    )
    expect(Object.entries(data[0]!)).toEqual(
      Object.entries({
        RewindingMainID: '',
        RewindingSubID: '1',
        MatInCode: 'M1',
        UnitCode: '02',
        UnitBaseRate: '3',
        Quantity: '10.0000',
        InTaxMoney: '25.00',
        TaxRate: '13.00',
        InTaxPrice: '2.5000',
        ProductNumber: '2601A',
        RemarkSub: '',
        ApplyDeptCode: 'D3',
        ApplyPersonCode: '',
        ProjectCode: '',
        IsExistVisualUnit: '1',
        VisualUnitCode: '',
        VisualUnitBaseRate: '',
        VisualUnitQuantity: '3.33',
        IsInspect: '1',
        IsReferCreate: '1',
        OrderMainID: '5',
        OrderSubID: '2',
        OrderCode: 'DD5',
      }),
    )
    expect(data[1]).toMatchObject({ Quantity: '6.0000', InTaxMoney: '15.00', IsInspect: '0' })
    expect([windows.includes(window), windows.at(-1)!.path]).toEqual([false, 'Purchase/CGRewinding'])
  })

  it('is corrected with all that it said, also without a warehouse or a quantity', async () => {
    const MainTable = [
      { ...order, RewindingMainID: 6, RewindingCode: 'SL6', BillDate: '2026-01-02', PersonCode: 'P9' },
    ]
    const { form, saved } = await start('CGRewindingUpdate', {
      '/CGRewinding/getOne': {
        code: 200,
        data: {
          MainTable: [{ ...MainTable[0], WareHouseCode: '' }],
          SubTable: [{ ...SubTable[0], Quantity: 0 }],
        },
      },
    })
    await form.insert()
    const { map, data } = saved('/CGRewinding/Update')
    expect(map).toMatchObject({
      ...{
        RewindingMainID: '6',
        RewindingCode: 'SL6',
        BillDate: '2026-01-02',
        DeptCode: 'D9',
        PersonCode: 'P9',
      },
      ...{ GenerationTypeNumber: 'ReferCreate', OrderCode: 'DD5', Remark: '急', WareHouseCode: '' },
    })
    expect(data[0]).toMatchObject({ RewindingSubID: '8', UnitCode: '99', Quantity: '0.0000' })
  })
})

it('inspects what has come, without telling of the device, and accepts no more than that', async () => {
  const line = { ...proposed, MustReturnQuantity: 0 }
  const SubTable = [
    { ...line, RewindingSubID: 1, IsExistVisualUnit: '0' },
    { ...line, RewindingSubID: 2 },
  ]
  const MainTable = [{ ...order, RewindingCode: 'SL6', InspectCode: 'X', InspectMethodCode: '1' }]
  const { server, form, table, type, saved } = await start(
    'CGInspectCreate',
    { '/CGInspect/RewindingCreate': { code: 200, data: { MainTable, SubTable } } },
    { id: ['6,1,10'] },
  )
  expect(server.bodies('/CGInspect/RewindingCreate')).toEqual([
    { userName: 'U01', dbName: 'db', id: ['6,1,10'] },
  ])
  type(0, 'CanReceiveQuantity', '10.5')
  expect(toasts()).toEqual(['可接收量不可大于待检数量!'])
  expect(table.lines[0]!.row.MustReturnQuantity).toBe(0)
  type(0, 'CanReceiveQuantity', '8')
  for (const [quantity, told] of [
    ['10.5', '可接收量不可大于待检数量!'],
    ['0', '第2条货品可接收量未填写'],
    ['4', '创建成功!'],
  ] as const) {
    type(1, 'CanReceiveQuantity', quantity)
    toasts()
    await form.insert()
    expect(toasts()).toEqual([told])
  }

  const { map, data, who } = saved('/CGInspect/Insert')
  expect(who).toEqual(['dbName', 'userName'])
  expect(Object.entries(map)).toEqual(
    Object.entries({
      BillDate: today(),
      InspectMainID: '',
      InspectCode: '',
      GenerationTypeNumber: 'ReferCreate',
      DeptCode: 'D01',
      PersonCode: 'P01',
      PurchaseTypeCode: '1',
      BaccCode: 'G1',
      BusinessTypeID: '3',
      CompanyID: '4',
      InspectMethodCode: '',
      WareHouseCode: 'W9',
      RewindingCode: 'SL6',
      OrderCode: 'DD5',
      Remark: '',
    }),
  )
  expect(data[0], 'goods that are not counted in pieces').toMatchObject({ VisualUnitQuantity: ' ' })
  expect(Object.entries(data[1]!)).toEqual(
    Object.entries({
      InspectMainID: '',
      InspectSubID: '2',
      MatInCode: 'M1',
      UnitCode: '02',
      UnitBaseRate: '3',
      Quantity: '10.0000',
      CanReceiveQuantity: '4.0000',
      MustReturnQuantity: '6.0000',
      ProductNumber: '2601A',
      InspectResultCode: '',
      RemarkSub: '',
      IsExistVisualUnit: '1',
      VisualUnitCode: '',
      VisualUnitBaseRate: '',
      VisualUnitQuantity: 10 / 3,
      RewindingMainID: '',
      RewindingSubID: '2',
      RewindingCode: '',
      OrderMainID: '5',
      OrderSubID: '2',
      OrderCode: 'DD5',
    }),
  )
})

it.each<[Name, string]>([
  [
    'CGRequisite',
    `userName RequisiteStatusCode dbName page billDateStart billDateEnd_ BusinessTypeID CompanyID RequisiteCode
     PersonCode SupplyBranchCode DeptCode PurchaseTypeCode ProjectCode uuid unitType`,
  ],
  [
    'CGRewindingReferOrder',
    `userName dbName page DeptCode billDateStart billDateEnd_ MaterialCode BusinessTypeID CompanyID PersonCode
     MaterialSortCode BaccCode OrderCode uuid unitType`,
  ],
  [
    'CGInspectReferRewinding',
    `userName dbName page DeptCode billDateStart billDateEnd_ MaterialCode WareHouseCode MaterialSortCode BaccCode
     RewindingCode OrderCode BusinessTypeID CompanyID_`,
  ],
  [
    'CGStockExit',
    `userName StockExitStatusCode dbName page billDateStart billDateEnd_ PurchaseOrderCode ReturnNotifyCode
     ProjectCode InOutCode PersonCode DeptCode BaccCode WareHouseCode uuid unitType BusinessTypeID CompanyID_`,
  ],
  [
    'CGInventory',
    `userName dbName page WareHouseCode_ MaterialSortCode_ MaterialCode_ AttributeCode_ PropertyCode_
     ProductObjectCode_ ProductTextureCode_ uuid CompanyID_ unitType`,
  ],
  [
    'CGSupplierBalance',
    `userName dbName page PersonCode billDateStart billDateEnd_ BaccCode uuid unitType BusinessTypeID CompanyID_`,
  ],
])('asks for %s with its keys in order, some of them blank at first', async (page, keys) => {
  const server = serve()
  billList(pages[page].definition as ListDefinition, openPage('Purchase/' + page)).start()
  await settle()
  const { path } = pages[page].definition as ListDefinition
  const [body] = server.bodies(path)
  const asked = Object.entries(body!).map(([key, value]) => (value === ' ' ? key + '_' : key))
  expect(asked).toEqual(keys.split(/\s+/))
})
