/*
 * Tests the purchase pages by what they send. Each test sets up the server's answers, opens a
 * page, fills it in much as a user would and reads the posted bodies back. start does this for
 * forms and adds saved, which splits the latest save into header, lines and the names of the
 * remaining keys. Where the order of keys matters, the entries are compared as arrays, since
 * toEqual on plain objects ignores order; toMatchObject is used where a few values are enough.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import { linesOf, openForm, openList } from '../kit/testing'
import { today } from '../lib/dates'
import { windows } from '../lib/windows'
import { answerDialog, loggedInPhone, openPage, serve, toasts } from '../testing'
import * as pages from '.'

/**
 * A page name that the index does not export fails to compile.
 */
type Name = keyof typeof pages
/**
 * These follow dbName and userName when a requisition is saved; an inspection is sent without
 * them.
 */
const identity = ['uuid', 'unitType']

/**
 * handlers maps paths to answers, and info is what the page is opened with, such as the ids of
 * ticked lines.
 */
async function start(page: Name, handlers = {}, info = {}) {
  // Has to come before openForm, because some forms fetch their bill while they open.
  const server = serve(handlers)
  const opened = await openForm(pages[page], info, openPage('Purchase/' + page, info))
  /** What a save has sent, with its lines read. */
  const saved = (path: string) => {
    // Takes the last body, so a test may save more than once. If nothing was sent to the path, the
    // destructuring throws and the test fails here.
    const { map, SubTable, ...who } = server.bodies(path).at(-1)!
    return { map: map as Record<string, unknown>, data: linesOf({ SubTable }), who: Object.keys(who) }
  }
  return { ...opened, server, saved }
}

// void keeps the result from Vitest, which would run a returned function as a cleanup.
beforeEach(() => void loggedInPhone())

describe('a requisition', () => {
  // The rows are made awkward on purpose of the checks below: codes end in a space that must not
  // be sent, RequisiteSubID 77 must give way to the line's number, and M1 alone is counted in
  // pieces.
  const goods = ({ MatInCode }: { MatInCode: string[] }) => ({
    code: 200,
    rows: MatInCode.map(code => ({
      ...{ MatInCode: code + ' ', MaterialName: code, UnitCode: '01', UnitBaseRate: 3 },
      ...{ IsExistVisualUnit: code === 'M1', SellOrderCode: 'XS1', RequisiteSubID: 77 },
    })),
  })
  // Department and person are required too, but a new requisition has them from the user.
  const filled = { PurchaseTypeCode: '1', SupplyBranchCode: '2', BusinessTypeID: '3', CompanyID: '4' }

  async function written(...codes: string[]) {
    const page = await start('CGRequisiteCreate', { '/admin/getMaterial_Cg_JudgeReturn': goods })
    await page.add(codes)
    return page
  }

  it('needs new goods on the day of the first, until a line is taken out', async () => {
    const { table, add, line } = await written('M1', 'M2', 'M3')
    const dates = () => table.lines.map(({ row }) => row.RequireDate ?? '')
    await line(1).choose('RequireDate', '2026-05-01')
    expect(dates()).toEqual(['2026-05-01', '2026-05-01', '2026-05-01'])
    await add(['M4', 'M5'])
    // Not awaited, because the removal first asks, and the next statement gives the answer.
    void table.delect(table.lines[1]!)
    expect(await answerDialog(1)).toBe('是否要删除第2行货品？')
    await line(2).choose('RequireDate', '2026-06-02')
    // The rows are now M1, M3, M4 and M5. The first choice filled all three lines, but after the
    // removal the date chosen for M4 leaves M5 empty.
    expect(dates()).toEqual(['2026-05-01', '2026-05-01', '2026-06-02', ''])
  })

  it('is checked line by line for its quantities before its dates, and sent whole', async () => {
    const { form, table, line, save, saved } = await written('M1', 'M2', 'M3')
    Object.assign(form.values, filled, { ExigenceFlag: 1 })
    table.lines.splice(1, 1)
    line(0).enter('Quantity', '10')
    expect(await save()).toEqual(['第3条货品数量未填写'])
    line(1).enter('Quantity', '2')
    expect(await save()).toEqual(['第1条货品需求日期未填写'])
    for (const { row } of table.lines) row.RequireDate = '2026-05-01'
    await save()
    const { map, data, who } = saved('/CGRequisite/Insert')
    expect(who).toEqual(['dbName', 'userName', ...identity])
    // As arrays of entries the order counts as well: SupplyBranchCode has to come last, after
    // CompanyID.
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
    // All values leave as text: the flag true becomes '1', and 10 at a rate of 3 gives 3.33
    // pieces.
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
    // The pieces are reckoned all the same, 2 / 3 = 0.67; the flag '0' says that they do not
    // count.
    expect(data[1], 'goods that are not counted in pieces').toMatchObject({
      RequisiteSubID: '3',
      IsExistVisualUnit: '0',
      VisualUnitQuantity: '0.67',
    })
  })

  it.each([
    ['as it says', { GenerationTypeNumber: 'ReferCreate', GenerationTypeName: '引用创建' }, 'ReferCreate'],
    ['by hand where it says nothing', {}, 'ManuallyCreate'],
  ])('stays made %s when it is corrected', async (_, how, expected) => {
    // No BillDate and no DeptCode are stored, so the test can see what the form does about each.
    const MainTable = [{ RequisiteMainID: 7, RequisiteCode: 'QG7', ...filled, PersonCode: 'P9', ...how }]
    const { form, saved } = await start('CGRequisiteUpdate', {
      '/CGRequisite/getOne': {
        code: 200,
        data: { MainTable, SubTable: [{ RequisiteSubID: 4, Quantity: 2 }] },
      },
    })
    // The department is required and a correction does not take it from the user, so without this
    // line nothing would be saved.
    form.values.DeptCode = 'D2'
    await form.insert()
    const { map, data } = saved('/CGRequisite/Update')
    // The date was not stored and becomes today's.
    expect(map).toMatchObject({ RequisiteMainID: '7', BillDate: today(), GenerationTypeNumber: expected })
    expect(map).not.toHaveProperty('RequisiteCode')
    expect(Object.keys(data[0]!).slice(0, 3)).toEqual(['RequisiteSubID', 'RequisiteMainID', 'MatInCode'])
    // The served line had no RequisiteMainID and gets the header's 7. Its empty date is no
    // obstacle in a correction.
    expect(data[0]).toMatchObject({ RequisiteSubID: '4', RequisiteMainID: '7', RequireDate: '' })
  })
})

/** What the server proposes for lines that have been ticked. */
const proposed = {
  ...{ MatInCode: 'M1 ', MaterialName: '钢板', PRUnitCode: '02', PRUnitName: '千克', PRUnitBaseRate: 3 },
  ...{ ReferQuantity: 10, Quantity: 99, UnitCode: '99', ProductNumber: '2601A', IsExistVisualUnit: true },
  ...{ OrderMainID: 5, OrderSubID: 2, OrderCode: 'DD5' },
}
/**
 * Used by three tests that keep different parts of it. A new receiving note drops the warehouse,
 * billing type, order number, remark and department; a correction keeps them; an inspection keeps
 * warehouse W9 and order DD5.
 */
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
  // Two lines that differ in RewindingSubID alone. A new note numbers them afresh from 1, while a
  // correction keeps the 8.
  const SubTable = [8, 9].map(RewindingSubID => ({
    ...{ ...proposed, RewindingSubID, InTaxPrice: '2.5', InTaxMoney: 25, TaxRate: 13, IsInspect: true },
    ...{ VisualUnitQuantity: 3.3333, ApplyDeptCode: 'D3 ', IsReferCreate: 1 },
  }))

  it('takes over what the orders say of the goods, and gives way to the list', async () => {
    const { server, window, form, line, save, saved } = await start(
      'CGRewindingCiteCreate',
      { '/CGRewinding/OrderCreate': { code: '200', data: { MainTable: [order], SubTable } } },
      { id: ['5,2,10', '5,3,10'] },
    )
    // Index 2 is the third key of the body, so this also fixes that id comes after two others.
    expect(Object.entries(server.bodies('/CGRewinding/OrderCreate')[0]!)[2]).toEqual([
      'id',
      ['5,2,10', '5,3,10'],
    ])
    // The order did say billing type 9, so this shows that the form has let go of it.
    expect(await save()).toEqual(['请填写开票类型'])
    Object.assign(form.values, { BillingTypeCode: '1', WareHouseCode: 'W1' })
    line(1).enter('Quantity', '0')
    // A zero counts as not filled in.
    expect(await save()).toEqual(['第2条货品数量未填写'])
    line(1).enter('VisualUnitQuantity', '2')
    line(1).type('IsInspect', 0)
    await save()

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
    // Unit 02 and quantity 10 come from PRUnitCode and ReferQuantity, not from the 99s that stand
    // beside them. The line keeps order number DD5 although the header's is empty.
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
    // Follows from the 2 pieces entered: 2 × 3 = 6, and 6 × 2.5 = 15.
    expect(data[1]).toMatchObject({ Quantity: '6.0000', InTaxMoney: '15.00', IsInspect: '0' })
    // The form's window is gone and the list is the last one open.
    expect([windows.includes(window), windows.at(-1)!.path]).toEqual([false, 'Purchase/CGRewinding'])
  })

  it('is corrected with all that it said, also without a warehouse or a quantity', async () => {
    const MainTable = [
      { ...order, RewindingMainID: 6, RewindingCode: 'SL6', BillDate: '2026-01-02', PersonCode: 'P9' },
    ]
    // Warehouse and quantity are emptied here because a new note would be refused for either.
    const { form, choose, saved } = await start('CGRewindingUpdate', {
      '/CGRewinding/getOne': {
        code: 200,
        data: {
          MainTable: [{ ...MainTable[0], WareHouseCode: '' }],
          SubTable: [{ ...SubTable[0], Quantity: 0 }],
        },
      },
    })
    // The price may not hold for another supplier, so the user is asked to check it. Going back to
    // G1 afterwards restores the supplier for the save.
    await choose('BaccCode', { code: 'G2', name: '乙' })
    expect(toasts(), 'another supplier').toEqual(['请核对单价'])
    await choose('BaccCode', { code: 'G1', name: '甲' })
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
    // Unit 99 is right here: a stored line is read by its own UnitCode, not by the proposed one.
    expect(data[0]).toMatchObject({ RewindingSubID: '8', UnitCode: '99', Quantity: '0.0000' })
  })
})

it('inspects what has come, without telling of the device, and accepts no more than that', async () => {
  const goods = { ...proposed, MustReturnQuantity: 0 }
  // The first line's flag is the text '0' and must still be read as not counted in pieces; the
  // second has true.
  const SubTable = [
    { ...goods, RewindingSubID: 1, IsExistVisualUnit: '0' },
    { ...goods, RewindingSubID: 2 },
  ]
  // InspectCode and InspectMethodCode are served so that the saved header can show them emptied.
  const MainTable = [{ ...order, RewindingCode: 'SL6', InspectCode: 'X', InspectMethodCode: '1' }]
  const { server, table, line, save, saved } = await start(
    'CGInspectCreate',
    { '/CGInspect/RewindingCreate': { code: 200, data: { MainTable, SubTable } } },
    { id: ['6,1,10'] },
  )
  // Compares the whole body, so a uuid or unitType in it would fail the test.
  expect(server.bodies('/CGInspect/RewindingCreate')).toEqual([
    { userName: 'U01', dbName: 'db', id: ['6,1,10'] },
  ])
  line(0).enter('CanReceiveQuantity', '10.5')
  expect(toasts()).toEqual(['可接收量不可大于待检数量!'])
  // The refused 10.5 has not been reckoned with; otherwise the quantity to return would have
  // changed.
  expect(table.lines[0]!.row.MustReturnQuantity).toBe(0)
  line(0).enter('CanReceiveQuantity', '8')
  // The first two quantities are refused on saving and the third goes through, so one save is
  // posted.
  for (const [quantity, told] of [
    ['10.5', '可接收量不可大于待检数量!'],
    ['0', '第2条货品可接收量未填写'],
    ['4', '创建成功!'],
  ] as const) {
    line(1).enter('CanReceiveQuantity', quantity)
    // Clears what typing the quantity has already told, so that the next line sees the messages of
    // the save alone.
    toasts()
    expect(await save()).toEqual([told])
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
  // The pieces go out as an unrounded number, unlike the '3.33' of a receiving note.
  expect(data[0], 'goods that are not counted in pieces').toMatchObject({ VisualUnitQuantity: 10 / 3 })
  // Of 10 delivered 4 are accepted, which leaves 10 - 4 = 6 to return. RewindingSubID keeps the
  // received line's number beside the new InspectSubID; here both are 2.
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

// An underscore after a key means that it is sent as a single space. The end of the period is such
// a key in each list that has one, while its start is not.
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
  // No answers are needed, as the request itself is what is tested.
  const server = serve()
  const { definition } = await openList(pages[page])
  const [body] = server.bodies(definition.path)
  // Turns a value of one space into the underscore used in the table; an empty string gets none,
  // so the two stay distinct.
  const asked = Object.entries(body!).map(([key, value]) => (value === ' ' ? key + '_' : key))
  // Splitting at any run of white space lets the expected keys wrap over several lines.
  expect(asked).toEqual(keys.split(/\s+/))
})
