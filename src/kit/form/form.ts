import { computed, reactive, shallowReactive, watch, type Component } from 'vue'
import { documentOf, isTouched, oneAtATime, untouched } from '../../lib/busy'
import { sum } from '../../lib/numbers'
import { codeOf, textOf, type ask, type Row, type Tables } from '../../lib/server'
import { confirmYes, toast } from '../../lib/tips'
import type { PageWindow } from '../../lib/windows'
import { scanBatch, type BatchDefinition, type ScanBatch } from './batch'
import type { Body } from './bodies'
import { left, whileTyping, type Checks } from './checks'
import { chooser } from '../chooser'
import type { BillLine } from '../details/details'
import { doubtOf, type Doubt } from './doubt'
import { following, type Effect } from './effects'
import type { Field, Values } from '../fields'
import { loading } from './loading'
import { differs } from './record'
import { asTyped, change, type Rule } from './rules'
import { saving } from './saving'
import type { PairRows, Pairs } from '../show'
import { fillHeader, type Sources } from './sources'
import { lineTable, type Line, type Table, type TableDefinition } from './table'

export interface Save {
  /** None: the record goes to the page that opened this one, and is saved there. */
  path?: string
  /** What the button says, where that is not 保存. */
  label?: string
  done: string
  /**
   * Afterwards the page starts anew for the next bill, closes, or gives way to a list. A new record can be handed
   * to the page that opened this one, or be shown above it by the page that knows it by the field `by`.
   */
  then: 'again' | 'close' | 'hand over' | { list: string } | { shows: string; by: string }
}
export const inserts = (path: string, then: Save['then']): Save => ({ path, done: '创建成功!', then })
export const updates = (path: string, then: Save['then'] = 'close'): Save => ({
  path,
  done: '修改成功!',
  then,
})

/** Lines of a document that are read here, not changed. */
export interface ShownTable {
  title: string
  table: string
  line: BillLine
  /** Left out where the document has none. */
  ifAny?: true
}

/** What goes with a bill, such as photos: the bill names it, and it is stored once the bill is. */
export interface Enclosed {
  /** Draws it; gets it as `enclosed`. */
  view: Component
  /** What the button says once the bill is stored, and only this is left. */
  again: string
  /** Begins with what a stored bill has; false when the bill does not say. */
  take(document: Tables): boolean
  /** Resolves when it can be named in the bill. */
  ready(): Promise<unknown>
  /** How the bill names it, as tables of its own. */
  tables(): Record<string, Row[]>
  /** Whether some of it is not stored. */
  unsaved(): boolean
  /** Stores it once the bill has been saved, or again what was refused then; gives the reason where something is left. */
  store(isSaved: boolean): Promise<string | undefined>
}

/** A bill being made or corrected: a header and any number of tables with lines. */
export interface FormDefinition<Key extends string = string> {
  title: string
  /** It is worked with gloves on: what is tapped is larger. */
  large?: true
  /** The stored bill that is corrected. */
  corrects?: string
  /** What names the document in the question for it, where that is not its id. */
  by?: Parameters<typeof ask>[1]
  /** The documents from which a new bill is made, by their cite code where there are several kinds. */
  cites?: string | Record<string, string>
  /** Tables whose first rows make the document's header: what one leaves open the next one tells. */
  headerIn?: readonly string[]
  /** What is known before the server has been asked anything. */
  known?: Row
  /** Proposes values for a new record; whoever gets none fills them in. */
  defaults?: { path: string; by: Row; fills: readonly string[] }
  /** What is told of them above the fields. */
  shows?: Pairs | PairRows
  /** Tables of the document that are shown below everything else. */
  tells?: readonly ShownTable[]
  header: readonly Field<Key>[]
  /** Fields that stand first, though others are sent before them. */
  first?: readonly NoInfer<Key>[]
  /** The heading of what is seldom looked at: it stands folded below the lines. */
  last?: string
  /** Where fields get their values from that do not take them from the document. */
  sources?: Sources
  /** How the figures of the header follow from one another. */
  rules?: readonly Rule[]
  checks?: Checks<NoInfer<Key>>
  lines?: TableDefinition | readonly TableDefinition[]
  /** A document has lines of one kind: of its tables the first one that has any. */
  oneKind?: true
  /** What the totals of all tables make up together is called. */
  altogether?: string
  /** What is said of a bill without lines of its own, where there must be some. */
  needsLines?: string
  encloses?: (window: PageWindow) => Enclosed
  /** The lines of the first table are made by the server from scanned codes. */
  batch?: BatchDefinition
  effects?: readonly Effect[]
  body?: Body
  /** The server is not told from which device the bill is made, or only when it is saved. */
  device?: false | 'for the save'
  saves: Save
  /** A second button, that goes further. */
  alsoSaves?: Save
}

/** Why a form can't be saved, and where. */
export interface Fault {
  message: string
  field?: string
  line?: Line
}

/** A form that is open, as those see it who load and save it. */
export interface OpenBill {
  window: PageWindow
  values: Values
  tables: readonly Table[]
  /** The scanned codes from which the server makes the lines. */
  batch?: ScanBatch
  enclosed?: Enclosed
  /** Kept of a new bill; what is corrected can be saved twice. */
  doubt?: Doubt
  state: {
    stage: 'loading' | 'ready' | 'failed'
    message: string
    /** The loaded document. */
    document: Tables
    fault?: Fault
    /** How many lines have come back from an earlier visit. */
    back: number
    /** A save got no answer: there may be a bill already. */
    unsure: boolean
    /** There is a new bill, and something that goes with it is still to be stored: what is said of that. */
    made: string
  }
  follow(moment: string): void
  /** Resolves when everything has ended that a save must wait for: true when nothing failed. */
  done(): Promise<boolean>
}

export function billForm(definition: FormDefinition, window: PageWindow) {
  const { header, rules = [], checks = {}, corrects } = definition
  const values = reactive<Values>({})
  /** What stood in the header's fields before the user filled them. */
  const before = reactive<Values>({})
  function enter({ key }: Field, given: Values, following = rules) {
    before[key] ??= textOf(values[key])
    change(values, given, following)
  }
  const state: OpenBill['state'] = shallowReactive({
    stage: 'loading',
    message: '',
    document: {},
    fault: undefined,
    back: 0,
    unsure: false,
    made: '',
  })
  /** What is marked as wrong stays so until it changes. */
  watch(
    () => {
      const { fault } = state
      return [fault, fault?.field && (fault.line?.row ?? values)[fault.field]] as const
    },
    ([fault], [before]) => {
      if (fault === before) state.fault = undefined
    },
  )
  /** What is filled in here is nobody else's to save meanwhile, also when the page is left and opened again. */
  const { id = JSON.stringify(window.info) } = window.info
  const definitions = [definition.lines ?? []].flat()
  const bill = corrects ? documentOf(corrects, id) : `${window.path} ${textOf(id)}`
  const { busy, alone } = oneAtATime(bill)
  const doubt = corrects || window.holdsRecord ? undefined : doubtOf(window)
  const choosing = chooser(window, { busy })
  const batch = definition.batch && scanBatch(definition.batch, window, values, definitions[0]?.place)
  const tables = definitions.map((table, place) =>
    lineTable(table, {
      header: values,
      window,
      choosing,
      chosen: (field, line, anew) => follow(field.key, [line], anew),
      removed: () => follow('line removed'),
      scanned: batch && !place ? () => batch.state.lines : undefined,
    }),
  )
  const { follow, during, done } = following(definition.effects ?? [], {
    values,
    write: given => change(values, given, rules),
    tables,
    documentHeader: () => state.document.MainTable?.[0] ?? {},
    async choicesOf(key) {
      const field = header.find(field => field.key === key)
      return field ? choosing.choicesOf(field, values) : []
    },
  })
  const enclosed = definition.encloses?.(window)
  /** A kind of lines that this document does not have, and that nobody can add here. */
  const isNoMatter = ({ lines, definition: { cited } }: Table) =>
    (!!definition.oneKind || !!cited) && !lines.length
  const open: OpenBill = { window, values, tables, batch, enclosed, doubt, state, follow, done }
  const unsaved = () =>
    differs(values, before) ||
    tables.some(table => table.unsaved()) ||
    !!batch?.unsaved() ||
    !!enclosed?.unsaved()
  const { getOne, begin } = loading(definition, open)
  const insert = saving(definition, open)

  return {
    values,
    tables,
    state,
    busy,
    batch,
    enclosed,
    isNoMatter,
    totals: computed(() => {
      const { altogether: label } = definition
      const totals = tables.flatMap(table => (isNoMatter(table) ? [] : table.totals.value))
      return label ? [...totals, { label, value: sum(totals.map(({ value }) => value)) }] : totals
    }),
    /** What the record has of some fields stays as it is, and what another field decides. Blanks alone are nothing. */
    asGiven(field: Field): Field {
      const [by, code] = field.fixedBy ?? []
      const isStored = field.stays && codeOf(state.document.MainTable?.[0]?.[field.key])
      return isStored || (by && codeOf(values[by]) === code) ? { ...field, editor: undefined } : field
    },
    getOne,
    start() {
      const write = () => tables.forEach(({ draft }) => draft?.flush())
      window.beforeBack(write)
      // What a save has become is seen on the pages below.
      window.entries = { unsaved, kept: () => (busy.value || state.unsure) && unsaved(), write }
      fillHeader(values, definition, window.info)
      choosing.prepare(header)
      if (isTouched(bill)) void untouched(bill, window).then(begin)
      else void begin()
    },
    /** The user typed into the header, or switched something. */
    type(field: Field, value: string | number) {
      enter(field, { [field.key]: asTyped(value, field, values) }, whileTyping(rules, checks, field))
    },
    /** The user is done with a field: a number is put in order as it will be sent. */
    leave(field: Field) {
      const { value, refused, following } = left(rules, checks, field, values)
      change(values, { [field.key]: value }, following)
      if (refused) toast(refused)
      else follow(field.key)
    },
    async fill(field: Field) {
      const choice = await choosing.fill(field, values)
      if (!choice) return
      const former = codeOf(values[field.key])
      enter(field, choice)
      follow(field.key, [], codeOf(choice[field.key]) !== former)
    },
    /** Takes a choice out again. */
    clear(field: Field) {
      const { key, name } = field
      enter(field, { [key]: '', ...(name && { [name]: '' }) })
      toast('已清空')
      follow(key)
    },
    /** Takes out the lines that came back; what may have been saved makes room for another bill. */
    async empty() {
      const what = state.unsure ? '填写的内容' : '全部明细'
      if (!(await confirmYes(`是否要清空${what}？`))) return
      for (const { draft, renew } of tables)
        if (draft) {
          renew([])
          draft.flush()
        }
      follow('line removed')
      state.back = 0
      if (!state.unsure) return
      doubt?.note(false)
      window.reload()
    },
    add: (table: Table) =>
      during(
        table.add().then(added => {
          if (added.length) follow('lines added', added)
          return added
        }),
      ),
    insert: (way?: Save) => alone(async () => (state.stage === 'ready' ? insert(way) : undefined)),
  }
}

export type BillForm = ReturnType<typeof billForm>
