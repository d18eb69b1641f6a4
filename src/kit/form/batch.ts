import { shallowReactive } from 'vue'
import { isZero, type Amount } from '../../lib/numbers'
import {
  accepted,
  outcomeOf,
  refusalOf,
  Refused,
  report,
  rowsOf,
  succeeded,
  textOf,
  type Row,
  type Tables,
} from '../../lib/server'
import { alert, confirmYes, refuse, toast } from '../../lib/tips'
import type { PageWindow } from '../../lib/windows'
import type { Values } from '../definitions/field'
import type { BatchDefinition } from '../definitions/form'
import { createData, newBatch, serverData } from '../scan/calls'
import type { Visit } from '../scan/visit'

/** What the server holds of a batch: its codes, and the lines that it makes of them. */
async function contentOf(Guid: string) {
  const answer = await serverData(Guid)
  if (!succeeded(answer)) throw refusalOf(answer)
  const { BarDetailTable: codes, BarSummaryTable: lines } = answer.data ?? {}
  if (codes === undefined || lines === undefined)
    throw new Refused(answer, true, '服务器没有给出完整的扫码结果')
  return { codes: rowsOf(codes), lines: rowsOf(lines) }
}

interface Limited extends BatchDefinition {
  /** Only the goods of the bill's document may be scanned. */
  limited?: boolean
}

/**
 * The scanned codes behind a bill, and the lines that the server makes of them. The bill is saved with the
 * batch's id and without lines. `header` holds the values of the bill's form, `number` numbers its lines.
 */
export function scanBatch(definition: Limited, window: PageWindow, header: Values = {}, number = '') {
  const state = shallowReactive({
    Guid: '',
    codes: [] as Row[],
    lines: [] as Row[],
    /** What is to be scanned for a cited document. */
    hints: [] as string[],
    /** Whether there is anything to scan; not known before the lines are there that limit it. */
    ready: definition.limited ? undefined : true,
    /** Whether the page has caught up with its batch. */
    read: 'done' as 'done' | 'under way' | 'failed',
    /**
     * While the scanner fills a new batch, and after the app has been closed meanwhile: that batch and the one before
     * it, if any. The page's is the first that holds codes.
     */
    inQuestion: [] as string[],
  })
  let limit: Row[] = []
  /** The codes that the bill came with. */
  let stored = state.codes
  /** What an earlier visit to the page has left: a code that was under way then may have come since. */
  let resumed: string[] = []
  /** The page shows codes that are in no batch, such as those of a saved bill. */
  const withoutBatch = () => state.codes.length > 0 && !state.Guid
  const itsCodes = () => state.codes.map(({ BasicBarcode, Quantity }) => ({ BasicBarcode, Quantity }))

  /** A line that the server has made, with its figures under all their names. */
  function known(line: Row): Row {
    const whole = { ...line }
    for (const names of definition.figures ?? []) {
      const name = names.find(name => !isZero(line[name] as Amount))
      for (const other of names) if (name && isZero(line[other] as Amount)) whole[other] = line[name]
    }
    return whole
  }
  const numbered = (lines: Row[]) =>
    lines.map((line, place) => ({ ...known(line), ...(number && { [number]: place + 1 }) }))

  function limitTo(lines: Row[]) {
    limit = lines.map(({ MatInCode }) => ({ MatInCode }))
    // A batch that is limited to nothing would take any goods.
    state.ready = lines.length > 0
  }

  /** Begins with the lines of a cited document, whose goods are still to be scanned. */
  function cite(lines: Row[]) {
    limitTo(lines)
    state.hints = lines.map((line, place) => `${place + 1}、${textOf(line.ReferBarScanningInfo)}`)
  }

  /** Begins with a saved bill: its codes and its lines. */
  function edit(bill: Tables) {
    const codes = rowsOf(bill.InOutBarTable)
    const lines = rowsOf(bill.SubTable)
    limitTo(lines)
    // A first code would take the place of all goods that nobody has scanned.
    if (!codes.length) state.ready = false
    Object.assign(state, { codes, lines: numbered(lines) })
    stored = codes
  }

  const texts = (field: string) => state.codes.map(code => textOf(code[field]).trim())
  /** What a new batch begins with. */
  const beginning = () => ({
    BaccCode: definition.counterparty ? textOf(header[definition.counterparty]) : '',
    BasicBarcodeArr: texts('BarcodeDetails'),
    ...(definition.limited && { LimitMaterialTable: limit }),
    OldBarcodeArr: texts('BasicBarcode'),
    ...(definition.billCode && { BillCode: definition.billCode }),
  })
  const free = () => !!state.ready && !state.inQuestion.length && state.read === 'done'
  /** The page's batch, unless nothing is left in it. */
  const inUse = () => (state.codes.length || state.read !== 'done' ? state.Guid : '')

  const openScanner = async (page: string, extras: object) =>
    visited(await window.answerOf<Visit>(page, { ...extras }))

  function fillAnother(page: string, extras = {}) {
    const Guid = newBatch()
    state.inQuestion = [Guid, inUse()]
    void openScanner(page, { Guid, ...beginning(), ...extras })
  }

  function add() {
    if (free()) fillAnother('/kit/saoma')
  }

  /** Codes are taken out of the page's batch, or out of a new one that begins with them. */
  function remove() {
    if (!free()) return
    if (withoutBatch()) return fillAnother('/kit/saomaUpdate', { InOutBarTable: itsCodes() })
    // Nobody misses codes when all have been taken out.
    state.inQuestion = [state.Guid, '']
    void openScanner('/kit/saomaDel', { Guid: state.Guid, BasicBarcodeArr: texts('BarcodeDetails') })
  }

  let reading: Promise<unknown> = Promise.resolve()
  /** A visit that changed nothing costs nothing: the page keeps the batch it had. */
  function visited(visit?: Visit) {
    if (!visit) return void (state.inQuestion = [])
    state.read = 'under way'
    reading = visit.changed.then(async changed => {
      if (changed) {
        resumed = []
        return read(visit.Guid).catch(report)
      }
      Object.assign(state, { inQuestion: [], read: 'done' })
      if (visit.Guid === state.Guid && (await renewed())) toast('扫码批次已重新建立，请再次扫码移除')
    })
  }

  /** What the page shows is what will be saved; until it has been read, nothing is. */
  async function read(Guid = state.Guid): Promise<void> {
    Object.assign(state, { Guid, read: 'under way' })
    try {
      const { codes, lines } = await contentOf(Guid)
      if (!lines.length && state.inQuestion.length) {
        const [, ...former] = state.inQuestion
        if (former[0]) return await read((state.inQuestion = former)[0])
        if (!former.length) return lost()
      }
      state.inQuestion = []
      if (codes.length || !lines.length) state.codes = codes
      state.lines = numbered(lines)
      state.read = 'done'
    } catch (failure) {
      state.read = 'failed'
      throw failure
    }
  }

  function lost() {
    resumed = []
    empty()
    void alert('服务器没有保留上次扫描的条码。如果单据还没有保存，请重新扫描。')
  }

  /** Looks again at what an earlier visit has left; what has come since is seen before it is saved. */
  async function hasMore() {
    const before = texts('BasicBarcode').join()
    await read((state.inQuestion = resumed)[0])
    const more = texts('BasicBarcode').join() !== before
    if (more) refuse('扫描的条码有变化，请核对后再保存')
    return more
  }

  /** Servers give batches up after a while. The codes that the page shows of one go on in another. */
  async function renewed() {
    if (!state.Guid || !state.codes.length || state.read !== 'done') return false
    if ((await outcomeOf(serverData(state.Guid))).is !== 'refused') return false
    const Guid = await batchOfItsCodes().catch(report)
    if (!Guid) return false
    resumed = []
    state.Guid = Guid
    return true
  }

  /**
   * A saved bill whose codes nobody touched keeps them in a batch that begins with them. Each save has its own: the
   * server may have used up the last one, and judges the codes by the header as it is now.
   */
  async function batchOfItsCodes() {
    const Guid = newBatch()
    const { BaccCode, BillCode, LimitMaterialTable = [] } = beginning()
    const start = { BaccCode, BillCode, LimitMaterialTable, LimitBatchTable: [], LimitUniqueTable: [] }
    return accepted(await createData(Guid, { ...start, InOutBarTable: itsCodes() })) ? Guid : undefined
  }

  const empty = () =>
    void Object.assign(state, { Guid: '', codes: [], lines: [], read: 'done', inQuestion: [] })

  return {
    state,
    empty,
    /** What to go on with after the app has been closed. */
    kept() {
      const batches = state.inQuestion.length ? state.inQuestion : [inUse()]
      return batches[0] ? { batches } : undefined
    },
    /** Goes on with what an earlier visit to the page has left; gives how many lines it makes. */
    async resume(batches: string[]) {
      state.inQuestion = resumed = batches
      await (reading = read(batches[0]).catch(report))
      return state.lines.length
    },
    /** Whether codes have been scanned, or taken out. */
    unsaved: () =>
      state.read !== 'done' || (state.codes !== stored && state.codes.length + stored.length > 0),
    scans: !definition.asCited,
    free,
    cite,
    edit,
    add,
    remove,
    /** Reads the batch again that could not be read. */
    retry() {
      reading = read().catch(report)
    },
    /** Goes on without the codes that can't be read, with those that the page shows or had before. */
    async giveUp() {
      if (!(await confirmYes('放弃没有读到的条码吗？'))) return
      const [, former] = state.inQuestion
      resumed = []
      if (former) return void (reading = read((state.inQuestion = [former])[0]).catch(report))
      Object.assign(state, { inQuestion: [], read: 'done', Guid: '' })
      if (state.codes.length) state.Guid = (await batchOfItsCodes().catch(report)) ?? ''
    },
    /** Whether the page shows what its batch holds; only that can be saved. */
    async caughtUp() {
      await reading
      if (resumed.length) return !(await hasMore())
      if (state.read !== 'done') await read()
      return true
    },
    /** The batch to save the bill with, a new one where that is `usedUp`; undefined when the server refused to begin it. */
    toSave: async (usedUp = false) =>
      withoutBatch() || (usedUp && state.codes.length) ? batchOfItsCodes() : state.Guid,
    renewed,
  }
}

export type ScanBatch = ReturnType<typeof scanBatch>
