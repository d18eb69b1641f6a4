import { shallowReactive, watch } from 'vue'
import { codeOf, rowsOf, textOf, type Row, type Tables } from '../../lib/server'
import { confirmYes, refuse, toast } from '../../lib/tips'
import type { PageWindow } from '../../lib/windows'
import type { Field, Values } from '../definitions/field'
import type { ScanDefinition } from '../definitions/form'
import type { TableDefinition } from '../definitions/table'
import { scannedCodes, type ScannedCodes } from '../scan/codes'
import type { Scanned } from '../scan/held'
import { NOT_YET } from '../scan/tireless'
import { withBelongings } from './belongings'
import { linesOfCodes } from './linesOfCodes'
import type { Fate } from './unsaved'

/** Nothing can be scanned for such a document, and nothing saved. */
export const NO_GOODS = '单据没有可扫描的货品'
const CHANGED = '扫描的条码有变化，请核对后再保存'

interface Limited extends ScanDefinition {
  /** Only the goods of the bill's document may be scanned. */
  limited?: boolean
}

/** The form on which the codes are scanned. */
interface Surroundings {
  window: PageWindow
  header?: Values
  fields?: readonly Field[]
  /** The table on which the lines stand. */
  table?: Partial<TableDefinition>
  /** What has become of the save of a new bill. */
  save?: () => Fate['save']
}

/**
 * What has been scanned for a bill: its codes, and the lines that the server makes of them. The bill is saved with the id
 * of the batch that holds the codes there, and without lines.
 */
export function scannedGoods(
  definition: Limited,
  { window, header = {}, fields = [], table = {}, save = () => 'none' }: Surroundings,
) {
  const isOpen = window.asNow()
  let limit: Row[] = []
  /** For whom the codes are scanned: what the header tells of it comes back with them. */
  function party() {
    const its = fields.filter(({ key }) => key === definition.counterparty)
    const keys = its.flatMap(({ key, name = key }) => [key, name])
    return Object.fromEntries(keys.map(key => [key, header[key] ?? '']))
  }
  const judged = () => ({
    BaccCode: definition.counterparty ? textOf(header[definition.counterparty]) : '',
    BillCode: definition.billCode,
    LimitMaterialTable: limit,
  })
  /** What the bill came with. */
  let stored: Row[] = []
  let came: Values = {}
  /** Begins with what is stored, or with other codes. What is under way for those before finds nobody. */
  function begin(lines: readonly Row[] = [], scanned?: Scanned) {
    const isHere = () => isOpen() && state.codes === codes
    const mayBeSaved = () => save() !== 'none'
    const codes: ScannedCodes = scannedCodes({ judged, stored, lines, isOpen: isHere, mayBeSaved }, scanned)
    return codes
  }
  const state = shallowReactive({
    /** What is to be scanned for a cited document. */
    hints: [] as string[],
    /** Whether there is anything to scan; not known before the lines are there that limit it. */
    ready: definition.limited ? undefined : true,
    codes: begin(),
  })
  const now = () => state.codes.state
  /** The header names somebody or something else than it did when the lines were stored. */
  const isAnother = (owner: string) => now().codes === stored && codeOf(header[owner]) !== codeOf(came[owner])
  const { lines, news, cards, shown } = linesOfCodes(table, definition.figures, () => now().lines, isAnother)
  watch(news, toast)

  function limitTo(lines: Row[]) {
    limit = lines.map(({ MatInCode }) => ({ MatInCode }))
    // A batch that is limited to nothing would take any goods.
    state.ready = lines.length > 0
  }

  /** What may have been saved takes nothing new until that is known. */
  const isKnown = () => save() === 'none' || save() === 'refused'
  /** A batch that may have been saved is saved again, and for the customer for whom it was judged. */
  const isSettled = () => !isKnown() && !!now().held?.isSent
  // Codes that were taken for one customer may not be another's.
  watch(
    () => judged().BaccCode,
    () => {
      if (isSettled()) return
      state.codes.judgeAnew()
      void state.codes.goOn()
    },
    { flush: 'sync' },
  )
  /** One way at a time: what goes in may be what is to come out. */
  const free = (isOut: boolean) =>
    !!state.ready && isKnown() && (!now().waiting.length || now().isOut === isOut)

  async function scan(isOut: boolean) {
    if (!free(isOut)) return
    const { codes } = state
    const page = !isOut ? 'saoma' : now().held ? 'saomaDel' : 'saomaUpdate'
    await window.answerOf('/kit/' + page, { scanned: codes })
    codes.close()
  }

  return {
    state,
    /** The codes, with the batch that holds them. */
    get codes() {
      return state.codes
    },
    /** How it stands with them. */
    get now() {
      return now()
    },
    /** What the server makes of the codes, numbered and with all their figures. */
    get lines() {
      return lines.value
    },
    get cards() {
      return cards.value
    },
    get news() {
      return news.value
    },
    pairs: table.pairs ?? [],
    asCited: !!definition.asCited,
    free,
    add: () => void scan(false),
    remove: () => void scan(true),
    /** Begins with the lines of a cited document, whose goods are still to be scanned. */
    cite(lines: Row[]) {
      limitTo(lines)
      state.hints = lines.map((line, place) => `${place + 1}、${textOf(line.ReferBarScanningInfo)}`)
    },
    /** Begins with a saved bill: its codes and its lines. */
    edit(bill: Tables) {
      const lines = rowsOf(bill.SubTable)
      came = { ...header }
      stored = rowsOf(bill.InOutBarTable)
      limitTo(lines)
      // A first code would take the place of all goods that nobody has scanned. A bill without any takes whatever comes.
      state.ready = !lines.length === !stored.length
      state.codes = begin(lines)
    },
    /** Goes on with what an earlier visit to the page has left. */
    resume(kept: Scanned) {
      Object.assign(header, withBelongings({ fields, record: header }, kept.party ?? {}))
      state.codes = begin([], kept)
      void state.codes.goOn()
    },
    /** Begins anew. */
    empty() {
      stored = []
      state.codes = begin()
    },
    /** What to go on with after the app has been closed. */
    kept() {
      const scanned = state.codes.kept()
      return scanned && { scanned: { ...scanned, party: party() } }
    },
    /** The bill may have been saved. */
    get isInDoubt() {
      return save() === 'unsure'
    },
    /** Why nobody else can be chosen for a field now, if that is so. */
    whySettled: ({ key, label }: Field) =>
      key === definition.counterparty &&
      isSettled() &&
      `核对后才能更换${label}：列表中已有这些条码的单据，请在该单据中更换；没有，请再点“保存”，然后更换。`,
    /** Very probably it has been: the server has its codes no longer. */
    get isUsedUp() {
      return now().isUsedUp
    },
    /** Whether codes have been scanned, or taken out. */
    unsaved: () =>
      now().waiting.length > 0 || (now().codes !== stored && now().codes.length + stored.length > 0),
    /** Goes on without the codes that wait. */
    async giveUp() {
      if (!(await confirmYes('放弃没有处理的条码吗？')) || !now().waiting.length) return
      const { codes, lines } = now()
      state.codes = begin(lines, codes === stored ? undefined : { ...state.codes.kept()!, waiting: [] })
      void state.codes.goOn()
    },
    /** Whether the page shows what its batch holds, and nothing else than it did. */
    async caughtUp(mayBeUsedUp = false) {
      // What somebody has just scanned comes as no surprise.
      const seen = now().linesOf === now().codes && !now().waiting.length && shown()
      if (mayBeUsedUp) state.codes.renew()
      await state.codes.goOn()
      const isOther = seen && seen !== shown()
      const fault = now().stuck || (isOther ? CHANGED : '')
      if (fault) refuse(now().waiting.length ? NOT_YET : fault)
      // A page that has been left hears no more of them.
      return !fault && state.codes.isTold()
    },
  }
}

export type ScannedGoods = ReturnType<typeof scannedGoods>
