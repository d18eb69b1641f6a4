import { beforeEach, describe, expect, it, vi } from 'vitest'
import { sheet } from '../../lib/choose'
import { today } from '../../lib/dates'
import { runtimeStorage } from '../../lib/stores'
import { tips } from '../../lib/tips'
import { windows } from '../../lib/windows'
import { phone } from '../../platform'
import { fromGoods, oneOfGoods } from '../../bills/addingGoods'
import { madeByHand } from '../../bills/header'
import { goods as goodsFields, inQuantity } from '../../bills/lines'
import { locationsFollow, locationsKnown } from '../../bills/locations'
import { purchaseChecks, purchaseHeader, purchaseLines } from '../../bills/purchase'
import type { Field, Values } from '../definitions/field'
import { inserts, updates, type FormDefinition } from '../definitions/form'
import {
  carried,
  carriedWords,
  clearable,
  dependent,
  flagTexts,
  fromNought,
  inCents,
  looked,
  number,
  remark,
  result,
  shown,
  unsent,
} from '../fields'
import { comeBack, later, loggedInPhone, openPage, serve, settle } from '../../testing'
import { linesOfOneKind } from './bodies'
import { faultIn, left } from './checks'
import { empties, when } from './effects'
import { billForm } from './form'
import { cellsOf, groupsOf } from './layout'
import { sent } from './record'
import { openForm } from '../testing'
import {
  atRate,
  byRate,
  change,
  difference,
  lessPercent,
  onLeaving,
  perRate,
  product,
  sets,
  total,
  type Rule,
} from './rules'
import { byToday, byUser } from './sources'

const warehouses = {
  rows: [
    { WareHouseCode: 'W1  ', WareHouseName: '原料库', IsExistLocation: true },
    { WareHouseCode: 'W2', WareHouseName: '成品库', IsExistLocation: false },
  ],
  total: 2,
}
const goodsRow = (MatInCode: string) => ({
  MatInCode,
  MaterialName: '货品' + MatInCode,
  UnitCode: 'PCS',
  UnitBaseRate: 10,
  IsExistVisualUnit: true,
})
const servers = {
  '/admin/getWareHouseHelp': warehouses,
  '/admin/getMaterial_Cg_JudgeReturn': ({ MatInCode }: { MatInCode: string[] }) => ({
    code: 200,
    rows: MatInCode.map(goodsRow),
  }),
}

const create: FormDefinition = {
  title: '',
  header: purchaseHeader,
  sources: { ...byToday, ...byUser, ...madeByHand },
  lines: { ...purchaseLines('Contract'), adds: fromGoods(), draft: 'Xlsshuju' },
  checks: purchaseChecks,
  needsLines: '请选择货品',
  saves: inserts('/X/Insert', 'again'),
}
const update: FormDefinition = {
  title: '',
  header: purchaseHeader,
  sources: byToday,
  corrects: '/X/getOne',
  lines: purchaseLines('Contract'),
  effects: [locationsKnown, ...locationsFollow],
  checks: purchaseChecks,
  saves: updates('/X/Update'),
}
const filled = { BaccCode: 'S1', BillingTypeCode: '01', PurchaseTypeCode: '02', WareHouseCode: 'W1' }

function start(definition = create, handlers = {}, path = 'a/XCreate', info = {}) {
  const server = serve({ ...servers, ...handlers })
  const told = vi.fn()
  const window = openPage(path, info, told)
  const form = billForm(definition, window)
  form.start()
  const table = form.tables[0]!
  const { lines } = table
  const goods = async (...codes: string[]) => {
    const adding = form.add(table)
    await comeBack(codes)
    await adding
  }
  const type = (place: number, key: string, value: string) =>
    table.type(
      lines[place]!,
      table.definition.fields.find(field => field.key === key)!,
      value,
    )
  const sent = (path: string) => {
    const body = server.bodies(path).at(-1)!
    return { ...body, SubTable: JSON.parse(String(body.SubTable)) as unknown }
  }
  return { server, window, told, form, table, lines, type, goods, sent }
}
async function chooseWareHouse(form: ReturnType<typeof billForm>, place: number) {
  void form.fill(purchaseHeader.find(({ key }) => key === 'WareHouseCode')!)
  await settle()
  const shown = sheet.value!
  if (shown.kind === 'list') shown.close(shown.choices[place])
  await settle()
}
const toasts = () => tips.toasts.splice(0).map(({ text }) => text)
const fax = purchaseHeader.find(({ key }) => key === 'Fax')!
const confirmed = async (question: Promise<unknown>) => {
  tips.dialogs.at(-1)!.close(1)
  await question
}
type Begun = ReturnType<typeof start>

describe('a bill made by hand', () => {
  beforeEach(() => {
    loggedInPhone()
    toasts()
  })

  it('sends its header and lines whole, in their order', async () => {
    const { window, form, lines, type, goods, sent } = start()
    await goods('M1', ' M1', 'M2')
    type(0, 'PurchasePrice', '2.5')
    type(0, 'InQuantity', '3')
    lines[1]!.row.InQuantity = '1'
    Object.assign(form.values, filled, { Remark: ' 急 ', IsCashSettlement: 1 })
    await form.insert()
    const { SubTable, map, ...identity } = sent('/X/Insert') as unknown as Record<
      string,
      Record<string, unknown>
    >
    expect(Object.keys(identity)).toEqual(['dbName', 'userName', 'uuid', 'unitType'])
    expect(Object.entries(map!)).toEqual([
      ['BillDate', today()],
      ['InOutMainID', ''],
      ['InOutCode', ''],
      ['GenerationTypeNumber', 'ManuallyCreate'],
      ['DeptCode', 'D01'],
      ['PersonCode', 'P01'],
      ['PurchaseTypeCode', '02'],
      ['CountermanCode', ''],
      ['WareHouseCode', 'W1'],
      ['BillingTypeCode', '01'],
      ...['PaymentTermCode', 'TransferWayCode', 'SettleCode'].map(key => [key, '']),
      ['BaccCode', 'S1'],
      ...['ProjectCode', 'ReferBillCode', 'ArriveAddress', 'ContactPerson', 'TelephoneCode'].map(key => [
        key,
        '',
      ]),
      ...['MobileTeleCode', 'PostCode', 'PostAddress', 'Fax', 'Email'].map(key => [key, '']),
      ['IsCashSettlement', 1],
      ['Remark', ' 急 '],
    ])
    const data = SubTable!.data as Record<string, unknown>[]
    expect([SubTable!.title, data.length]).toEqual(['', 2])
    expect(Object.entries(data[0]!)).toEqual([
      ['InOutSubID', '1'],
      ['MatInCode', 'M1'],
      ['UnitCode', 'PCS'],
      ['UnitBaseRate', '10'],
      ['InQuantity', '3.0000'],
      ['RemarkSub', ''],
      ['IsExistVisualUnit', 'true'],
      ['VisualUnitCode', ' '],
      ['VisualUnitBaseRate', ' '],
      ['VisualUnitQuantity', '0.30'],
      ...['LocationCode', 'ProductNumber', 'ProductDate', 'InvalidityDate'].map(key => [key, '']),
      ...['ApplyDeptCode', 'ApplyPersonCode', 'ProjectCode'].map(key => [key, '']),
      ['IsReferCreate', 0],
      ...['ContractMainID', 'ContractSubID', 'ContractCode'].map(key => [key, '']),
      ['PurchasePrice', '2.5000'],
      ['PurchaseMoney', '7.50'],
      ['TaxRate', '0.00'],
      ['InOutMainID', ''],
    ])
    expect([toasts(), window.round]).toEqual([['创建成功!'], 1])
  })

  it('names the first thing that is missing or no number, and leads to it', async () => {
    const { server, form, lines, type, goods } = start()
    const missing = async (next: object) => {
      await form.insert()
      Object.assign(form.values, next)
      return toasts()
    }
    form.values.DeptCode = ''
    expect(await missing({ DeptCode: 'D' })).toEqual(['请填写部门'])
    expect(await missing({ BaccCode: 'S1' })).toEqual(['请填写供应商'])
    expect(await missing({ BillingTypeCode: '1' })).toEqual(['请填写开票类型'])
    expect(await missing({ PurchaseTypeCode: '1' })).toEqual(['请填写采购类型'])
    expect(await missing({ WareHouseCode: 'W2' })).toEqual(['请填写仓库'])
    expect(await missing({})).toEqual(['请选择货品'])
    await goods('M1', 'M2')
    type(0, 'InQuantity', '-1')
    for (const [typed, message] of [
      ['', '第2条货品数量未填写'],
      ['0.0', '第2条货品数量未填写'],
      ['12元', '第2条数量“12元”不是数字'],
    ] as const) {
      type(1, 'InQuantity', typed)
      expect(await missing({})).toEqual([message])
      expect(form.state.fault, 'the page leads to the field').toMatchObject({
        field: 'InQuantity',
        line: { key: lines[1]!.key },
      })
    }
    const marked = async (place: number, typed: string) => {
      type(place, 'InQuantity', typed)
      await settle()
      return !!form.state.fault
    }
    expect([await marked(0, '-2'), await marked(1, '１２。5')]).toEqual([true, false])
    expect(await missing({ BaccCode: ' ' })).toEqual(['创建成功!'])
    expect(JSON.parse(String(server.bodies('/X/Insert')[0]!.SubTable))).toMatchObject({
      data: [{}, { InQuantity: '12.5000' }],
    })
    expect(await missing({})).toEqual(['请填写供应商'])
  })

  it('saves once however often it is tapped, and keeps everything when that fails', async () => {
    const slow = later()
    let answer: object = { code: 500, message: '库存不足' }
    const { server, window, form, lines, type, goods } = start(create, {
      '/X/Insert': async () => {
        await slow.promise
        return answer
      },
    })
    await goods('M1')
    type(0, 'InQuantity', '5')
    Object.assign(form.values, filled)
    const saves = [form.insert(), form.insert()]
    await settle()
    expect(server.bodies('/X/Insert')).toHaveLength(1)
    slow.answer(undefined)
    await Promise.all(saves)
    expect([toasts(), window.round, lines[0]!.row.InQuantity]).toEqual([['库存不足'], 0, '5'])
    answer = { code: 200 }
    await form.insert()
    expect([server.bodies('/X/Insert').length, window.round]).toEqual([2, 1])
  })

  it('asks before it saves what may have been saved already, also when the page is opened again', async () => {
    const cut = { '/X/Insert': () => Promise.reject(new Error('cut')) }
    const first = start(create, cut, 'a/DoubtCreate')
    await first.goods('M1')
    first.type(0, 'InQuantity', '5')
    Object.assign(first.form.values, filled)
    await first.form.insert()
    expect(tips.dialogs.at(-1)!.text).toContain('单据可能已经保存')
    tips.dialogs.at(-1)!.close(0)
    expect([first.told.mock.calls.length, first.window.round]).toEqual([1, 0])
    first.window.back()

    const { server, form } = start(create, {}, 'a/DoubtCreate')
    Object.assign(form.values, filled)
    const saving = form.insert()
    await settle()
    tips.dialogs.at(-1)!.close(1)
    await saving
    expect(server.bodies('/X/Insert')).toEqual([])
    // A refusal does not tell what became of the first save.
    for (const code of [500, 200]) {
      server.handlers['/X/Insert'] = { code }
      void form.insert()
      await settle()
      expect(tips.dialogs.at(-1)!.text).toContain('单据可能已经保存')
      tips.dialogs.at(-1)!.close(0)
      await settle()
    }
    expect(server.bodies('/X/Insert')).toHaveLength(2)
  })

  it.each([
    ['may have been made', () => Promise.reject(new Error('cut')), true],
    ['was refused', () => ({ code: 500, message: '库存不足' }), false],
    ['never left the phone', undefined, false],
  ])('asks when a document is cited again of which a bill %s', async (_, insert, expected) => {
    const cite = { ...create, cites: '/X/Cite', lines: purchaseLines('Contract'), needsLines: undefined }
    const data = { MainTable: [filled], SubTable: [] }
    const open = () =>
      start(cite, { '/X/Cite': { code: 200, data }, '/X/Insert': insert }, 'a/X', { id: '7' })
    const { form, window } = open()
    await settle()
    if (!insert) vi.spyOn(phone, 'online').mockReturnValue(false)
    await form.insert()
    vi.restoreAllMocks()
    window.back()
    const again = open()
    await settle()
    expect([again.form.state.stage, again.form.state.unsure]).toEqual(['ready', expected])
  })

  it('doubts no bill whose lines have been taken out again', async () => {
    const cut = { '/X/Insert': () => Promise.reject(new Error('cut')) }
    const { form, table, lines, window, type, goods } = start(create, cut, 'a/EmptiedCreate')
    await goods('M1')
    type(0, 'InQuantity', '5')
    Object.assign(form.values, filled)
    await form.insert()
    tips.dialogs.at(-1)!.close(0)
    const deleting = table.delect(lines[0]!)
    tips.dialogs.at(-1)!.close(1)
    await deleting
    window.back()
    expect(start(create, {}, 'a/EmptiedCreate').form.state.unsure).toBe(false)
  })

  it('waits for a save that was left behind, and brings no saved line back', async () => {
    const slow = later()
    const first = start(create, { '/X/Insert': () => slow.promise }, 'a/LeftCreate')
    await first.goods('M1')
    first.type(0, 'InQuantity', '5')
    Object.assign(first.form.values, filled)
    void first.form.insert()
    await settle()
    first.window.back()
    const again = start(create, {}, 'a/LeftCreate')
    expect(again.form.state.stage).toBe('loading')
    slow.answer({ code: 200 })
    await settle()
    expect([again.form.state.stage, again.lines.length, first.told.mock.calls.length]).toEqual([
      'ready',
      0,
      1,
    ])
  })

  it('keeps unsaved lines of its own page until they are saved', async () => {
    const first = start()
    await first.goods('M1', 'M2', 'M3')
    first.type(2, 'InQuantity', '8')
    const deleting = first.table.delect(first.lines[1]!)
    expect(tips.dialogs.at(-1)!.text).toBe('是否要删除第2行货品？')
    tips.dialogs.at(-1)!.close(1)
    await deleting
    first.window.back()

    expect(start(create, {}, 'b/XCreate').lines).toHaveLength(0)
    const again = start()
    expect(again.lines.map(({ row }) => [row.MatInCode, row.InQuantity])).toEqual([
      ['M1', undefined],
      ['M3', '8'],
    ])
    expect(again.form.totals.value[0]).toEqual({ label: '数量', value: '8' })
    again.type(0, 'InQuantity', '1')
    Object.assign(again.form.values, filled)
    await again.form.insert()
    vi.useFakeTimers()
    // A picker that was opened with the save answers after it.
    again.type(0, 'InQuantity', '2')
    vi.runAllTimers()
    vi.useRealTimers()
    again.window.back()
    expect(runtimeStorage.keys()).toEqual([])
  })

  it.each([
    ['the page has started anew', ({ window }: ReturnType<typeof start>) => window.reload()],
    ['a save is on its way', ({ form }: ReturnType<typeof start>) => void form.insert()],
  ])('opens no list of choices that comes when %s', async (_, meanwhile) => {
    const [list, saving] = [later(), later()]
    const begun = start(
      { ...create, checks: {}, needsLines: undefined },
      { '/admin/getWareHouseHelp': () => list.promise, '/X/Insert': () => saving.promise },
    )
    void begun.form.fill(create.header.find(({ key }) => key === 'WareHouseCode')!)
    meanwhile(begun)
    await settle()
    list.answer(warehouses)
    await settle()
    expect(sheet.value).toBeUndefined()
    saving.answer({ code: 200 })
    await settle()
  })

  it('keeps the storage locations of unsaved lines for their warehouse, and for no other', async () => {
    const located = { ...create, effects: locationsFollow }
    const first = start(located, {}, 'a/LocatedCreate')
    await first.goods('M1')
    await chooseWareHouse(first.form, 0)
    const location = first.table.definition.fields.find(({ key }) => key === 'LocationCode')!
    const filling = first.table.fill(first.lines[0]!, location)
    await comeBack({ code: 'L2', name: '二排' })
    await filling
    first.window.back()

    const { form, lines } = start(located, {}, 'a/LocatedCreate')
    const kept = []
    for (const place of [0, 1]) {
      await chooseWareHouse(form, place)
      kept.push(lines[0]!.row.LocationCode)
    }
    expect(kept).toEqual(['L2', ''])
  })

  it('saves no bill without the goods that are still on their way', async () => {
    const late = later()
    const { server, form, type, goods } = start(create, {}, 'a/LateCreate')
    await goods('M1')
    type(0, 'InQuantity', '5')
    Object.assign(form.values, filled)
    server.handlers['/admin/getMaterial_Cg_JudgeReturn'] = () => late.promise
    const adding = goods('M2')
    const saving = form.insert()
    late.answer({ code: 200, rows: [goodsRow('M2')] })
    await Promise.all([adding, saving])
    expect([toasts(), server.bodies('/X/Insert')]).toEqual([['第2条货品数量未填写'], []])
  })

  it('adds goods that are not on the bill yet, and keeps what was typed', async () => {
    const { server, lines, type, goods } = start()
    await goods('M1')
    type(0, 'InQuantity', '4')
    await goods('M2', 'M1')
    await goods('M1 ')
    await goods()
    expect(toasts()).toEqual(['选择的货品已存在！'])
    expect(server.bodies('/admin/getMaterial_Cg_JudgeReturn').map(body => body.MatInCode)).toEqual([
      ['M1'],
      ['M2'],
    ])
    expect(lines.map(({ row }) => [row.InOutSubID, row.InQuantity])).toEqual([
      [1, '4'],
      [2, undefined],
    ])
  })

  it('asks a refused or empty list of choices again at the next tap, and keeps the goods chosen until they come', async () => {
    const refused = { code: 500, message: '数据库忙' }
    const { server, form, lines, goods } = start(create, {
      '/admin/getWareHouseHelp': refused,
      '/admin/getMaterial_Cg_JudgeReturn': refused,
    })
    const warehouse = create.header.find(({ key }) => key === 'WareHouseCode')!
    await form.fill(warehouse)
    server.handlers['/admin/getWareHouseHelp'] = { code: 200, rows: '' }
    await form.fill(warehouse)
    expect(toasts()).toEqual(['数据库忙', '暂无数据!'])
    const adding = goods('M1')
    await settle()
    expect(tips.dialogs.at(-1)!.text).toBe('没有取到所选货品：数据库忙')
    Object.assign(server.handlers, servers)
    tips.dialogs.at(-1)!.close(0)
    await adding
    expect(lines).toHaveLength(1)
    void form.fill(warehouse)
    await settle()
    expect(sheet.value).toMatchObject({ title: '仓库' })
  })

  it.each<[string, boolean, (begun: Begun) => unknown]>([
    ['nothing has been filled in', false, () => {}],
    ['a field has been filled', true, ({ form }) => form.type(fax, '1')],
    ['a field has been filled and emptied', false, ({ form }) => [form.type(fax, '1'), form.type(fax, '')]],
    ['there are goods, which are kept', false, ({ goods }) => goods('M1')],
    [
      'there are goods, which are not',
      true,
      async ({ goods, type }) => {
        await goods('M1')
        phone.texts.set = () => {
          throw new Error('QuotaExceededError')
        }
        type(0, 'InQuantity', '4')
        windows.at(-1)!.back()
      },
    ],
    [
      'it has been saved',
      false,
      async ({ form, goods, type }) => {
        await goods('M1')
        type(0, 'InQuantity', '4')
        for (const key of Object.keys(filled)) form.type({ key, label: '' }, 'W1')
        await form.insert()
      },
    ],
  ])('knows whether leaving would lose something: %s', async (_, expected, work) => {
    const begun = start(create, {}, 'a/UnsavedCreate')
    await work(begun)
    expect(!!begun.window.entries?.unsaved()).toBe(expected)
  })

  it('tells of lines that come back, and takes them out again at once', async () => {
    const first = start(create, {}, 'a/BackCreate')
    await first.goods('M1', 'M2')
    first.window.back()
    const { form, lines, window } = start(create, {}, 'a/BackCreate')
    expect(form.state.back).toBe(2)
    form.type(fax, '1')
    await confirmed(form.empty())
    expect([form.state.back, lines.length, form.values.Fax]).toEqual([0, 0, '1'])
    window.back()
    expect(start(create, {}, 'a/BackCreate').form.state.back).toBe(0)
  })

  it('stays for whoever looks at the list after a lost answer, and makes room for another bill', async () => {
    const cut = { '/X/Insert': () => Promise.reject(new Error('cut')) }
    const { form, window, type, goods } = start(create, cut, 'a/LookCreate')
    await goods('M1')
    type(0, 'InQuantity', '5')
    for (const key of Object.keys(filled)) form.type({ key, label: '' }, 'W1')
    expect(window.entries!.kept()).toBe(false)
    const saving = form.insert()
    expect(window.entries!.kept(), 'nothing is lost before the answer has come').toBe(true)
    await saving
    tips.dialogs.at(-1)!.close(0)
    expect(window.entries!.kept()).toBe(true)
    await confirmed(form.empty())
    expect(window.round).toBe(1)
    const { state } = start(create, {}, 'a/LookCreate').form
    expect([state.unsure, state.back]).toEqual([false, 0])
  })

  it('goes on when the phone has no room left for a draft', async () => {
    const { window, type, goods } = start()
    await goods('M1')
    const phone = loggedInPhone()
    phone.texts.set = () => {
      throw new Error('QuotaExceededError')
    }
    type(0, 'InQuantity', '4')
    window.back()
    expect(toasts()).toEqual(['手机存储已满，未保存的货品离开后不会保留'])
  })
})

describe('a stored bill being changed', () => {
  const stored = {
    code: 200,
    data: {
      MainTable: [
        {
          ...filled,
          BillDate: '2020-01-01',
          InOutMainID: 7,
          InOutCode: 'WS-7',
          DeptCode: 'D9',
          IsCashSettlement: '1',
          Fax: null,
        },
      ],
      SubTable: [3, 5].map(InOutSubID => ({
        ...goodsRow('M1'),
        InOutSubID,
        InQuantity: 2,
        ApplyDeptCode: 'D3  ',
        IsReferCreate: 1,
        ContractCode: 'HT',
        PurchaseMoney: 7.5,
        WareHouseCode: 'W9',
        IsGuaranteePeriod: 0,
        ProductDate: '2025-11-30',
      })),
    },
  }
  beforeEach(() => {
    loggedInPhone()
    toasts()
  })

  it('sends back what it does not change, and removes the one line it was told to', async () => {
    const { told, form, table, lines, sent } = start(update, { '/X/getOne': stored }, 'a/XUpdate', {
      id: '7',
    })
    await settle()
    expect(form.values.IsExistLocation).toBe(1)
    expect(lines[0]!.row.PurchaseMoney, 'money shows as it is sent').toBe('7.50')
    const deleting = table.delect(lines[1]!)
    tips.dialogs.at(-1)!.close(1)
    await deleting
    await form.insert()
    const { map, SubTable } = sent('/X/Update') as unknown as { map: object; SubTable: { data: object[] } }
    expect(map).toMatchObject({
      BillDate: today(),
      InOutMainID: '7',
      DeptCode: 'D9',
      PersonCode: '',
      Fax: '',
      IsCashSettlement: 1,
    })
    expect(SubTable.data).toHaveLength(1)
    expect(SubTable.data[0]).toMatchObject({
      InOutSubID: '3',
      ApplyDeptCode: 'D3',
      IsReferCreate: '1',
      ContractCode: 'HT',
      InOutMainID: '7',
    })
    expect([toasts(), told.mock.calls.length]).toEqual([['修改成功!'], 1])
  })

  it.each<[string, boolean, (begun: Begun) => unknown]>([
    ['looked at', false, () => {}],
    ['typed into', true, ({ type }) => type(0, 'InQuantity', '3')],
    ['as they were again', false, ({ type }) => [type(0, 'InQuantity', '3'), type(0, 'InQuantity', '2')]],
    ['fewer', true, ({ table, lines }) => confirmed(table.delect(lines[0]!))],
  ])('knows whether its lines have been changed: %s', async (_, expected, work) => {
    const begun = start(update, { '/X/getOne': stored }, 'a/XUpdate', { id: '7' })
    await settle()
    await work(begun)
    expect(begun.window.entries!.unsaved()).toBe(expected)
  })

  it('names lines by their place, whatever numbers the server knows them by', async () => {
    const { form, table, lines, type } = start(update, { '/X/getOne': stored }, 'a/XUpdate', { id: '7' })
    await settle()
    type(1, 'InQuantity', '')
    await form.insert()
    expect(toasts()).toEqual(['第2条货品数量未填写'])
    void table.delect(lines[1]!)
    expect(tips.dialogs.at(-1)!.text).toBe('是否要删除第2行货品？')
    tips.dialogs.at(-1)!.close(0)
  })

  it('keeps all that its lines came with when it is made of cited documents, and numbers them anew', async () => {
    const cite: FormDefinition = {
      ...update,
      corrects: undefined,
      cites: { '1': '/X/Cite' },
      saves: inserts('/X/Insert', 'close'),
    }
    const { server, form, sent } = start(cite, { '/X/Cite': stored }, 'a/XCite', { id: ['7', '8'], code: 1 })
    await settle()
    await form.insert()
    expect(server.bodies('/X/Cite')[0]).toMatchObject({ id: ['7', '8'] })
    const { SubTable } = sent('/X/Insert') as unknown as { SubTable: { data: object[] } }
    const ProductDate = '2025-11-30'
    expect(SubTable.data).toMatchObject([
      { InOutSubID: '1', ProductDate },
      { InOutSubID: '2', ProductDate },
    ])
    const unknown = start(cite, {}, 'a/XCite', { id: '7', code: 'constructor' })
    expect([unknown.form.state.message, unknown.server.calls]).toEqual(['没有可打开的单据', []])
  })

  it.each([
    { code: 500, message: '已全部引用' },
    { code: 200, data: { MainTable: [], SubTable: [] } },
  ])(
    'closes without a further word when a saved bill has left nothing to make another of: %j',
    async left => {
      const cite: FormDefinition = {
        ...update,
        corrects: undefined,
        cites: '/X/Cite',
        saves: inserts('/X/Insert', 'again'),
      }
      const answers: unknown[] = [stored, left]
      const { window, form } = start(cite, { '/X/Cite': () => answers.shift() }, 'a/XCite', { id: '7' })
      await settle()
      await form.insert()
      expect(windows.at(-1)).toBe(window)
      billForm(cite, window).start()
      await settle()
      expect([toasts(), windows.includes(window)]).toEqual([['创建成功!'], false])
    },
  )

  it('is not saved before it has arrived', async () => {
    let answer: unknown = { code: 500, message: '单据已删除' }
    const { server, form } = start(update, { '/X/getOne': () => answer }, 'a/XUpdate', { id: '7' })
    Object.assign(form.values, filled, { DeptCode: 'D' })
    await form.insert()
    await settle()
    await form.insert()
    expect([form.state.stage, form.state.message, server.bodies('/X/Update')]).toEqual([
      'failed',
      '单据已删除',
      [],
    ])
    answer = stored
    await form.getOne()
    expect(form.state.stage).toBe('ready')
  })

  it.each([update, { ...update, batch: {} }])(
    'saves nothing of a bill that came without its lines',
    async definition => {
      const { MainTable } = stored.data
      const answer = { code: 200, data: { MainTable } }
      const { form } = start(definition, { '/X/getOne': answer }, 'a/XUpdate', { id: '7' })
      await settle()
      expect([form.state.stage, form.state.message]).toEqual(['failed', '服务器没有给出完整的单据'])
    },
  )

  it('takes a table that comes as null for an empty one, and skips gaps between lines', async () => {
    const opened = async (SubTable: unknown) => {
      const answer = { code: 200, data: { ...stored.data, SubTable } }
      const { form, lines } = start(update, { '/X/getOne': answer }, 'a/XUpdate', { id: '7' })
      await settle()
      return [form.state.stage, lines.length]
    }
    expect(await opened(null)).toEqual(['ready', 0])
    expect(await opened([null, ...stored.data.SubTable])).toEqual(['ready', 2])
  })

  it('needs no lines of a document whose goods the server takes over as they are', async () => {
    const cite: FormDefinition = { ...update, corrects: undefined, cites: '/X/Cite' }
    const stages = []
    for (const asCited of [true, undefined]) {
      const definition = { ...cite, batch: { limited: true, asCited } }
      const answer = { code: 200, data: { MainTable: stored.data.MainTable } }
      const { form } = start(definition, { '/X/Cite': answer }, 'a/XCite', { id: '7' })
      await settle()
      stages.push(form.state.stage)
    }
    expect(stages).toEqual(['ready', 'failed'])
  })

  it('leaves its word on storage locations when the chosen warehouse has none on them', async () => {
    const rows = [{ WareHouseCode: 'W9', WareHouseName: '新库' }]
    const handlers = { '/X/getOne': stored, '/admin/getWareHouseHelp': { code: 200, rows } }
    const { form } = start(update, handlers, 'a/XUpdate', { id: '7' })
    await settle()
    form.values.IsExistLocation = 1
    await chooseWareHouse(form, 0)
    expect(form.values).toMatchObject({ WareHouseCode: 'W9', IsExistLocation: 1 })
  })

  it('empties the storage locations when another warehouse is chosen', async () => {
    const { form, lines } = start(update, { '/X/getOne': stored }, 'a/XUpdate', { id: '7' })
    await settle()
    Object.assign(lines[0]!.row, { LocationCode: 'L1', LocationName: '一排' })
    await chooseWareHouse(form, 1)
    expect(lines[0]!.row).toMatchObject({ LocationCode: '', LocationName: '' })
    expect(form.values.IsExistLocation).toBe(false)
  })

  it('believes the bill about its warehouse before the list of warehouses', async () => {
    const [main] = stored.data.MainTable
    const data = { ...stored.data, MainTable: [{ ...main, WareHouseCode: 'W2', IsExistLocation: 'true' }] }
    const { form } = start(update, { '/X/getOne': { code: 200, data } }, 'a/XUpdate', { id: '7' })
    await settle()
    expect(form.values.IsExistLocation).toBe(1)
  })

  it('sums no pieces of goods that are not counted in pieces any more', async () => {
    const SubTable = [0, 1].map(IsExistVisualUnit => ({
      ...goodsRow('M1'),
      IsExistVisualUnit,
      VisualUnitQuantity: 3,
    }))
    const answer = { code: 200, data: { ...stored.data, SubTable } }
    const { form } = start(update, { '/X/getOne': answer }, 'a/XUpdate', { id: '7' })
    await settle()
    expect(form.totals.value).toContainEqual({ label: '件数', value: '3' })
  })

  it('gives a choice to the line that was tapped, also among lines of the same goods', async () => {
    const { table, lines } = start(update, { '/X/getOne': stored }, 'a/XUpdate', { id: '7' })
    await settle()
    const field = table.definition.fields.find(({ key }) => key === 'LocationCode')!
    const filling = table.fill(lines[1]!, field)
    expect(windows.at(-1)!.info).toEqual({ title: '货位', WareHouseCode: 'W1' })
    await comeBack({ code: 'L2', name: '二排' })
    await filling
    expect(lines.map(({ row }) => [row.LocationCode, row.LocationName])).toEqual([
      [undefined, undefined],
      ['L2', '二排'],
    ])
    expect(lines[0]!.key, 'the screen tells them apart').not.toBe(lines[1]!.key)
  })
})

it.each([
  [['A', 'B'], { A: [{ id: 'A' }] }],
  [['B'], { B: [{ id: 'B' }] }],
  [[], { B: [] }],
])('takes and saves the first kind of lines that a document has: of %j', async (kinds, saved) => {
  loggedInPhone()
  const table = (table: string) => ({ table, title: '', optional: true as const, fields: carried('id') })
  const rows = Object.fromEntries(kinds.map(kind => [kind, [{ id: kind }]]))
  const definition: FormDefinition = {
    ...{ title: '', header: [], corrects: '/X/getOne', saves: updates('/X/Update') },
    ...{ lines: [table('A'), table('B')], oneKind: true, body: linesOfOneKind('B') },
  }
  const answer = { code: 200, data: { MainTable: [{}], ...rows } }
  const { form, sent } = start(definition, { '/X/getOne': answer }, 'a/XUpdate', { id: '7' })
  await settle()
  await form.insert()
  expect(sent('/X/Update').SubTable).toEqual({ title: '', ...saved })
})

it('opens a record whose change is still on its way only when that has ended, and any other at once', async () => {
  loggedInPhone()
  const slow = later()
  serve({ '/X/Update': () => slow.promise })
  const definition: FormDefinition = {
    title: '',
    header: [remark('Remark', '备注')],
    saves: updates('/X/Update'),
  }
  const open = (RelatedID: number) => openForm({ definition }, { info: { RelatedID } })
  const { window, save } = await open(3)
  const saving = save()
  await settle()
  window.back()
  const [{ form: again }, { form: beside }] = [await open(3), await open(4)]
  expect([again.state.stage, beside.state.stage]).toEqual(['loading', 'ready'])
  slow.answer({ code: 200 })
  await saving
  await settle()
  expect(again.state.stage).toBe('ready')
})

it('offers what belongs to another choice, and takes back what belonged to the former one', async () => {
  loggedInPhone()
  const product = oneOfGoods('产品', 'UnitCode')
  const bom = looked('BOM', 'BOM单号', 'BOM', ['MatInCode'])
  const shift = clearable(dependent('PartyEntry', '班次', 'ProductLineCode'))
  const { form, server } = start(
    {
      ...create,
      header: [product, ...carried('UnitCode', 'ProductLineCode'), bom, shift],
      effects: [when(product, empties(bom))],
    },
    { '/admin/getBOM_Help': { code: 200, rows: [{ BOMCode: 'B1', BOMMainID: '8' }] } },
  )
  const choose = async (field: Field, choice: unknown) => {
    const filling = form.fill(field)
    await comeBack(choice)
    await filling
  }
  Object.assign(form.values, { ProductLineCode: 'L1', BOMCode: 'B0', BOMName: '旧' })
  await choose(product, ['M1 '])
  expect(form.values).toMatchObject({ MatInCode: 'M1', UnitCode: 'PCS', BOMCode: '', BOMName: '' })

  const opening = form.fill(bom)
  await settle()
  expect(server.bodies('/admin/getBOM_Help')).toMatchObject([{ MatInCode: 'M1' }])
  if (sheet.value!.kind === 'list') sheet.value!.close(sheet.value!.choices[0])
  await opening
  expect(form.values).toMatchObject({ BOMCode: 'B1', BOMMainID: '8' })

  const filling = form.fill(shift)
  const asked = { id: 'PartyEntry', title: '班次', urlName: 'PartyEntry', RelyInfo: 'L1' }
  expect(windows.at(-1)!.info).toEqual(asked)
  await comeBack({ code: '2', name: '夜班' })
  await filling
  expect(form.values).toMatchObject({ PartyEntryCode: '2', PartyEntryName: '夜班' })
  form.clear(shift)
  expect(form.values).toMatchObject({ PartyEntryCode: '', PartyEntryName: '' })
})

const figures = {
  quantity: number('quantity', '数量', 4),
  pieces: number('pieces', '件数', 2),
  rate: number('rate', '换算率', 4),
  list: number('list', '售价', 4),
  discount: number('discount', '优惠率', 2),
  price: number('price', '单价', 4),
  money: number('money', '金额', 2),
} satisfies Record<string, Field>
const { quantity, rate, list, discount, price, money } = figures
const inPieces = [
  sets(figures.pieces, perRate(quantity, rate)),
  sets(quantity, byRate(figures.pieces, rate)),
  sets(money, product(quantity, price), figures.pieces),
]
const scaled = [sets(money, atRate(quantity, rate))]
const discounted = [sets(price, lessPercent(list, discount)), sets(money, product(quantity, price))]

it.each<[string, Rule[], object, string, string, object]>([
  ['quantity', inPieces, { price: '3' }, 'quantity', '20', { pieces: '2.00', money: '60.00' }],
  ['pieces', inPieces, { price: '3' }, 'pieces', '2', { quantity: '20', money: '60.00' }],
  ['price', inPieces, { quantity: '0.1' }, 'price', '3', { money: '0.30' }],
  [
    'a price as the server writes it',
    inPieces,
    { price: '1,234.50' },
    'quantity',
    '２',
    { money: '2469.00' },
  ],
  ['quantity without a price', inPieces, { money: '9' }, 'quantity', '20', { money: '9' }],
  ['quantity without a rate', inPieces, { rate: '', pieces: '7' }, 'quantity', '20', { pieces: '7' }],
  [
    'pieces with a rate of 0',
    inPieces,
    { rate: 0, quantity: '5', price: '2' },
    'pieces',
    '3',
    { quantity: '5', money: '10.00' },
  ],
  [
    'quantity taken out',
    inPieces,
    { quantity: '20', pieces: '2', price: '3' },
    'quantity',
    '',
    { pieces: '', money: '' },
  ],
  ['a share', scaled, { rate: '0.3' }, 'quantity', '0.1', { money: '0.03' }],
  ['a share of nothing', scaled, { money: '9' }, 'quantity', '', { money: '0.00' }],
  ['a share without a rate', scaled, { quantity: '20', money: '9' }, 'rate', '', { money: '9' }],
  ['a rate before the figure', scaled, { money: '9' }, 'rate', '2', { money: '9' }],
  ['price taken out', inPieces, { quantity: '20', price: '3', money: '60' }, 'price', '', { money: '' }],
  ['no number', inPieces, { price: '3', money: '60' }, 'quantity', '12元', { money: '60' }],
  [
    'discount',
    discounted,
    { list: '100', quantity: '3' },
    'discount',
    '10',
    { price: '90', money: '270.00' },
  ],
  [
    'list price',
    discounted,
    { discount: '10', quantity: 3 },
    'list',
    '100',
    { price: '90', money: '270.00' },
  ],
  ['list price without a discount', discounted, { price: '8' }, 'list', '100', { price: '8' }],
  ['discount taken out', discounted, { list: '100', price: '90' }, 'discount', '', { price: '100' }],
  [
    'a price of its own',
    discounted,
    { list: '9', discount: '5', quantity: 2 },
    'price',
    '7',
    { money: '14.00' },
  ],
])('keeps the figures of a line in step: %s', (_, rules, row, key, value, expected) => {
  const line = { rate: 10, ...row }
  change(line, { [key]: value }, rules)
  expect(line).toMatchObject({ [key]: value, ...expected })
})

it('names a figure of the header that is no number', () => {
  expect(faultIn([money], {}, [{ money: '12元' }])).toMatchObject({ message: '金额“12元”不是数字' })
})

it('names the first record that lacks something, or the first thing that any of them lacks', () => {
  const checks = { quantity: '{place}数量', price: '{place}单价' }
  const records = [{ quantity: 1 }, { price: 1 }] as Values[]
  const found = [undefined, true].map(oneByOne => faultIn([], checks, records, { oneByOne })?.message)
  expect(found).toEqual(['2数量', '1单价'])
})

it.each([
  ['empty', '', '0'],
  ['below nought', '-3', '0'],
  ['more than there is', '10.5', '0'],
  ['whole', '007.', '7'],
  ['broken', '2.5', '2.50'],
])('puts a figure in order that is %s when its field is left', (_, pieces, expected) => {
  const field = inCents(fromNought(figures.pieces, quantity))
  const rules = [scaled[0]!]
  expect(left(rules, {}, field, { pieces, quantity: '10' })).toMatchObject({
    value: expected,
    following: rules,
  })
})

it('rounds a figure as it will be sent when its field is left, before others follow from it', () => {
  const line: Values = { quantity: '34.56', pieces: '3.456', rate: 10 }
  const { value, following } = left(inPieces, {}, figures.pieces, line)
  change(line, { pieces: value }, following)
  expect(line).toMatchObject({ pieces: '3.46', quantity: '34.6' })
  expect(left(inPieces, {}, figures.pieces, { pieces: '3' }), 'nothing is worked out twice').toMatchObject({
    value: '3',
    following: [],
  })
})

it('tells a figure that is none, and works out only once a field is left where half a figure would mislead', () => {
  const field = fromNought(figures.pieces)
  expect(left([], {}, field, { pieces: '3,5' }).value).toBe('3,5')
  expect(faultIn([field], {}, [{ pieces: '3,5' }])).toMatchObject({ message: '件数“3,5”不是数字' })

  const server = start({ ...create, header: [quantity, rate, money], rules: [onLeaving(scaled[0]!)] })
  const { form } = server
  Object.assign(form.values, { quantity: '100', money: '7' })
  form.type(rate, '0.9')
  expect(form.values.money).toBe('7')
  form.leave(rate)
  expect(form.values.money).toBe('90.00')
})

it('sends nothing that a new line does not offer, and everything that a stored one holds', () => {
  const lot = { ...number('lot', ''), flag: 'IsBatchManage', ifMissing: ' ' as const }
  const row = { lot: '5', note: ' 两端 ', IsBatchManage: false }
  const told = (isNew: boolean) => sent([lot, carriedWords('note')], row, {}, isNew)
  expect([told(true), told(false)]).toEqual([
    { lot: ' ', note: ' 两端 ' },
    { lot: '5', note: ' 两端 ' },
  ])
})

it('sends what is worked out as a number, flags as a text, and what it only shows not at all', () => {
  const fields = [
    result('hours', total(product(quantity, rate), price)),
    ...flagTexts(...carried('on', 'off')),
    ...unsent(list),
  ]
  const row = { quantity: '5', rate: 2, price: '3', on: true, off: '0', list: 9 }
  expect(sent(fields, row)).toEqual({ hours: 13, on: '1', off: '0' })
  expect(sent(fields, { quantity: '', rate: '' })).toMatchObject({ hours: 0 })
})

it('shows fields in the order in which they are filled, not in that in which they are sent', () => {
  const fields = [money, price, remark('Remark', '备注'), quantity]
  const shown = (lines: object) => cellsOf({ title: '', fields, ...lines }).map(({ field }) => field.label)
  const first = [quantity, price]
  expect(shown({ first, checks: { Remark: '请填写备注' } })).toEqual(['数量', '单价', '备注', '金额'])
  // What a save asks for stands before the rest, and what is folded away behind it.
  const rare = { ...number('rate', '税率'), folded: true }
  expect(shown({ fields: [rare, ...fields], checks: { quantity: '请填写数量' } })).toEqual([
    ...['数量', '金额', '单价', '备注', '税率'],
  ])
  const header = (fields: Field[], first: string[] = []) =>
    groupsOf(fields, {}, first)[0]!.fields.map(({ label }) => label)
  expect(header(fields, [quantity.key])).toEqual(['数量', '金额', '单价', '备注'])
  // What comes with a choice appears below it.
  const company = { key: 'CompanyID', label: '公司' }
  expect(header([company, looked('BusinessType', '单元', 'BusinessType'), price])).toEqual([
    ...['单元', '公司', '单价'],
  ])
})

it('takes an empty figure for 0 where something is left over', () => {
  const values = { made: '10' }
  const field = (key: string) => ({ key, label: '' })
  const rules = [sets(field('good'), difference(field('made'), field('scrap')))]
  change(values, { scrap: '12' }, rules)
  expect(values).toMatchObject({ good: '-2' })
  change(values, { scrap: '' }, rules)
  expect(values).toMatchObject({ good: '10' })
})

it.each([
  ['not counted in pieces', { IsExistVisualUnit: 0, VisualUnitQuantity: '' }, ' '],
  ['not counted in pieces any more', { IsExistVisualUnit: 0, VisualUnitQuantity: 3 }, '3.00'],
  ['counted in pieces', { IsExistVisualUnit: 1, VisualUnitQuantity: '' }, '0.00'],
])('sends the pieces of goods that are %s', (_, row, pieces) => {
  expect(sent(goodsFields(inQuantity), row, {}).VisualUnitQuantity).toBe(pieces)
})

it.each([
  ['as people type it', number('figure', ''), '１，２００。5', '1200.5'],
  ['that the server knows as words', { ...shown('figure', ''), decimals: 2 }, '面议', '面议'],
])('sends a figure %s', (_, field, figure, expected) => {
  expect(sent([field], { figure })).toEqual({ figure: expected })
})
