import { computed, reactive } from 'vue'
import { oneAtATime } from '../lib/busy'
import { ask, codeOf, NoAnswer, succeeded, textOf, type Answer, type Row } from '../lib/server'
import { runtimeStorage } from '../lib/stores'
import { confirm, toast } from '../lib/tips'
import type { PageWindow } from '../lib/windows'
import { opinions, stepKeys } from './opinion'
import { filled, show, type PairRows, type Pairs, type Shown } from './show'
import { totalsOf, type Totals } from './totals'

/** A part of a bill below its header: more of the header's fields, or the rows of one of its tables. */
export type Section = { title: string } & (
  | { pairs: Pairs | PairRows; figures?: PairRows }
  | ({
      table: string
      /** Shown also when the table has no rows. */
      always?: boolean
    } & (
      | {
          line: BillLine
          /** Lets the user end a line that will not be fulfilled. */
          close?: LineClose
        }
      /** Attached files to open, or the steps of the bill's approval. */
      | { shows: 'files' | 'road' }
    ))
)

export interface BillLine {
  /** The field that numbers the line, where its place does not. */
  number?: string
  /** May depend on the bill's header. */
  title: Shown | ((header: Row) => Shown)
  pairs: Pairs | PairRows
  holds?: Held
}

/** Rows of another table that belong to a line, because they agree with it in these keys. */
export interface Held {
  title: string
  table: string
  by: readonly string[]
  line: BillLine
}

export interface LineClose {
  path: string
  /** The key that names the line, and the line's field that holds it. */
  key: string
  from: string
  goods: Shown
  when: (line: Row) => boolean
}

export interface Action {
  label: string
  path: string
  when: (header: Row) => boolean
  /** Asked before it happens; the bill's fields stand in braces. */
  confirm?: string
  /** The user gives an opinion, which is sent along. */
  opinion?: true
  done: string
  /** Close: the list starts anew. Stay: the bill is read again, and the list learns of it later. */
  then: 'close' | 'stay'
}

export interface DetailsDefinition {
  title: string
  /** The key that names the bill, in what opened the page and in every action. */
  id: string
  /** The key in the actions, where it is another. */
  actionId?: string
  /** None: what the opener handed over is shown. */
  load?: string
  /** The status, shown beside the title. */
  badge?: Shown
  header: Pairs | PairRows
  sections: Section[]
  /** Stands beside the whole bill, behind a tab of its own; `bill` names the other. */
  beside?: { bill: string; section: Section }
  totals?: { table: string; of: Totals }
  actions: Action[]
  /** Where 修改 leads, and while it does. */
  edit?: { page: string; when: (header: Row) => boolean; extras?: Row }
}

export type Bill = Answer['data']

export function billDetails(definition: DetailsDefinition, window: PageWindow) {
  const id = window.info[definition.id]
  const state = reactive({ bill: undefined as Bill | undefined, failed: '' })
  const { busy, alone } = oneAtATime()
  const asked = opinions(window)
  let gaibian = 0

  const header = computed<Row>(() => state.bill?.MainTable?.[0] ?? {})
  const rowsOf = (table: string) => state.bill?.[table] ?? []

  const sections = computed(() =>
    definition.sections.filter(
      section => !('table' in section) || section.always || rowsOf(section.table).length,
    ),
  )
  const totals = computed(() => {
    const { table, of } = definition.totals ?? { table: '', of: {} }
    return totalsOf(of, rowsOf(table))
  })
  /** Until a bill has come nothing can be done with it. */
  const offered = (when: (header: Row) => boolean) => !!state.bill?.MainTable?.[0] && when(header.value)

  async function getOne() {
    if (!definition.load) return void (state.bill = { MainTable: [window.info] })
    state.failed = ''
    try {
      const answer = await ask(definition.load, ({ dbName, userName }) => ({ dbName, userName, id }), {
        waiting: true,
      })
      if (answer.data?.MainTable?.[0]) state.bill = answer.data
      else state.failed = answer.message || '没有这张单据'
    } catch (failure) {
      if (!(failure instanceof NoAnswer)) throw failure
      state.failed = failure.message
    }
  }

  /** Asks the user, then the server; true when it is done. */
  async function act(path: string, question: string | undefined, done: string, keys: object = {}) {
    if (question && !(await confirm(question))) return false
    const answer = await ask(path, { [definition.actionId ?? definition.id]: id, ...keys })
    toast(succeeded(answer) ? done : answer.message)
    return succeeded(answer)
  }

  const perform = ({ path, confirm, done, then }: Action, keys?: object) =>
    alone(async () => {
      if (!(await act(path, confirm && filled(confirm, header.value), done, keys))) return
      if (then === 'close') {
        gaibian = 1
        window.back()
      } else {
        runtimeStorage.setItem('change', '1')
        window.reload()
      }
    })

  return {
    state,
    busy,
    asked,
    header,
    sections,
    totals,
    rowsOf,
    /** An id may come as a number here and as a text there. */
    heldBy: ({ table, by }: Held, line: Row) =>
      rowsOf(table).filter(row => by.every(key => codeOf(row[key]) === codeOf(line[key]))),
    getOne,
    actions: computed(() => definition.actions.filter(action => offered(action.when))),
    editable: computed(() => !!definition.edit && offered(definition.edit.when)),
    start() {
      window.beforeBack(() => window.fireOpener('chehui', { gaibian }))
      window.on<{ gai?: number }>('xiugai', saved => {
        if (saved.gai === 1) window.reload()
      })
      void getOne()
    },
    run(action: Action) {
      if (action.opinion) asked.ask(opinion => perform(action, { ...stepKeys(header.value), ...opinion }))
      else return perform(action)
    },
    /** Ends one line of the bill. */
    guanbi: ({ path, key, from, goods }: LineClose, line: Row) =>
      alone(async () => {
        const question = `确认要关闭货品${show(goods, line)}吗？`
        if (await act(path, question, '关闭成功!', { [key]: textOf(line[from]) })) window.reload()
      }),
    update() {
      if (definition.edit) window.openNew(definition.edit.page, { id, ...definition.edit.extras })
    },
  }
}
