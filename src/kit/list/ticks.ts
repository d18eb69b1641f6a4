import { watch } from 'vue'
import { documentOf, isTouched, oneAtATime, touch } from '../../lib/busy'
import { marks } from '../../lib/marks'
import type { Paging } from '../../lib/paging'
import { change, codeOf, outcomeOf, type Row } from '../../lib/server'
import { alert, toast, waiting } from '../../lib/tips'
import type { Seen } from '../../lib/watching'
import { nowOpen, windows, type PageWindow } from '../../lib/windows'
import { agreed, type Action } from '../actions'
import type { ListDefinition, RowCard } from '../definitions/list'
import { opinions, saying, stepKeys } from '../opinion'
import { asRow, newsBetween, textsOf } from '../reading'
import { filled, show } from '../show'

/** Toasts that can be read while they stand. */
const FEW = 3

const UNSURE = '没有收到答复，可能已经生效'
const AFTER_IT = '没有处理，因为前一张没有收到答复'

/** What has changed of a row that is shown so. */
export const newsOfRow = (card: RowCard, was: Row, is: Row) =>
  was === is ? [] : newsBetween([textsOf(asRow(card), was)], [textsOf(asRow(card), is)])

/**
 * The ticks of a list. Rows that are asked for again keep theirs where they still are the same; in a list that begins
 * anew nothing is ticked.
 */
export function ticksOf(list: Paging, many: boolean, isSame: (was: Row, is: Row) => boolean = () => true) {
  const ticked = marks<Row>(many, () => list.pages.flat())
  let { round } = list
  watch(
    () => list.pages,
    (_, before) => {
      for (const row of round === list.round ? before.flat().filter(ticked.has) : []) {
        const now = list.now(row)
        if (now && now !== row && isSame(row, now)) ticked.mark(now)
      }
      round = list.round
    },
    { flush: 'sync' },
  )
  return ticked
}

/** The page of a list whose rows are ticked. */
interface Surroundings {
  window: PageWindow
  list: Paging
  /** Asks again for the rows; they keep their place. */
  renew(): Promise<unknown>
  /** Some rows as they are shown now. */
  seen(rows: readonly Row[]): Seen
  /** Whether the list doesn't start anew when all has been done. */
  stays(): boolean
}

/** What is ticked in a list, and what is done to it. */
export function ticking(
  { id = '', row: card }: ListDefinition,
  { window, list, renew, seen, stays }: Surroundings,
) {
  const ticked = ticksOf(list, true, (was, is) => !newsOfRow(card, was, is).length)
  const { busy, alone } = oneAtATime()
  const asked = opinions(window, alone)
  const nameOf = (row: Row) => show(card.title, row)

  /** What became of a row: nothing where it is done, else why it is not. */
  async function act(row: Row, path: string, keys: object): Promise<string | undefined> {
    const { is, reason } = await outcomeOf(change(path, saying({ id: codeOf(row[id]) }, keys)))
    if (is !== 'done') return is === 'unsure' ? UNSURE : reason
  }

  /** Each row after the answer to the one before; nobody else touches any of them meanwhile. */
  function actOnAll(rows: Row[], action: string, keysOf: (row: Row) => object, say: (text: string) => void) {
    let last: ReturnType<typeof act> = Promise.resolve(undefined)
    let isSilent = false
    return Promise.all(
      rows.map((row, place) => {
        const path = filled(action, row)
        const document = documentOf(path, row[id])
        if (isTouched(document)) return '正在处理'
        const before = last
        last = touch(document, async () => {
          await before
          // A server that hangs would take a minute for each.
          if (isSilent) return AFTER_IT
          if (rows.length > FEW) say(`正在处理 ${place + 1}/${rows.length}`)
          const reason = await act(row, path, keysOf(row))
          isSilent = reason === UNSURE
          return reason
        })
        return last
      }),
    )
  }

  /** Does something to some rows. Those that are not done keep their ticks, and are named. */
  async function perform({ path, done }: Action, rows: Row[], keysOf: (row: Row) => object = () => ({})) {
    const end = waiting(window, '正在处理...')
    const reasons = await actOnAll(rows, path, keysOf, end.says)
    end()
    const finished = rows.filter((_, place) => reasons[place] === undefined)
    const results = finished.map(row => filled(done, row))
    const open = rows.flatMap((row, place) => (reasons[place] ? `${nameOf(row)}：${reasons[place]}` : []))
    if (open.length || results.length > FEW) void alert([...results, ...open].join('\n'))
    else toast(results.join('\n'))
    if (rows.length) window.tell()
    if (!windows.includes(window)) return nowOpen(window)?.hears(true)
    if (!open.length) {
      if (!stays()) return window.reload()
      asked.accepted()
    }
    await showFateOf(rows, finished)
  }

  /** Looks up what has become of some rows. Should the list not come now, what is `finished` is gone all the same. */
  async function showFateOf(rows: Row[], finished: Row[]) {
    const gone = new Set(finished.map(list.nameOf))
    list.pages = list.pages.map(rows => rows.filter(row => !gone.has(list.nameOf(row))))
    await renew()
    // What nobody asks about any more has been decided.
    if (!rows.some(list.now)) asked.accepted()
    // Nobody has agreed to what has become of the rest.
    else if (ticked.chosen.value.length < rows.length - finished.length) asked.close()
  }

  /** Asks whether it is to happen. Without ticks it only starts the list anew. */
  async function askFirst(action: Action) {
    const rows = ticked.chosen.value
    if (await agreed(window, seen(rows), action)) await perform(action, rows)
  }

  /** Asks for an opinion on all of them, which may be given any time. */
  function askOpinion(action: Action, on: string) {
    let rows = ticked.chosen.value
    if (!rows.length) return toast('请选择单据!')
    asked.ask(
      () => filled(on, { count: ticked.chosen.value.length }),
      () => seen((rows = ticked.chosen.value)),
      opinion => perform(action, rows, row => ({ ...stepKeys(row), ...opinion })),
    )
  }

  return {
    marks: ticked,
    busy,
    asked,
    run: (action: Action) =>
      alone(async () => (action.opinion ? askOpinion(action, action.opinion) : askFirst(action))),
  }
}
