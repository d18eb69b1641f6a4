import { computed, shallowReactive } from 'vue'
import { documentOf, isTouched, oneAtATime, untouched } from '../../lib/busy'
import { loading } from '../../lib/loading'
import {
  ask,
  codeOf,
  refusalOf,
  Refused,
  rowsOf,
  succeeded,
  textOf,
  type Row,
  type Tables,
  type Identity,
} from '../../lib/server'
import type { PageWindow } from '../../lib/windows'
import { carryOut, lookingUp, type Action } from '../actions'
import type { Held, DetailsDefinition, BillAction, LineAction, Door, Section } from '../definitions/details'
import { extrasOf } from '../list/list'
import { opinions, saying, stepKeys } from '../opinion'
import { filled, told } from '../show'
import { totalsOf } from '../totals'
import { rowLeadingTo } from './head'
import { decision } from './road'

/**
 * What a page tells of its document, and lets be done with it. Other fields may change by themselves, such as the time
 * for which an approver has let it wait.
 */
function saidOf(document: Tables, definition: DetailsDefinition, path: string) {
  const header = document.MainTable?.[0] ?? {}
  const besides = [rowLeadingTo(path), decision, 'StepID', 'StepStatusName', 'FullFileName', 'AttachmentGuid']
  // The title of a line may depend on the header. What is looked up on a tap isn't the document's.
  const names = JSON.stringify([definition, besides], (key, value: unknown) =>
    key === 'looksUp' ? undefined : key === 'title' && typeof value === 'function' ? value(header) : value,
  )
  const fields = new Set(names.match(/\w+/g))
  // What can be done to a line says a flag that the definition names.
  const offers = definition.actions.map(({ when }) => when(header))
  const told = (field: string, value: unknown) =>
    Object(value) === value || fields.has(field) ? value : undefined
  return offers + JSON.stringify(document, told)
}

/** An id may come as a number here and as a text there. */
export const heldBy = ({ table, by }: Held, line: Row, rowsIn: (table: string) => Row[]) =>
  rowsIn(table).filter(row => by.every(key => codeOf(row[key]) === codeOf(line[key])))

export function billDetails(definition: DetailsDefinition, window: PageWindow) {
  const id = window.info[definition.id]
  /** Nobody decides on a document while somebody's decision on it is on its way. */
  const document = documentOf(definition.load ?? '', id, definition.kind)
  const { busy, alone } = oneAtATime(document)
  const asked = opinions(window)

  async function read(waiting?: PageWindow): Promise<Tables> {
    const { load, loadId = 'id' } = definition
    const named = ({ dbName, userName }: Identity) => ({ dbName, userName, [loadId]: id })
    const answer = load
      ? await ask(load, named, { waiting })
      : { code: 200, data: { MainTable: [window.info.info as Row] } }
    if (answer.data?.MainTable?.[0]) return answer.data
    throw succeeded(answer) ? new Refused(answer, true, '没有这张单据') : refusalOf(answer)
  }
  const { state, show, load } = loading(() => read(window))
  /** Shows the document as it is `now`, or asks for it. What nobody asks about any more has been decided. */
  async function getOne(now?: Promise<Tables>) {
    await (now ? show(now) : load())
    if (state.content && !definition.actions.some(({ opinion, when }) => opinion && offered(when)))
      asked.accepted()
  }

  const looked = lookingUp(window, () => read())
  /** Whether the document still is what the page shows; else the page, and the list below, show what it is now. */
  async function isAsSeen() {
    const now = looked.now()
    try {
      const [is, was] = [await now, state.content ?? {}].map(it => saidOf(it, definition, window.path))
      if (is === was) return true
    } catch (failure) {
      if (!(failure instanceof Refused)) throw failure
      state.content = undefined
    }
    asked.close()
    window.tell(true)
    await getOne(now)
    return false
  }

  const rowsIn = (tables: string | readonly string[]) =>
    [tables].flat().flatMap(table => rowsOf(state.content?.[table]))
  const header = computed<Row>(() => {
    const main = state.content?.MainTable?.[0]
    const { fromLines = [] } = definition
    const rows = [main, ...rowsIn('SubTable')]
    /** Several numbers may stand in one text already. */
    const said = (key: string) =>
      [...new Set(rows.map(row => textOf(row?.[key])))].flatMap(text => text.split(',')).map(codeOf)
    const all = fromLines.map(key => [key, [...new Set(said(key))].filter(Boolean).join()])
    return { ...main, ...Object.fromEntries(all) } as Row
  })

  /** What has nothing to say is left out. */
  const sections = computed(() =>
    definition.sections.filter(section =>
      'table' in section
        ? section.always || rowsIn(section.table).length
        : section.always || [section.pairs, section.figures].some(pairs => told(pairs, header.value).length),
    ),
  )
  /** The server has left a part of the bill out: it is not known to be empty. */
  const lacks = (section: Section) =>
    'table' in section &&
    !!section.always &&
    !section.optional &&
    [section.table].flat().some(table => state.content?.[table] === undefined)
  /** What the bill is about stands before all else that it lists. Nothing is done or summed up without it. */
  const subject = definition.headerDecides
    ? undefined
    : definition.sections.find(section => 'line' in section && section.always)
  const isWhole = () => !!state.content?.MainTable?.[0] && !(subject && lacks(subject))
  const offered = (when: (header: Row) => boolean) => isWhole() && when(header.value)
  const totals = computed(() => {
    const { table = '', of = {} } = definition.totals ?? {}
    return isWhole() ? totalsOf(of, rowsIn(table)) : []
  })

  /** Asks the user, then the server; gives what has come of it. */
  async function act(
    action: Pick<Action, 'path' | 'confirm' | 'done' | 'kind'>,
    about: Row,
    keys: object = {},
  ) {
    const question = action.confirm && filled(action.confirm, about)
    const named = saying({ [definition.actionId ?? definition.id]: id }, keys)
    const is = await carryOut({ ...action, confirm: question }, named, isAsSeen)
    // Somebody else may have been there first.
    if (is === 'refused') {
      looked.begin()
      await isAsSeen()
    }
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
      if (!keys) looked.begin()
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
      if (isTouched(document)) void untouched(document, window).then(() => getOne())
      else void getOne()
    },
    run(action: BillAction) {
      if (!action.opinion) return perform(action)
      const { opinion: on } = action
      looked.begin()
      asked.ask(
        () => filled(on, header.value),
        opinion => perform(action, { ...stepKeys(header.value), ...opinion }),
      )
    },
    /** The ERP system's own word, 关闭: does to a line what ends it. */
    guanbi: (action: LineAction, line: Row) =>
      alone(async () => {
        const [key, from] = action.names
        looked.begin()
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
      const told = typeof extras === 'function' ? extras(header.value) : extras
      window.openNew(page, { id, ...told }, () => window.reload())
    },
  }
}
