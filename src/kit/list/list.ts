import { computed, reactive, ref, watch } from 'vue'
import { documentOf, isTouched, oneAtATime, touch, untouched } from '../../lib/busy'
import { paging } from '../../lib/paging'
import { ask, codeOf, rowsOf, textOf, type Identity, type CallOptions, type Row } from '../../lib/server'
import { refuse } from '../../lib/tips'
import { loggedIn } from '../../lib/user'
import type { Seen } from '../../lib/watching'
import { nowOpen, windows, type Extras, type PageWindow } from '../../lib/windows'
import { agreed, carryOut, type Action } from '../actions'
import type { ListDefinition, Opening } from '../definitions/list'
import { filtering } from './filter'
import { show } from '../show'
import { newsOfRow, ticking } from './ticks'
import { totalsOf } from '../totals'

export const extrasOf = ({ extras = [], made = {}, whole }: Opening, row: Row): Extras => ({
  ...Object.fromEntries(extras.map(key => [key, textOf(row[key])])),
  ...Object.fromEntries(Object.entries(made).map(([key, shown]) => [key, show(shown, row)])),
  ...(whole && { info: row }),
})

/** One page of a list: the parameters in the order in which every list sends them. */
function askPage(
  { path, device }: ListDefinition,
  page: number,
  status: object,
  filters: object,
  options: CallOptions,
) {
  return ask(path, me => ({ userName: me.userName, ...status, dbName: me.dbName, page, ...filters }), {
    ...options,
    device,
  })
}

/** What rows without an id tell, but for their place: those that tell the same are the same. */
const texts = new WeakMap<Row, string>()
function textOfAll(row: Row) {
  const text = texts.get(row) ?? JSON.stringify({ ...row, RowNumberID: '' })
  texts.set(row, text)
  return text
}

/** By what the rows of a list are known when they come again. */
export const rowsBy =
  ({ id = '', row: { ofLine }, apart = ofLine ? '' : id }: ListDefinition) =>
  (row: Row) =>
    show(apart, row) || textOfAll(row)

export function billList(definition: ListDefinition, window: PageWindow) {
  const { status, tabs = {}, creates = {}, id = '' } = definition
  const codes = Object.values(tabs)
  const state = reactive({
    tab: codes[0] ?? '',
    counts: {} as Record<string, string>,
    totals: {} as Record<string, string>,
    /** Counts how often something done to a bill has had its rows looked up again. */
    renewals: 0,
  })
  const filters = filtering(definition.filters, window, () => void rows.first())

  const inForce = () => {
    const { sends, filters: shown } = definition
    return Object.fromEntries((sends ?? shown.map(({ key }) => key)).map(key => [key, filters.inForce[key]]))
  }

  const { gathers } = definition
  const isTicked = (): boolean => !!ticks?.marks.chosen.value.length
  const rows = paging({
    window,
    async asks(page, options) {
      if (gathers) {
        const answer = await ask(definition.path, {}, options)
        return { ...answer, rows: gathers(answer.data ?? {}) }
      }
      const tab = status ? { [status + 'StatusCode']: state.tab } : {}
      return askPage(definition, page, tab, inForce(), options)
    },
    shown(answer) {
      for (const [label, field] of Object.entries(definition.totals ?? {}))
        state.totals[label] = textOf((answer as unknown as Row)[field])
    },
    nameOf: rowsBy(definition),
    isTicked,
  })

  let latest = 0
  async function getStatusDetail() {
    if (!definition.counts) return
    const question = ++latest
    // A badge without an answer stays as it was.
    const answer = await ask<Row[]>(definition.counts).catch(() => undefined)
    for (const row of question === latest ? rowsOf(answer?.data) : []) {
      const code = codeOf(row[status + 'StatusCode'])
      if (codes.includes(code)) state.counts[code] = textOf(row[status + 'StatusCount'])
    }
  }

  /** What a row's button does at once waits until its user has seen that rows have moved. Below another page none has. */
  const resting = ref(window.round > 0 && window.isOnTop())
  let rested: ReturnType<typeof setTimeout>
  function rest() {
    resting.value = true
    clearTimeout(rested)
    rested = setTimeout(() => (resting.value = false), 1000)
  }
  watch(() => rows.list.moves, rest, { flush: 'sync' })

  /** Rows and counts change to what they are now; the list keeps its place. */
  async function renew(changed?: Row) {
    void getStatusDetail()
    // Rows that are on their way may still tell how it was.
    const suffices = changed && !gathers && !rows.list.loading
    const put = suffices && (await rows.look([changed]).catch(() => undefined))
    if (!put || !put()) await rows.renew(!!gathers)
    state.renewals++
    tellFailure()
  }
  /** Where the rows have not come, the counts may be missing, too. */
  function next() {
    if (rows.list.failed) void getStatusDetail()
    return rows.next()
  }
  /** What the user doesn't see now is tried again when they come back to it, but not from a login that they have left. */
  const tellFailure = () => window.isOnTop() && refuse(rows.list.failed)
  watch(
    () => window.isOnTop(),
    isOnTop => isOnTop && loggedIn() && rows.list.failed && void next().then(tellFailure),
  )

  const nameOf = (row: Row) => show(definition.row.title, row)
  const tabName = () => Object.keys(tabs).find(name => tabs[name] === state.tab) ?? ''
  /** Some rows as they are shown now. */
  const seen = (asked: readonly Row[]): Seen => ({
    name: asked.map(nameOf).join('、'),
    look: () => rows.look(asked),
    news: () =>
      asked.flatMap(row => {
        const is = rows.list.now(row)
        const news = is ? newsOfRow(definition.row, row, is) : ['已不在列表中']
        return news.length ? `${nameOf(row)} ${news.join('，')}` : []
      }),
  })

  /** A list that comes whole doesn't start anew, nor does one whose filters somebody is filling in. */
  const stays = () => !!gathers || filters.open.value
  const ticks = definition.rowsActions && ticking(definition, { window, list: rows.list, renew, seen, stays })

  /**
   * What is done to a bill above the list makes it start anew, but takes nothing from a user who has ticked rows, or has
   * come back by then, perhaps to open the next: for them, as after a mere correction, the rows are looked up again.
   */
  window.hears = (still, row) => {
    if (still || stays() || isTicked()) void renew(row)
    else window.reload()
  }
  const open = (page: string, extras?: Extras, row?: Row) =>
    window.openNew(page, extras, still => nowOpen(window)?.hears(still, row))

  const { busy, alone } = oneAtATime()
  const documentIn = (row: Row) => documentOf(definition.path, row[id], definition.kind)
  /** The row of a document that is being dealt with leads nowhere: what comes of it shows here. */
  const isBusy = (row: Row) => !!definition.rowActions && isTouched(documentIn(row))

  return {
    state,
    list: rows.list,
    filters,
    busy: computed(() => busy.value || resting.value),
    isBusy,
    /** What the server sums up is said of its rows, and goes with them. */
    totals: computed(() => (rows.list.pages.length ? state.totals : {})),
    sums: computed(() => totalsOf(definition.sums ?? {}, rows.list.pages.flat())),
    ticks,
    next,
    refresh: rows.refresh,
    renew,
    start() {
      void getStatusDetail()
      if (definition.choicesFirst) filters.prepare(true)
      // To whoever sees it begin anew, its rows have moved.
      void rows.first().finally(() => resting.value && rows.list.moves++)
      filters.begun()
      if (!definition.choicesFirst) filters.prepare()
    },
    turnTo(tab: string) {
      if (tab === state.tab) return
      state.tab = tab
      void rows.first()
    },
    openRow(row: Row) {
      if (isBusy(row)) return
      const { opens: leads } = definition
      const opens = typeof leads === 'function' ? leads(state.tab, row) : leads
      const page = opens && open(opens.page, extrasOf(opens, row), row)
      if (page) page.status = show(definition.row.badge ?? '', row) || tabName()
    },
    act: (action: Action, row: Row) =>
      alone(async () => {
        if (resting.value) return
        if (isBusy(row)) {
          await untouched(documentIn(row), window)
          return window.reload()
        }
        const named = ({ dbName, userName }: Identity) => ({ dbName, userName, [id]: textOf(row[id]) })
        const is = await touch(
          documentIn(row),
          async () =>
            (await agreed(window, seen([row]), action, row)) && carryOut(window, nameOf(row), action, named),
        )
        if (is === 'refused') void renew(row)
        if (is !== 'done' && is !== 'unsure') return
        // The rows show what has come of it, and so do the pages that led here.
        window.tell()
        nowOpen(window)?.hears(!windows.includes(window), row)
      }),
    /** The buttons that lead to a new record. */
    ways: Object.entries(typeof creates === 'string' ? { 新建: creates } : creates),
    create: (page: string, extras?: Extras) => open(page, extras),
  }
}
