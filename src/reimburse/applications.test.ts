import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { openForm } from '../kit/testing'
import type { Row } from '../lib/server'
import { windows } from '../lib/windows'
import { answerDialog, comeBack, later, loggedInPhone, serve, settle } from '../testing'
import * as pages from './BXReimburseApply'

const ACTION = '/admin/BX_ReimburseApply_'

beforeEach(() => {
  // Only `Date` is faked, so promises and timers still run. The month counts from zero: this is 5
  // March 2024, 9:07:03, which the bills below write unpadded as `2024-03-05 9:7`.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2024, 2, 5, 9, 7, 3) })
  loggedInPhone()
})
afterEach(() => void vi.useRealTimers())

/**
 * The same `data` answers all three loading actions, so a test need not know which one its page
 * calls. `handlers` are spread last and can override them.
 */
async function open(page: keyof typeof pages, data?: object, handlers: Record<string, unknown> = {}) {
  const loads = ['QueryOne', 'LoanHandleCreate', 'StockInCreate'].map(load => [
    ACTION + load,
    { code: 200, data },
  ])
  const server = serve({ ...Object.fromEntries(loads), ...handlers })
  const { form, window, type, choose, enclose, save } = await openForm(pages[page], { id: '7' })
  const tableOf = (name: string) => form.tables.find(table => table.name === name)!
  return {
    ...{ ...form, server, window, type, choose, enclose, save },
    tableOf,
    /** Lets another page write a line of a table. */
    async write(table: string, line: Row) {
      // Adding ends only when the line's own page comes back, so awaiting it here would hang.
      // Settling first lets that page open before `comeBack` hands it the line.
      void form.add(tableOf(table))
      await settle()
      await comeBack(line)
    },
    sent: (action: string) => server.bodies(ACTION + action),
  }
}

// `counts` is what each table holds once the draft is back, `own` what is left after emptying. The
// goods bring one expense and one is written, hence 2 and then 1; a claim made by hand falls to 0.
it.each([
  ['by hand', 'BXReimburseApplyCreate', [1, 1, 1], [0, 0, 0]],
  ['of goods that have come in', 'BXReimburseApplyCiteRKCreate', [1, 2, 1], [0, 1, 0]],
] as const)(
  'brings the lines of an unsaved claim back, each to its kind: made %s',
  async (_, page, counts, own) => {
    const goods = { MainTable: [{}], PurchaseTable: [{}], ExpenseTable: [{ ExpenseMoney: '30' }] }
    const tables = ['SubsidyTable', 'ExpenseTable', 'JourneyTable']
    const first = await open(page, goods)
    for (const table of tables) await first.write(table, { [table]: 1 })
    const written = tables.map(table => first.tableOf(table).rows())
    first.window.back()
    const { tableOf, empty } = await open(page, goods)
    const back = () => tables.map(table => tableOf(table).rows())
    const count = () => back().map(rows => rows.length)
    expect([back(), count()]).toEqual([written, counts])
    // Not awaited, because emptying waits for the dialog that the next line confirms.
    void empty()
    await answerDialog(1)
    expect(count(), 'what the goods bring stays').toEqual(own)
  },
)

/**
 * The keys stand in the order in which they are sent, since one test compares the JSON as text.
 * `UpdateTime` matches because the faked clock stands still, so call this inside a test.
 */
const photo = (id: string, FileName: string, FileWithExtension = '.jpg') => ({
  ...{ FileData: '', FullFileName: '', FileWithExtension, FileSize: '', FileTypeCode: '', FileLevelCode: '' },
  ...{ FileCaption: '', UpdateTime: new Date().toISOString(), AttachmentGuid: id, FileName },
})

it('sends an application whole, its lines numbered as they stand in the end', async () => {
  const { values, tableOf, write, enclose, type, save, sent } = await open('BXReimburseApplyCreate')
  Object.assign(values, { BusinessTypeID: '2' })
  const trip = (SubsidyMoney: string): Row => ({ ReimburseItemCode: '03', SubsidyMoney })
  for (const money of ['100', '50.5', '7']) await write('SubsidyTable', trip(money))
  await write('JourneyTable', { JourneyMoney: 20 })
  // `lines` is live, and an edited line moves to the end: 100, 50.5, 7 becomes 50.5, 7, 99 after
  // the edit. The second line is then 7, and deleting it leaves 50.5 and 99, numbered 1 and 2.
  const { edit, delect, lines } = tableOf('SubsidyTable')
  void edit(lines[0]!)
  await settle()
  await comeBack(trip('99'))
  void delect(lines[1]!)
  await settle()
  expect(await answerDialog(1)).toBe('是否要删除第2行信息？')
  await enclose('IMG_0001.JPG', '发票.png')
  type('Remark', ' 急 ')
  await save()

  // The digits after the count are the faked clock without padding, its month counted from zero:
  // 2024, 2, 5, 9, 7, 3.
  const id = (count: number) => `U01${count}20242597` + '3'
  const map = {
    ReimburseApplyMainID: '',
    BillDate: '2024-03-05 9:7',
    ReimburseDescribe: '',
    DeptCode: 'D01',
    PersonCode: 'P01',
    PayerCode: 'P01',
    ApplyStatusCode: '',
    BusinessTypeID: '2',
    CompanyID: '1',
    Remark: ' 急 ',
  }
  // The tables travel as one string inside the body, so the order of tables and keys counts here.
  // Numbering starts at 1 in each table, and the second photo is sent under its id and the time
  // instead of its own name.
  const datas = JSON.stringify({
    title: '',
    SubsidyTable: [
      { ...trip('50.5'), ReimburseApplySubID: 1 },
      { ...trip('99'), ReimburseApplySubID: 2 },
    ],
    ExpenseTable: [],
    JourneyTable: [{ JourneyMoney: 20, ReimburseApplySubID: 1 }],
    LoanTable: [],
    attachments: [],
    PurchaseTable: [],
    ImageDocumentTable: [
      photo(id(2), 'IMG_0001.JPG', '.JPG'),
      photo(id(3), `${id(3)}${Date.now()}.png`, '.png'),
    ],
  })
  const identity = [
    { dbName: 'db', userName: 'U01' },
    { uuid: 'D1', unitType: 'HX' },
  ]
  // Comparing text rather than objects also pins the order of keys, which `toEqual` would let
  // pass.
  expect(JSON.stringify(sent('Insert'))).toBe(
    JSON.stringify([{ ...identity[0], map, datas, ...identity[1] }]),
  )
})

// Padding in the status goes back as it came, while the id of a photo is trimmed. The loan line
// stored as number 9 is renumbered to 1, and the bill takes today's date.
it('corrects an application without losing what it does not change, nor a photo that did not come', async () => {
  const stored = {
    MainTable: [
      {
        ...{
          ReimburseApplyMainID: 7,
          ReimburseApplyCode: 'BX7',
          BillDate: '2024-01-01',
          ApplyStatusCode: '01  ',
        },
        ...{ DeptCode: 'D2', PersonCode: 'P2', PayerCode: 'P3', BusinessTypeID: 1, CompanyID: 1 },
        ReimburseDescribe: '赴沈阳',
      },
    ],
    SubsidyTable: [{ SubsidyMoney: '10.10', ControlModeCode: 'Norm' }],
    LoanTable: [{ LoanHandleCode: 'JK1', ReimburseApplySubID: 9 }],
    ...{ ExpenseTable: null, JourneyTable: [], PurchaseTable: null },
    ImageNoMarkingTable: [{ AttachmentGuid: 'A1  ' }, { AttachmentGuid: 'A2', FileName: '发票.png' }],
  }
  // The picture of A1 fails to load. It must still be listed in the update, or correcting the bill
  // would lose it, but only A2 is uploaded again.
  const Getphoto2 = ({ datas }: Row) =>
    String(datas).includes('A1')
      ? { code: 500 }
      : { code: 200, data: { AttachmentReturnTable: [{ FileData: 'two' }] } }
  const { save, sent } = await open('BXReimburseApplyUpdate', stored, { [ACTION + 'Getphoto2']: Getphoto2 })
  expect(await save()).toEqual(['修改完成!'])
  const [{ map, datas }] = sent('Update') as [Row]
  expect(JSON.stringify(map)).toBe(
    JSON.stringify({
      ...{ ReimburseApplyCode: 'BX7', ReimburseApplyMainID: '7', BillDate: '2024-03-05 9:7' },
      ...{ ReimburseDescribe: '赴沈阳', DeptCode: 'D2', PersonCode: 'P2', PayerCode: 'P3' },
      ...{ ApplyStatusCode: '01  ', BusinessTypeID: '1', CompanyID: '1', Remark: '' },
    }),
  )
  expect(JSON.parse(String(datas))).toMatchObject({
    SubsidyTable: [{ SubsidyMoney: '10.10', ControlModeCode: 'Norm', ReimburseApplySubID: 1 }],
    LoanTable: [{ LoanHandleCode: 'JK1', ReimburseApplySubID: 1 }],
    ImageDocumentTable: [photo('A1', 'A1jpg', 'jpg'), photo('A2', '发票.png', '.png')],
  })
  const uploads = sent('UpPhoto2').map(({ datas }) => JSON.parse(String(datas)) as Row)
  expect(uploads).toMatchObject([{ FileCode: 'A2', FileName: '发票.png' }])

  const { MainTable, SubsidyTable, ImageNoMarkingTable } = stored
  const allowances = await open('BXReimburseApplyUpdate', { MainTable, SubsidyTable, ImageNoMarkingTable })
  expect(await allowances.save(), 'tables without lines may be left out').toEqual(['修改完成!'])
  // A table that is absent counts as empty; the save is refused only when no table has a line.
  const none = await open('BXReimburseApplyUpdate', { MainTable, ImageNoMarkingTable })
  expect(await none.save(), 'but not all').toEqual(['报销费用明细不允许为空'])
})

it('makes an application of goods that have come in, which needs a line of its own besides', async () => {
  const data = {
    MainTable: [{ DeptCode: 'D2', PersonCode: 'P2', PayerCode: 'P2', BusinessTypeID: 1, CompanyID: '' }],
    PurchaseTable: [{ InOutCode: 'RK1' }],
    ExpenseTable: [{ ExpenseMoney: '30' }, { ExpenseMoney: 45 }],
    JourneyTable: [{ JourneyMoney: 9 }],
  }
  const { values, tableOf, totals, save, write, sent } = await open('BXReimburseApplyCiteRKCreate', data)
  // 30 as text and 45 as a number make 75.00; the journey's 9 is not in it.
  expect(totals.value.at(-1)).toEqual({ label: '报销金额', value: '75.00' })
  expect(await save()).toEqual(['请设置公司机构！'])
  values.CompanyID = '1'
  // With the expenses gone the goods line is still there, but it does not count as a line of the
  // claim. One allowance is enough to let the save through.
  tableOf('ExpenseTable').renew([])
  expect(await save()).toEqual(['报销费用明细不允许为空'])
  await write('SubsidyTable', { SubsidyMoney: 1 })
  await save()
  expect(JSON.parse(String(sent('Insert')[0]!.datas))).toMatchObject({
    SubsidyTable: [{ SubsidyMoney: 1 }],
    LoanTable: [],
    PurchaseTable: [{ InOutCode: 'RK1', ReimburseApplySubID: 1 }],
  })
  expect(windows).toHaveLength(1)
})

const STANDARD = ACTION + 'PriceOperation'
/** Whoever is at the head of a department gets more for a day. */
const standards = ({ PersonCode }: Row) =>
  PersonCode === 'P9'
    ? { code: 500, message: '申请人没有职级' }
    : { code: 200, data: [{ ControlModeCode: 'Norm  ', SubsidyPrice: PersonCode === 'P01' ? '180' : '120' }] }
const trip = { ReimburseItemCode: '03', CityCode: '01', DutyProjectCode: 'X1', SubsidyQuantity: '3' }
/**
 * Three days at 180 make 540.00. At the 120 that `standards` gives other colleagues they make
 * 360.00.
 */
const priced = { ...trip, ControlModeCode: 'Norm', SubsidyPrice: '180', SubsidyMoney: '540.00' }
const colleague = (code: string) => ({ code, name: '同事' + code })

it('pays a colleague for whom an application is written, at his own rates', async () => {
  const handlers = { [STANDARD]: standards }
  const first = await open('BXReimburseApplyCreate', {}, handlers)
  // `PricedFor` is person and company joined by a space, as `travellerOf` builds it. Choosing P5
  // turns it into `P5 1`, and the difference is what sets off a new pricing.
  await first.write('SubsidyTable', { ...priced, PricedFor: 'P01 1' })
  await first.choose('PersonCode', colleague('P5'))
  expect(first.values).toMatchObject({ PersonCode: 'P5', PayerCode: 'P5', PayerName: '同事P5' })
  expect(first.tableOf('SubsidyTable').rows()).toMatchObject([
    { SubsidyPrice: '120', SubsidyMoney: '360.00' },
  ])
  first.window.back()

  const { choose, tableOf, values, save, sent, server } = await open('BXReimburseApplyCreate', {}, handlers)
  const money = () => tableOf('SubsidyTable').rows()[0]!.SubsidyMoney
  expect(money(), 'the lines are back, and the writer is the applicant again').toBe('540.00')
  Object.assign(values, { BusinessTypeID: '2' })
  // The refusal clears the fixed price and leaves the line priced for nobody, so the save must
  // tell the reason and send nothing.
  await choose('PersonCode', colleague('P9'))
  expect(await save(), 'nobody knows what he gets').toContain('申请人没有职级')
  expect(sent('Insert')).toEqual([])
  // Holds the answer back so that the save starts while the price is still being asked. That save
  // has to wait for it and then stop, because the writer has not seen the new amount; the next one
  // goes through.
  const answer = later()
  server.handlers[STANDARD] = () => answer.promise
  await choose('PersonCode', colleague('P6'))
  const saving = save()
  answer.answer(standards({ PersonCode: 'P6' }))
  expect(await saving).toContain('请核对报销补助，再保存')
  await save()
  // The default keeps the destructuring from throwing when nothing was sent, and `more` proves
  // that the stopped save did not insert as well.
  const [{ map, datas } = {}, ...more] = sent('Insert')
  expect(more).toEqual([])
  expect(map).toMatchObject({ PersonCode: 'P6', PayerCode: 'P6' })
  const [line] = (JSON.parse(String(datas)) as { SubsidyTable: Row[] }).SubsidyTable
  expect(line).toMatchObject({ SubsidyPrice: '120', SubsidyMoney: '360.00' })
  // `PricedFor` serves only the form's own bookkeeping and must not reach the server.
  expect(line).not.toHaveProperty('PricedFor')
})

it('asks what a day costs a colleague whose rate is not fixed, and leaves what never had a standard', async () => {
  const handlers = {
    [STANDARD]: ({ CityCode }: Row) => ({
      code: 200,
      data: CityCode === '01' ? [{ ControlModeCode: 'Limit', LimitSubsidyPrice: 100 }] : [],
    }),
  }
  const { values, write, choose, tableOf, save, sent } = await open('BXReimburseApplyCreate', {}, handlers)
  Object.assign(values, { BusinessTypeID: '2' })
  const free = { ...trip, CityCode: '02', SubsidyPrice: '70', SubsidyMoney: '210.00' }
  for (const line of [priced, free]) await write('SubsidyTable', { ...line, PricedFor: 'P01 1' })
  // City 01 answers with a limit, so the fixed 180 is cleared and has to be said anew. City 02
  // answers with no row: that line never had a fixed price, and its 70 stays.
  await choose('PersonCode', colleague('P5'))
  expect(tableOf('SubsidyTable').rows()).toMatchObject([
    { SubsidyPrice: '', SubsidyMoney: '', LimitSubsidyPrice: 100 },
    { SubsidyPrice: '70', SubsidyMoney: '210.00' },
  ])
  expect(await save()).toContain('第1条报销补助的补助标准未填写')
  expect(sent('Insert')).toEqual([])
  // The price for P01 was remembered when P5 was chosen, so 180 and 540.00 return.
  await choose('PersonCode', colleague('P01'))
  await save()
  expect(JSON.parse(String(sent('Insert')[0]?.datas))).toMatchObject({
    SubsidyTable: [{ SubsidyPrice: '180', SubsidyMoney: '540.00' }, { SubsidyPrice: '70' }],
  })
})

it('lets the writer say what a colleague gets where nobody answers, and the server judge it', async () => {
  const server = { [STANDARD]: () => Promise.reject(new Error('cut')) }
  const { values, write, choose, tableOf, save, sent } = await open('BXReimburseApplyCreate', {}, server)
  Object.assign(values, { BusinessTypeID: '2' })
  const said = { ...priced, ControlModeCode: 'Limit', SubsidyPrice: '90', SubsidyMoney: '270.00' }
  for (const line of [said, priced]) await write('SubsidyTable', { ...line, PricedFor: 'P01 1' })
  await choose('PersonCode', colleague('P5'))
  expect((await save()).at(-1)).toBe('没有查到补助标准，请核对后再保存')
  expect(await save()).toEqual(['第2条报销补助的补助标准未填写'])
  await choose('PersonCode', colleague('P01'))
  expect(tableOf('SubsidyTable').rows(), 'he has his own again').toMatchObject([said, priced])
  await save()
  expect(sent('Insert')).toHaveLength(1)
})

it('has a line that was still being priced when it was left, at the rates of whoever applies by then', async () => {
  const handlers = { [STANDARD]: standards }
  const { add, window, choose, tableOf } = await open('BXReimburseApplyCreate', {}, handlers)
  const table = tableOf('SubsidyTable')
  const ofColleague = { ...priced, SubsidyPrice: '120', SubsidyMoney: '360.00', PricedFor: 'P5 1' }
  // Each case gives the way of writing, the line that arrives late, the applicant chosen meanwhile
  // and the money expected. The ways are functions because the second edits a line that exists
  // only after the first has run.
  for (const [write, line, applicant, money] of [
    [() => add(table), { ...priced, PricedFor: 'P01 1' }, 'P5', '360.00'],
    [() => table.edit(table.lines[0]!), ofColleague, 'P01', '540.00'],
  ] as const) {
    const slow = later()
    const writing = write()
    await settle()
    await comeBack(slow.promise)
    window.backKey()
    // Opening the same path again must give back the same window, as the line still under way
    // belongs to its table.
    expect(windows.at(-1)!.openNew('/' + window.path, window.info)).toBe(window)
    await choose('PersonCode', colleague(applicant))
    // The line arrives priced for the former applicant, and the table has to price it again for
    // the present one.
    slow.answer(line)
    await writing
    await settle()
    expect(table.rows().map(({ SubsidyMoney }) => SubsidyMoney)).toEqual([money])
  }
})

it('prices a stored application anew for another company, and keeps a payee of its own', async () => {
  const MainTable = [{ PersonCode: 'P1 ', PayerCode: 'P3', BusinessTypeID: 1, CompanyID: 1 }]
  // These lines carry no `PricedFor`, so the stored header tells for whom they were priced. The
  // third line names no trip and is passed over throughout.
  const own = { ...trip, ControlModeCode: 'Limit', SubsidyPrice: '90', SubsidyMoney: '270' }
  const { choose, values, tableOf, server } = await open(
    'BXReimburseApplyUpdate',
    { MainTable, SubsidyTable: [priced, own, { SubsidyMoney: '10' }], ImageNoMarkingTable: [] },
    {
      [STANDARD]: ({ ReimburseItemCode, CompanyID }: Row) => ({
        code: 200,
        data: [{ ControlModeCode: 'Norm', SubsidyPrice: '100', ReimburseItemCode, CompanyID }],
      }),
      '/admin/getBusinessTypeHelp': {
        total: 2,
        rows: [
          { BusinessTypeID: 1, BusinessTypeName: '一部', CompanyID: 1, CompanyName: '总厂' },
          { BusinessTypeID: 2, BusinessTypeName: '二部', CompanyID: 5, CompanyName: '分厂' },
        ],
      },
    },
  )
  const moneys = () =>
    tableOf('SubsidyTable')
      .rows()
      .map(({ SubsidyMoney }) => SubsidyMoney)
  expect([moneys(), server.bodies(STANDARD)]).toEqual([['540.00', '270', '10'], []])
  // The unit brings company 5 along. Two lines are asked about, and a fixed 100 for three days
  // makes 300.00 of both, even where the writer had said 90.
  await choose('BusinessTypeID', '二部')
  expect(server.bodies(STANDARD)).toMatchObject([{ PersonCode: 'P1 ', CompanyID: 5 }, {}])
  expect(moneys()).toEqual(['300.00', '300.00', '10'])
  // Going back asks nothing more: the amounts are those remembered per line, down to 270 without
  // decimals.
  await choose('BusinessTypeID', '一部')
  expect(moneys(), 'as it was stored').toEqual(['540.00', '270', '10'])
  expect(server.bodies(STANDARD)).toHaveLength(2)
  // The payee differed from the applicant when stored, so he stays; in the earlier test, where
  // both were the same person, he changed along.
  await choose('PersonCode', colleague('P2'))
  expect(values.PayerCode).toBe('P3')
})
