/*
 * Plays two people correcting one bill: the form opens it, its user types a remark, the stored
 * bill changes underneath, and then he saves. Before sending anything, a save reads the bill again
 * and compares it with what was opened. The tests check which differences bring up a question,
 * what each answer leads to, and what happens where the bill cannot be read. `correct` sets the
 * scene, and the bodies sent to `/X/Update` show whether a save went out.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { Row } from '../../lib/server'
import { tips } from '../../lib/tips'
import { answerDialog, loggedInPhone, serve, settle, silenceNext, toasts } from '../../testing'
import { updates, type FormDefinition } from '../definitions/form'
import { carried, looked, number, remark } from '../fields'
import { photos } from '../photos'
import { openForm } from '../testing'

const definition: FormDefinition = {
  title: '',
  corrects: '/X/getOne',
  header: [
    looked('WareHouse', '仓库', 'WareHouse'),
    number('PayMoney', '付款金额', 2),
    remark('Remark', '备注'),
  ],
  lines: { title: 'Name', fields: [...carried('AvailableStock'), number('InQuantity', '数量', 4)] },
  saves: updates('/X/Update'),
}
/**
 * Has no fields in its lines, so that a difference can only show in the codes.
 */
const scanned: FormDefinition = { ...definition, lines: { title: 'Name', fields: [] }, scans: {} }
const photographed: FormDefinition = { ...definition, encloses: photos('图片') }
/**
 * The amount is no field here, only one of the `pairs`: a change to it must be named all the same.
 */
const written: FormDefinition = {
  ...definition,
  lines: { heading: '费用', title: 'Name', fields: [], whole: true, pairs: { 金额: 'InTaxMoney' } },
}

/**
 * Made anew for each test, as tests write into it. Values come as servers give them: a code with a
 * blank behind it, figures as text with four decimals or as numbers. A form that corrects scanned
 * goods does not open without `InOutBarTable`.
 */
const stored = () => ({
  MainTable: [
    { WareHouseCode: 'W1 ', WareHouseName: '原料库', PayMoney: '12000.0000', Remark: '', ReadAt: '9:00' },
  ],
  SubTable: [
    { Name: '轴承', InQuantity: '5.0000' },
    { InQuantity: 7, InTaxMoney: 30 },
  ] as Row[],
  ImageNoMarkingTable: [] as Row[],
  InOutBarTable: [
    { BasicBarcode: 'B1', Quantity: 1 },
    { BasicBarcode: 'B2', Quantity: 1 },
  ] as Row[],
})
type Stored = ReturnType<typeof stored>

// Vitest would run a function returned from here as a cleanup; `void` returns nothing.
beforeEach(() => void loggedInPhone())

/** Somebody corrects a bill on which another works at the same time. */
async function correct(other: (bill: Stored) => unknown, page = definition) {
  const bill = stored()
  // Each answer is a copy of the bill as it is at that moment. Without the copy, changing the bill
  // later could also change what the form has loaded.
  const server = serve({ '/X/getOne': () => ({ code: 200, data: structuredClone(bill) }) })
  const { form, window, enter, line } = await openForm({ definition: page }, { id: '7' })
  enter('Remark', '加急')
  // Only after opening: a change made earlier would be part of what the form knows.
  other(bill)
  async function save() {
    // Not awaited, since it may stand still at a question until the test answers it.
    void form.insert()
    await settle()
  }
  return { server, save, enter, line, values: form.values, window, sent: () => server.bodies('/X/Update') }
}

it.each<[string, (bill: Stored) => unknown, string, FormDefinition?]>([
  ['a figure', ({ MainTable: [bill] }) => (bill!.PayMoney = '1111.0000'), '付款金额：12000.00 → 1111.00'],
  [
    'a choice',
    ({ MainTable: [bill] }) => Object.assign(bill!, { WareHouseCode: 'W2', WareHouseName: '成品库' }),
    '仓库：原料库 → 成品库',
  ],
  ['a line', ({ SubTable }) => (SubTable[1]!.InQuantity = 6), '第2行数量：7 → 6'],
  ['other goods', ({ SubTable }) => (SubTable[0]!.Name = '齿轮'), '第1行：轴承 → 齿轮'],
  ['a whole record', ({ SubTable }) => (SubTable[1]!.InTaxMoney = 9), '费用第2行金额：30.00 → 9.00', written],
  [
    'a photo',
    ({ ImageNoMarkingTable }) => ImageNoMarkingTable.push({ AttachmentGuid: 'P1' }),
    '图片：空 → 1张',
    photographed,
  ],
  ['fewer lines', ({ SubTable }) => SubTable.pop(), '明细行数：2 → 1'],
  ['fewer codes', ({ InOutBarTable }) => InOutBarTable.pop(), '条码：B2（1） → 空', scanned],
])('names what another has changed before taking it back: %s', async (_, other, news, page) => {
  const { sent, save, window, values } = await correct(other, page)
  await save()
  // The first and last lines of the dialog frame the news. What is left must be exactly one line,
  // so a change is neither missed nor told twice.
  expect((await answerDialog(-1)).split('\n').slice(1, -1)).toEqual([news])
  expect(sent()).toEqual([])
  expect([window.round, values.Remark], 'whoever goes back has chosen nothing').toEqual([0, '加急'])

  // Going back has settled nothing, so the same question comes again; button 1 then saves over the
  // other's change.
  await save()
  await answerDialog(1)
  expect([sent().length, toasts()]).toEqual([1, ['修改成功!']])
})

it('asks about what others have changed before all else, and looks again after each question', async () => {
  // The quantities are 5 and 7, so the 4000 typed below cannot agree with them and brings a second
  // kind of question.
  const lines = {
    title: 'Name',
    fields: [number('InQuantity', '数量', 4)],
    makesUp: { PayMoney: 'InQuantity' },
  }
  // The bill exists only inside `correct`, so the callback hands out the means to change it again
  // later, and uses it at once for 1111.
  let pay: (money: string) => unknown = () => {}
  const { sent, save, enter } = await correct(
    ({ MainTable: [bill] }) => (pay = money => (bill!.PayMoney = money))('1111'),
    { ...definition, lines },
  )
  enter('PayMoney', '4000')
  await save()
  const asked: (string | undefined)[] = []
  // Each round changes the bill while a question is open, and then answers it. 2222 is stored
  // during the question about 1111, so it is asked about next. Storing 2222 again is no news, and
  // the sums get their turn. 3333 comes during that question and is asked about before anything is
  // sent.
  for (const [money, button] of [
    ['2222', 1],
    ['2222', 1],
    ['3333', 0],
    ['3333', 1],
  ] as const) {
    pay(money)
    // Takes only the new figure without its decimals, or the word by which the question about the
    // sums is known.
    asked.push(/→ \d+|不一致/.exec(await answerDialog(button))?.[0])
  }
  expect(asked).toEqual(['→ 1111', '→ 2222', '不一致', '→ 3333'])
  expect([tips.dialogs, sent().length]).toEqual([[], 1])
})

it('begins anew with what another has stored, where its user wants that', async () => {
  const { sent, save, window } = await correct(({ SubTable }) => SubTable.pop())
  await save()
  await answerDialog(0)
  // A higher round means that the page has begun again; nothing of the user's was sent.
  expect([window.round, sent()]).toEqual([1, []])
})

it('names the form to whoever has left it, and has the pages below show what another has stored', async () => {
  const { sent, save, window } = await correct(({ SubTable }) => SubTable.pop(), {
    ...definition,
    title: '修改',
  })
  const told = vi.spyOn(window, 'tell')
  const saving = save()
  // He leaves while the save is still under way, so the question comes up over another page and
  // needs the title to say whose it is.
  window.back()
  await saving
  expect(await answerDialog(0)).toMatch(/^修改：打开之后单据有了变化/)
  expect([told.mock.calls, sent()]).toEqual([[[true]], []])
})

// `ReadAt` is no field of the form, while `AvailableStock` is one that lines merely carry: neither
// counts as another's change.
it.each<[string, (bill: Stored) => unknown]>([
  ['nothing has changed', () => {}],
  ['no save sends it', ({ MainTable: [bill] }) => (bill!.ReadAt = '9:05')],
  ['only a stock has changed', ({ SubTable: [line] }) => (line!.AvailableStock = 3)],
  [
    'it only comes otherwise',
    bill => {
      // A blank at the end, null for an empty text and another order of lines are the same bill.
      Object.assign(bill.MainTable[0]!, { WareHouseName: '原料库 ', Remark: null })
      bill.SubTable.reverse()
    },
  ],
  [
    'both want the same',
    ({ MainTable: [bill], SubTable }) => {
      // The very values that this user enters: overwriting them loses nothing.
      bill!.Remark = '加急'
      SubTable[1]!.InQuantity = '8.0000'
    },
  ],
])('asks nothing where %s', async (_, other) => {
  const { sent, save, line } = await correct(other)
  line(1).enter('InQuantity', '8')
  await save()
  expect([tips.dialogs, sent().length]).toEqual([[], 1])
})

it('accuses nobody of what its own save has stored without an answer', async () => {
  const { server, save, enter, sent } = await correct(() => {})
  // The request goes out, but its answer is lost: the form cannot know whether the bill was
  // stored.
  server.handlers['/X/Update'] = () => Promise.reject(new Error('cut'))
  enter('PayMoney', '4000')
  await save()
  await answerDialog(0)
  const bill = stored()
  // What the server now holds is what that save sent. It differs from the bill as opened, yet it
  // is this user's own work.
  Object.assign(bill.MainTable[0]!, { PayMoney: '4000.0000', Remark: '加急' })
  server.handlers['/X/getOne'] = { code: 200, data: bill }
  server.handlers['/X/Update'] = { code: 200 }
  enter('PayMoney', '5000')
  await save()
  // Two bodies: the one left without an answer, and the one with 5000.
  expect([tips.dialogs, sent().length]).toEqual([[], 2])
})

it('saves nothing while nobody can tell what is stored', async () => {
  const { server, save, values, window, sent } = await correct(() => {})
  server.handlers['/X/getOne'] = () => Promise.reject(new Error('cut'))
  await save()
  expect([sent(), values.Remark, toasts()]).toEqual([[], '加急', ['网络不给力，请稍后再试']])

  // Watched only from here on: a lost connection is no word from the server, but a refusal has the
  // pages below look again.
  const told = vi.spyOn(window, 'tell')
  server.handlers['/X/getOne'] = { code: 500, message: '单据已删除' }
  await save()
  expect([sent(), toasts(), told.mock.calls]).toEqual([[], ['单据已删除'], [[true]]])
})

it('is saved on another connection when one has gone silent since it was opened', async () => {
  const { save, sent } = await correct(() => {})
  await silenceNext()
  vi.useFakeTimers()
  // Not awaited: the clock stands still until the next line moves it on. The save has to get
  // through within those 7 seconds.
  void save()
  await vi.advanceTimersByTimeAsync(7000)
  vi.useRealTimers()
  expect(sent()).toHaveLength(1)
})
