import { knownIn } from '../../lib/known'
import { isBlank, isNumber } from '../../lib/numbers'
import { ask, codeOf, outcomeOf, rowsOf, textOf, type Answer, type Row, type Tables } from '../../lib/server'
import { refuse } from '../../lib/tips'
import { storageUser } from '../../lib/user'
import type { Extras } from '../../lib/windows'
import type { Values } from '../definitions/field'
import type { FormDefinition, Origin } from '../definitions/form'
import { isFigure, valueOf } from '../kinds'
import type { OpenBill } from './openBill'
import { asLoaded } from './record'
import type { Table } from './table'
import type { Content } from './unsaved'

/** One header of the first rows of several tables. */
function headerOf(document: Tables, tables: readonly string[]): Row {
  const values = tables.flatMap(name => Object.entries(document[name]?.[0] ?? {}))
  return Object.fromEntries(values.filter(([, value]) => !isBlank(value)).reverse())
}

/** Fills a header: each field from its own source, or from the document's field of that name. */
export function fillHeader(
  values: Values,
  { header, sources = {}, known }: Pick<FormDefinition, 'header' | 'sources' | 'known'>,
  extras: Extras,
  document?: Tables,
) {
  const origin: Origin = { user: storageUser(), extras, document }
  const main: Row = { ...known, ...document?.MainTable?.[0] }
  const stored = (key: string) => {
    const source = sources[key]
    if (source === undefined) return main[key]
    return typeof source === 'string' ? source : source(origin, key)
  }
  for (const field of header) {
    const { key, name } = field
    values[key] = field.trimmed ? codeOf(stored(key)) : valueOf(field, stored(key))
    if (isFigure(field) && !isNumber(values[key])) values[asLoaded(key)] = values[key]
    if (name) values[name] = textOf(stored(name))
  }
}

const CITED = '上次保存没有收到答复，而原单据已不能再引用：单据很可能已经保存，请到列表中核对。'

const NOT_WHOLE = '服务器没有给出完整的单据'

/** How a form comes by what it begins with: a stored bill, cited documents, or lines that were left unsaved. */
export function loading(definition: FormDefinition, bill: OpenBill) {
  const { header, headerIn, corrects, cites, by, defaults, oneKind } = definition
  const device = definition.device === undefined ? undefined : false
  const { window, values, tables, scanned, enclosed, unsaved, state } = bill
  const { id, code } = window.info
  const source = corrects ?? (typeof cites === 'object' ? knownIn(cites, codeOf(code)) : cites)

  const question = (once = false) => outcomeOf(ask(source!, by ?? { id }, { device, once }))
  const withHeader = (data: Tables) => (headerIn ? { ...data, MainTable: [headerOf(data, headerIn)] } : data)

  const fail = (message: string) => void Object.assign(state, { stage: 'failed', message })

  /** A document that lacks its lines would be saved without them. Null says that it has none. */
  function isWhole(data: Tables) {
    const has = (name: string) => name in data
    // Where nothing in particular is cited, only what the server proposes is missing.
    if (!data.MainTable?.[0] && (corrects || id !== undefined || !data.MainTable)) return false
    if (scanned) return (scanned.asCited || has('SubTable')) && (!corrects || has('InOutBarTable'))
    return tables.every(({ name, definition: { optional } }) => optional || has(name))
  }

  /** The ERP system's own word: takes over a document's values. */
  function putvalue({ data }: Answer) {
    if (!data || !isWhole(data)) return false
    // What is refused leaves nothing behind: it will be asked for again.
    if (corrects && enclosed && !enclosed.take(data)) return false
    state.document = withHeader(data)
    fillHeader(values, definition, window.info, state.document)
    const hasLines = ({ name }: Table) => rowsOf(data[name]).length > 0
    if (!scanned)
      for (const table of oneKind ? tables.filter(hasLines).slice(0, 1) : tables) {
        table.take(rowsOf(data[table.name]))
        // Most lines of a stored bill keep the numbers by which the server knows them.
        if (!corrects || table.definition.numberedAnew) table.renumber()
      }
    else if (corrects) scanned.edit(data)
    else scanned.cite(rowsOf(data.SubTable))
    return true
  }

  async function getOne() {
    if (!source) return fail('没有可打开的单据')
    const asked = question()
    // What has become of an earlier save is known before the server says that the document is used up.
    const left = await unsaved.find()
    const { is, answer, reason } = await asked
    if (is === 'refused' || (answer && !answer.data?.MainTable?.[0])) {
      // A bill has been made already. What was said of that stands, where nothing is left to make another of.
      if (!corrects && window.round) return void window.back()
      // The list below still shows the document as it was.
      window.tell(true)
      if (!corrects && unsaved.inDoubt) return void Object.assign(state, { stage: 'used up', message: CITED })
    }
    if (!answer) return fail(reason)
    if (!putvalue(answer)) return fail(NOT_WHOLE)
    state.stage = 'ready'
    bill.follow('loaded')
    goOn(left)
  }

  /** Goes on with what an earlier visit to the page has left. What a document has brought stands among its lines. */
  function goOn({ rows, more = [], scanned: codes }: Content) {
    const kept = rows ? tables.filter(({ comesBack }) => comesBack) : []
    for (const [place, { lines, put }] of kept.entries()) {
      lines.splice(0)
      put(rowsOf([rows, ...more][place]))
    }
    state.back = kept.reduce((count, { lines }) => count + lines.length, 0)
    if (state.back) bill.follow('lines back')
    if (!codes) return
    state.back = codes.codes.length + (codes.isOut ? 0 : codes.waiting.length)
    scanned!.resume(codes)
  }

  async function restore() {
    const left = await unsaved.find()
    state.stage = 'ready'
    goOn(left)
  }

  /** An empty proposal is none. Who is refused one saves without it. */
  async function propose({ path, by, fills }: NonNullable<typeof defaults>) {
    const proposed = header.filter(({ key }) => fills.includes(key))
    const { is, answer, reason } = await outcomeOf(ask(path, by))
    if (answer) {
      const MainTable = [headerOf(answer.data ?? {}, ['MainTable'])]
      fillHeader(values, { ...definition, header: proposed }, window.info, { MainTable })
    } else if (is !== 'refused' && proposed.some(({ key, unsent }) => !unsent && !values[key]))
      return fail(reason)
    else refuse(reason)
    await restore()
  }

  return {
    /** A bill that is neither corrected nor made of documents is made by hand. */
    begin() {
      Object.assign(state, { stage: 'loading', message: '' })
      if (corrects || cites) return getOne()
      return defaults ? propose(defaults) : restore()
    },
    /** The stored bill as it is now, for a save; undefined where it doesn't come, and the user knows why. */
    async present() {
      const { is, answer, reason } = await question(true)
      if (answer?.data && isWhole(answer.data)) return withHeader(answer.data)
      // The pages below still show what is gone.
      if (is === 'refused') window.tell(true)
      refuse(reason || NOT_WHOLE)
    },
  }
}
