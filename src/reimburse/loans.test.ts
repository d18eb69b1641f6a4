/*
 * Runs the loan, repayment, reimbursement and payment pages against served documents and checks
 * what they ask, show and send. The shared open learns from a page's definition where its document
 * comes from, serves one there and then opens the form, so a test starts from a filled page. Tests
 * then change values, save with insert and read the request back through saves, often down to the
 * order of its keys. The lists of payments go through openList instead, where the request on
 * opening is held against the one after filters are applied.
 */
import { beforeEach, expect, it } from 'vitest'
import { definitionOf, openDetails, openForm, openList } from '../kit/testing'
import { today } from '../lib/dates'
import type { Row, Tables } from '../lib/server'
import type { Extras } from '../lib/windows'
import { answerDialog, loggedInPhone, serve, settle } from '../testing'
import * as pages from '.'
import type { FormDefinition } from '../kit'

beforeEach(() => void loggedInPhone())

const controller = '/admin/BX_'
type PageName = keyof typeof pages

/** A form that has been opened, with the document from which it is filled. */
async function open(page: PageName, document: Tables = {}, extras: Extras = { id: '8' }) {
  // The page itself names its source, and the answer has to be in place before openForm, which
  // asks for the document while it opens.
  const { corrects, cites } = definitionOf<FormDefinition>(pages[page], extras)
  const source = String(corrects ?? cites)
  const server = serve({ [source]: { code: 200, data: document } })
  const opened = await openForm(pages[page], extras)
  return { server, ...opened, asked: server.bodies(source) }
}

const words = (text: string) => text.split(/\s+/)
const saves = (server: ReturnType<typeof serve>) =>
  server.calls.filter(({ path }) => /_(Insert|InsertSubmit|Update)$/.test(path))

/** A document that knows something for every field. */
const told = (keys: string[]) =>
  Object.fromEntries(keys.map(key => [key, key.endsWith('Money') ? '1200.5' : `${key} of the document`]))

/**
 * Keys in the order in which they go out. Pages join the groups differently: a new loan payment
 * sends unit before loan, its update the other way round.
 */
const loanToday = 'BillDate DeptCode PersonCode ProjectCode ExpenseSortCode'
const payment = `SettleCode BankCode TradingAccountCode PayDraftNumber HandleMoney DutyDeptCode DutyPersonCode
  BranchBankName BankAccountNumber`
const unit = 'BusinessTypeID CompanyID'
const loan = 'LoanApplyMainID LoanApplyCode LoanDescribe RepayDate Remark'
const repayment = 'RepayApplyMainID RepayApplyCode BillDate DeptCode PersonCode RepayDescribe RepayMoney'
const receipt = `RepayHandleMainID RepayHandleCode BillDate DeptCode PersonCode SettleCode BankCode TradingAccountCode
  ExpenseSortCode PayDraftNumber HandleMoney DutyDeptCode DutyPersonCode RepayDescribe ${unit} RepayApplyMainID
  RepayApplyCode Remark`

// Each row gives the key that carries the id, the action, the keys of the header in order, and the
// values that differ from the document. A new payment or receipt, for one, puts D01 and P01 in
// place of the document's department and person.
it.each<[page: PageName, asks: string, action: string, keys: string, own: Row]>([
  [
    'BXLoanApplyUpdate',
    'LoanApplyMainID',
    'LoanApply_Update',
    `LoanApplyMainID LoanApplyCode BillDate DeptCode PersonCode ProjectCode ${unit} ExpenseSortCode LoanMoney LoanDate
      LoanDescribe RepayDate Remark`,
    {},
  ],
  [
    'BXLoanHandleCreate',
    'id',
    'LoanHandle_Insert',
    `${loanToday} ${payment} ${unit} ${loan}`,
    { DeptCode: 'D01', PersonCode: 'P01' },
  ],
  [
    'BXLoanHandleUpdate',
    'id',
    'LoanHandle_Update',
    `LoanHandleMainID ${loanToday} ${payment} ${loan} ${unit}`,
    {},
  ],
  ['BXRepayApplyUpdate', 'id', 'RepayApply_Update', `${repayment} ${unit} Remark`, { RepayMoney: '1200.50' }],
  [
    'BXRepayHandleCreate',
    'id',
    'RepayHandle_Insert',
    receipt,
    { DeptCode: 'D01', PersonCode: 'P01', RepayDescribe: '' },
  ],
  ['BXRepayHandleUpdate', 'id', 'RepayHandle_Update', receipt, {}],
])('%s asks by %s and sends its header to %s', async (page, by, action, text, own) => {
  // Apart from the sums, each key gets a value made from its own name, so a field filled from the
  // wrong key would show.
  const keys = words(text)
  const { server, form, asked } = await open(page, { MainTable: [told(keys)], SubTable: [] })
  expect(asked).toMatchObject([{ [by]: '8' }])
  await form.insert()
  const [{ path, body }] = saves(server) as [{ path: string; body: Row }]
  expect(path).toBe(controller + action)
  // Compared as a list of entries, so order counts too. Spreading the date and own over told
  // replaces values but leaves each key in its place. Updates send today's date as well, not that
  // of the document.
  expect(Object.entries(body.map as Row)).toEqual(
    Object.entries({ ...told(keys), BillDate: today(), ...own } as Row),
  )
  // Only an application to pay back tells the server of its lines.
  expect('SubTable' in body).toBe(action.startsWith('RepayApply'))
})

it('sends a new loan as it was typed', async () => {
  const { server, form } = await open('BXLoanApplyCreate', {}, {})
  const keys = words(`${loanToday} ${unit} LoanMoney LoanDate LoanDescribe RepayDate Remark`)
  const typed = {
    ...told(keys),
    BillDate: today(),
    DeptCode: 'D01',
    PersonCode: 'P01',
    LoanMoney: '3000.456',
  }
  // Written straight into the values instead of being typed; the third decimal of the sum goes out
  // as it stands.
  Object.assign(form.values, typed)
  await form.insert()
  const [{ path, body }] = saves(server) as [{ path: string; body: Row }]
  expect(path).toBe(controller + 'LoanApply_Insert')
  expect(Object.entries(body.map as Row)).toEqual(Object.entries(typed))
  expect(Object.keys(body)).toEqual(['dbName', 'userName', 'map', 'uuid', 'unitType'])
})

// --- what is paid back -------------------------------------------------------------------------------

const balances = {
  SubTable: [
    { LoanHandleMainID: 5, ERemainderMoney: '250.5' },
    { LoanHandleMainID: 6, ERemainderMoney: 100 },
  ],
}
/**
 * The two loans of balances as lines of a repayment, 250.5 as text and 100 as a number, together
 * 350.5.
 */
const repaid = [
  { RepayApplySubID: 3, LoanHandleMainID: 5, RepayMoney: '250.5' },
  { RepayApplySubID: 4, LoanHandleMainID: 6, RepayMoney: 100 },
]

// The header says 900 while the lines add up to 350.5. A new repayment starts from its lines, a
// stored one keeps the 900 until a line changes.
it.each<[page: PageName, figure: string, first: string, document: Tables]>([
  ['BXRepayApplyCreate', 'RepayMoney', '350.5', balances],
  ['BXRepayApplyUpdate', 'RepayMoney', '900', { SubTable: repaid }],
  ['AddRepayApply', 'RepayMoney', '350.5', { LoanTable: repaid }],
])('%s lets its %s follow the lines once one changes', async (page, figure, first, tables) => {
  const { form, line } = await open(page, { MainTable: [{ [figure]: 900 }], ...tables })
  expect(form.values[figure]).toBe(first)
  line(0).type('RepayMoney', '0.1')
  line(1).type('RepayMoney', '0.2')
  // Plain floating-point addition would give 0.30000000000000004. The line emptied next counts for
  // nothing.
  expect(form.values[figure]).toBe('0.3')
  line(1).type('RepayMoney', '')
  expect(form.values[figure]).toBe('0.1')
})

it('pays back all that is owed unless told otherwise, each loan by its place', async () => {
  const { server, form, line: loan } = await open('BXRepayApplyCreate', { MainTable: [{}], ...balances })
  Object.assign(form.values, { BusinessTypeID: '3', CompanyID: '1' })
  await form.insert()
  // The second save differs by this one sum: 99.995 goes out as 100.00, which makes 200.00 in all.
  loan(0).type('RepayMoney', '99.995')
  await form.insert()
  // The place counts from 1 and serves as the id of the line; both ids go out as text.
  const line = (place: number, loan: number, RepayMoney: string) => ({
    ...{ RepayApplyMainID: '', RepayApplySubID: String(place), LoanHandleMainID: String(loan), RepayMoney },
  })
  expect(saves(server).map(({ body }) => [(body.map as Row).RepayMoney, body.SubTable])).toEqual([
    ['350.50', JSON.stringify({ title: '', data: [line(1, 5, '250.50'), line(2, 6, '100.00')] })],
    ['200.00', JSON.stringify({ title: '', data: [line(1, 5, '100.00'), line(2, 6, '100.00')] })],
  ])
})

// Both ways pass through the same insert and send the same data; they differ in the action.
it.each([
  ['saves', 'Insert'],
  ['alsoSaves', 'InsertSubmit'],
] as const)('makes a repayment in one step: %s sends all of it to %s', async (way, action) => {
  const who = { DeptCode: 'D7', PersonCode: 'P7' }
  const { server, form, definition } = await open(
    'AddRepayApply',
    { MainTable: [who], LoanTable: repaid },
    {},
  )
  await form.insert(definition[way])
  const [{ path, body }] = saves(server) as [{ path: string; body: Row }]
  expect(path).toBe(`${controller}RepayApply_${action}`)
  expect(Object.keys(body)).toEqual(['dbName', 'userName', 'data', 'uuid', 'unitType'])
  // Taken from the form because it holds the time of day, which cannot be written down beforehand.
  // Hours and minutes may have one digit.
  const { BillDate } = form.values
  expect(BillDate).toMatch(/^\d{4}-\d\d-\d\d \d\d?:\d\d?$/)
  const none = { RepayApplyMainID: '', RepayApplyCode: '' }
  const rest = { PersonCode: 'P7', RepayMoney: '350.5', RepayDescribe: '', Remark: '', DeptCode: 'D7' }
  // These lines keep the ids they have in the document, 3 and 4, where BXRepayApplyCreate numbers
  // them by place.
  const LoanTable = repaid.map(({ RepayApplySubID, LoanHandleMainID, RepayMoney }) => ({
    ...{ RepayApplySubID: String(RepayApplySubID), RepayApplyMainID: '' },
    ...{ LoanHandleMainID: String(LoanHandleMainID), RepayMoney: String(RepayMoney) },
  }))
  expect(body.data).toBe(
    JSON.stringify({ title: '', LoanTable, MainTable: [{ BillDate, ...none, ...rest }] }),
  )
})

// --- what is asked before a save ---------------------------------------------------------------------

const inWhichUnit = '业务单元 公司机构'
/**
 * Each word is one prompt, in the order of asking. A leading < marks the second refusal of the
 * same sum, when it is filled in but below 0.
 */
const ofLoan = `申请部门 申请人 借款金额！ <借款金额！ 费用类别 ${inWhichUnit} 借款日期 还款日期`
const ofPayment = `部门 经办人 ${inWhichUnit} 借款部门 借款人 支付金额！ <支付金额！ 费用类别 还款日期 付款账户`
const ofReceipt = `部门 经办人 费用类别 收款账号 ${inWhichUnit}`

it.each<[page: PageName, order: string]>([
  ['BXLoanApplyCreate', ofLoan],
  ['BXLoanApplyUpdate', ofLoan],
  ['BXLoanHandleCreate', ofPayment],
  ['BXLoanHandleUpdate', ofPayment],
  ['BXRepayApplyCreate', `部门 经办人 ${inWhichUnit}`],
  ['BXRepayApplyUpdate', `部门 经办人 ${inWhichUnit}`],
  ['BXRepayHandleCreate', ofReceipt],
  ['BXRepayHandleUpdate', ofReceipt],
])('%s asks for what it lacks, one after the other', async (page, order) => {
  const { server, form } = await open(page, { MainTable: [{}], SubTable: [] })
  // Clears what the page has filled in by itself too, so that it has to ask for it.
  for (const key in form.values) form.values[key] = ''
  const asked: string[] = []
  // Saves, fills in the field complained of and saves again until no fault is left. A sum goes
  // from '' to '-1' to '0', so it is refused twice and 0 is accepted. A fault that filling in does
  // not mend would keep the loop running.
  for (await form.insert(); form.state.fault; await form.insert()) {
    const { message, field = '' } = form.state.fault
    asked.push(message)
    // The first figure is below 0, and refused once more.
    form.values[field] = !field.endsWith('Money') ? 'X' : form.values[field] ? '0' : '-1'
  }
  expect(asked).toEqual(
    words(order).map(what => (what.startsWith('<') ? '请正确填写' : '请填写') + what.replace('<', '')),
  )
  expect(saves(server)).toHaveLength(1)
})

// --- what has been paid ------------------------------------------------------------------------------

const spender = 'DutyDeptCode DutyPersonCode BusinessTypeID CompanyID'

// The company column is CompanyID as sent on opening; unset is what stands for the first and last
// day once the filters are applied without them.
it.each<[page: PageName, keys: string, company: string, unset: [first: string | null, last: string]]>([
  [
    'BXReimbursePayment',
    `ReimburseApplyCode ReimburseHandleCode ${spender} uuid unitType`,
    '',
    ['null', 'null'],
  ],
  ['BXRepayPayment', `RepayApplyCode RepayHandleCode ${spender} uuid unitType`, '', ['', '']],
  [
    'BXLoanPayment',
    `LoanHandleCode LoanApplyCode DutyDeptCode ProjectCode ExpenseSortCode DutyPersonCode uuid unitType ${unit}`,
    ' ',
    [null, ''],
  ],
])('%s says in its own words that no day has been chosen', async (page, keys, company, unset) => {
  const server = serve()
  const { list, definition } = await openList(pages[page])
  list.filters.apply()
  await settle()
  const [first, applied] = server.bodies(definition.path) as [Row, Row]
  expect(Object.keys(first)).toEqual(
    words(`userName ApplyStatusCode dbName page BillDateEnd BillDateStart ${keys}`),
  )
  expect(first).toMatchObject({
    BillDateStart: null,
    BillDateEnd: ' ',
    CompanyID: company,
    ApplyStatusCode: '',
  })
  const [BillDateStart, BillDateEnd] = unset
  expect(applied).toMatchObject({ BillDateStart, BillDateEnd, CompanyID: '' })
})

it.each([
  ['BXClaimingExpenseUpdate', 'getTradingAccount_Help'],
  ['BXLoanHandleUpdate', 'getTradingAccount_Help'],
  ['BXReimburseHandleUpdate', 'getTradingAccountHelp'],
  ['BXRepayHandleUpdate', 'getTradingAccountHelp'],
] as const)('%s names no bank once petty cash is chosen, which has none', async (page, lookup) => {
  const MainTable = [{ TradingAccountCode: '1', BankCode: '02', BankName: '农业银行' }]
  const { server, form, choose } = await open(page, { MainTable, SubTable: [] })
  const rows = [{ TradingAccountCode: '2', TradingAccountName: '备用金', BankCode: '', BankName: '' }]
  server.handlers['/admin/' + lookup] = { code: 200, total: 1, rows }
  await choose('TradingAccountCode', '备用金')
  // The empty values of the chosen row have to replace the old ones, or the payment would still
  // name the bank of the former account.
  expect(form.values).toMatchObject({ TradingAccountCode: '2', BankCode: '', BankName: '' })
})

it('takes a repayment whose loans the server does not list', async () => {
  // SubTable is absent here, not just empty, and both the details and the form have to open
  // without it.
  const document = { MainTable: [{ HandleMoney: 900 }] }
  serve({ '/admin/BX_RepayHandle_QueryOne': { code: 200, data: document } })
  const { details } = await openDetails(pages.BXRepayHandleDetails, { id: '8' })
  expect(details.actions.value.map(({ label }) => label)).toContain('审核')
  const { form } = await open('BXRepayHandleUpdate', document)
  expect([form.state.stage, form.values.HandleMoney]).toEqual(['ready', '900'])
})

it.each([
  'BXClaimingExpenseCreate',
  'BXClaimingExpenseUpdate',
  'BXReimburseHandleCreate',
  'BXReimburseHandleUpdate',
] as const)(
  '%s pays the same person into the same account when it is charged to somebody else',
  async page => {
    const account = { BranchBankName: '昆山支行', BankAccountNumber: '6222' }
    // The person charged and the payee start out as the same P1. Just the first is changed, and
    // the account must stay with the payee.
    const payee = { DutyPersonCode: 'P1', DutyPayerCode: 'P1', DutyPayerName: '王芳' }
    const { form, choose, field } = await open(page, { MainTable: [{ ...payee, ...account }], SubTable: [] })
    await choose('DutyPersonCode', { code: 'P2', name: '高翔' })
    expect(form.values).toMatchObject({ ...payee, DutyPersonCode: 'P2', ...account })
    expect(!!field('DutyPayerCode').unsent).toBe(page.endsWith('Update'))
  },
)

it.each(['AddRepayApply', 'BXReimburseApplyCiteJKCreate'] as const)(
  '%s asks before somebody settles the loans of another',
  async page => {
    const who = { DeptCode: 'D1', PersonCode: 'P7', PersonName: '王芳', PayerCode: 'P7' }
    const document = {
      MainTable: [{ ...who, BusinessTypeID: 1, CompanyID: 1 }],
      LoanTable: [{ DutyPersonName: '王芳' }],
    }
    const { form, choose } = await open(page, document)
    // It needs something that has been spent.
    form.tables[0]!.put([{}])
    await choose('PersonCode', { code: 'P8', name: '高翔' })
    // Not awaited, since the save stands still until the dialog is answered. The question sets the
    // newly chosen name against the one in the loan lines.
    void form.insert()
    await settle()
    expect(await answerDialog(1)).toBe('申请人 高翔 与明细中的 王芳 不一致，是否仍要保存？')
  },
)
