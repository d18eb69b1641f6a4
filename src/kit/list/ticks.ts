import { documentOf, isTouched, oneAtATime, touch } from '../../lib/busy'
import { marks } from '../../lib/marks'
import type { Paging } from '../../lib/paging'
import { change, codeOf, outcomeOf, type Row } from '../../lib/server'
import { alert, confirmAction, toast, waiting } from '../../lib/tips'
import { windows, type PageWindow } from '../../lib/windows'
import type { Action } from '../actions'
import type { ListDefinition } from '../definitions/list'
import { opinions, saying, stepKeys } from '../opinion'
import { filled, show } from '../show'

/** Toasts that can be read while they stand. */
const FEW = 3

const UNSURE = '没有收到答复，可能已经生效'
const LEFT = '没有处理，因为已离开列表'

/** The ticks of a list, and what is done to the ticked rows. */
export function ticking(
  { id = '', row: { title }, gathers }: ListDefinition,
  window: PageWindow,
  list: Paging,
  renewed: () => Promise<unknown>,
) {
  const ticked = marks<Row>(true, () => list.pages.flat())
  const { busy, alone } = oneAtATime()
  const asked = opinions(window)

  /** What became of a row: nothing where it is done, else why it is not. */
  async function act(row: Row, path: string, keys: object): Promise<string | undefined> {
    // Nobody sees what would become of the rest.
    if (!windows.includes(window)) return LEFT
    const { is, reason } = await outcomeOf(change(path, saying({ id: codeOf(row[id]) }, keys)))
    if (is !== 'done') return is === 'unsure' ? UNSURE : reason
  }

  /** Each row after the answer to the one before; nobody else touches any of them meanwhile. */
  function actOnAll(rows: Row[], action: string, keysOf: (row: Row) => object, say: (text: string) => void) {
    let before: ReturnType<typeof act> = Promise.resolve(undefined)
    return Promise.all(
      rows.map((row, place) => {
        const path = filled(action, row)
        const document = documentOf(path, row[id])
        if (isTouched(document)) return '正在处理'
        const turn = before
        before = touch(document, async () => {
          await turn
          if (rows.length > FEW) say(`正在处理 ${place + 1}/${rows.length}`)
          return act(row, path, keysOf(row))
        })
        return before
      }),
    )
  }

  /** Shows the list as it is now; the rows that are still on it keep their ticks. */
  async function renew(path: string) {
    // Lists of several kinds know some ids twice.
    const documentIn = (row: Row) => documentOf(filled(path, row), row[id])
    const kept = new Set(ticked.chosen.value.map(documentIn))
    await renewed()
    for (const row of list.pages.flat()) if (kept.has(documentIn(row)) && !ticked.has(row)) ticked.mark(row)
    if (!ticked.chosen.value.length) asked.accepted()
  }

  /** Does something to the ticked rows. Those that are not done keep their ticks, and are named. */
  async function perform({ path, done }: Action, keysOf: (row: Row) => object = () => ({})) {
    const end = waiting(window)
    const rows = [...ticked.chosen.value]
    const reasons = await actOnAll(rows, path, keysOf, end.says)
    end()
    const finished = rows.filter((_, place) => reasons[place] === undefined)
    const results = finished.map(row => filled(done, row))
    const open = rows.flatMap((row, place) =>
      reasons[place] ? `${show(title, row)}：${reasons[place]}` : [],
    )
    if (open.length || results.length > FEW) void alert([...results, ...open].join('\n'))
    else toast(results.join('\n'))
    if (rows.length) window.tell()
    if (!windows.includes(window)) return
    if (!open.length) {
      if (!gathers) return window.reload()
      asked.accepted()
    }
    // Should the list not come now, what is done is gone all the same.
    list.pages = list.pages.map(rows => rows.filter(row => !finished.includes(row)))
    await renew(path)
  }

  return {
    marks: ticked,
    busy,
    asked,
    run: (action: Action) =>
      alone(async () => {
        if (!action.opinion) {
          // Without ticks it only starts the list anew.
          if (!action.confirm || (await confirmAction(action.confirm, action.kind))) await perform(action)
          return
        }
        const { opinion: on } = action
        if (!ticked.chosen.value.length) return toast('请选择单据!')
        asked.ask(
          () => filled(on, { count: ticked.chosen.value.length }),
          opinion => alone(() => perform(action, row => ({ ...stepKeys(row), ...opinion }))),
        )
      }),
  }
}
