/*
 * Opens the forms that split a package into new barcodes or put packages together, types and scans
 * as a user would, and checks the tables, messages and requests that follow. Answers may be late,
 * refused or cut off, so some handlers are functions or promises that a test releases at a chosen
 * moment. Typed codes are asked for after a short wait, hence the `pause` after typing; a save
 * fetches by itself what is still open. The combining form keeps an unfinished bill for the next
 * visit, on which later steps rely.
 */
import { beforeEach, expect, it } from 'vitest'
import { linesOf, openForm } from '../kit/testing'
import { today } from '../lib/dates'
import type { Page } from '../lib/pages'
import { windows } from '../lib/windows'
import { answerDialog, later, loggedInPhone, serve, settle, toasts, told } from '../testing'
import { UCCombineCreate, UCCombineSaoma } from './UCCombine'
import { UCSplitingCreate } from './UCSpliting'

/**
 * Head and lines of a saved bill treat these values differently: K1 keeps its trailing blanks in
 * the head and loses them in a line, and the null rate is sent empty in the head but as 0.00 in a
 * line.
 */
const goods = {
  BaccCode: 'K1  ',
  MatInCode: '10101',
  ProductNumber: 'L7',
  UnitCode: '01',
  UnitBaseRate: 92.5,
  Quantity: 50,
  NetWeightQuantity: 51,
  NetMoistureRate: 8.5,
  ComMoistureRate: null,
  ComWeightQuantity: '',
  RemarkSub: null,
}
const rows = (...ReturnTable: object[]) => ({ code: 200, data: { ReturnTable } })
/** So long barcodes are not asked for: something else may be meant by then. */
const pause = () => new Promise(resolve => setTimeout(resolve, 450))

async function open(page: Page, handlers: Record<string, unknown>) {
  const server = serve(handlers)
  const opened = await openForm(page)
  const lines = () =>
    opened.form.tables.map(table => table.rows().map(({ MatPackageCode }) => MatPackageCode))
  const saved = (path: string) => {
    const { SubTable, map, ...rest } = server.bodies(path)[0]!
    return { map, lines: linesOf({ SubTable }), keys: Object.keys(rest) }
  }
  return { ...opened, server, lines, saved }
}

beforeEach(() => void loggedInPhone())

it('splits a package into barcodes that the server makes, asked for once a code', async () => {
  // OLD holds two goods, NEW one, and other codes are refused. As many barcodes come back as
  // copies are asked for, with a blank in front that must be gone when they are saved.
  const { server, form, enter, lines, saved } = await open(UCSplitingCreate, {
    '/UCSpliting/ScanningBar': ({ BasicBarcode }: Record<string, string>) =>
      BasicBarcode === 'OLD'
        ? rows(goods, goods)
        : BasicBarcode === 'NEW'
          ? rows(goods)
          : { code: 500, message: '没有此包' },
    '/UCSpliting/CreateBar': ({ BasicBarcode, DecomposeCopies }: Record<string, string>) =>
      rows(
        ...Array.from({ length: Number(DecomposeCopies) }, (_, place) => ({
          ...goods,
          MatPackageCode: ` ${BasicBarcode}-${place + 1}`,
          VisualUnitQuantity: 25.5,
        })),
      ),
  })
  enter('MatPackageCode', 'OLD')
  await pause()
  expect(lines()).toEqual([
    [undefined, undefined],
    [' OLD-1', ' OLD-2'],
  ])
  // X overtakes OLD before the wait is over, so OLD is not asked for a second time, and what was
  // shown for it goes at once.
  enter('MatPackageCode', 'OLD')
  enter('MatPackageCode', 'X')
  expect([lines(), form.values.MatInCode]).toEqual([[[], []], ''])
  await pause()
  expect(toasts()).toEqual(['没有此包'])

  enter('MatPackageCode', 'NEW')
  enter('DecomposeCopies', '1')
  // The barcodes of NEW have not been asked for yet. The first save fetches them and stops with a
  // message, and the second one sends the bill.
  await form.insert()
  expect([toasts(), server.bodies('/UCSpliting/Insert')]).toEqual([['请核对拆出的条码，再保存'], []])
  await form.insert()
  const known = {
    BaccCode: 'K1',
    MatInCode: '10101',
    ProductNumber: 'L7',
    UnitCode: '01',
    UnitBaseRate: '92.5',
  }
  const { map, lines: data, keys } = saved('/UCSpliting/Insert')
  expect(keys).toEqual(['dbName', 'userName', 'uuid', 'unitType'])
  // Entries are compared instead of objects, so that the order of the keys counts. Setting
  // BaccCode again after the spread changes its value but not its place.
  expect(Object.entries(map!)).toEqual(
    Object.entries({
      BillDate: today(),
      SplitingMainID: '',
      SplitingCode: '',
      DeptCode: 'D01',
      PersonCode: 'P01',
      MatPackageCode: 'NEW',
      ...known,
      BaccCode: 'K1  ',
      Quantity: '50',
      NetWeightQuantity: '51',
      NetMoistureRate: '8.5',
      ComMoistureRate: '',
      ComWeightQuantity: '',
      DecomposeCopies: '1',
      Remark: '',
    }),
  )
  // The net weight of a new barcode is its VisualUnitQuantity, 25.5 with four decimals, not the 51
  // of the whole package.
  expect(data.map(line => Object.entries(line))).toEqual([
    Object.entries({
      SplitingSubID: '1',
      MatPackageCode: 'NEW-1',
      ...known,
      Quantity: '50',
      NetWeightQuantity: '25.5000',
      NetMoistureRate: '8.50',
      ComMoistureRate: '0.00',
      ComWeightQuantity: 0,
      RemarkSub: '',
      SplitingMainID: '',
    }),
  ])
  const asked = server.bodies('/UCSpliting/CreateBar').map(body => [body.BasicBarcode, body.DecomposeCopies])
  expect(asked).toEqual([
    ['OLD', '2'],
    ['X', '2'],
    ['NEW', '1'],
  ])
})

it('asks to look at the weights when some had been typed before the package is split into more', async () => {
  const { form, enter } = await open(UCSplitingCreate, {
    '/UCSpliting/ScanningBar': rows(goods),
    '/UCSpliting/CreateBar': rows({ MatPackageCode: 'A-1', VisualUnitQuantity: 25.5 }),
  })
  enter('MatPackageCode', 'A')
  await pause()
  const barcodes = form.tables[1]!
  const weight = barcodes.definition.fields.find(({ key }) => key === 'NetWeightQuantity')!
  // The typed 3.3 belongs to a barcode that the next request replaces, so it would be lost without
  // a word if no message came.
  barcodes.type(barcodes.lines[0]!, weight, '3.3')
  enter('DecomposeCopies', '3')
  await pause()
  expect(toasts()).toEqual(['请核对净重'])
})

it('drops what comes for a package that is no longer meant, and asks nothing about none', async () => {
  const slow = later()
  const { server, enter, lines } = await open(UCSplitingCreate, {
    '/UCSpliting/ScanningBar': rows(goods),
    '/UCSpliting/CreateBar': () => slow.promise,
  })
  enter('MatPackageCode', 'OLD')
  await pause()
  // The request for OLD is already out, so its answer arrives when the field is empty and must
  // fill no table.
  enter('MatPackageCode', '')
  enter('DecomposeCopies', '0')
  slow.answer(rows({ MatPackageCode: 'OLD-1' }))
  await settle()
  expect([lines(), toasts(), server.bodies('/UCSpliting/CreateBar').length]).toEqual([[[], []], [], 1])
})

// After 0 ms the refusal of 50 copies arrives while 3 is typed but not yet asked for, and it is
// told. After 450 ms the request for 3 has gone out, and the older refusal is passed over in
// silence. In both cases the 3 stays.
it.each([
  ['before others are asked for', 0, ['最多拆20包']],
  ['when others have been asked for', 450, []],
])('lets a refusal that comes %s take back no newer number of copies', async (_, after, told) => {
  const late = later()
  const { form, enter, lines } = await open(UCSplitingCreate, {
    '/UCSpliting/ScanningBar': rows(goods),
    '/UCSpliting/CreateBar': ({ DecomposeCopies: copies }: Record<string, string>) =>
      copies === '50' ? late.promise : rows({ MatPackageCode: `A-${copies}` }),
  })
  enter('MatPackageCode', 'A')
  await pause()
  enter('DecomposeCopies', '50')
  await pause()
  enter('DecomposeCopies', '3')
  setTimeout(() => late.answer({ code: 500, message: '最多拆20包' }), after)
  await pause()
  await pause()
  expect([form.values.DecomposeCopies, lines()[1], toasts()]).toEqual(['3', ['A-3'], told])
})

it('asks again for what has failed, and keeps the barcodes under the number for which they were made', async () => {
  const made = rows({ MatPackageCode: 'A-1' }, { MatPackageCode: 'A-2' })
  const { server, form, enter, lines, saved } = await open(UCSplitingCreate, {
    '/UCSpliting/ScanningBar': { code: 500, message: '数据库忙' },
    '/UCSpliting/CreateBar': made,
  })
  enter('MatPackageCode', 'A')
  await pause()
  server.handlers['/UCSpliting/ScanningBar'] = rows(goods)
  server.handlers['/UCSpliting/CreateBar'] = { code: 500, message: '最多拆20包' }
  enter('MatPackageCode', 'A')
  enter('DecomposeCopies', '50')
  await pause()
  expect(toasts()).toEqual(['数据库忙', '最多拆20包'])
  expect(lines()).toEqual([[undefined], ['A-1', 'A-2']])
  enter('MatPackageCode', 'A')
  await form.insert()
  // The refused 50 has gone back to 2, the number for which A-1 and A-2 were made, so the saved
  // number matches the lines.
  expect(saved('/UCSpliting/Insert').map).toMatchObject({ DecomposeCopies: '2', MatInCode: '10101' })
  expect(server.calls.map(({ path }) => path.split('/')[2])).toEqual([
    'ScanningBar',
    'CreateBar',
    'ScanningBar',
    'CreateBar',
    'Insert',
  ])
})

it('tries again with the save what got no answer, not what was refused', async () => {
  const answers = [() => Promise.reject(new Error('cut')), () => rows(goods)]
  const { server, form, enter } = await open(UCSplitingCreate, {
    '/UCSpliting/ScanningBar': () => answers.shift()!(),
    '/UCSpliting/CreateBar': { code: 500, message: '不能拆分' },
  })
  enter('MatPackageCode', 'A')
  await form.insert()
  expect([toasts().sort(), server.bodies('/UCSpliting/Insert')]).toEqual([
    ['不能拆分', '网络不给力，请稍后再试'],
    [],
  ])
  // The second save repeats the scan that was cut off, but not the refused request for barcodes,
  // so the bill goes out without lines.
  await form.insert()
  const [saved] = server.bodies('/UCSpliting/Insert')
  expect([saved!.SubTable, saved!.map]).toEqual([
    '{"title":"","data":[]}',
    expect.objectContaining({ MatInCode: '10101' }),
  ])
  expect(server.bodies('/UCSpliting/CreateBar')).toHaveLength(1)
})

it('keeps a package on its bill from the scan on, and saves none before its goods are known', async () => {
  const first = await open(UCCombineCreate, {
    '/UCCombine/ScanningBar': ({ BasicBarcode }: Record<string, string>) =>
      BasicBarcode === 'X' ? rows() : Promise.reject(new Error('cut')),
  })
  // This is not awaited, since adding ends when the scan window closes, and the codes are taken
  // while it is open.
  void first.form.add(first.table)
  const { take } = UCCombineSaoma.definition!.reads(windows.at(-1)!)
  // X is answered with no goods and turned away. A gets no answer but stays on the bill, so
  // scanning it again counts as a duplicate.
  for (const code of ['X', 'A', 'A']) await take(code)
  expect([told(), first.lines()]).toEqual([
    ['没有查到包X中的货品', '此条码已在单据中'],
    [['A'], []],
  ])
  first.window.back()

  const late = later()
  const { form, lines, enter, saved } = await open(UCCombineCreate, {
    '/UCCombine/ScanningBar': () => late.promise,
  })
  enter('MatPackageCode', 'N1')
  const saving = form.insert()
  await settle()
  // A is still there from the visit before, but its goods are not known, so the save asks for them
  // and waits until `late` answers.
  expect(lines()).toEqual([['A'], []])
  late.answer(rows(goods))
  await saving
  expect(saved('/UCCombine/Insert').lines).toMatchObject([
    { MatPackageCode: 'A', NetWeightQuantity: '51.0000' },
  ])
})

it('puts packages together, and knows the goods of those that are left, also on a later visit', async () => {
  const first = await open(UCCombineCreate, {
    '/UCCombine/ScanningBar': ({ BasicBarcode }: Record<string, string>) =>
      rows({ ...goods, MatInCode: BasicBarcode === 'A' ? '1' : '2' }),
  })
  const adding = first.form.add(first.table)
  const { take } = UCCombineSaoma.definition!.reads(windows.at(-1)!)
  await take('A')
  expect(first.lines()[0], 'the phone may close the app while others are read').toEqual(['A'])
  await take('B')
  windows.at(-1)!.back()
  await adding
  // The goods code in the head follows the last package on the bill: 2 while B is there, and 1
  // once B has been deleted below.
  const known = ({ form, lines }: typeof first) => [lines()[0], lines()[1]!.length, form.values.MatInCode]
  expect(known(first)).toEqual([['A', 'B'], 2, '2'])
  first.window.back()

  const amounts = ({ form }: typeof first) => [form.values.Quantity, form.values.NetWeightQuantity]
  // No answer to scans is set up here, so the goods of A and B must come from what the first visit
  // has left behind.
  const again = await open(UCCombineCreate, { '/UCCombine/CreateBar': rows({ MatPackageCode: 'N1 ' }) })
  expect(known(again)).toEqual(known(first))
  expect([amounts(first), amounts(again)], 'all that they hold').toEqual([
    ['100', '102'],
    ['100', '102'],
  ])
  const { form, field, table, line, saved } = again
  // A now weighs 50.5 instead of 51, which with the 51 of B makes 101.5.
  line(0).type('NetWeightQuantity', '50.5')
  expect(amounts(again)).toEqual(['100', '101.5'])
  await form.fill(field('MatPackageCode'))
  // Deleting waits for the dialog, so awaiting it here would block the answer that the next line
  // gives.
  void table.delect(table.lines[1]!)
  await answerDialog(1)
  await form.insert()
  const { map, lines: data } = saved('/UCCombine/Insert')
  expect(map).toMatchObject({
    MatPackageCode: 'N1',
    MatInCode: '1',
    Quantity: '50',
    NetWeightQuantity: '50.5',
  })
  expect(map).not.toHaveProperty('DecomposeCopies')
  expect(data).toMatchObject([{ CombineSubID: '1', MatPackageCode: 'A', NetWeightQuantity: '50.5000' }])
})

it('finds a new barcode wherever the server tells it, and says when there is none', async () => {
  // The barcode comes bare, in a row of a table under another key, in a plain object, and finally
  // not at all.
  const answers = [
    'N1',
    { MainTable: null, ReturnTable: [{ BasicBarcode: 'N2 ' }] },
    { MatPackageCode: 'N3' },
    {},
  ]
  const { form, field } = await open(UCCombineCreate, {
    '/UCCombine/CreateBar': () => ({ code: 200, message: '操作成功', data: answers.shift() }),
  })
  const found = []
  while (answers.length) {
    await form.fill(field('MatPackageCode'))
    found.push(form.values.MatPackageCode)
  }
  // Where no barcode is found, the N3 from before stays in the field.
  expect([found, toasts()]).toEqual([['N1', 'N2', 'N3', 'N3'], ['没有取到新条码']])
})
