/*
 * Follows a receipt made from chosen documents, from opening the page to the request that saves
 * it, with served answers in place of a real server. The helper start opens the page and waits for
 * the proposal to arrive; the tests then type, save and compare the recorded request bodies. Login
 * is set up anew before each test.
 */
import { beforeEach, expect, it } from 'vitest'
import { billForm, type FormDefinition } from '../kit/form/form'
import { today } from '../lib/dates'
import type { Extras } from '../lib/windows'
import { loggedInPhone, openPage, serve, settle } from '../testing'
import { HPInceptCiteCreate } from './HPIncept'

// The void drops the result, because Vitest would take a function returned from here for a cleanup
// step.
beforeEach(() => void loggedInPhone())

/**
 * What the server proposes is deliberately not what is saved: the old date gives way to today, D9
 * to D01, '1,200.5' loses its comma, 3 becomes '3' and true becomes 1.
 */
const proposal = {
  GenerationTypeNumber: 'ReferCreate',
  BillDate: '2020-01-01',
  DeptCode: 'D9',
  BusinessTypeID: 3,
  InceptTypeCode: '01',
  ExpenseSortCode: '02',
  BaccCode: 'K1',
  BusBaccCode: 'K1',
  TaxBaccCode: 'K2',
  InceptMoney: '1,200.5',
  IsSettleReconcilia: true,
}

/**
 * Both paths give the same answer, so the code alone decides which one is asked and under which
 * table the lines are saved.
 */
async function start(code: number, SubTable: unknown) {
  const answer = { code: 200, data: { MainTable: [proposal], SubTable } }
  const server = serve({ '/HPIncept/ReceivableCreate': answer, '/HPIncept/DebtorsCreate': answer })
  const extras = { id: ['5,10', '6,20'], code }
  const window = openPage('Accounts/HPInceptCiteCreate', extras)
  const definition = HPInceptCiteCreate.definition as (extras: Extras) => FormDefinition
  const form = billForm(definition(extras), window)
  form.start()
  await settle()
  return { server, form }
}

it.each([
  [1, '/HPIncept/ReceivableCreate', 'InceptReceivableTable', 'ReceivableID'],
  [2, '/HPIncept/DebtorsCreate', 'InceptDebtorsTable', 'DebtorsID'],
])(
  'takes over documents of the kind %i and saves them under their own name',
  async (code, path, table, id) => {
    const { server, form } = await start(code, [{ InceptID: 9, [id]: 5, InceptMoney: 700 }, { [id]: 6 }])
    expect(server.bodies(path)).toMatchObject([{ id: ['5,10', '6,20'] }])
    const { lines, definition, type } = form.tables[0]!
    // The second line came without an amount and gets one in its last field. The Chinese full stop
    // counts as a decimal point: '500。5' is saved as '500.50'.
    type(lines[1]!, definition.fields.at(-1)!, '500。5')
    await form.insert()
    const { map, SubTable } = server.bodies('/HPIncept/Insert')[0]!
    expect(map).toMatchObject({
      BillDate: today(),
      GenerationTypeNumber: 'ReferCreate',
      DeptCode: 'D01',
      BusinessTypeID: '3',
      InceptMoney: '1200.5',
      IsSettleReconcilia: 1,
    })
    // The lines travel as JSON text and are compared as text, so the order of the keys counts,
    // too. The second line came without InceptID and sends an empty one.
    expect(SubTable).toBe(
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
  const { server, form } = await start(1, null)
  await form.insert()
  expect(server.bodies('/HPIncept/Insert')).toMatchObject([
    { SubTable: '{"title":"","InceptReceivableTable":[]}' },
  ])
  // 7 is the code of neither kind of documents: the form shows a message, and no request body is
  // recorded.
  const lost = await start(7, [])
  expect([lost.form.state.message, lost.server.bodies('/HPIncept')]).toEqual(['没有可打开的单据', []])
})
