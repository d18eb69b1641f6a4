/*
 * Checks what becomes of the storage locations on a bill's lines, and of the header's word on
 * whether its warehouse keeps any, when a form opens and when another warehouse is chosen. The
 * tests go through `open`, which sets up the served answers before it opens a new bill or a stored
 * one. They then choose warehouses by name and read the values of header and lines.
 */
import { beforeEach, expect, it } from 'vitest'
import { carried, inserts, looked, updates, type FormDefinition } from '../kit'
import { openForm } from '../kit/testing'
import { loggedInPhone, serve, toasts } from '../testing'
import { fromGoods } from './addingGoods'
import { wareHouse } from './header'
import { location } from './lines'
import { locationsKnown } from './locations'

const create: FormDefinition = {
  title: '',
  header: [wareHouse],
  lines: { title: '', fields: [...carried('MatInCode'), location], adds: fromGoods() },
  saves: inserts('/X/Insert', 'again'),
}
const update: FormDefinition = {
  ...{ title: '', header: [wareHouse], lines: { title: '', fields: [location] }, effects: [locationsKnown] },
  ...{ corrects: '/X/getOne', saves: updates('/X/Update') },
}
/**
 * W1 keeps locations, W2 keeps none, and W9 says nothing of locations or company. The blanks after
 * W1 must not matter, since the bills name it without them.
 */
const warehouses = [
  { WareHouseCode: 'W1  ', WareHouseName: '原料库', IsExistLocation: true, CompanyID: '1' },
  { WareHouseCode: 'W2', WareHouseName: '成品库', IsExistLocation: false, CompanyID: null },
  { WareHouseCode: 'W9', WareHouseName: '新库' },
]

// Vitest takes a function returned from this hook for a teardown; `void` keeps whatever the login
// returns away from it.
beforeEach(() => void loggedInPhone())

const open = (definition: FormDefinition, MainTable: object = {}) => {
  const SubTable = [{ LocationCode: 'L1', LocationName: '一排', WareHouseCode: 'W1' }]
  serve({
    '/admin/getWareHouseHelp': { code: 200, rows: warehouses },
    '/admin/getMaterial_Cg_JudgeReturn': { code: 200, rows: [{ MatInCode: 'M1' }] },
    '/X/getOne': { code: 200, data: { MainTable: [MainTable], SubTable } },
  })
  return openForm({ definition }, { id: '7' })
}

it('keeps the storage locations of unsaved lines for their warehouse, and has them again with it', async () => {
  const first = await open(create)
  await first.choose('WareHouseCode', '原料库')
  await first.add(['M1'])
  await first.line(0).choose('LocationCode', { code: 'L2', name: '二排' })
  first.window.back()

  // The second form starts with the line that the first left unsaved. 成品库 empties its location,
  // and going back to 原料库 brings L2 again.
  const { choose, table } = await open(create)
  const kept = []
  for (const warehouse of ['成品库', '原料库']) {
    await choose('WareHouseCode', warehouse)
    kept.push(table.lines[0]!.row.LocationCode)
  }
  expect(kept).toEqual(['', 'L2'])
})

it.each([
  ['成品库', false, []],
  ['新库', 1, ['已清空货位']],
])(
  'empties the storage locations for the warehouse %s, and says so where it may have some',
  async (warehouse, keeps, told) => {
    const { form, choose, table } = await open(update, { WareHouseCode: 'W1' })
    // This header has no flag of its own, so `locationsKnown` takes it from the list's row for W1.
    expect(form.values.IsExistLocation).toBe(1)
    await choose('WareHouseCode', warehouse)
    expect(table.lines[0]!.row).toMatchObject({ LocationCode: '', LocationName: '' })
    expect([form.values.IsExistLocation, toasts()]).toEqual([keeps, told])
  },
)

it('leaves its word on storage locations when the chosen warehouse has none on them', async () => {
  const { form, choose } = await open(update, { WareHouseCode: 'W1' })
  await choose('WareHouseCode', '新库')
  expect(form.values).toMatchObject({ WareHouseCode: 'W9', IsExistLocation: 1 })
})

it('leaves a warehouse without a company none, and the bill its own where a row says nothing of it', async () => {
  const header = [looked('WareHouse', '仓库', 'WareHouseCom'), ...carried('CompanyID')]
  const { form, choose } = await open({ ...update, header }, { WareHouseCode: 'W1', CompanyID: '3' })
  // The null of W2 empties the company. Back at W1 the bill's stored 3 returns, not the 1 of the
  // list, and W9, which has no such field, leaves that 3 alone.
  const companies = []
  for (const warehouse of ['成品库', '原料库', '新库']) {
    await choose('WareHouseCode', warehouse)
    companies.push(form.values.CompanyID)
  }
  expect(companies).toEqual(['', '3', '3'])
})

// In the first two cases the list says the opposite, so the result shows that the bill wins, also
// with a plain false. An empty string or null counts as not told, and the list's true for W1 gives
// 1.
it.each([
  ['W2', 'true', 1],
  ['W1', false, 0],
  ['W1', '', 1],
  ['W1', null, 1],
])(
  'believes the bill about its warehouse %s before the list of warehouses: %j',
  async (code, told, keeps) => {
    const { form } = await open(update, { WareHouseCode: code, IsExistLocation: told })
    expect(form.values.IsExistLocation).toBe(keeps)
  },
)
