import { beforeEach, expect, it } from 'vitest'
import { openList } from '../kit/testing'
import { tips } from '../lib/tips'
import { windows } from '../lib/windows'
import { answerDialog, loggedInPhone, serve, settle } from '../testing'
import { PHSynthesis } from './inbox'
import { kinds } from './kinds'
import type { ListDefinition } from '../kit'

const definition = PHSynthesis.definition as ListDefinition
const [recall, approve] = definition.rowsActions!['']!

/** One document of each kind, all of them with the same id. */
const waiting = () =>
  Object.fromEntries(
    Object.values(kinds).flatMap(({ table, name, id, code }) =>
      table ? [[table, [{ [id]: 7, [code]: name, NodeID: 'N1', StepID: 'S1' }]]] : [],
    ),
  )

async function start(handlers = {}) {
  const server = serve({ '/PHSynthesis/getAll': () => ({ code: 200, data: waiting() }), ...handlers })
  const { list } = await openList(PHSynthesis, 'approve/PHSynthesis')
  const { marks, asked, run } = list.ticks!
  const rows = () => list.list.pages.flat()
  const tick = (...names: string[]) =>
    rows().forEach(row => names.includes(String(row.code)) && marks.mark(row))
  return { server, list, rows, tick, run, asked, ticked: () => marks.chosen.value.map(({ code }) => code) }
}

beforeEach(() => void loggedInPhone())

it('has each document decided on by those of its kind, though others have the same id', async () => {
  const { server, list, rows, tick, run, asked } = await start()
  expect(rows()).toHaveLength(18)
  tick('采购订单', '借款申请', '工程项目')
  await run(approve!)
  await asked.confirm()
  expect(server.calls.slice(1, 4).map(({ path, body }) => [path, body.id, body.StepID])).toEqual([
    ['/PHBuyOrder/approval', '7', 'S1'],
    ['/PHLoanApply/approval', '7', 'S1'],
    ['/PHEngineProject/approval', '7', 'S1'],
  ])
  list.openRow(rows().find(({ code }) => code === '工程项目')!)
  await settle()
  expect(windows.at(-1)).toMatchObject({
    path: 'approve/PHEngineProjectDetails',
    info: { EngineMainID: '7' },
  })
})

it('ticks what is left of several kinds again, and nothing else with the same id', async () => {
  const { tick, run, ticked } = await start({ '/PHLoanApply/recall': () => Promise.reject(new Error('cut')) })
  tick('采购申请', '借款申请')
  void run(recall!)
  await answerDialog(0)
  await settle()
  expect(tips.dialogs.at(-1)!.text).toMatch(/^采购申请撤回完成!\n借款申请：没有收到答复/)
  expect(ticked()).toEqual(['借款申请'])
})

it('keeps its place after a decision, on its rows or above it, and begins the next opinion anew', async () => {
  let desk = waiting()
  const { list, rows, tick, run, asked, ticked } = await start({
    '/PHSynthesis/getAll': () => ({ code: 200, data: desk }),
  })
  const [window, { round }] = [windows.at(-1)!, list.list]
  const places = () => [window.round, list.list.round, rows().length, rows()[0]!.code]
  tick('借款申请')
  await run(approve!)
  asked.choose(0)
  desk = { ...desk, LoanApplyDetailTable: [] }
  await asked.confirm()
  expect([ticked(), asked.state.open, asked.opinion.ApproveText]).toEqual([[], false, '同意'])
  expect(places()).toEqual([0, round, 17, '采购申请'])

  list.openRow(rows()[16]!)
  desk = { ...desk, RequisiteDetailTable: [] }
  windows.at(-1)!.tell()
  await settle()
  expect(places()).toEqual([0, round, 16, '采购订单'])
})

it('takes an answer that lacks kinds for a failure, not for an empty desk', async () => {
  const none = Object.fromEntries(Object.keys(waiting()).map(table => [table, []]))
  const { LoanApplyDetailTable, ...some } = none
  const answers = [undefined, {}, some, { ...some, LoanApplyDetailTable }]
  const outcomes = []
  for (const data of answers) {
    const { list } = await start({ '/PHSynthesis/getAll': { code: 200, data } })
    outcomes.push(!!list.list.failed)
  }
  expect(outcomes).toEqual([true, true, true, false])
})
