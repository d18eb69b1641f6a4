import { computed, shallowReactive } from 'vue'
import { documentOf, isTouched, oneAtATime, untouched } from '../../lib/busy'
import { loading } from '../../lib/loading'
import {
  ask,
  refusalOf,
  Refused,
  rowsOf,
  succeeded,
  textOf,
  type Row,
  type Tables,
  type Identity,
} from '../../lib/server'
import type { Seen } from '../../lib/watching'
import type { PageWindow } from '../../lib/windows'
import { agreed, carryOut, type Action } from '../actions'
import type { DetailsDefinition, BillAction, LineAction, Door, Section } from '../definitions/details'
import { extrasOf } from '../list/list'
import { opinions, saying, stepKeys } from '../opinion'
import { filled, told } from '../show'
import { totalsOf } from '../totals'
import { headerOf, isUncoded, newsOfDocument, withNumbers } from './reading'

export function billDetails(definition: DetailsDefinition, window: PageWindow) {
  const id = window.info[definition.id]
  /** Nobody decides on a document while somebody's decision on it is on its way. */
  const document = documentOf(definition.load ?? '', id, definition.kind)
  const { busy, alone: decide } = oneAtATime(document)
  /** A correction may still be on its way when its user is back: the page then says that it waits. */
  const alone = (work: () => Promise<void>) =>
    isTouched(document) && !busy.value ? untouched(document, window) : decide(work)
  const asked = opinions(window, alone)

  /** What is read without a sign of waiting is read for a decision, which waits for it. */
  async function read(waiting?: PageWindow): Promise<Tables> {
    const { load, loadId = 'id' } = definition
    const named = ({ dbName, userName }: Identity) => ({ dbName, userName, [loadId]: id })
    const answer = load
      ? await ask(load, named, { waiting, once: !waiting })
      : { code: 200, data: { MainTable: [window.info.info as Row] } }
    if (answer.data?.MainTable?.[0]) return answer.data
    throw succeeded(answer) ? new Refused(answer, true, '没有这张单据') : refusalOf(answer)
  }
  const { state, load } = loading(() => read(window))
  /** What nobody asks about any more has been decided. */
  function settle() {
    if (state.content && !definition.actions.some(({ opinion, when }) => opinion && offered(when)))
      asked.accepted()
  }
  async function getOne() {
    await load()
    settle()
  }

  const newsSince = (was: Tables = {}, now = state.content) =>
    now ? newsOfDocument(definition, window.path, was, now) : [state.failed]
  /**
   * Asks for the document again. Where the page would show something else, it does, and so does the list below. A busy
   * server may refuse once what it has.
   */
  async function look() {
    const unlessRefused = (failure: unknown) => {
      if (failure instanceof Refused) return failure
      throw failure
    }
    let now = await read().catch(unlessRefused)
    if (now instanceof Refused) now = await read().catch(unlessRefused)
    return () => {
      if (now instanceof Refused) Object.assign(state, { failed: now.message, content: undefined })
      else if (newsSince(state.content, now).length) state.content = now
      else return
      asked.close()
      settle()
      window.tell(true)
    }
  }
  /** Its header begins with its number or name. */
  const nameOf = () => told(definition.header, header.value)[0]?.value ?? ''
  function seen(): Seen {
    const was = state.content
    return { name: nameOf(), look, news: () => newsSince(was) }
  }

  const rowsIn = (tables: string | readonly string[]) =>
    [tables].flat().flatMap(table => rowsOf(state.content?.[table]))
  const header = computed(() => headerOf(definition, state.content))
  const shown = computed(() => withNumbers(definition, state.content))

  /** What has nothing to say is left out. */
  const sections = computed(() =>
    shown.value.sections.filter(section =>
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

  /** Asks the user, who may have given an opinion already, then the server; gives what has come of it. */
  async function act(action: Omit<Action, 'label'>, about: Row, keys: object = {}) {
    if (!action.opinion && !(await agreed(window, seen(), action, about))) return
    const sent = saying({ [definition.actionId ?? definition.id]: id }, keys)
    const is = await carryOut(window, nameOf(), action, sent)
    // Somebody else may have been there first.
    if (is === 'refused') (await look())()
    if (is === 'unsure') {
      // The page and the list below show what has come of it; what the user has written stays.
      window.tell(true)
      asked.close()
      state.content = undefined
      await getOne()
    }
    return is
  }

  const spent = shallowReactive(new Set<BillAction>())

  async function perform(action: BillAction, keys?: object) {
    const is = await act(action, header.value, keys)
    // The list tells whether what got no answer has happened: this page would look the same.
    if (is === 'unsure' && action.then === 'once') spent.add(action)
    if (is !== 'done') return
    window.tell(action.then === 'once')
    if (action.then === 'close') window.back()
    else if (action.then === 'stay') window.reload()
    else spent.add(action)
  }

  return {
    state,
    busy,
    asked,
    header,
    shown,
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
      if (!action.opinion) return alone(() => perform(action))
      const { opinion: on } = action
      asked.ask(
        () => filled(on, header.value),
        seen,
        opinion => perform(action, { ...stepKeys(header.value), ...opinion }),
      )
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
      const { page, typed, extras } = definition.edit
      const told = typeof extras === 'function' ? extras(header.value) : extras
      const leadsTo = (isUncoded(state.content) && typed) || page
      window.openNew(leadsTo, { id, ...told }, () => window.reload())
    },
  }
}
