import { beforeEach, expect, it } from 'vitest'
import { answerDialog, loggedInPhone, serve, settle } from '../../testing'
import { inserts, updates, type FormDefinition } from '../definitions/form'
import { carried, number, picked, typed } from '../fields'
import { openForm } from '../testing'

beforeEach(() => void loggedInPhone())

const paid: FormDefinition = {
  title: '',
  header: [number('Paid', '付款金额')],
  lines: {
    title: '',
    fields: [number('Money', '金额', 2), typed('Note', '备注')],
    makesUp: { Paid: 'Money' },
  },
  saves: inserts('/X/Insert', 'again'),
}
const made = { ...paid, cites: '/X/Cite' }
const corrected = { ...paid, corrects: '/X/getOne', saves: updates('/X/Update') }

async function open(definition: FormDefinition, Paid: string, ...moneys: string[]) {
  const data = { MainTable: [{ Paid }], SubTable: moneys.map(Money => ({ Money })) }
  const answer = { code: 200, data }
  const server = serve({ '/X/Cite': answer, '/X/getOne': answer })
  const page = await openForm({ definition }, { id: '7' })
  const { form, enter, line, table } = page
  return {
    ...page,
    server,
    /** Fills the header, or a line by its place; gives what both say then. */
    fill(where: 'header' | number, money: string) {
      if (where === 'header') enter('Paid', money)
      else line(where).enter('Money', money)
      return [form.values.Paid, ...table.rows().map(({ Money }) => Money)].map(Number)
    },
  }
}

it('lets the only line follow, but not beyond what a document has open', async () => {
  const { fill } = await open(made, '500', '500')
  expect(fill('header', '120')).toEqual([120, 120])
  expect(fill('header', '600'), 'an advance').toEqual([600, 500])
  expect(fill(0, '80')).toEqual([80, 80])
  expect(fill('header', ''), 'it is typed anew').toEqual([0, 80])
  expect(fill('header', '90。5')).toEqual([90.5, 90.5])
})

it('lets a stored line follow until somebody says how much is open', async () => {
  const { fill } = await open(corrected, '100.00', '100')
  expect(fill('header', '600')).toEqual([600, 600])
  expect(fill(0, '500'), 'the server has refused so much').toEqual([500, 500])
  expect(fill('header', '600')).toEqual([600, 500])
  fill(0, '')
  expect(fill('header', '90.005'), 'as exact as it is sent').toEqual([90.005, 90.01])
})

it('leaves a bill that differs as it is, and asks once before it is sent', async () => {
  expect((await open(corrected, '600', '500')).fill('header', '600'), 'nothing new').toEqual([600, 500])
  const { form, line, fill, server } = await open(corrected, '600', '300', '200')
  line(0).enter('Note', '尾款')
  expect(fill('header', '600')).toEqual([600, 300, 200])
  expect([fill(0, ''), fill(0, '300')], 'and as it was').toEqual([
    [200, 0, 200],
    [600, 300, 200],
  ])
  const sent = () => server.bodies('/X/Update').length
  for (const [button, times] of [
    [1, 0],
    [0, 1],
  ] as const) {
    const saving = form.insert()
    await settle()
    expect([await answerDialog(button), sent()]).toEqual([
      '付款金额 600.00 与明细合计 500.00 不一致，是否仍要保存？',
      times,
    ])
    await saving
  }
  expect(fill(1, '250')).toEqual([550, 300, 250])
  for (const place of [0, 1]) fill(place, '')
  fill('header', '500')
  void form.insert()
  await settle()
  expect(await answerDialog(1), 'emptied, and not filled again').toContain('500.00 与明细合计 0.00')
})

it('asks once whether somebody else than the lines name is meant, also when the save is refused', async () => {
  const definition: FormDefinition = {
    ...corrected,
    header: [...corrected.header, picked('Bacc', '客户', 'BaccRef')],
    lines: { title: '', fields: [], names: { BaccName: 'BaccName' } },
  }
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
  await form.insert()
  expect(server.bodies('/X/Update')).toHaveLength(3)
})

it('asks nothing where both agree, or where a figure is not told', async () => {
  const shown = { ...corrected, lines: { title: '', fields: carried('Money'), makesUp: { Paid: 'Money' } } }
  for (const moneys of [['300', '200'], ['***'], ['']]) {
    const { form, server } = await open(shown, '500.0', ...moneys)
    await form.insert()
    expect(server.bodies('/X/Update')).toHaveLength(1)
  }
})
