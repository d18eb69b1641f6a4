/*
 * Builds pages with `stockBill` and checks what they show, offer, clear and send. Tests that need
 * a server first call `serve` with answers keyed by path, then open a page through `openForm` and
 * act on it by choosing, typing, adding goods or saving. Details pages are not opened: their
 * definition is read and its pairs are worked out directly. Several tests share one sales bill,
 * while the warehouse tests build bills that move goods between two warehouses. The last test
 * calls the readers of flags directly, without a page.
 */
import { beforeEach, expect, it } from 'vitest'
import { loggedInPhone, serve, toasts } from '../testing'
import { NONE } from '../lib/choose'
import { offers } from '../kit/form/record'
import { stateOf } from '../kit/details/road'
import { told, valuesOf, type Pairs } from '../kit/show'
import { definitionOf, openForm } from '../kit/testing'
import type { BillLine, DetailsDefinition, Field } from '../kit'
import { internalHeader, into, outOf, transfer } from './internal'
import { location, outQuantity, pieces } from './lines'
import { internalLines, moveIn } from './moving'
import { salesCard, salesHeader, salesLines } from './sales'
import { stockBill } from './stockBill'

/**
 * Customer is the one check here, so a bill that lacks only that is stopped with 请填写客户, on which
 * the end of the dates test relies.
 */
const bill = stockBill({
  name: '销售出库',
  controller: '/X',
  status: 'SellOut',
  shows: salesCard,
  header: salesHeader,
  lines: salesLines('Delivery'),
  checks: { BaccCode: '请填写客户' },
})

// `void` drops what the login returns, because vitest would call a function returned from
// `beforeEach` as a cleanup after the test.
beforeEach(() => void loggedInPhone())

it('takes over the goods of a cited document without scanning them', async () => {
  const server = serve({
    '/X/DeliveryCreate': {
      code: 200,
      data: {
        MainTable: [{ BaccCode: 'K1', DeptCode: 'D9', DeliveryModeCode: '01', ReferBillCode: 'FH-7' }],
        SubTable: [{ MatInCode: 'M1', ReferBarScanningInfo: '轴承 10套' }],
      },
    },
  })
  // `cite` spreads a page's own `sources` last, and a source wins over the document:
  // DeliveryModeCode is sent empty although the document says 01. With `asCited` the form gets no
  // `lines`, so the goods show up only as numbered hints.
  const page = bill.cite({ 2: '/DeliveryCreate' }, { asCited: true, sources: { DeliveryModeCode: '' } })
  const { form, field } = await openForm(page, { id: '7', code: '2' })
  expect(form.scanned).toMatchObject({ asCited: true, state: { hints: ['1、轴承 10套'] } })
  expect(field('ReferBillCode').editor, 'the number is not retyped').toBeUndefined()

  await form.insert()
  // The envelope is compared exactly, so an extra key beside `map` fails the test. The header in
  // `map` may hold further fields.
  const { map, ...rest } = server.bodies('/X/Insert')[0]!
  expect(rest).toEqual({ dbName: 'db', userName: 'U01', Guid: '', uuid: 'D1', unitType: expect.any(String) })
  expect(map).toMatchObject({ BaccCode: 'K1', DeptCode: 'D01', DeliveryModeCode: '', ReferBillCode: 'FH-7' })
})

it('shows the whole header once, what tells bills apart first', () => {
  const also: Field = { key: 'CompanyID', name: 'CompanyName', label: '公司机构' }
  // `details` already lists the bill's own header, so passing `salesHeader` again in `more` brings
  // in every one of its fields twice. The second of each must be dropped by its shown name.
  const page = bill.details({ update: 'XUpdate', more: [...salesHeader, also] })
  const { header } = definitionOf<DetailsDefinition>(page)
  const shown = valuesOf(header as Pairs, {}).map(({ shown }) => shown)
  expect(shown.slice(0, 3)).toEqual(['InOutCode', 'BillDate', 'BaccName'])
  expect(shown).toContain('CompanyName')
  expect(shown).not.toContain('Fax')
  expect(new Set(shown).size).toBe(shown.length)
})

it('tells on each line how much of the goods right after them, and for whom, also where nobody fills that in', () => {
  const page = stockBill({ ...moveIn, controller: '/X' }).details({ update: 'XUpdate' })
  const [goods] = definitionOf<DetailsDefinition>(page).sections as { line: BillLine }[]
  // The zero VisualUnitQuantity must leave no text, and 2.0000 must be told as 2 with its unit.
  // The applicant's department has no editor in these lines, so it is told only because `forWhom`
  // adds such fields to the pairs.
  const line = {
    ...{
      MaterialCode: 'A1',
      SpeciModel: 'M8',
      InQuantity: '2.0000',
      UnitName: '盒',
      VisualUnitQuantity: '0.00',
    },
    ...{ ApplyDeptName: '一车间', ProductNumber: 'B7', LocationName: '二排' },
  }
  const texts = told(goods!.line.pairs, line).map(({ label, value }) => `${label} ${value}`)
  expect(texts).toEqual(['编码 A1', '规格型号 M8', '数量 2 盒', '申请部门 一车间', '货位 二排', '批号 B7'])
})

it('offers the storage locations of the warehouse that the goods leave', async () => {
  serve({
    '/X/getOne': { code: 200, data: { MainTable: [{ WareHouseCode: 'W1' }], SubTable: [] } },
    '/admin/getWareHouseHelp': {
      rows: [
        { WareHouseCode: 'W1', WareHouseName: '原料库', IsExistLocation: true },
        { WareHouseCode: 'W2', WareHouseName: '成品库', IsExistLocation: false },
      ],
    },
  })
  const moving = stockBill({
    name: '调拨出库',
    controller: '/X',
    status: 'MoveOut',
    shows: {},
    header: internalHeader(transfer, outOf, into),
    lines: internalLines(outQuantity, []),
    checks: {},
  })
  const { form, choose } = await openForm(moving.create())
  // The order matters: 成品库 is chosen last and has no locations, so the flag would turn false if it
  // followed the latest choice instead of the warehouse that the goods leave.
  await choose('WareHouseCode', '原料库')
  await choose('AimWareHouseCode', '成品库')
  expect(form.values).toMatchObject({ WareHouseCode: 'W1', AimWareHouseCode: 'W2', IsExistLocation: true })

  // The stored header has no IsExistLocation, so the form must look W1 up among the warehouses. It
  // then holds 1 where a choice by hand gives true; both count as on.
  const stored = await openForm(moving.update(), { id: '7' })
  expect(stored.form.values, 'a stored bill names its warehouse only').toMatchObject({ IsExistLocation: 1 })
})

it('offers the storage locations of the warehouse in which goods arrive', async () => {
  const proposed = { MatInCode: 'M1', InQuantity: 1, WareHouseCode: 'W1', LocationCode: 'L1' }
  // The header's flag is false and belongs to W2, which the goods leave. They arrive in W1, which
  // has locations, so this flag must not decide what the lines offer.
  const MainTable = [{ WareHouseCode: 'W2', AimWareHouseCode: 'W1', IsExistLocation: false }]
  serve({
    '/X/MoveOutCreate': { code: 200, data: { MainTable, SubTable: [proposed] } },
    '/admin/getWareHouseHelp': {
      rows: [
        { WareHouseCode: 'W1', WareHouseName: '原料库', IsExistLocation: true },
        { WareHouseCode: 'W2', WareHouseName: '成品库', IsExistLocation: false },
        { WareHouseCode: 'W3', WareHouseName: '外协库', IsExistLocation: true },
      ],
    },
  })
  const page = stockBill({ ...moveIn, controller: '/X', checks: {} }).takeOver({ 1: '/MoveOutCreate' })
  const { choose, line, table } = await openForm(page, { id: '7', code: '1' })
  // A function, because the answer has to be worked out afresh after each choice of a warehouse.
  const offered = () => table.offers(line(0).field('LocationCode'), table.lines[0]!)

  // W3 has locations too, but it is only where the goods come from: L1 stays, and the picker is
  // still asked for the locations of W1.
  await choose('WareHouseCode', '外协库')
  expect(offered()).toBe(true)
  expect(table.lines[0]!.row.LocationCode, 'as the server has proposed').toBe('L1')
  expect(await line(0).choose('LocationCode', { code: 'L2', name: '二排' })).toMatchObject({
    title: '货位',
    WareHouseCode: 'W1',
  })
  // W2 has no locations, so the field is withdrawn and its code emptied; otherwise the bill would
  // send a location of W1 for goods in W2.
  await choose('AimWareHouseCode', '成品库')
  expect(offered()).toBe(false)
  expect(table.lines[0]!.row.LocationCode).toBe('')
})

it('offers lot and dates for all goods that are sold, and pieces only for those that are counted so', async () => {
  // Neither of the goods is managed by batch or guarantee period, yet lot and dates must be
  // offered for both.
  const goods = (MatInCode: string, counted: boolean) => ({
    MatInCode,
    UnitBaseRate: 1,
    IsExistVisualUnit: counted,
    IsBatchManage: false,
    IsGuaranteePeriod: false,
  })
  serve({ '/admin/getMaterial_Cg_JudgeReturn': { rows: [goods('A', true), goods('B', false)] } })
  const { table, add } = await openForm(bill.create())
  await add(['A', 'B'])
  const asked = ['件数', '批号', '生产日期', '失效日期']
  for (const [place, line] of table.lines.entries()) {
    const offered = table.definition.fields.filter(field => field.editor && table.offers(field, line))
    const found = asked.filter(label => offered.some(field => field.label === label))
    expect(found).toEqual(asked.slice(place))
    table.type(line, outQuantity, '5')
  }
  expect(table.lines.map(({ row }) => row.VisualUnitQuantity)).toEqual(['5', undefined])
})

it('keeps dates with their lot: another one brings its own, and one that is typed leaves them to be looked at', async () => {
  const dates = { ProductDate: '2024-01-02', InvalidityDate: '2025-01-02' }
  // The lot is stored with a trailing space, so choosing A later has to be recognised as the same
  // lot and must keep the dates.
  const stored = { MatInCode: 'M1', ProductNumber: 'A ', IsBatchManage: 1, ...dates }
  // The lines differ in what their dates depend on: the first needs them, the second does not, and
  // the third has dates but no lot.
  const SubTable = [1, 0, 1].map(IsGuaranteePeriod => ({ ...stored, IsGuaranteePeriod }))
  SubTable[2]!.ProductNumber = ''
  serve({ '/X/getOne': { code: 200, data: { MainTable: [{ IsExistLocation: 0 }], SubTable } } })
  const { line, table, save } = await openForm(bill.update({ lines: internalLines(outQuantity, []) }), {
    id: '7',
  })
  const lotOf = (place: number) => {
    const { ProductNumber, ProductDate, InvalidityDate } = table.lines[place]!.row
    return [ProductNumber, ProductDate, InvalidityDate]
  }
  const choose = async (place: number, name: string, also: object) => {
    await line(place).choose('ProductNumber', { code: '1', name, also })
    return lotOf(place)
  }
  const type = (place: number, name: string) => {
    line(place).enter('ProductNumber', name)
    return lotOf(place)
  }
  const untold = { ProductDate: '', InvalidityDate: '' }
  expect(await choose(0, 'A', untold), 'the same again').toEqual(['A', '2024-01-02', '2025-01-02'])
  // A different lot replaces both dates, even by an empty one: B brings only a production date, so
  // the expiry date of A is cleared and the user is told.
  expect(await choose(0, 'B', { ...untold, ProductDate: '2026-03-04' })).toEqual(['B', '2026-03-04', ''])
  expect(type(0, 'B'), 'typed again').toEqual(['B', '2026-03-04', ''])
  // Choosing the same lot again only fills gaps: the expiry date is added, while 2026-03-04 stays
  // although the lot now says 2024-01-02.
  expect(await choose(0, 'B', dates), 'what is missing').toEqual(['B', '2026-03-04', '2025-01-02'])
  expect(toasts()).toEqual(['已清空失效日期'])
  // A typed lot brings no dates, so the old ones stay with a request to check them. `toasts()`
  // hands out only what came since its last call, and the array calls it after `type`.
  expect([type(0, 'C'), toasts()]).toEqual([['C', '2026-03-04', '2025-01-02'], ['请核对生产日期、失效日期']])
  expect([type(0, 'A'), toasts()], 'the first one again').toEqual([['A', '2024-01-02', '2025-01-02'], []])
  expect(await choose(1, 'B', untold), 'dates of goods that need none').toEqual(['B', '', ''])
  expect(toasts()).toEqual(['已清空生产日期、失效日期'])
  // Going back to the stored lot restores its stored dates, although the choice itself brings
  // none.
  expect(await choose(1, 'A', untold)).toEqual(['A', '2024-01-02', '2025-01-02'])
  await line(1).choose('ProductNumber', NONE)
  expect([lotOf(1), toasts()], 'taken out').toEqual([['', '', ''], ['已清空生产日期、失效日期']])
  expect([type(2, 'C'), toasts()], 'had none').toEqual([['C', '2024-01-02', '2025-01-02'], []])

  // The first save is held up by the notice about the dates. The second gets past it and reaches
  // the bill's own checks, where the stored header has no customer.
  type(0, 'D')
  expect(await save(), 'in the same tap').toEqual(['请核对生产日期、失效日期'])
  expect(await save(), 'once it has been read').toEqual(['请填写客户'])
})

it.each([
  [[true, 1, '1', 'true '], true],
  [[false, 0, '0', 'False', '', null], false],
])('reads the flags %j as %s everywhere', (flags, on) => {
  for (const flag of flags) {
    // Each reader finds its flag elsewhere: pieces on the line, locations on the bill, approval on
    // a stored record. There the status name says 待审批 throughout, so only `IsPass` can make it
    // passed.
    const read = [
      offers(pieces, { IsExistVisualUnit: flag }, {}),
      offers(location, {}, { IsExistLocation: flag }),
      stateOf({ IsPass: flag, StepStatusName: '待审批' }) === 'passed',
    ]
    expect(read).toEqual(read.map(() => on))
  }
})
