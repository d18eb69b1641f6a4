/*
 * Types into a header figure, Paid, and into the Money of the lines that make it up, and checks
 * which side follows the other. The same document is served for citing and for correcting, so the
 * definition alone decides whether its figures count as stored. Later tests save through the form,
 * answer its question by the place of the button and count the requests that reached the update
 * path.
 */
import { beforeEach, expect, it } from 'vitest'
import { answerDialog, loggedInPhone, serve, settle } from '../../testing'
import { inserts, updates, type FormDefinition } from '../definitions/form'
import { carried, number, picked, shown, typed } from '../fields'
import { openForm } from '../testing'

beforeEach(() => void loggedInPhone())

const paid: FormDefinition = {
  title: '',
  header: [number('Paid', '付款金额'), typed('Draft', '票据编号')],
  lines: {
    title: '',
    fields: [number('Money', '金额', 2), typed('Note', '备注')],
    makesUp: { Paid: 'Money' },
  },
  saves: inserts('/X/Insert', 'again'),
}
/**
 * As a cited document, its loaded Money is the most that Paid may pass on to the line.
 */
const made = { ...paid, cites: '/X/Cite' }
/**
 * Stored figures set no such limit, but a difference between them counts as if somebody had typed
 * the header.
 */
const corrected = { ...paid, corrects: '/X/getOne', saves: updates('/X/Update') }

/**
 * The count of moneys is the count of lines, and it matters: Paid is passed on only where there is
 * exactly one line.
 */
async function open(definition: FormDefinition, Paid: string, ...moneys: string[]) {
  const data = { MainTable: [{ Paid }], SubTable: moneys.map(Money => ({ Money })) }
  const answer = { code: 200, data }
  const server = serve({ '/X/Cite': answer, '/X/getOne': answer })
  const page = await openForm({ definition }, { id: '7' })
  const { form, enter, line, table } = page
  return {
    ...page,
    server,
    /** Fills a field of the header, or a line by its place; gives what both say then. */
    fill(where: string | number, text: string) {
      if (typeof where === 'string') enter(where, text)
      else line(where).enter('Money', text)
      // Number turns an emptied field into 0 and '90.50' into 90.5, so amounts are compared and
      // not their format.
      return [form.values.Paid, ...table.rows().map(({ Money }) => Money)].map(Number)
    },
  }
}

/**
 * In the last part the header's figure comes first, then that of each line.
 */
type Typing = [where: string | number, text: string, then: number[]]

// Each row goes on from the state that the one before has left. With lines of 300 and 200, typing
// 400 gives a header of 600; once 500 is typed there, a line of 200 no longer moves it. Emptying
// it frees it again: 400 + 250 gives 650, and the next change 700.
it.each<[string, FormDefinition, [header: string, ...lines: string[]], Typing[]]>([
  [
    'the only line, but not beyond what its document has open',
    made,
    ['500', '500'],
    [
      ['Paid', '120', [120, 120]],
      ['Paid', '600', [600, 500]],
      ['Paid', '', [0, 500]],
      ['Paid', '90。5', [90.5, 90.5]],
      [0, '80', [90.5, 80]],
      ['Paid', '70', [70, 80]],
    ],
  ],
  [
    'part of a credit note',
    made,
    ['-500', '-500'],
    [
      ['Paid', '-300', [-300, -300]],
      ['Paid', '-600', [-600, -500]],
      ['Paid', '300', [300, -500]],
    ],
  ],
  [
    'a stored line, of which nobody knows how much is open',
    corrected,
    ['100.00', '100'],
    [
      ['Paid', '600', [600, 600]],
      [0, '500', [600, 500]],
      [0, '', [600, 0]],
      ['Draft', 'P7', [600, 0]],
      ['Paid', '90.005', [90.005, 90.01]],
      ['Paid', '80', [80, 80]],
    ],
  ],
  [
    'the header, until it is typed and again when it has been emptied',
    made,
    ['600', '300', '200'],
    [
      [0, '400', [600, 400, 200]],
      [1, '100', [500, 400, 100]],
      ['Paid', '500', [500, 400, 100]],
      [1, '200', [500, 400, 200]],
      ['Paid', '', [0, 400, 200]],
      [1, '250', [650, 400, 250]],
      [1, '300', [700, 400, 300]],
    ],
  ],
  ['none of several lines', made, ['500', '300', '200'], [['Paid', '120', [120, 300, 200]]]],
  [
    'neither of two that have been stored differing',
    corrected,
    ['600', '500'],
    [
      [0, '400', [600, 400]],
      ['Paid', '700', [700, 400]],
    ],
  ],
])('lets follow %s', async (_, definition, [header, ...lines], typing) => {
  const { fill } = await open(definition, header, ...lines)
  expect(typing.map(([where, text]) => [where, text, fill(where, text)])).toEqual(typing)
})

it('lets a sum follow that nobody can type, also where it has been stored differing', async () => {
  const header = [shown('Paid', '付款金额')]
  const { form, line, fill } = await open({ ...corrected, header }, '600', '300', '200')
  // A note leaves the sum at 500, and an unchanged sum is not written to the header, so the stored
  // 600 stays until a line's amount changes.
  line(0).enter('Note', '尾款')
  expect(form.values.Paid, 'the lines still make up the same').toBe('600')
  expect(fill(0, '250')).toEqual([450, 250, 200])
})

it('asks once before a bill is sent that differs, but not about what has been stored so', async () => {
  const { form, line, fill, server } = await open(corrected, '600', '300', '200')
  line(0).enter('Note', '尾款')
  await form.insert()
  const sent = () => server.bodies('/X/Update').length
  expect(sent()).toBe(1)
  fill(1, '250')
  // Button 1 keeps the bill back, so the count stays 1 and the next save asks again; button 0
  // sends it.
  for (const [button, times] of [
    [1, 1],
    [0, 2],
  ] as const) {
    // Not awaited yet, because the save goes on only after its dialog has been answered.
    const saving = form.insert()
    await settle()
    expect([await answerDialog(button), sent()]).toEqual([
      '付款金额 600.00 与明细合计 550.00 不一致，是否仍要保存？',
      times,
    ])
    await saving
  }
  // Emptied amounts that can be typed count as 0, so the sum falls from 550 to 0 and the earlier
  // consent no longer covers it.
  for (const place of [0, 1]) fill(place, '')
  void form.insert()
  await settle()
  expect(await answerDialog(1), 'emptied, and not filled again').toContain('600.00 与明细合计 0.00')
})

it('asks once whether somebody else than the lines name is meant, also when the save is refused', async () => {
  const definition: FormDefinition = {
    ...corrected,
    header: [...corrected.header, picked('Bacc', '客户', 'BaccRef')],
    lines: { title: '', fields: [], names: { BaccName: 'BaccName' } },
  }
  // The question names 甲厂 without its trailing blank, and the line without a name adds nothing to
  // it.
  const data = { MainTable: [{ BaccCode: '1', BaccName: '甲厂' }], SubTable: [{ BaccName: '甲厂 ' }, {}] }
  const server = serve({
    '/X/getOne': { code: 200, data },
    '/X/Update': { code: 500, message: '账期已关闭' },
  })
  const { form, choose } = await openForm({ definition }, { id: '7' })
  await form.insert()
  await choose('BaccCode', { code: '2', name: '乙厂' })
  const saving = form.insert()
  await settle()
  expect(await answerDialog(0)).toBe('客户 乙厂 与明细中的 甲厂 不一致，是否仍要保存？')
  await saving
  // Consent outlasts the refused save: this third request goes out without another question.
  await form.insert()
  expect(server.bodies('/X/Update')).toHaveLength(3)
})

it('asks nothing where both agree, or where a figure is not told', async () => {
  const shown = { ...corrected, lines: { title: '', fields: carried('Money'), makesUp: { Paid: 'Money' } } }
  // 300 and 200 equal 500.0 once both are formatted as money; '***' is no number, so there is
  // nothing to compare.
  for (const moneys of [['300', '200'], ['***'], ['']]) {
    const { form, server } = await open(shown, '500.0', ...moneys)
    await form.insert()
    expect(server.bodies('/X/Update')).toHaveLength(1)
  }
})
