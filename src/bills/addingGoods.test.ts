/*
 * Checks how goods get onto a form: which of the picked codes are asked for, what happens when the
 * server fails or is slow, and what a single choice fills in. Each test serves the goods call
 * itself and opens a form whose lines come from fromGoods or whose header has a field from
 * oneOfGoods.
 */
import { beforeEach, expect, it } from 'vitest'
import { inserts, number, type FormDefinition } from '../kit'
import { openForm } from '../kit/testing'
import { windows } from '../lib/windows'
import { answerDialog, later, loggedInPhone, serve, settle, toasts } from '../testing'
import { fromGoods, oneOfGoods } from './addingGoods'

const GOODS = '/admin/getMaterial_Cg_JudgeReturn'
/**
 * Answers with one row for each code asked for, so the lines on the form show what was requested.
 */
const known = ({ MatInCode }: { MatInCode: string[] }) => ({
  code: 200,
  rows: MatInCode.map(MatInCode => ({ MatInCode, UnitCode: 'PCS' })),
})
const definition: FormDefinition = {
  title: '',
  header: [],
  lines: { title: '', fields: [number('Quantity', '数量')], place: 'SubID', adds: fromGoods() },
  saves: inserts('/X/Insert', 'again'),
}

beforeEach(() => void loggedInPhone())

it('adds goods that are not on the bill yet, and keeps what was typed', async () => {
  const server = serve({ [GOODS]: known })
  const { table, line, add } = await openForm({ definition })
  await add(['M1'])
  line(0).type('Quantity', '4')
  // Of M2 and M1 only M2 is asked for, as M1 is there already. 'M1 ' counts as M1 despite its
  // blank, so nothing is left and the toast comes. An empty choice does neither, which leaves two
  // calls and one toast.
  for (const codes of [['M2', 'M1'], ['M1 '], []]) await add(codes)
  expect(toasts()).toEqual(['选择的货品已存在！'])
  expect(server.bodies(GOODS).map(({ MatInCode }) => MatInCode)).toEqual([['M1'], ['M2']])
  expect(table.lines.map(({ row }) => [row.SubID, row.Quantity])).toEqual([
    [1, '4'],
    [2, undefined],
  ])
})

it('keeps the goods chosen until they come, or until somebody gives them up', async () => {
  const { handlers } = serve({ [GOODS]: { code: 500, message: '数据库忙' } })
  const { table, add, window } = await openForm({ definition })
  const adding = add(['M1'])
  await settle()
  window.backKey()
  await settle()
  // The server recovers before the dialog is answered, so trying again brings the goods although
  // the back key was pressed meanwhile.
  handlers[GOODS] = known
  expect(await answerDialog(0)).toBe('没有取到所选货品：数据库忙')
  await adding
  expect(table.lines).toHaveLength(1)

  // Now the call fails again, and the second button gives the goods up: the line from before stays
  // the only one.
  delete handlers[GOODS]
  const givenUp = add(['M2'])
  await settle()
  await answerDialog(1)
  await givenUp
  expect(table.lines).toHaveLength(1)
})

it('has them also where the form was left meanwhile, and opened again', async () => {
  const slow = later()
  serve({ [GOODS]: () => slow.promise })
  const { table, add, window } = await openForm({ definition })
  const adding = add(['M1'])
  await settle()
  window.backKey()
  expect(windows).toHaveLength(1)
  // While the goods are awaited, opening the same path gives back the same window, so the line
  // arrives on the form that asked for it.
  expect(windows[0]!.openNew('/' + window.path)).toBe(window)
  slow.answer(known({ MatInCode: ['M1'] }))
  await adding
  expect(table.lines).toHaveLength(1)
  window.backKey()
  expect(windows[0]!.openNew('/' + window.path), 'nothing is on its way any more').not.toBe(window)
})

it('fills in one of the goods with what belongs to it', async () => {
  serve({ [GOODS]: known })
  const header = [oneOfGoods('产品', 'UnitCode')]
  const { form, choose } = await openForm({ definition: { ...definition, header } })
  await choose('MatInCode', ['M1 '])
  // The blank after M1 is gone from the stored code, and UnitCode is filled because oneOfGoods was
  // told to bring it.
  expect(form.values).toMatchObject({ MatInCode: 'M1', UnitCode: 'PCS' })
})
