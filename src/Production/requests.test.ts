/*
 * Opens the forms for material requests, finished goods and assembled products, fills them in as a
 * user would, and compares what they save with the expected header and lines. `open` serves the
 * bill and `saved` reads the last body back as lists of entries, so the order of fields counts as
 * much as their values. Each kind of bill is tried as a new one and as a correction, from the same
 * expected header; `kept` puts the stored department and person back for the correction. Values
 * with trailing spaces, nulls and mixed flags are there on purpose: they show what is trimmed and
 * what is sent as it came.
 */
import { beforeEach, expect, it } from 'vitest'
import { valuesOf, type Pairs } from '../kit/show'
import { definitionOf, openForm } from '../kit/testing'
import { today } from '../lib/dates'
import type { Page } from '../lib/pages'
import type { Row, Tables } from '../lib/server'
import { loggedInPhone, serve, toasts } from '../testing'
import { SCDeliveryOutCreate, SCDeliveryOutUpdate } from './SCDeliveryOut'
import { SCPickAppriseCreate, SCPickAppriseUpdate } from './SCPickApprise'
import { SCSimplifyOutCreate, SCSimplifyOutUpdate } from './SCSimplifyOut'
import type { FormDefinition } from '../kit'

beforeEach(() => void loggedInPhone())

/** Opens a form with what the server has for it. */
async function open(page: Page, data: Tables, answers = {}) {
  // A correction is read from the path in `corrects`, a new bill from the one in `cites`; taking
  // whichever the page defines lets one helper serve both.
  const { corrects, cites, saves } = definitionOf<FormDefinition>(page)
  const server = serve({ [String(corrects ?? cites)]: { code: 200, data }, ...answers })
  const opened = await openForm(page, { id: ['7,7,7'] })
  return {
    ...opened,
    /** What the save sends: the header, and the lines as they stand in their text. */
    async saved() {
      // A refused save returns its messages instead of `saves.done`, so the helper fails here
      // before it looks for a body that was not sent.
      expect(await opened.save()).toEqual([saves.done])
      const { SubTable, map } = server.bodies(saves.path!).at(-1)!
      const lines = JSON.parse(String(SubTable)) as { title: string; data: Row[] }
      expect(Object.keys(lines)).toEqual(['title', 'data'])
      // Entries are compared instead of objects because `toEqual` ignores the order of an object's
      // keys but not that of a list.
      return { map: Object.entries(map as Row), lines: lines.data.map(line => Object.entries(line)) }
    },
  }
}

/**
 * D9 and P9 differ from the D01 and P01 of whoever is logged in, and the old date differs from
 * today. That shows whether a saved value came from the bill, the user or the calendar.
 */
const stored = {
  ...{ BillDate: '2020-01-01', DeptCode: 'D9', DeptName: '装配车间', PersonCode: 'P9', PersonName: '蒋春生' },
  ...{ ProductLineCode: 'L1', PartyEntryCode: 'S1  ', ShopStoreCode: 'B1', PRCTaskID: 7, PRCTaskCode: 'RW7' },
  ...{ MatInCode: 'X', BatchNumber: 'B-7', Remark: '急' },
}
/** A correction leaves the bill with those to whom it belongs. */
const kept = (map: unknown[][]) =>
  map.map(([key, value]) => [key, key === 'DeptCode' ? 'D9' : key === 'PersonCode' ? 'P9' : value])

const lot = { IsBatchManage: '1', ProductNumber: 'A1' }
/**
 * Has to be spread after `part` in the first test, whose own `IsGuaranteePeriod: '0'` would
 * otherwise win and take the dates out of the bill.
 */
const fresh = { IsGuaranteePeriod: true, ProductDate: '2026-01-02', InvalidityDate: '2027-01-02' }

it('asks for material, and fetches the same goods from one place', async () => {
  const flags = { IsExistLocation: 0, IsGuaranteePeriod: '0' }
  const part = { MatInCode: 'A ', UnitCode: '12 ', UnitBaseRate: 1, Quantity: 2.5, ...flags }
  const MainTable = [{ PickAppriseMainID: 3, PickAppriseCode: 'LL3', TaskTypeCode: '01', ...stored }]
  // Lines one and three hold the same goods A, the second holds B. B is not kept by lots but has
  // dates; the third line is kept by lots but has none. Together they cover both flags, each on
  // and off.
  const SubTable = [
    { ...part, ...lot, ...fresh, PickAppriseSubID: 41, RemarkSub: '先发' },
    { ...part, ...fresh, MatInCode: 'B', IsBatchManage: 0, PickAppriseSubID: 42 },
    { ...part, ...lot, PickAppriseSubID: 43 },
  ]
  const place = { WareHouseCode: 'W1', WareHouseName: '原料库', IsExistLocation: true, LocationCode: 'L5' }
  const rows = ['N1', 'N2'].map(ProductNumber => ({ ...place, LocationName: '五排', ProductNumber }))
  const answers = { '/admin/getAppriseWareHouses_Help': { code: 200, rows } }
  const { form, table, line, save, saved } = await open(SCPickAppriseCreate, { MainTable, SubTable }, answers)
  const placeOf = ({ row }: (typeof table.lines)[0]) => [
    row.WareHouseName,
    row.ProductNumber,
    ...valuesOf(table.definition.pairs as Pairs, row).map(({ value }) => value),
  ]

  // Choosing a place for the third line fills the first as well, since both hold goods A. B stays
  // without a place, and no message appears because nothing chosen earlier was replaced.
  line(2).type('Quantity', '4')
  await line(2).choose('WareHouseCode', '原料库 五排 N1')
  const first = ['原料库', 'N1', '五排']
  expect(table.lines.map(placeOf)).toEqual([first, [undefined, undefined], first])
  expect(toasts()).toEqual([])
  // Now the third line already has a place, so changing it along with the first is announced.
  await line(0).choose('WareHouseCode', '原料库 五排 N2')
  expect(toasts()).toEqual(['同一货品的其他行也改从这里领取'])
  expect(table.lines[2]!.row, 'another lot in the same warehouse').toMatchObject({ ProductNumber: 'N2' })
  // A lot chosen by itself stays with its own line: the first line is still saved with N2, the
  // third with N3.
  await line(2).choose('ProductNumber', { code: '1', name: 'N3' })
  await line(1).choose('WareHouseCode', '原料库 五排 N1')

  expect(await save()).toEqual(['请填写申请类型'])
  form.values.PickingTypeCode = '02'
  // An empty quantity is refused, but -1 is accepted below and saved as '-1.0000'. A check for
  // figures above zero would break this.
  line(1).type('Quantity', '')
  expect(await save()).toEqual(['第2条货品数量未填写'])
  line(1).type('Quantity', '-1')
  const map = [
    ['PickAppriseMainID', '3'],
    ['PickAppriseCode', 'LL3'],
    ['BillDate', today()],
    ['DeptCode', 'D01'],
    ['PersonCode', 'P01'],
    ['PRCTaskID', '7'],
    ['PRCTaskCode', 'RW7'],
    ['TaskTypeCode', '01'],
    ['ProductLineCode', 'L1'],
    ['PartyEntryCode', 'S1'],
    ['MatInCode', 'X'],
    ['BatchNumber', 'B-7'],
    ['PickingTypeCode', '02'],
    ['Remark', '急'],
  ]
  // Builds a line in the order in which it is sent. The first argument, `place`, is the position
  // of the line in the bill, not a warehouse.
  const sent = (
    place: string,
    goods: string,
    batch: string,
    dates: string[],
    quantity: string,
    note = '',
  ) => [
    ['PickAppriseMainID', '3'],
    ['PickAppriseSubID', place],
    ['WareHouseCode', 'W1'],
    ['MatInCode', goods],
    ['ProductNumber', batch],
    ['LocationCode', 'L5'],
    ['ProductDate', dates[0]],
    ['InvalidityDate', dates[1]],
    ['UnitCode', '12'],
    ['UnitBaseRate', '1'],
    ['Quantity', quantity],
    ['RemarkSub', note],
  ]
  // Lines are numbered 1 to 3 whatever their stored ids 41 to 43 were, and 2.5 becomes '2.5000'.
  // An empty text and a single space mean different things here: the first line has dates that
  // were emptied when its lot changed from A1, while the third has goods without such dates. In
  // the same way B, not kept by lots, sends a space for its lot.
  expect(await saved()).toEqual({
    map,
    lines: [
      sent('1', 'A', 'N2', ['', ''], '2.5000', '先发'),
      sent('2', 'B', ' ', ['2026-01-02', '2027-01-02'], '-1.0000'),
      sent('3', 'A', 'N3', [' ', ' '], '4.0000'),
    ],
  })

  // The type of request has to be in the stored bill this time, as nobody chooses it before
  // saving.
  const update = await open(SCPickAppriseUpdate, {
    MainTable: [{ ...MainTable[0], PickingTypeCode: '02' }],
    SubTable,
  })
  const again = await update.saved()
  expect(again.map).toEqual(kept(map))
  // The second entry of a line is its id: corrected requests are numbered anew too, unlike the
  // deliveries below, which keep theirs.
  expect(again.lines.map(line => line[1]![1])).toEqual(['1', '2', '3'])
})

it('gives goods their dates back that lie where they lay before', async () => {
  const rows = ['A1', 'B2'].map(lot => ({ WareHouseCode: lot, WareHouseName: '库', ProductNumber: lot }))
  const answers = { '/admin/getAppriseWareHouses_Help': { code: 200, rows } }
  const SubTable = [{ MatInCode: 'A', ...lot, ...fresh, IsGuaranteePeriod: '0' }]
  const { table, line } = await open(SCPickAppriseCreate, { MainTable: [stored], SubTable }, answers)
  const dates = []
  // The loop's `lot` is a text and hides the object of that name above. The goods start in A1 with
  // their dates, lose them in B2 and get them back in A1. The message appears once for the three
  // choices, when there is something to empty.
  for (const lot of ['A1', 'B2', 'A1']) {
    await line(0).choose('WareHouseCode', '库 ' + lot)
    dates.push(table.lines[0]!.row.ProductDate)
  }
  expect(dates).toEqual(['2026-01-02', '', '2026-01-02'])
  expect(toasts()).toEqual(['已清空生产日期、失效日期'])
})

it('hands over what is finished, as the proposal calls it and as it is stored', async () => {
  const goods = { MatInCode: 'X', PRCTaskID: 7, ...lot, ...fresh, RemarkSub: null }
  const MainTable = [{ IngoingMainID: 3, ReferBillCode: 'RW7,RW8', ...stored }]
  const PU = { PUUnitCode: '12 ', PUUnitBaseRate: 5 }
  // A proposal names quantity and unit differently from a stored bill. The 99 must lose against
  // the `ReferQuantity` of 6, and the 0 of the second line counts as not filled in.
  const SubTable = [
    { ...goods, ...PU, ReferQuantity: '6', OutQuantity: 99 },
    { MatInCode: 'Y', PRCTaskID: '8 ', ...PU, ReferQuantity: 0, IsBatchManage: 0, IsGuaranteePeriod: 0 },
  ]
  const map = [
    ['IngoingMainID', '3'],
    ['IngoingCode', ''],
    ['BillDate', today()],
    ['DeptCode', 'D01'],
    ['PersonCode', 'P01'],
    ['ShopStoreCode', 'B1'],
    ['ReferBillCode', 'RW7,RW8'],
    ['ProductLineCode', 'L1'],
    ['PartyEntryCode', 'S1  '],
    ['Remark', '急'],
  ]
  // A remark of null is sent as an empty text, and so is the one that the second line lacks
  // altogether.
  const line = [
    ['IngoingMainID', '3'],
    ['IngoingSubID', '1'],
    ['MatInCode', 'X'],
    ['ProductNumber', 'A1'],
    ['ProductDate', '2026-01-02'],
    ['InvalidityDate', '2027-01-02'],
    ['UnitCode', '12'],
    ['UnitBaseRate', '5'],
    ['OutQuantity', '6.0000'],
    ['RemarkSub', ''],
    ['PRCTaskID', '7'],
  ]
  const create = await open(SCDeliveryOutCreate, { MainTable, SubTable })
  expect(await create.save()).toEqual(['第2条货品数量未填写'])
  create.line(1).type('OutQuantity', '0.5')
  // The total follows what is typed: 6 from the proposal and 0.5 from the second line.
  expect(create.form.totals.value).toEqual([{ label: '数量', value: '6.5' }])
  const other = { IngoingSubID: '2', MatInCode: 'Y', OutQuantity: '0.5000', PRCTaskID: '8' }
  const blank = { ProductNumber: ' ', ProductDate: ' ', InvalidityDate: ' ' }
  // Takes the first line and replaces what differs. A single space is not nullish, so `??` lets
  // the blanks through and falls back to the first line's value for the other keys.
  const second = line.map(([key, value]) => [key, { ...other, ...blank }[key!] ?? value])
  expect(await create.saved()).toEqual({ map, lines: [line, second] })

  const storedGoods = { ...goods, IngoingSubID: 14, UnitCode: '12', UnitBaseRate: 5, OutQuantity: 0 }
  const update = await open(SCDeliveryOutUpdate, { MainTable, SubTable: [storedGoods] })
  expect(await update.save()).toEqual(['第14条货品数量未填写'])
  update.line(0).type('OutQuantity', '6')
  expect(await update.saved()).toEqual({
    map: kept(map),
    lines: [line.map(([key, value]) => [key, key === 'IngoingSubID' ? '14' : value])],
  })
})

it('reports what has been assembled, and keeps the remarks of its lines', async () => {
  const counts = { AcceptQuantity: '8.0000', VerifyDeliveryQuantity: '8.0000', VerifyScrapQuantity: '' }
  const unit = { UnitCode: '12', UnitBaseRate: 5 }
  const MainTable = [{ SimplifyOutMainID: 3, SimplifyMainID: 6, ...stored, ...unit, ...counts }]
  const goods = { MatInCode: 'X ', SimplifyMainID: 6, ...lot, RemarkSub: '已试装' }
  // The proposal has a remark, yet a new bill sends a space for it; the correction below sends the
  // stored one.
  const proposal = { ...goods, PUUnitCode: '12', PUUnitBaseRate: 5, ReferQuantity: '8.0000', GradingID: '' }
  // The remark typed into the header is expected twice, as `Remark` and as `RemarkSub`. The latter
  // is the header's own and does not touch the lines.
  const map = [
    ['SimplifyOutMainID', '3'],
    ['SimplifyOutCode', ''],
    ['SimplifyMainID', '6'],
    ['BillDate', today()],
    ['DeptCode', 'D01'],
    ['PersonCode', 'P01'],
    ['ProductLineCode', 'L1'],
    ['PartyEntryCode', 'S1  '],
    ['PRCTaskID', '7'],
    ['PRCTaskCode', 'RW7'],
    ['ShopStoreCode', 'B1'],
    ['MatInCode', 'X'],
    ['BatchNumber', 'B-7'],
    ['UnitCode', '12'],
    ['UnitBaseRate', '5'],
    ['AcceptQuantity', '8.0000'],
    ['VerifyDeliveryQuantity', '8.0000'],
    ['VerifyScrapQuantity', '9'],
    ['Remark', '已入库'],
    ['RemarkSub', '已入库'],
  ]
  const line = [
    ['SimplifyOutMainID', '3'],
    ['PRCSimplifyOutSubID', ' '],
    ['GradingID', '1'],
    ['MatInCode', 'X'],
    ['ProductNumber', 'A1'],
    ['UnitCode', '12'],
    ['UnitBaseRate', '5'],
    ['Quantity', '8.0000'],
    ['RemarkSub', ' '],
  ]
  // Both forms get the same entries, so one expected header serves for both. The '9' is expected
  // back as typed, without the four decimals that the other bills add.
  const count = ({ form, type }: Awaited<ReturnType<typeof open>>) => {
    type('VerifyScrapQuantity', '9')
    form.values.Remark = '已入库'
  }
  const create = await open(SCSimplifyOutCreate, { MainTable, SubTable: [proposal] })
  count(create)
  expect(await create.saved()).toEqual({ map, lines: [line] })

  // The text '0.0' has to be refused like a zero, although as a text it is neither empty nor equal
  // to '0'.
  const SubTable = [{ ...goods, ...unit, GradingID: 31, Quantity: '0.0' }]
  const update = await open(SCSimplifyOutUpdate, { MainTable, SubTable })
  count(update)
  expect(await update.save()).toEqual(['产品数量未填写'])
  update.line(0).type('Quantity', '7.5')
  const own = { Quantity: '7.5', RemarkSub: '已试装' }
  const corrected = line.map(([key, value]) => [key, own[key as keyof typeof own] ?? value])
  // Only the corrected line is expected to name the bill it was assembled from, right after its
  // own id. The position matters because entries are compared in order.
  corrected.splice(2, 0, ['SimplifyMainID', '6'])
  expect(await update.saved()).toEqual({
    map: kept(map),
    lines: [corrected],
  })
})
