/*
 * Opens scanned bills as forms and details against a faked server, and checks what is sent, summed
 * up and shown. The tests share one bill description, `told`, and spread it to replace its lines
 * or lengthen its header. The server's answers must be set before a page is opened, since opening
 * a stored or cited bill already reads them. Scanning then asks the server to judge a code, and
 * saving sends the header, so most tests read the request bodies back afterwards.
 */
import { beforeEach, expect, it } from 'vitest'
import { byDocument, carried, dated, picked, remark, show, withNames } from '../kit'
import { batches, openDetails, openForm } from '../kit/testing'
import * as dates from '../lib/dates'
import type { Row, Tables } from '../lib/server'
import { windows } from '../lib/windows'
import { loggedInPhone, serve, toasts } from '../testing'
import { itsCompany, unit } from './bill'
import { wareHouse } from './header'
import { inQuantity } from './lines'
import { internalLines } from './moving'
import { purchaseLines } from './purchase'
import { salesLines } from './sales'
import { scannedBill } from './scannedBill'

const lines = internalLines(inQuantity, [])
/**
 * `as const` keeps `counterparty` the literal 'BaccCode'. As a plain string it would be refused,
 * because a bill takes only a key of its own header there.
 */
const told = {
  name: '受托入库',
  controller: '/X',
  status: 'X',
  shows: {},
  header: withNames(
    dated('BillDate', '单据日期', 'never empty'),
    ...carried('InOutMainID'),
    picked('Dept', '部门', 'DeptRef'),
    picked('Bacc', '客户', 'BaccRef'),
    remark('Remark', '备注'),
  ),
  lines,
  checks: { BaccCode: '请填写客户' },
  billCode: 'NK11',
  counterparty: 'BaccCode',
} as const
const bill = scannedBill(told)
/**
 * Code 2 makes a new bill by way of /X/NoteCreate. Any other code, such as 'update', corrects the
 * stored bill that /X/getOne gives.
 */
const cites = { 2: '/NoteCreate' }

/**
 * The date is a fixed one, so that a page that kept it instead of proposing today's would be
 * noticed. `more` is spread last and can therefore replace SubTable as well as add tables.
 */
const document = (header: object, more = {}) => ({
  code: 200,
  data: { MainTable: [{ BillDate: '2026-01-02', ...header }], SubTable: [{ MatInCode: 'M1' }], ...more },
})
const note = document({
  DeptCode: 'D7',
  DeptName: '采购部',
  BaccCode: 'K1',
  BaccName: '海瀚',
  Remark: '加急',
})
/**
 * Its department and party differ from those of `note`, so a value taken from the wrong document
 * shows up.
 */
const saved = document(
  { InOutMainID: '7', DeptCode: 'D9', DeptName: '销售部', BaccCode: 'K2', BaccName: '渭河', Remark: '' },
  { InOutBarTable: [{ BasicBarcode: 'A', Quantity: 5 }] },
)
const batch = (line: object) => batches(() => line as Row).answers

beforeEach(() => void loggedInPhone())

const user = { DeptCode: 'D01', DeptName: '仓储部' }
const cited = { BaccCode: 'K1', BaccName: '海瀚', Remark: '加急', id: '5' }
// The order of the keys in each expected header counts, because the bodies are compared as text.
// In the last case the page is given a source for the remark, but a correction takes only the date
// and the id from its sources.
it.each([
  [
    'makes a bill of what is scanned, under the controller that is told',
    bill.scan({ path: '/Y/Insert' }),
    {},
    '/Y/Insert',
    { InOutMainID: '', ...user, BaccCode: 'K3', BaccName: '', Remark: '', id: 0 },
  ],
  [
    'makes a bill of a document',
    bill.cite(cites),
    { id: '5', code: '2' },
    '/X/Insert',
    { InOutMainID: '', ...user, ...cited },
  ],
  [
    "keeps the document's people",
    bill.cite(cites, { sources: byDocument }),
    { id: '5', code: '2' },
    '/X/Insert',
    { InOutMainID: '', DeptCode: 'D7', DeptName: '采购部', ...cited },
  ],
  [
    'corrects a saved bill, which keeps all but its date',
    bill.cite(cites, { sources: { Remark: '' } }),
    { id: '7', code: 'update' },
    '/X/Update',
    {
      InOutMainID: '7',
      ...{ DeptCode: 'D9', DeptName: '销售部', BaccCode: 'K2', BaccName: '渭河', Remark: '', id: '7' },
    },
  ],
])('%s', async (_, page, extras, path, header) => {
  const server = serve({ '/X/NoteCreate': note, '/X/getOne': saved, ...batch({ InQuantity: 5 }) })
  const { form, scan, save } = await openForm(page, extras)
  // Only the bill made of scans alone comes without a party; the others keep K1 or K2 from their
  // document.
  form.values.BaccCode ||= 'K3'
  await scan('B')
  const [judged] = server.bodies('/CreateData')
  expect(judged).toMatchObject({ BaccCode: header.BaccCode, BillCode: 'NK11' })
  const { LimitMaterialTable } = JSON.parse(String(judged!.datas)) as Tables
  expect(LimitMaterialTable, "a document's goods alone").toEqual('id' in extras ? [{ MatInCode: 'M1' }] : [])
  await save()
  const [body] = server.bodies(path)
  // Today's date is expected in every case, even for the corrected bill, which keeps everything
  // else.
  const map = { BillDate: dates.today(), ...header }
  const who = [
    { dbName: 'db', userName: 'U01' },
    { uuid: 'D1', unitType: 'HX' },
  ]
  // Comparing text also tells the number 0 from the string '5' as an id, and would show a stray
  // field. The body has no lines: the Guid is the one under which the code was judged.
  expect(JSON.stringify(body)).toBe(JSON.stringify({ ...who[0], Guid: judged!.Guid, map, ...who[1] }))
})

it('asks of scanned lines only what their page tells', async () => {
  const server = serve(batch({ InQuantity: 0 }))
  const saves = []
  // Both rounds scan a line whose quantity is 0. Without `needsQuantity` it is saved, with it the
  // save is refused, which leaves one insert in all.
  for (const needsQuantity of [undefined, true] as const) {
    const { form, scan, save } = await openForm(bill.scan({ needsQuantity }))
    form.values.BaccCode = 'K3'
    await scan('B')
    saves.push((await save()).at(-1))
  }
  expect(server.bodies('/X/Insert')).toHaveLength(1)
  expect(saves).toEqual(['创建成功!', '第1条货品数量未填写'])
})

// Each case gives the server's line, the total expected and the number of inserts. In the second,
// 2.0000 received counts although the line's own OutQuantity is 0; in the last, nothing but 0 is
// found and nothing is saved.
it.each([
  [{ OutQuantity: 2 }, '2', 1],
  [{ InQuantity: '2.0000', OutQuantity: 0 }, '2', 1],
  [{ Quantity: 2, InTaxMoney: 9, UnitBaseRate: '每箱', VisualUnitQuantity: '一箱' }, '2', 1],
  [{ OutQuantity: 0 }, '0', 0],
])('counts what is issued under whatever name the server has for it: %j', async (line, total, saves) => {
  const server = serve(batch(line))
  const issued = salesLines('SellOrder')
  const { form, scan, save } = await openForm(
    scannedBill({ ...told, lines: issued }).scan({ needsQuantity: true }),
  )
  form.values.BaccCode = 'K3'
  await scan('B')
  // The sums stand in the order quantity, pieces, money; the empty object leaves the pieces
  // unjudged.
  expect(form.totals.value).toMatchObject([
    { value: total },
    {},
    { value: 'InTaxMoney' in line ? '9.00' : '0.00' },
  ])
  expect(show(form.tables[0]!.definition.amount!, form.scanned!.lines[0]!)).toMatch(new RegExp(`^${total}`))
  await save()
  expect(server.bodies('/X/Insert')).toHaveLength(saves)
})

/**
 * These lines sum up the quantity alone, so pieces and money can only come from `alsoSummed`,
 * which leaves out what comes to nothing. Two scans of 2 make 4, 3 pieces make 6, and 7.5 makes
 * 15.00. A purchase sums up money itself, so its 0.00 stays, and the 68.25 of the other money
 * field isn't taken.
 */
const wanted = { ...lines, totals: { 数量: inQuantity.key } }
it.each([
  [{ PurchaseMoney: 7.5, VisualUnitQuantity: 3 }, wanted, { 数量: '4', 件数: '6', 金额: '15.00' }],
  [{ PurchaseMoney: '0.00' }, wanted, { 数量: '4' }],
  [
    { PurchaseMoney: 0, InTaxMoney: 68.25, VisualUnitQuantity: 5, IsExistVisualUnit: false },
    purchaseLines(),
    { 数量: '4', 件数: '10', 金额: '0.00' },
  ],
])('sums up of scanned goods what they have: of %j', async (line, lines, totals) => {
  serve(batch({ InQuantity: 2, ...line }))
  const { form, scan } = await openForm(scannedBill({ ...told, lines }).scan())
  await scan('A')
  await scan('B')
  expect(Object.fromEntries(form.totals.value.map(({ label, value }) => [label, value]))).toEqual(totals)
})

it('gives a new bill, but no stored one, the company of a business unit that comes without it', async () => {
  const units = [{ BusinessTypeID: 'U1', BusinessTypeName: '纺纱', CompanyID: 'C1', CompanyName: '海瀚' }]
  // The blanks after U1 must not keep the unit from being found in the list. Both pages get this
  // same document, so only the way they are opened makes the difference.
  const withoutCompany = document(
    { BusinessTypeID: 'U1  ', BusinessTypeName: '纺纱' },
    { InOutBarTable: [{ BasicBarcode: 'A', Quantity: 5 }] },
  )
  serve({
    '/X/NoteCreate': withoutCompany,
    '/X/getOne': withoutCompany,
    '/admin/getBusinessTypeHelp': { code: 200, rows: units, total: 1 },
  })
  const page = scannedBill({ ...told, header: [...told.header, unit, itsCompany] }).cite(cites)
  const made = await openForm(page, { id: '5', code: '2' })
  expect(made.form.values).toMatchObject({ CompanyID: 'C1', CompanyName: '海瀚' })
  const corrected = await openForm(page, { id: '7', code: 'update' })
  expect(corrected.form.values).toMatchObject({ BusinessTypeName: '纺纱', CompanyID: '' })
})

it('saves what has been scanned though nobody tells which warehouses there are', async () => {
  const server = serve({
    '/X/NoteCreate': document({ WareHouseCode: 'W1' }),
    ...batch({ InQuantity: 5 }),
    '/admin/getWareHouseHelp': () => {
      // Failing to list the warehouses must not stop the form from loading, scanning or saving.
      throw new Error('cut')
    },
  })
  const page = scannedBill({ ...told, header: [...told.header, wareHouse] }).cite(cites)
  const { form, scan, save } = await openForm(page, { id: '5', code: '2' })
  // This document names no party, and the bill's checks ask for one.
  form.values.BaccCode = 'K1'
  await scan('B')
  await save()
  expect(server.bodies('/X/Insert')).toHaveLength(1)
})

it('tells no shelf of the warehouse in which the goods of a stored bill were', async () => {
  const rows = ['W1', 'W2'].map(WareHouseCode => ({ WareHouseCode, WareHouseName: WareHouseCode }))
  const SubTable = [{ MatInCode: 'M1', LocationCode: 'L1', LocationName: 'A架' }]
  const stored = document({ WareHouseCode: 'W1 ' }, { SubTable, InOutBarTable: [{ BasicBarcode: 'A' }] })
  serve({ '/X/getOne': stored, '/admin/getWareHouseHelp': { code: 200, rows } })
  const page = scannedBill({ ...told, header: [...told.header, wareHouse] }).cite(cites)
  const { form, choose } = await openForm(page, { id: '7', code: 'update' })
  const seen = []
  // The order matters: W2 empties the shelf and says so, then going back to W1 must bring the
  // stored shelf back without a further message.
  for (const warehouse of ['W2', 'W1']) {
    await choose('WareHouseCode', warehouse)
    const { lines, news } = form.scanned!
    seen.push([lines[0]!.LocationName, news, toasts()])
  }
  expect(seen).toEqual([
    ['', '已清空货位', ['已清空货位']],
    ['A架', '', []],
  ])
})

// Typing is for goods that are there while the table of codes is present but empty. A missing
// table doesn't prove that there are no codes, and a bill without goods has nothing to type into,
// so both lead to scanning.
it.each([
  ['scanned goods', 'scanning', { InOutBarTable: [{}] }, 'XCiteCreate'],
  ['goods without codes', 'typing', { InOutBarTable: [] }, 'XUpdate'],
  ['goods whose codes are not known', 'scanning', {}, 'XCiteCreate'],
  ['a bill that was saved empty', 'scanning', { InOutBarTable: [], SubTable: [] }, 'XCiteCreate'],
])('leads %s to the page that corrects by %s', async (_, __, tables, leadsTo) => {
  // The empty Checker marks the bill as not yet submitted, hence still open to change.
  serve({ '/X/getOne': document({ Checker: '' }, tables) })
  const { details } = await openDetails(bill.details({ correction: 'XCiteCreate', typed: 'XUpdate' }), {
    InOutMainID: '7',
  })
  details.update()
  const { path, info } = windows.at(-1)!
  expect([path, info]).toEqual(['a/' + leadsTo, { id: '7', code: 'update' }])
})

it('takes no mistyped word, though it comes with a constant', () => {
  // Held in a constant, the object escapes TypeScript's usual check for surplus properties, so
  // `Only` has to refuse it. If it stopped doing so, the expected errors below would themselves
  // fail the type check.
  const slip = { needQuantity: true } as const
  // @ts-expect-error The form has no such word.
  expect(bill.scan(slip)).toEqual(bill.scan())
  // @ts-expect-error Nor has the bill.
  expect(Object.keys(scannedBill({ ...told, ...slip }))).toEqual(Object.keys(bill))
})
