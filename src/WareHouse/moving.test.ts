import { beforeEach, expect, it } from 'vitest'
import { billForm } from '../kit/form/form'
import { sheet } from '../lib/choose'
import type { Page } from '../lib/pages'
import { windows } from '../lib/windows'
import { comeBack, loggedInPhone, openPage, serve, settle } from '../testing'
import { KFMoveOutUpdate } from './KFMoveOut'
import { KFPickingApplyUpdate } from './KFPickingApply'
import { KFPickingOutCiteCreate } from './KFPickingOut'
import type { FormDefinition } from '../kit'

beforeEach(() => void loggedInPhone())

const warehouses = ['W1', 'W2'].map(code => ({ WareHouseCode: code, WareHouseName: code }))

/** Opens a page that is filled from a document. */
async function open(page: Page, MainTable: object, ...SubTable: object[]) {
  const answer = { code: 200, rows: warehouses, data: { MainTable: [MainTable], SubTable } }
  const server = serve(new Proxy({}, { get: () => answer }))
  const form = billForm(page.definition as FormDefinition, openPage('WareHouse/Form', { id: '7', code: 1 }))
  form.start()
  await settle()
  return { form, server, table: form.tables[0]! }
}

it('asks the warehouse of its lines for material, and tells it in the header as the sender', async () => {
  const { form, server, table } = await open(
    KFPickingApplyUpdate,
    {
      ...{
        PickingApplyMainID: '7',
        PickingApplyCode: 'A7',
        BillDate: '2024-01-02',
        SendWareHouseName: '原料库',
      },
      ...{ BusinessTypeID: 'B1', CompanyID: '1', DeptCode: 'D1', PersonCode: 'P1', IsExistLocation: 1 },
    },
    { PickingApplySubID: '70', MatInCode: 'M1', UnitCode: 'KG', Quantity: 3, WareHouseCode: 'W1' },
  )
  expect(form.values).toMatchObject({ WareHouseCode: 'W1', SendWareHouseName: '原料库' })

  const location = table.definition.fields.find(({ key }) => key === 'LocationCode')!
  const filling = table.fill(table.lines[0]!, location)
  expect(windows.at(-1)!.info).toEqual({ title: '货位', WareHouseCode: 'W1' })
  await comeBack({ code: 'A1', name: 'A架' })
  await filling

  await form.insert()
  const { SubTable, ...identity } = server.bodies('/KFPickingApply/Update')[0]!
  expect(Object.keys(identity)).toEqual(['dbName', 'userName', 'uuid', 'unitType'])
  const blank = ' '
  expect(JSON.parse(String(SubTable))).toEqual({
    title: '',
    data: [
      {
        ...{
          PickingApplySubID: '70',
          MatInCode: 'M1',
          UnitCode: 'KG',
          UnitBaseRate: blank,
          Quantity: '3.0000',
        },
        ...{ WareHouseCode: 'W1', LocationCode: 'A1', RemarkSub: blank },
        ...{ ProductNumber: blank, ProductDate: blank, InvalidityDate: blank },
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

it('leaves a stored line what a new one says for good', async () => {
  const filled = Object.fromEntries(
    Object.keys((KFMoveOutUpdate.definition as FormDefinition).checks!).map(key => [key, '1']),
  )
  const { form, server } = await open(
    KFMoveOutUpdate,
    filled,
    { OutQuantity: 2, ProjectCode: 'X1', PartBoxNumber: 4, NetMoistureRate: 0 },
    { OutQuantity: 3 },
  )
  await form.insert()
  const { data } = JSON.parse(String(server.bodies('/KFMoveOut/Update')[0]!.SubTable)) as { data: object[] }
  expect(data).toMatchObject([
    { NetWeightQuantity: '2.0000', ProjectCode: 'X1', PartBoxNumber: 4, NetMoistureRate: 0 },
    { NetWeightQuantity: '3.0000', ProjectCode: '', PartBoxNumber: 0, NetMoistureRate: 0 },
  ])
})

it('fetches material from the location for which it was asked, if that is in the chosen warehouse', async () => {
  const wanted = warehouses.map(({ WareHouseCode }) => ({ WareHouseCode, LocationCode: 'A1' }))
  const { form, table } = await open(KFPickingOutCiteCreate, {}, ...wanted)
  const { header } = KFPickingOutCiteCreate.definition as FormDefinition
  const filling = form.fill(header.find(({ key }) => key === 'WareHouseCode')!)
  await settle()
  const shown = sheet.value!
  if (shown.kind === 'list') shown.close(shown.choices[0])
  await filling
  expect(table.lines.map(({ row }) => row.LocationCode)).toEqual(['A1', ''])

  const { WareHouseCode } = warehouses[0]!
  const told = await open(KFPickingOutCiteCreate, { WareHouseCode }, ...wanted)
  expect(told.table.lines.map(({ row }) => row.LocationCode)).toEqual(['A1', ''])
})
