import { shallowReactive } from 'vue'
import { isZero, type Amount } from '../../lib/numbers'
import { accepted, rowsOf, report, succeeded, textOf, type Row, type Tables } from '../../lib/server'
import { alert } from '../../lib/tips'
import type { PageWindow } from '../../lib/windows'
import type { Values } from '../definitions/field'
import type { BatchDefinition } from '../definitions/form'
import { createData, newBatch, serverData } from '../scan/calls'
import type { Visit } from '../scan/visit'

/**
 * The scanned codes behind a bill, and the lines that the server makes of them. The bill is saved with the
 * batch's id and without lines. `header` holds the values of the bill's form, `number` numbers its lines.
 */
export function scanBatch(definition: BatchDefinition, window: PageWindow, header: Values = {}, number = '') {
  const state = shallowReactive({
    Guid: '',
    codes: [] as Row[],
    lines: [] as Row[],
    /** What is to be scanned for a cited document. */
    hints: [] as string[],
    /** Whether there is anything to scan; not known before the lines are there that limit it. */
    ready: definition.limited ? undefined : true,
    /** How far the page has caught up with its batch; what the server refused it will refuse again. */
    read: 'done' as 'done' | 'under way' | 'failed' | 'refused',
    /**
     * While the scanner fills a new batch, and after the app has been closed meanwhile: that batch and the one before
     * it, if any. The page's is the first that holds codes.
     */
    inQuestion: [] as string[],
  })
  let limit: Row[] = []
  /** The codes that the bill came with. */
  let stored = state.codes
  /** The page shows codes that are in no batch: a saved bill's, or those of a batch that has been used up. */
  const withoutBatch = () => state.codes.length > 0 && (!state.Guid || state.read === 'refused')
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
  const free = () =>
    !!state.ready && !state.inQuestion.length && (state.read === 'done' || state.read === 'refused')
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
    if (withoutBatch()) fillAnother('/kit/saomaUpdate', { InOutBarTable: itsCodes() })
    else void openScanner('/kit/saomaDel', { Guid: state.Guid, BasicBarcodeArr: texts('BarcodeDetails') })
  }

  let reading: Promise<unknown> = Promise.resolve()
  /** A visit that changed nothing costs nothing: the page keeps the batch it had. */
  function visited(visit?: Visit) {
    if (!visit) return void (state.inQuestion = [])
    const before = state.read
    state.read = 'under way'
    reading = visit.changed.then(async changed => {
      state.inQuestion = []
      if (!changed) state.read = before
      else await read((state.Guid = visit.Guid)).catch(report)
    })
  }

  /** What the page shows is what will be saved; until it has been read, nothing is. */
  async function read(Guid: string): Promise<void> {
    state.read = 'under way'
    try {
      const answer = await serverData(Guid)
      const codes = rowsOf(answer.data?.BarDetailTable)
      const lines = rowsOf(answer.data?.BarSummaryTable)
      if (state.inQuestion.length && !(succeeded(answer) && lines.length))
        return await readFormer(succeeded(answer))
      if (!accepted(answer)) return void (state.read = 'refused')
      state.inQuestion = []
      if (codes.length || !lines.length) state.codes = codes
      state.lines = numbered(lines)
      state.read = 'done'
    } catch (failure) {
      state.read = 'failed'
      throw failure
    }
  }

  /** What to do about codes that the server has given up. */
  let advice = ''
  /** Nothing was put into the latest batch, or the server has given it up. */
  async function readFormer(known: boolean) {
    const [, ...former] = state.inQuestion
    if (former[0]) {
      state.inQuestion = former
      return read((state.Guid = former[0]))
    }
    empty()
    // Who only looked at the scanner misses nothing.
    if (!former.length || !known) void alert('服务器没有保留上次扫描的条码，' + advice)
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
    /**
     * Goes on with what an earlier visit to the page has left; gives how many lines it makes. The server gives up the
     * codes of a bill that it has saved.
     */
    async resume(batches: string[], mayBeSaved: boolean) {
      advice = mayBeSaved ? '单据很可能已经保存，请先到列表中核对。' : '请重新扫描。'
      state.inQuestion = batches
      await (reading = read((state.Guid = batches[0]!)).catch(report))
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
    /** Reads the batch again after a call without an answer. */
    retry() {
      reading = read(state.Guid).catch(report)
    },
    /** Whether the page shows what its batch holds; only that can be saved. */
    async caughtUp() {
      await reading
      if (state.read !== 'done') await read(state.Guid)
      return state.read === 'done'
    },
    /** The batch to save the bill with; undefined when the server refused to begin it. */
    toSave: async () => (withoutBatch() ? batchOfItsCodes() : state.Guid),
    /** The server may have taken the batch for a save that got no answer: the next one begins anew from its codes. */
    spent() {
      if (state.codes.length) state.Guid = ''
    },
  }
}

export type ScanBatch = ReturnType<typeof scanBatch>
