import { beforeEach, expect, it } from 'vitest'
import { billForm, type FormDefinition } from '../kit/form/form'
import { comeBack, loggedInPhone, openPage, serve } from '../testing'
import { KFStockInCreate } from './KFStockIn'

beforeEach(() => void loggedInPhone())

it('sends its header among its lines, whose weight is their quantity', async () => {
  const goods = {
    ...{ MatInCode: 'A', UnitCode: 'KG', UnitBaseRate: 5 },
    ...{ IsExistVisualUnit: 0, IsBatchManage: 0, IsGuaranteePeriod: 1 },
  }
  const server = serve({ '/admin/getMaterial_Cg_JudgeReturn': { code: 200, rows: [goods] } })
  const definition = KFStockInCreate.definition as FormDefinition
  const form = billForm(definition, openPage('WareHouse/KFStockInCreate'))
  form.start()
  const adding = form.add(form.tables[0]!)
  await comeBack(['A'])
  await adding
  const { lines, definition: table, type } = form.tables[0]!
  for (const [key, value] of [
    ['InQuantity', '2.5'],
    ['PurchasePrice', '4'],
  ])
    type(
      lines[0]!,
      table.fields.find(field => field.key === key)!,
      value!,
    )
  for (const key of Object.keys(definition.checks!)) form.values[key] ||= '1'
  await form.insert()

  const { SubTable, ...identity } = server.bodies('/KFStockIn/Insert')[0]!
  expect(Object.keys(identity)).toEqual(['dbName', 'userName', 'uuid', 'unitType'])
  const sent = JSON.parse(String(SubTable)) as { data: object[]; Maindata: object[] }
  expect(Object.keys(sent)).toEqual(['ttt', 'data', 'maindata', 'Maindata'])
  expect(Object.keys(sent.Maindata[0]!)).toHaveLength(55)
  expect(sent.Maindata).toMatchObject([{ InOutMainID: '', DeptCode: 'D01', IsCashSettlement: 0 }])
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
  expect(sent.data[0], 'goods that are not counted in pieces have none').not.toHaveProperty(
    'VisualUnitQuantity',
  )
})
