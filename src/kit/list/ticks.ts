import { watch } from 'vue'
import { documentOf, isTouched, oneAtATime, touch } from '../../lib/busy'
import { marks } from '../../lib/marks'
import type { Paging } from '../../lib/paging'
import { change, codeOf, outcomeOf, type Row } from '../../lib/server'
import { alert, confirmAction, dismissDialog, toast, waiting } from '../../lib/tips'
import { windows, type PageWindow } from '../../lib/windows'
import { lookingUp, type Action } from '../actions'
import type { ListDefinition } from '../definitions/list'
import { opinions, saying, stepKeys } from '../opinion'
import { filled, show, told } from '../show'

/** Toasts that can be read while they stand. */
const FEW = 3

const UNSURE = '没有收到答复，可能已经生效'
const AFTER_IT = '没有处理，因为前一张没有收到答复'
const LEFT = '没有处理，因为已离开列表'

/**
 * The ticks of a list. Rows that are asked for again keep theirs where they still say the same, else they are `lost`; in
 * a list that begins anew nothing is ticked.
 */
export function ticksOf(
  list: Paging,
  many: boolean,
  said: (row: Row) => unknown = () => '',
  lost: (rows: Row[]) => void = () => {},
) {
  const ticked = marks<Row>(many, () => list.pages.flat())
  let { round } = list
  watch(
    () => list.pages,
    (pages, before) => {
      const former = new Map(before.flat().flatMap(row => (ticked.has(row) ? [[list.nameOf(row), row]] : [])))
      if (former.size && pages.length && round === list.round) {
        for (const row of pages.flat()) {
          const it = former.get(list.nameOf(row))
          if (it && it !== row && said(it) === said(row)) ticked.mark(row)
          if (ticked.has(row)) former.delete(list.nameOf(row))
        }
        if (former.size) lost([...former.values()])
      }
      round = list.round
    },
    { flush: 'sync' },
  )
  return ticked
}

/** All that a row shows, and the step on which its document waits: nobody decides on what they haven't seen. */
export const saidBy =
  ({ badge = '', pairs, more }: ListDefinition['row']) =>
  (row: Row) =>
    JSON.stringify([show(badge, row), told(pairs, row), told(more, row), stepKeys(row)])

/** What is ticked in a list, and what is done to it. */
export function ticking(
  { id = '', row: card, gathers }: ListDefinition,
  window: PageWindow,
  list: Paging,
  renewed: () => Promise<unknown>,
  look: () => Promise<unknown>,
) {
  /** What is no longer as it was ticked is `lost` while its user reads the question. */
  const looked = lookingUp(window, look)
  const ticked = ticksOf(list, true, saidBy(card), lost)
  const { busy, alone } = oneAtATime()
  const asked = opinions(window)
  const nameOf = (row: Row) => show(card.title, row)
  /** A question about the ticked rows is being read. */
  let asking = false
  /** Documents of which the user has just been told what became of them. */
  let reported = new Set<unknown>()

  /** A question about documents that are no longer what was ticked has nothing to ask any more. */
  function lost(rows: Row[]) {
    const news = rows.filter(row => !reported.has(list.nameOf(row)))
    if ((asking || asked.state.open) && news.length) {
      if (asking) dismissDialog()
      void alert(`单据已有变化，请核对后重新选择：${news.map(nameOf).join('、')}`)
    }
    asking = false
    asked.close()
  }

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
    let isSilent = false
    return Promise.all(
      rows.map((row, place) => {
        const path = filled(action, row)
        const document = documentOf(path, row[id])
        if (isTouched(document)) return '正在处理'
        const turn = before
        before = touch(document, async () => {
          await turn
          // A server that hangs would take a minute for each.
          if (isSilent) return AFTER_IT
          if (rows.length > FEW) say(`正在处理 ${place + 1}/${rows.length}`)
          const reason = await act(row, path, keysOf(row))
          isSilent = reason === UNSURE
          return reason
        })
        return before
      }),
    )
  }

  /** Does something to the ticked rows. Those that are not done keep their ticks, and are named. */
  async function perform({ path, done }: Action, keysOf: (row: Row) => object = () => ({})) {
    const end = waiting(window)
    const rows = [...ticked.chosen.value]
    const reasons = await actOnAll(rows, path, keysOf, end.says)
    end()
    const finished = rows.filter((_, place) => reasons[place] === undefined)
    const results = finished.map(row => filled(done, row))
    const open = rows.flatMap((row, place) => (reasons[place] ? `${nameOf(row)}：${reasons[place]}` : []))
    if (open.length || results.length > FEW) void alert([...results, ...open].join('\n'))
    else toast(results.join('\n'))
    if (rows.length) window.tell()
    if (!windows.includes(window)) return
    if (!open.length) {
      if (!gathers) return window.reload()
      asked.accepted()
    }
    await showFateOf(rows, finished)
  }

  /** Looks up what has become of some rows. Should the list not come now, what is `finished` is gone all the same. */
  async function showFateOf(rows: Row[], finished: Row[]) {
    const namesOf = (rows: Row[]) => new Set(rows.map(list.nameOf))
    const gone = namesOf(finished)
    // What goes with its tick is told as changed by somebody else.
    for (const row of ticked.chosen.value) if (gone.has(list.nameOf(row))) ticked.mark(row)
    list.pages = list.pages.map(rows => rows.filter(row => !gone.has(list.nameOf(row))))
    reported = namesOf(rows)
    await renewed()
    // What nobody asks about any more has been decided.
    if (!list.pages.flat().some(row => reported.has(list.nameOf(row)))) asked.accepted()
    reported.clear()
  }

  /** Asks whether it is to happen. Without ticks it only starts the list anew. */
  async function askFirst(action: Action) {
    asking = true
    looked.begin()
    try {
      if (action.confirm && !(await confirmAction(action.confirm, action.kind))) return
      await looked.now()
      if (asking) await perform(action)
    } finally {
      asking = false
    }
  }

  /** Asks for an opinion on all of them, which may be given any time. */
  function askOpinion(action: Action, on: string) {
    if (!ticked.chosen.value.length) return toast('请选择单据!')
    looked.begin()
    asked.ask(
      () => filled(on, { count: ticked.chosen.value.length }),
      opinion =>
        alone(async () => {
          await looked.now()
          if (asked.state.open) await perform(action, row => ({ ...stepKeys(row), ...opinion }))
        }),
    )
  }

  return {
    marks: ticked,
    busy,
    asked,
    /** Whether somebody is deciding on the rows, who must not lose them now. */
    inUse: () => busy.value || asked.state.open,
    run: (action: Action) =>
      alone(async () => (action.opinion ? askOpinion(action, action.opinion) : askFirst(action))),
  }
}
