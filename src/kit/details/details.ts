import { computed, shallowReactive, type Component } from 'vue'
import { documentOf, isTouched, oneAtATime, untouched } from '../../lib/busy'
import {
  ask,
  codeOf,
  NoAnswer,
  rowsOf,
  succeeded,
  textOf,
  refusalOf,
  type Row,
  type Tables,
  type Identity,
} from '../../lib/server'
import { loading } from '../../lib/loading'
import type { PageWindow } from '../../lib/windows'
import { carryOut, type Action } from '../actions'
import { extrasOf, type Opening } from '../list/list'
import type { LineLookUp } from '../list/sublist'
import { opinions, saying, stepKeys } from '../opinion'
import { filled, valuesOf, type PairRows, type Pairs, type Shown } from '../show'
import { totalsOf, type Totals } from '../totals'

/** A part of a bill below its header: more of the header's fields, or the rows of one of its tables. */
export type Section = { title: string } & (
  | {
      pairs: Pairs | PairRows
      figures?: PairRows
      /** Shown also when none of them says anything. */
      always?: true
    }
  | ({
      /** Shown also when the table has no rows. */
      always?: boolean
      /** What is said where there are none. */
      none?: string
    } & (
      | {
          table: string
          line: BillLine
          /** What the user can do to a line, such as ending one that will not be fulfilled. */
          action?: LineAction
          /** Where the user can go from a line. */
          opens?: readonly Door[]
        }
      /** Attached files to open, the steps of the bill's approval, or what draws the rows itself. */
      | { table: string | readonly string[]; shows: 'files' | 'road' | Component<{ rows: Row[] }> }
    ))
)

export interface BillLine {
  /** The field that numbers the line, where its place does not. */
  number?: string
  /** May depend on the bill's header. */
  title: Shown | ((header: Row) => Shown)
  pairs: Pairs | PairRows
  /** Fields that the bill's header holds for all lines. */
  ofHeader?: readonly string[]
  looksUp?: LineLookUp
  holds?: Held
}

/** Rows of another table that belong to a line, because they agree with it in these keys. */
export interface Held {
  title: string
  table: string
  by: readonly string[]
  line: BillLine
}

/** A page with which the user goes on from here; what is done there shows here. */
export interface Door extends Opening {
  label: string
  /** The record that is made there takes the place of this one. */
  turns?: true
}

/** An id may come as a number here and as a text there. */
export const heldBy = ({ table, by }: Held, line: Row, rowsIn: (table: string) => Row[]) =>
  rowsIn(table).filter(row => by.every(key => codeOf(row[key]) === codeOf(line[key])))

/** What can be done to a line, which the server knows by a key of its own. */
export interface LineAction extends Omit<Action, 'kind' | 'opinion'> {
  when: (line: Row) => boolean
  /** The key that names the line, and the line's field that holds it. */
  names: readonly [key: string, from: string]
}

/** What can be done to the whole bill. */
export interface BillAction extends Action {
  when: (header: Row) => boolean
  /**
   * Close: the list starts anew. Stay: the bill is read again, and the list learns of it later. Once: the bill stays
   * as it is shown, and this is not offered again.
   */
  then: 'close' | 'stay' | 'once'
}

export interface DetailsDefinition {
  title: string
  /** The key that names the bill: in what opened the page, and in its actions. */
  id: string
  /** The key in the actions, where it is another. */
  actionId?: string
  /** Tells the document from others of the same controller, as on the list that opens it. */
  kind?: string
  /** None: the row that the opener handed over is shown. */
  load?: string
  /** The key by which it is asked for, where that is not `id`. */
  loadId?: string
  /** The status, shown beside the title. */
  badge?: Shown
  header: Pairs | PairRows
  /** Fields that the header has from the first line, if there is one. */
  ofFirstLine?: readonly string[]
  sections: Section[]
  /** Stands beside the whole bill, behind a tab of its own; `bill` names the other. */
  beside?: { bill: string; section: Section }
  totals?: { table: string; of: Totals }
  actions: BillAction[]
  /** Where 修改 leads, and while it does. */
  edit?: { page: string; when: (header: Row) => boolean; extras?: Row }
  opens?: readonly Door[]
}

export function billDetails(definition: DetailsDefinition, window: PageWindow) {
  const id = window.info[definition.id]
  /** Nobody decides on a document while somebody's decision on it is on its way. */
  const document = documentOf(definition.load ?? '', id, definition.kind)
  const { busy, alone } = oneAtATime(document)
  const asked = opinions(window)

  const { state, load: getOne } = loading(async (): Promise<Tables> => {
    const { load, loadId = 'id' } = definition
    const named = ({ dbName, userName }: Identity) => ({ dbName, userName, [loadId]: id })
    const answer = load
      ? await ask(load, named, { waiting: window })
      : { code: 200, data: { MainTable: [window.info.info as Row] } }
    if (answer.data?.MainTable?.[0]) return answer.data
    throw succeeded(answer) ? new NoAnswer(answer, true, '没有这张单据') : refusalOf(answer)
  })

  const rowsIn = (tables: string | readonly string[]) =>
    [tables].flat().flatMap(table => rowsOf(state.content?.[table]))
  const header = computed<Row>(() => {
    const main = state.content?.MainTable?.[0]
    const [first = main ?? {}] = rowsIn('SubTable')
    const { ofFirstLine = [] } = definition
    return { ...main, ...Object.fromEntries(ofFirstLine.map(key => [key, first[key]])) }
  })

  const tells = (pairs: Pairs | PairRows = []) =>
    [pairs].flat().some(row => valuesOf(row, header.value).some(({ value }) => value))
  /** What has nothing to say is left out. */
  const sections = computed(() =>
    definition.sections.filter(section =>
      'table' in section
        ? section.always || rowsIn(section.table).length
        : section.always || tells(section.pairs) || tells(section.figures),
    ),
  )
  const totals = computed(() => {
    const { table = '', of = {} } = definition.totals ?? {}
    // Of lines that have not come nobody knows the sum.
    return lacks(table) ? [] : totalsOf(of, rowsIn(table))
  })
  /** The server has left a part of the bill out: it is not known to be empty. */
  const lacks = (tables: string | readonly string[]) =>
    !!state.content && [tables].flat().some(table => !(table in state.content!))
  /** What the bill is about stands before all else that it lists. */
  const subject = definition.sections.find(section => 'line' in section && section.always)
  /** Nothing can be done with a bill until it has come, with what it is about. */
  const offered = (when: (header: Row) => boolean) =>
    !!state.content?.MainTable?.[0] &&
    !(subject && 'table' in subject && lacks(subject.table)) &&
    when(header.value)

  /** Asks the user, then the server; gives what has come of it. */
  async function act(
    action: Pick<Action, 'path' | 'confirm' | 'done' | 'kind'>,
    about: Row,
    keys: object = {},
  ) {
    const question = action.confirm && filled(action.confirm, about)
    const named = saying({ [definition.actionId ?? definition.id]: id }, keys)
    const is = await carryOut({ ...action, confirm: question }, named)
    if (is === 'unsure') {
      // The page and the list below show what has come of it; what the user has written stays.
      window.tell()
      asked.close()
      state.content = undefined
      await getOne()
    }
    return is
  }

  const spent = shallowReactive(new Set<BillAction>())

  const perform = (action: BillAction, keys?: object) =>
    alone(async () => {
      const is = await act(action, header.value, keys)
      // The list tells whether what got no answer has happened: this page would look the same.
      if (is === 'unsure' && action.then === 'once') spent.add(action)
      if (is !== 'done') return
      window.tell()
      if (action.then === 'close') window.back()
      else if (action.then === 'stay') window.reload()
      else spent.add(action)
    })

  return {
    state,
    busy,
    asked,
    header,
    sections,
    totals,
    rowsIn,
    lacks,
    subject,
    getOne,
    actions: computed(() => definition.actions.filter(action => offered(action.when) && !spent.has(action))),
    editable: computed(() => !!definition.edit && offered(definition.edit.when)),
    start() {
      if (isTouched(document)) void untouched(document, window).then(getOne)
      else void getOne()
    },
    run(action: BillAction) {
      if (action.opinion) asked.ask(opinion => perform(action, { ...stepKeys(header.value), ...opinion }))
      else return perform(action)
    },
    /** The ERP system's own word, 关闭: does to a line what ends it. */
    guanbi: (action: LineAction, line: Row) =>
      alone(async () => {
        const [key, from] = action.names
        if ((await act(action, line, { [key]: textOf(line[from]) })) !== 'done') return
        window.tell(true)
        window.reload()
      }),
    async open(door: Door, row: Row) {
      const extras = extrasOf(door, row)
      if (!door.turns) return void window.openNew(door.page, extras, () => window.reload())
      const made = await window.answerOf<string>(door.page, extras)
      if (made) window.turnTo({ [definition.id]: made })
    },
    update() {
      if (!definition.edit) return
      const { page, extras } = definition.edit
      window.openNew(page, { id, ...extras }, () => window.reload())
    },
  }
}
