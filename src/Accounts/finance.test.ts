/*
 * Opens the forms for received money, payments and payment applications against a pretend server,
 * saves them and compares what was sent. `open` answers the loading paths with one and the same
 * stored bill, so a test chooses just the page, its extras and its tables of lines. After
 * `insert`, the request body shows which values came from the stored bill, the user, today's date
 * or the lines. SubTable travels as a JSON string and is therefore parsed or compared as text.
 */
import { beforeEach, expect, it } from 'vitest'
import { definitionOf, openForm } from '../kit/testing'
import { today } from '../lib/dates'
import { NONE } from '../lib/choose'
import type { Row } from '../lib/server'
import type { Extras } from '../lib/windows'
import { loggedInPhone, serve, toasts } from '../testing'
import * as pages from '.'
import type { FormDefinition } from '../kit'

beforeEach(() => void loggedInPhone())

/**
 * The user who is logged in belongs to D01, so a D9 in a sent bill tells that the stored
 * department was kept.
 */
const header = {
  GenerationTypeNumber: 'ReferCreate',
  BillDate: '2020-01-01',
  DeptCode: 'D9',
  PersonCode: 'P9',
  BusinessTypeID: 3,
  InceptTypeCode: '01',
  PaymentTypeCode: '01',
  ExpenseSortCode: '02',
  BaccCode: 'K1',
  BusBaccCode: 'K1',
  TaxBaccCode: 'K2',
  BankCode: '02',
  TradingAccountCode: '3',
  InceptMoney: '1,200.5',
  ApplyMoney: 900,
  PaymentMoney: 900,
  IsSettleReconcilia: true,
}

/** A form whose document comes with these tables. */
async function open(page: keyof typeof pages, extras: Extras, tables: Record<string, unknown> = {}) {
  // `lines` may be missing, one definition or a list, which `flat` evens out; a definition without
  // a table counts as SubTable.
  const { lines } = definitionOf<FormDefinition>(pages[page], extras)
  // A stored bill names each kind of its lines, also those that it has not.
  const none = [lines ?? []].flat().map(({ table = 'SubTable' }) => [table, []])
  const answer = { code: 200, data: { MainTable: [header], ...Object.fromEntries(none), ...tables } }
  const loads = ['Incept/ReceivableCreate', 'Incept/DebtorsCreate', 'PayingApply/PayablesCreate']
  const stored = ['Incept/getOne', 'PayingApply/getOne', 'Payment/getOne']
  const server = serve(Object.fromEntries([...loads, ...stored].map(path => ['/HP' + path, answer])))
  return { server, ...(await openForm(pages[page], extras)) }
}

it.each([
  [1, '/HPIncept/ReceivableCreate', 'InceptReceivableTable', 'ReceivableID'],
  [2, '/HPIncept/DebtorsCreate', 'InceptDebtorsTable', 'DebtorsID'],
])(
  'takes over documents of the kind %i and saves them under their own name',
  async (code, path, table, id) => {
    // This is what `refer` hands over where it gives the money, too: id and amount joined by a
    // comma. Both halves go to the server unsplit.
    const ticked = { id: ['5,10', '6,20'], code }
    const SubTable = [{ InceptID: 9, [id]: 5, InceptMoney: 700 }, { [id]: 6 }]
    const { server, form, line } = await open('HPInceptCiteCreate', ticked, { SubTable })
    expect(server.bodies(path)).toMatchObject([{ id: ['5,10', '6,20'] }])
    // The Chinese full stop counts as a decimal point: 500。5 becomes 500.5, and with the 700 of
    // the first line the bill comes to 1200.5.
    line(1).type('InceptMoney', '500。5')
    await form.insert()
    const { map, SubTable: sent } = server.bodies('/HPIncept/Insert')[0]!
    // Date and department are not the stored 2020-01-01 and D9, since `cite` draws on both
    // `byToday` and `byUser`.
    expect(map).toMatchObject({
      BillDate: today(),
      GenerationTypeNumber: 'ReferCreate',
      DeptCode: 'D01',
      BusinessTypeID: '3',
      InceptMoney: '1200.5',
      IsSettleReconcilia: 1,
    })
    expect(sent).toBe(
      JSON.stringify({
        title: '',
        [table]: [
          { InceptID: '9', [id]: '5', InceptMoney: '700.00' },
          { InceptID: '', [id]: '6', InceptMoney: '500.50' },
        ],
      }),
    )
  },
)

it('can be saved without lines, but not without a kind of documents', async () => {
  const { server, form } = await open('HPInceptCiteCreate', { id: ['5,10'], code: 1 }, { SubTable: null })
  await form.insert()
  expect(server.bodies('/HPIncept/Insert')).toMatchObject([
    { SubTable: '{"title":"","InceptReceivableTable":[]}' },
  ])
  // No kind of documents has the code 7, so `cite` finds no path to load from and the form shows a
  // message instead.
  const lost = await open('HPInceptCiteCreate', { id: ['5,10'], code: 7 }, { SubTable: [] })
  expect([lost.form.state.message, lost.server.bodies('/HPIncept')]).toEqual(['没有可打开的单据', []])
})

it.each(['HPIncept', 'HPPayingApply', 'HPPayment'] as const)(
  'makes %s by hand with one empty line, and names no bank',
  async bill => {
    const { server, form } = await open(`${bill}Create`, {})
    // Whoever chooses an account is shown its bank.
    Object.assign(form.values, header)
    // The 02 just put into BankCode must not be sent: `byHandOnly` has replaced that field by a
    // constant empty one.
    await form.insert()
    expect(server.bodies(`/${bill}/Insert`)).toMatchObject([
      { SubTable: '{"title":"","data":[{}]}', map: { BankCode: '' } },
    ])
  },
)

const some: Row[] = [{ ApplySubID: 7, PayablesID: 4, PendingFundMainID: 5, RemarkSub: ' 先付一半' }]

// Where two tables have lines, the kind that `update` asks for first wins and the other is not
// sent. Where no table of a known kind has lines, the name given as `emptyAs` goes out with an
// empty list.
it.each<[bill: 'HPIncept' | 'HPPayingApply' | 'HPPayment', stored: string, sent: string]>([
  ['HPIncept', 'InceptDebtorsTable InceptReceivableTable', 'InceptReceivableTable'],
  ['HPIncept', '', 'data'],
  ['HPPayingApply', 'PayingApplyPayablesTable PayingApplyPendingFundTable', 'PayingApplyPendingFundTable'],
  ['HPPayingApply', 'PayingApplyPayablesTable', 'PayingApplyPayablesTable'],
  ['HPPayingApply', 'PayingApplyContractTable', 'PayingApplyPendingFundTable'],
  ['HPPayment', 'PaymentApplyTable PaymentCreditorsTable', 'PaymentCreditorsTable'],
  ['HPPayment', '', 'data'],
])('corrects %s with lines of one kind: of “%s” it sends %s', async (bill, stored, table) => {
  const tables = Object.fromEntries(stored.split(' ').map(name => [name, some]))
  const { server, form } = await open(`${bill}Update`, { id: '8' }, tables)
  await form.insert()
  const { map, SubTable } = server.bodies(`/${bill}/Update`)[0]!
  // A corrected bill keeps its department, unlike one made from documents, because `update` draws
  // on `byToday` but not on `byUser`.
  expect(map).toMatchObject({ DeptCode: 'D9', BankCode: '02' })
  const { title, ...sent } = JSON.parse(String(SubTable)) as Record<string, Row[]>
  expect(form.totals.value).toHaveLength(sent[table]!.length)
  expect([title, Object.keys(sent), sent[table]!.length]).toEqual([
    '',
    [table],
    stored.includes(table) ? 1 : 0,
  ])
})

it('takes the bank along with the account, also where that has none', async () => {
  const MainTable = [{ ...header, BankCode: '02', BankName: '建设银行' }]
  const { server, form, choose } = await open('HPPaymentUpdate', { id: '8' }, { MainTable })
  const rows = [
    { TradingAccountCode: '4', TradingAccountName: '专户' },
    { TradingAccountCode: '5', TradingAccountName: '基本户', BankCode: '05', BankName: '工商银行' },
    { TradingAccountCode: '6', TradingAccountName: '备用金', BankCode: ' ', BankName: null },
  ]
  server.handlers['/admin/getTradingAccountHelp'] = { code: 200, total: 3, rows }
  const banks = []
  // The first account lacks both bank keys, which leaves the bank as it was; the third has a blank
  // code and a null name, which empties it. Choosing the second once more shows that an emptied
  // bank is filled again.
  for (const account of ['专户', '基本户', '备用金', '基本户']) {
    await choose('TradingAccountCode', account)
    banks.push(form.values.BankName)
  }
  expect(banks, 'where nothing is told of a bank, the stored one stays').toEqual([
    '建设银行',
    '工商银行',
    '',
    '工商银行',
  ])
  await choose('TradingAccountCode', NONE)
  expect(form.values.BankName, 'of no account').toBe('')
  expect(toasts(), 'nobody could fill it in').toEqual([])
})

it('numbers the lines of an application once, and sends what is said of them', async () => {
  const made = await open('HPPayingApplyCiteCreate', { id: ['4', '5'], code: 1 }, { SubTable: [...some, {}] })
  made.line(1).type('RemarkSub', '月底前付')
  await made.form.insert()
  const corrected = await open('HPPayingApplyUpdate', { id: '8' }, { PayingApplyPayablesTable: some })
  await corrected.form.insert()

  // PendingFundMainID is missing because just the keys of the payables are sent. Money that was
  // not given becomes 0.00, and the blank before the remark stays.
  const line = {
    ApplyMainID: '',
    PayablesID: '4',
    PayablesCode: '',
    ApplyMoney: '0.00',
    RemarkSub: ' 先付一半',
  }
  const linesIn = ([body]: Row[]) =>
    (JSON.parse(String(body!.SubTable)) as Record<string, Row[]>).PayingApplyPayablesTable
  expect(linesIn(made.server.bodies('/HPPayingApply/Insert'))).toEqual([
    { ...line, ApplySubID: '1' },
    { ...line, ApplySubID: '2', PayablesID: '', RemarkSub: '月底前付' },
  ])
  expect(linesIn(corrected.server.bodies('/HPPayingApply/Update'))).toEqual([{ ...line, ApplySubID: '7' }])
})
