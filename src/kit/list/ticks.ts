import { documentOf, isTouched, oneAtATime, touch } from '../../lib/busy'
import { marks } from '../../lib/marks'
import type { GrowingList } from '../../lib/paging'
import { ask, codeOf, outcomeOf, type Row } from '../../lib/server'
import { alert, confirm, toast, waiting } from '../../lib/tips'
import type { PageWindow } from '../../lib/windows'
import type { Action } from '../actions'
import { opinions, saying, stepKeys } from '../opinion'
import { filled, show, type Shown } from '../show'

/** Toasts that can be read while they stand. */
const FEW = 3

const UNSURE = '没有收到答复，可能已经生效'

/** The ticks of a list, and what is done to the ticked rows. */
export function ticking(id: string, title: Shown, window: PageWindow, { list, first, next }: GrowingList) {
  const ticked = marks<Row>(true, () => list.pages.flat())
  const { busy, alone } = oneAtATime()
  const asked = opinions(window)

  /** What became of a row: nothing where it is done, else why it is not. */
  async function act(row: Row, action: string, keys: object): Promise<string | undefined> {
    const path = filled(action, row)
    const document = documentOf(path, row[id])
    if (isTouched(document)) return '正在处理'
    const { is, reason } = await outcomeOf(
      touch(document, () => ask(path, saying({ id: codeOf(row[id]) }, keys))),
    )
    if (is !== 'done') return is === 'unsure' ? UNSURE : reason
  }

  /** Shows the list as it is now; the rows that are still on it keep their ticks. */
  async function renew(path: string) {
    // Lists of several kinds know some ids twice.
    const documentIn = (row: Row) => documentOf(filled(path, row), row[id])
    const kept = new Set(ticked.chosen.value.map(documentIn))
    const { length } = list.pages
    await first(false)
    while (list.pages.length < length && !list.nomore && !list.failed) await next()
    for (const row of list.pages.flat()) if (kept.has(documentIn(row)) && !ticked.has(row)) ticked.mark(row)
    if (!ticked.chosen.value.length) asked.close()
  }

  /** Each row after the answer to the one before. Rows that are not done keep their ticks, and are named. */
  async function perform({ path, done }: Action, keysOf: (row: Row) => object = () => ({})) {
    const end = waiting(window)
    const finished = new Set<Row>()
    const open: string[] = []
    let unsure = false
    for (const row of [...ticked.chosen.value]) {
      const reason = await act(row, path, keysOf(row))
      if (reason === undefined) finished.add(row)
      else open.push(`${show(title, row)}：${reason}`)
      unsure ||= reason === UNSURE
    }
    end()
    const results = [...finished].map(row => filled(done, row))
    if (open.length || results.length > FEW) void alert([...results, ...open].join('\n'))
    else results.forEach(toast)
    if (!open.length) window.reload()
    else if (finished.size) list.pages = list.pages.map(rows => rows.filter(row => !finished.has(row)))
    if (unsure) await renew(path)
  }

  return {
    marks: ticked,
    busy,
    asked,
    run: (action: Action) =>
      alone(async () => {
        if (!action.opinion) {
          // Without ticks it only starts the list anew.
          if (!action.confirm || (await confirm(action.confirm))) await perform(action)
        } else if (ticked.chosen.value.length)
          asked.ask(opinion => alone(() => perform(action, row => ({ ...stepKeys(row), ...opinion }))))
        else toast('请选择单据!')
      }),
  }
}
