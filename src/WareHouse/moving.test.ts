/*
 * Checks how warehouse pages fill their forms, react to a chosen warehouse and save, using picking
 * applications, picking issues and transfers. The helper open serves one prepared document, opens
 * the page on it and returns the form with its tools. The cases then choose, type or save, and
 * compare the form, its lines or the body sent to the server.
 */
import { beforeEach, expect, it } from 'vitest'
import { newsOf } from '../kit/form/belongings'
import { told } from '../kit/show'
import { linesOf, openForm } from '../kit/testing'
import type { Page } from '../lib/pages'
import { loggedInPhone, serve, toasts } from '../testing'
import { KFMoveInCiteCreate } from './KFMoveIn'
import { KFMoveOutUpdate } from './KFMoveOut'
import { KFPickingApplyCreate, KFPickingApplyUpdate } from './KFPickingApply'
import { KFPickingOutCiteCreate } from './KFPickingOut'

// Vitest treats a function returned from this hook as a cleanup; void makes sure that nothing is
// returned.
beforeEach(() => void loggedInPhone())

const warehouses = ['W1', 'W2'].map(code => ({
  WareHouseCode: code,
  WareHouseName: code,
  IsExistLocation: true,
}))

/** Opens a page that is filled from a document. */
async function open(page: Page, MainTable: object, ...SubTable: object[]) {
  // One answer serves lookups and documents alike: rows holds the warehouses, data the bill.
  const answer = { code: 200, rows: warehouses, data: { MainTable: [MainTable], SubTable } }
  // The Proxy gives this answer for whatever path is read, so a case need not list the paths that
  // its page calls.
  const server = serve(new Proxy({}, { get: () => answer }))
  return { server, ...(await openForm(page, { id: '7', code: 1 })) }
}

it('asks the warehouse of its lines for material, and tells it in the header as the sender', async () => {
  // The sender's code is a blank, not an empty text, and must still count as missing, so that the
  // W1 of the line takes its place.
  const { form, server, line } = await open(
    KFPickingApplyUpdate,
    {
      ...{
        PickingApplyMainID: '7',
        PickingApplyCode: 'A7',
        BillDate: '2024-01-02',
        SendWareHouseCode: ' ',
        SendWareHouseName: '原料库',
      },
      ...{ BusinessTypeID: 'B1', CompanyID: '1', DeptCode: 'D1', PersonCode: 'P1', IsExistLocation: 1 },
    },
    { PickingApplySubID: '70', MatInCode: 'M1', UnitCode: 'KG', Quantity: 3, WareHouseCode: 'W1' },
  )
  // The name stays as the bill tells it, although the served warehouses call W1 by its code.
  expect(form.values).toMatchObject({ WareHouseCode: 'W1', SendWareHouseName: '原料库' })

  const asked = await line(0).choose('LocationCode', { code: 'A1', name: 'A架' })
  expect(asked).toMatchObject({ title: '货位', WareHouseCode: 'W1' })

  await form.insert()
  // The header travels inside SubTable. What is left must be these four keys in this order, so a
  // header field sent beside them fails here.
  const { SubTable, ...identity } = server.bodies('/KFPickingApply/Update')[0]!
  expect(Object.keys(identity)).toEqual(['dbName', 'userName', 'uuid', 'unitType'])
  // toEqual also fails on additional keys: neither the sender's name nor the header's own
  // WareHouseCode may be sent. Quantity 3 goes out as the text 3.0000, and a missing UnitBaseRate
  // as a blank.
  expect(JSON.parse(String(SubTable))).toEqual({
    title: '',
    data: [
      {
        ...{
          PickingApplySubID: '70',
          MatInCode: 'M1',
          UnitCode: 'KG',
          UnitBaseRate: ' ',
          Quantity: '3.0000',
        },
        ...{ WareHouseCode: 'W1', LocationCode: 'A1', RemarkSub: '' },
        ...{ ProductNumber: '', ProductDate: '', InvalidityDate: '' },
      },
    ],
    Maindata: [
      {
        ...{ PickingApplyMainID: '7', PickingApplyCode: 'A7', BillDate: form.values.BillDate },
        ...{
          GenerationTypeNumber: '',
          CompanyID: '1',
          BusinessTypeID: 'B1',
          DeptCode: 'D1',
          PersonCode: 'P1',
        },
        ...{ SendWareHouseCode: 'W1', ProjectCode: '', Remark: '' },
      },
    ],
  })
})

it('leaves an application its warehouse, and the lines that are wanted from another', async () => {
  const sender = { SendWareHouseCode: 'W1', SendWareHouseName: 'W1' }
  const header = { ...sender, BusinessTypeID: 'B1', DeptCode: 'D1', PersonCode: 'P1' }
  // W2 comes first, so a header that took its code from the lines would send W2 and fail.
  const wanted = ['W2', 'W1'].map(code => ({ MatInCode: 'M1', Quantity: 3, WareHouseCode: code }))
  const { server, save } = await open(KFPickingApplyUpdate, header, ...wanted)
  await save()
  const sent = JSON.parse(String(server.bodies('/KFPickingApply/Update')[0]!.SubTable)) as object
  expect(sent).toMatchObject({
    data: [{ WareHouseCode: 'W2' }, { WareHouseCode: 'W1' }],
    Maindata: [{ SendWareHouseCode: 'W1' }],
  })
})

it('wants what is put on an application from the warehouse that it names, wherever such goods lie else', async () => {
  const { form, server, add, line, choose, save } = await open(KFPickingApplyCreate, {})
  await choose('WareHouseCode', 'W1')
  // They come with the warehouses in which they mostly lie.
  await add(['M1', 'M2'])
  // The new lines arrive without the quantity that this case needs, so both get one before saving.
  for (const place of [0, 1]) line(place).type('Quantity', '3')
  form.values.BusinessTypeID = 'B1'
  await save()
  const sent = JSON.parse(String(server.bodies('/KFPickingApply/Insert')[0]!.SubTable)) as object
  // Both lines are compared with W1. toMatchObject also compares the length of an array, so a
  // third line would fail.
  const from = { WareHouseCode: 'W1' }
  expect(sent).toMatchObject({ data: [from, from], Maindata: [{ SendWareHouseCode: 'W1' }] })
})

it('leaves a stored line what a new one says for good, and its weight until the quantity changes', async () => {
  // The first line has values that a new line would set otherwise, the second has none of them,
  // and the last two are alike, with a net weight of 98 for a quantity of 100.
  const { form, server, definition, line } = await open(
    KFMoveOutUpdate,
    {},
    { OutQuantity: 2, ProjectCode: 'X1', PartBoxNumber: 4, NetMoistureRate: 0 },
    { OutQuantity: 3 },
    ...[1, 2].map(() => ({ OutQuantity: 100, NetWeightQuantity: 98, ComWeightQuantity: null })),
  )
  // The third line goes to 50 and back to 100, so it ends with its stored quantity; the fourth
  // stays at 50.
  for (const quantity of ['50', '100']) line(2).type('OutQuantity', quantity)
  line(3).type('OutQuantity', '50')
  // Fills the checked fields that are still empty, so that an empty header does not stop the
  // saving.
  for (const key of Object.keys(definition.checks!)) form.values[key] ||= '1'
  await form.insert()
  // Without a stored weight the quantity is taken, 2 and 3. Back at 100, the third line has its 98
  // again and still no ComWeightQuantity; at 50, the fourth gets 50 for both.
  expect(linesOf(server.bodies('/KFMoveOut/Update')[0])).toMatchObject([
    { NetWeightQuantity: '2.0000', ProjectCode: 'X1', PartBoxNumber: 4, NetMoistureRate: 0 },
    { NetWeightQuantity: '3.0000', ProjectCode: '', PartBoxNumber: 0, NetMoistureRate: 0 },
    { NetWeightQuantity: '98.0000', ComWeightQuantity: '' },
    { NetWeightQuantity: '50.0000', ComWeightQuantity: '50.0000' },
  ])
})

it('fetches material from one warehouse, and tells which lines are wanted from another', async () => {
  const wantedFrom = (...codes: string[]) =>
    codes.map(code => ({ WareHouseCode: code, WareHouseName: code + '库', LocationCode: 'A1' }))
  // Gives the location of each line and then what the line tells beside it. A result with one
  // element means that no warehouse is told, because the line agrees with the header.
  const places = ({ table }: Awaited<ReturnType<typeof open>>) =>
    table.lines.map(({ row }) => [
      row.LocationCode,
      ...told(table.definition.pairs, row).map(pair => pair.value),
    ])
  const header = { WareHouseCode: 'W1', WareHouseName: 'W1库' }

  // The lines name two warehouses, so the header's W1 is not taken over, and each line keeps its
  // location and names its warehouse.
  const several = await open(KFPickingOutCiteCreate, header, ...wantedFrom('W1', 'W2'))
  expect(several.form.values, 'which of them, somebody has to say').toMatchObject({
    WareHouseCode: '',
    WareHouseName: '',
  })
  expect(places(several)).toEqual([
    ['A1', 'W1库'],
    ['A1', 'W2库'],
  ])
  await several.choose('WareHouseCode', 'W1')
  // The line from W1 keeps A1 and no longer names its warehouse. The one from W2 loses its
  // location, which would be wrong in W1, and goes on naming W2.
  expect(places(several)).toEqual([['A1'], ['', 'W2库']])
  expect(toasts(), 'nobody has seen where it lies in the other').toEqual([])

  // With a single warehouse among the lines the header keeps its W1, although the line wants W2.
  const one = await open(KFPickingOutCiteCreate, header, ...wantedFrom('W2'))
  expect([one.form.values.WareHouseCode, places(one)]).toEqual(['W1', [['', 'W2库']]])
  // Choosing the wanted warehouse brings back the location A1, so it had been put aside and not
  // lost.
  await one.choose('WareHouseCode', 'W2')
  expect(places(one), 'where it lies there').toEqual([['A1']])
})

it('takes goods in without the place that they had before, and asks from which of two warehouses they come', async () => {
  const from = (code: string) => ({ WareHouseCode: code, LocationCode: 'A1', LocationName: 'A架' })
  const header = { WareHouseCode: 'W1', AimWareHouseCode: 'W2' }
  const { form, table } = await open(KFMoveInCiteCreate, header, from('W1'), from('W3'))
  // The lines come from W1 and W3, so the source is cleared although the header named W1; the
  // target W2 is not affected.
  expect(form.values).toMatchObject({ WareHouseCode: '', AimWareHouseCode: 'W2' })
  // Nothing has been taken out that anybody has seen.
  const nowhere = { LocationCode: '', LocationName: '', [newsOf('LocationCode')]: '' }
  // The location is emptied without any news about it, while WantedFrom remembers the warehouse
  // that each line came from.
  expect(table.lines.map(({ row }) => row)).toMatchObject([
    { ...nowhere, WantedFrom: 'W1' },
    { ...nowhere, WantedFrom: 'W3' },
  ])
})
