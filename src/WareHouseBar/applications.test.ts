/*
 * Checks the picking application pages against a fake server. One test corrects a stored
 * application and follows the warehouse and location sent for its lines; the other scans goods and
 * compares the total with whether anything is saved.
 */
import { expect, it } from 'vitest'
import { batches, openForm } from '../kit/testing'
import { loggedInPhone, serve } from '../testing'
import { KFPickingApplyBarCreate, KFPickingApplyUpdate } from './KFPickingApply'

/** Opens a stored application whose header tells another warehouse than its lines. */
async function open(...SubTable: object[]) {
  loggedInPhone()
  const header = { PickingApplyMainID: '7', PickingApplyCode: 'A7', DeptCode: 'D1', PersonCode: 'P1' }
  // W0 appears in no line, so a test can tell whether the form took its warehouse from here or
  // from the lines.
  const MainTable = [{ ...header, WareHouseCode: 'W0', WareHouseName: '旧库', BillDate: '2024-01-02' }]
  // Update answers with a failure, and the test sends the same open form four times to compare the
  // bodies.
  const server = serve({
    '/BarKFPickingApply/getOne': { code: 200, data: { MainTable, SubTable } },
    '/BarKFPickingApply/Update': { code: 500, message: '稍后再试' },
    '/admin/getWareHouseHelp': {
      code: 200,
      rows: [
        { WareHouseCode: 'W1', WareHouseName: '原料库' },
        { WareHouseCode: 'W2', WareHouseName: '成品库' },
      ],
    },
  })
  return { server, ...(await openForm(KFPickingApplyUpdate, { id: '7' })) }
}

it('asks each warehouse for its goods of an application, until one is chosen for all', async () => {
  const goods = { MatInCode: 'M1', UnitCode: 'KG', UnitBaseRate: 1, Quantity: 3, RemarkSub: '急' }
  const { form, server, choose, line } = await open(
    { ...goods, PickingApplySubID: '70', WareHouseCode: 'W1', WareHouseName: '原料库', LocationCode: 'W1-A' },
    { ...goods, PickingApplySubID: '71', WareHouseCode: 'W2', WareHouseName: '成品库', LocationCode: 'W2-B' },
  )
  expect(form.values).toMatchObject({ WareHouseCode: 'W1', WareHouseName: '原料库' })
  const { BillDate } = form.values
  // The form does not keep the stored date, so the expected body below uses whatever date it
  // opened with.
  expect(BillDate).not.toBe('2024-01-02')
  form.values.IsExistLocation = 1
  // The second line still asks for locations in W2, although the form itself shows W1.
  expect(await line(1).choose('LocationCode')).toMatchObject({ WareHouseCode: 'W2' })

  // Bodies pile up on the server, so the last is taken. The lines travel as a JSON string and are
  // parsed for comparison.
  const saved = async () => {
    await form.insert()
    const { map, SubTable } = server.bodies('/BarKFPickingApply/Update').at(-1)!
    return { map, lines: JSON.parse(String(SubTable)) as object }
  }
  // Each place gives a line's id, warehouse and location. Numbers are expected as text, so the
  // quantity 3 becomes '3.0000'.
  const sent = (WareHouseCode: string, ...places: string[][]) => ({
    map: {
      ...{ BillDate, PickingApplyMainID: '7', PickingApplyCode: 'A7', GenerationTypeNumber: '' },
      ...{ DeptCode: 'D1', PersonCode: 'P1', WareHouseCode, Remark: '' },
    },
    lines: {
      title: '',
      data: places.map(([PickingApplySubID, WareHouseCode, LocationCode]) => ({
        ...{ PickingApplySubID, MatInCode: 'M1', UnitCode: 'KG', UnitBaseRate: '1', Quantity: '3.0000' },
        ...{ WareHouseCode, RemarkSub: '急', ProductNumber: '', LocationCode },
        ...{ ProductDate: '', InvalidityDate: '', PickingApplyMainID: '7' },
      })),
    },
  })
  expect(await saved()).toEqual(sent('W1', ['70', 'W1', 'W1-A'], ['71', 'W2', 'W2-B']))
  await choose('WareHouseCode', '原料库')
  const allFromFirst = sent('W1', ['70', 'W1', 'W1-A'], ['71', 'W1', ''])
  expect(await saved(), 'even the one that stood there').toEqual(allFromFirst)
  await choose('WareHouseCode', '成品库')
  expect(await saved()).toEqual(sent('W2', ['70', 'W2', ''], ['71', 'W2', '']))
  await choose('WareHouseCode', '原料库')
  // Going back to W1 restores W1-A, so the detour through W2 did not erase it.
  expect(await saved()).toEqual(allFromFirst)

  // With no lines to take it from, the warehouse falls back to the header.
  const bare = await open()
  expect(bare.form.values).toMatchObject({ WareHouseCode: 'W0', WareHouseName: '旧库' })
})

// Each row gives the scanned line, the number of inserts expected and the total shown. A quantity
// counts under either name, and a total of zero sends nothing.
it.each([
  [{ Quantity: 2 }, 1, '2'],
  [{ InQuantity: 2 }, 1, '2'],
  [{ Quantity: 0 }, 0, '0'],
])('counts what has been scanned for an application, called like %j', async (line, saves, total) => {
  loggedInPhone()
  const server = serve(batches(() => line).answers)
  const { form, table, scan } = await openForm(KFPickingApplyBarCreate)
  form.values.WareHouseCode = 'W1'
  await scan('A')
  expect(table.totals.value).toEqual([{ label: '数量', value: total }])
  await form.insert()
  expect(server.bodies('/BarKFPickingApply/Insert')).toHaveLength(saves)
})
