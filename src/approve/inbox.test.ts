/*
 * Tests the common inbox of all kinds against a fake server that holds one document of each kind
 * with a table, all with id 7. One test approves, recalls and opens documents and looks at which
 * controller or page is reached; the other feeds the inbox incomplete answers. The documents are
 * derived from `kinds`, so a new kind with a table changes the expected count of 18.
 */
import { beforeEach, expect, it } from 'vitest'
import { openList } from '../kit/testing'
import { windows } from '../lib/windows'
import { answerDialog, loggedInPhone, serve, settle } from '../testing'
import { PHSynthesis } from './inbox'
import { kinds } from './kinds'
import type { ListDefinition } from '../kit'

const definition = PHSynthesis.definition as ListDefinition
/**
 * Taken by position: if the two actions changed places, the test would recall where it means to
 * approve.
 */
const [recall, approve] = definition.rowsActions!['']!

/** One document of each kind, all of them with the same id. */
const waiting = () =>
  Object.fromEntries(
    Object.values(kinds).flatMap(({ table, name, id, code }) =>
      table ? [[table, [{ [id]: 7, [code]: name, NodeID: 'N1', StepID: 'S1' }]]] : [],
    ),
  )

/**
 * The given handlers are spread last, so a test can replace the full desk with its own answer.
 */
async function start(handlers = {}) {
  const server = serve({ '/PHSynthesis/getAll': () => ({ code: 200, data: waiting() }), ...handlers })
  const { list } = await openList(PHSynthesis, 'approve/PHSynthesis')
  const { marks, asked, run } = list.ticks!
  // A function, so that each call reads the pages as they are by then.
  const rows = () => list.list.pages.flat()
  // Rows are found by the kind's name, which `waiting` has put in place of the document number.
  const tick = (...names: string[]) =>
    rows().forEach(row => names.includes(String(row.code)) && marks.mark(row))
  return { server, list, rows, tick, run, asked }
}

beforeEach(() => void loggedInPhone())

it('has each document decided on by those of its kind, though others have the same id', async () => {
  const { server, list, rows, tick, run, asked } = await start()
  expect(rows()).toHaveLength(18)
  tick('采购订单', '借款申请', '工程项目')
  await run(approve!)
  await asked.confirm()
  const decided = server.calls.filter(({ path }) => path.endsWith('/approval'))
  expect(decided.map(({ path, body }) => [path, body.id, body.StepID])).toEqual([
    ['/PHBuyOrder/approval', '7', 'S1'],
    ['/PHLoanApply/approval', '7', 'S1'],
    ['/PHEngineProject/approval', '7', 'S1'],
  ])
  // Not awaited, because the recall first waits for its dialog, which is answered only on the next
  // line.
  tick('借款申请')
  void run(recall!)
  await answerDialog(0)
  expect(server.bodies('/PHLoanApply/recall')).toMatchObject([{ id: '7' }])
  list.openRow(rows().find(({ code }) => code === '工程项目')!)
  await settle()
  expect(windows.at(-1)).toMatchObject({
    path: 'approve/PHEngineProjectDetails',
    info: { EngineMainID: '7' },
  })
})

it('takes an answer that lacks kinds for a failure, not for an empty desk', async () => {
  const none = Object.fromEntries(Object.keys(waiting()).map(table => [table, []]))
  // `some` lacks the loan table altogether, while the last answer holds it as null: an absent
  // table means failure, a null one just that nothing waits.
  const { LoanApplyDetailTable, ...some } = { ...none, LoanApplyDetailTable: null }
  const answers = [undefined, {}, some, { ...some, LoanApplyDetailTable }]
  const outcomes = []
  for (const data of answers) {
    const { list } = await start({ '/PHSynthesis/getAll': { code: 200, data } })
    outcomes.push(!!list.list.failed)
  }
  expect(outcomes).toEqual([true, true, true, false])
})
