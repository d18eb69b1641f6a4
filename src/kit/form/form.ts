import { computed, reactive, shallowReactive, watch } from 'vue'
import { documentOf, isTouched, oneAtATime, untouched } from '../../lib/busy'
import { formatMoney, sum } from '../../lib/numbers'
import { rowsOf, textOf } from '../../lib/server'
import { alert, confirmYes } from '../../lib/tips'
import { isStillIn, logins } from '../../lib/user'
import type { PageWindow } from '../../lib/windows'
import { withBelongings } from './belongings'
import { chooser } from '../chooser'
import type { Values } from '../definitions/field'
import type { FormDefinition, Save } from '../definitions/form'
import { following } from './effects'
import { formHeader } from './header'
import { fillHeader, loading } from './loading'
import { meanwhile } from './meanwhile'
import type { OpenBill } from './openBill'
import { differs } from './record'
import { fillIn } from './rules'
import { saving } from './saving'
import { scannedGoods } from './scannedGoods'
import { bringUpToDay } from './sources'
import { lineTable, type Table } from './table'
import { linesKept, unsavedBill } from './unsaved'

/**
 * A bill being made or corrected. `loading` brings what it begins with. It has a `header`, and a `table` of lines or more,
 * or goods that are scanned (`scannedGoods`). The header and each `line` are a `record`: its figures follow one another by
 * `rules`, the header and the lines agree by `sums`, what tells of something else changes with that by `belongings`, and
 * all the rest by `effects`. Until the server has it, a new bill stands in `unsaved`, with what has become of its save.
 * `saving` checks it by `checks`, asks about `doubts`, and sends it in the shape that `bodies` gives.
 */
export function billForm(definition: FormDefinition, window: PageWindow) {
  const { header, rules = [], corrects } = definition
  const values = reactive<Values>({})
  /** What stood in the header's fields before the user filled them. */
  const before = reactive<Values>({})
  const state: OpenBill['state'] = shallowReactive({
    stage: 'loading',
    message: '',
    document: {},
    fault: undefined,
    back: 0,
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
  const choosing = chooser(window, { busy })
  const scanned =
    definition.scans &&
    scannedGoods(
      { ...definition.scans, limited: !!(corrects ?? definition.cites) },
      {
        window,
        header: values,
        fields: header,
        table: definitions[0],
        // A correction that is made twice is the same.
        save: () => (corrects ? 'none' : unsaved.state.save),
      },
    )
  const [opened, { round }] = [logins, window]
  const isOpen = () => opened === logins && round === window.round
  const unsaved = unsavedBill(definition, {
    window,
    header: values,
    isOpen,
    content: () => (scanned ? scanned.kept() : linesKept(tables.filter(({ comesBack }) => comesBack))),
    // Who has left a page may have opened it again, with the same bill.
    gone: () => window.isThere() && lookAgain(),
  })
  // At once: a page that starts anew asks what has been kept.
  watch(
    () => scanned?.kept(),
    // Between two codes nobody types. What still changes on a page that has been left is nobody's.
    () => window.isThere() && unsaved.changed(0),
    { flush: 'sync' },
  )
  watch(
    () => scanned?.isUsedUp,
    isUsedUp => isUsedUp && void unsaved.becomes('unsure'),
  )
  const tables: Table[] = definitions.map((table, place) =>
    lineTable(table, {
      above: header,
      header: values,
      before,
      isStored: !!corrects,
      window,
      choosing,
      chosen: (field, line, anew) => follow(field.key, [line], anew),
      added: lines => follow('lines added', lines),
      removed: () => follow('line removed'),
      during: work => during(work),
      // A stored bill can be opened again; what somebody has gathered by hand can't.
      unsaved: table.adds && !corrects ? unsaved : undefined,
      scanned: scanned && !place ? () => scanned.lines : undefined,
    }),
  )
  const documentHeader = () => state.document.MainTable?.[0] ?? {}
  const { follow, during, ended, done } = following(definition.effects ?? [], {
    values,
    write: given => fillIn(values, withBelongings({ fields: header, record: values }, given), rules),
    tables,
    documentHeader,
    leftOut: () => rowsOf(state.document.MainTable).slice(1),
    async choicesOf(key) {
      const field = header.find(field => field.key === key)
      return field ? choosing.choicesOf(field, values) : []
    },
  })
  const enclosed = definition.encloses?.(window)
  /** The lines that come with a cited document. */
  const brought = ({ name, definition, loaded }: Table) =>
    scanned || definition.beginsEmpty ? [] : loaded(rowsOf(state.document[name]))
  /** A kind of lines that this document does not have, and that nobody can add here. */
  const isNoMatter = ({ lines, definition: { cited } }: Table) =>
    (!!definition.oneKind || !!cited) && !lines.length
  const hasEntries = () =>
    (unsaved.state.left && '单据已经保存，但未上传的图片和之后的修改不会保留') ||
    differs(values, before) ||
    tables.some(table => table.unsaved()) ||
    !!scanned?.unsaved() ||
    !!enclosed?.unsaved()
  /** What is stored already would be saved as another bill. */
  function followDay() {
    if (unsaved.state.save !== 'stored') bringUpToDay(values, before, definition.sources)
  }
  /** A bill that another page has taken over, or saved, is gone here. */
  async function lookAgain() {
    if (!busy.value) followDay()
    if (busy.value || !isOpen() || (await unsaved.isHere()) || !isOpen() || !isStillIn()) return
    window.closeAbove()
    window.reload()
    void alert('本页没有保存的明细已在其他窗口中打开、保存或清除，这里不再保留。')
  }
  const open = { window, values, tables, scanned, enclosed, unsaved, state, follow, followDay, done, isOpen }
  const { begin, present } = loading(definition, open)
  const insert = saving(definition, open, meanwhile(definition, open, present))

  return {
    ...formHeader(definition, {
      ...{ values, before, documentHeader, choosing, tables, scanned },
      ...{ follow, during, ended },
    }),
    values,
    tables,
    state,
    unsaved,
    busy,
    scanned,
    enclosed,
    isNoMatter,
    totals: computed(() => {
      // Nothing is summed up of codes that the server has made no lines of yet.
      if (scanned && !scanned.codes.isTold()) return []
      const { altogether: label } = definition
      const totals = tables.flatMap(table => (isNoMatter(table) ? [] : table.totals.value))
      return label
        ? [...totals, { label, value: formatMoney(sum(totals.map(({ value }) => value))) }]
        : totals
    }),
    /** Once more, where what it begins with has not come. */
    begin,
    start() {
      window.beforeBack(unsaved.leave)
      window.entries = {
        unsaved: hasEntries,
        // What a save has become is seen on the pages below.
        kept: () => (busy.value || unsaved.inDoubt) && !!hasEntries(),
        write: unsaved.close,
        lookAgain,
      }
      fillHeader(values, definition, window.info)
      choosing.prepare(header, values)
      if (isTouched(bill)) void untouched(bill, window).then(begin)
      else void begin()
    },
    /**
     * Takes out the lines that came back, so that only those of a cited document are left; what may have been saved makes
     * room for another bill.
     */
    async empty() {
      const { inDoubt } = unsaved
      if (!(await confirmYes(`是否要清空${inDoubt ? '填写的内容' : '全部明细'}？`))) return
      for (const table of tables) if (table.comesBack) table.renew(brought(table))
      scanned?.empty()
      follow('line removed')
      state.back = 0
      await unsaved.becomes('none')
      if (inDoubt) window.reload()
    },
    add: (table: Table) => during(table.add()),
    insert: (way?: Save) =>
      alone(async () => {
        if (state.stage !== 'ready') return
        await insert(way)
      }).then(lookAgain),
  }
}

export type BillForm = ReturnType<typeof billForm>
