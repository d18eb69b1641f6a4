import { shallowReactive } from 'vue'
import { succeeded, tell, textOf, type Answer, type Row } from '../lib/server'
import { alert } from '../lib/tips'
import type { PageWindow } from '../lib/windows'
import { serverData } from './scan/calls'
import type { Visit } from './scan/visit'

export interface BatchDefinition {
  /** The kind of bill, for servers that judge the codes by it. */
  billCode?: string
  /** Only the goods of the cited lines may be scanned. */
  limited?: boolean
  /** The cited goods are taken over as they are, and none is scanned. */
  asCited?: boolean
  /** The codes are judged by the bill's customer or supplier too. */
  counterparty?: boolean
}

const numbered = (lines: Row[] = []) => lines.map((line, place) => ({ ...line, InOutSubID: place + 1 }))

/**
 * The scanned codes behind a bill, and the lines that the server makes of them. The bill is saved with the
 * batch's id and without lines. `header` holds the values of the bill's form.
 */
export function scanBatch(definition: BatchDefinition, window: PageWindow, header: Row = {}) {
  const state = shallowReactive({
    Guid: '',
    codes: [] as Row[],
    lines: [] as Row[],
    /** What is to be scanned for a cited document. */
    hints: [] as string[],
    /** Whether there is anything to scan; not known before the lines are there that limit it. */
    ready: definition.limited ? undefined : true,
    /** How far the page has caught up with its batch. */
    read: 'done' as 'done' | 'under way' | 'failed',
  })
  let limit: Row[] = []
  let saved: Row[] | undefined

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
  function edit({ InOutBarTable: codes = [], SubTable: lines = [] }: Answer['data']) {
    limitTo(lines)
    Object.assign(state, { codes, lines: numbered(lines) })
    saved = codes.map(({ BasicBarcode, Quantity }) => ({ BasicBarcode, Quantity }))
  }

  const texts = (field: string) => state.codes.map(code => textOf(code[field]).trim())
  /** What a new batch begins with. */
  const beginning = () => ({
    BaccCode: definition.counterparty ? textOf(header.BaccCode) : '',
    BasicBarcodeArr: texts('BarcodeDetails'),
    ...(definition.limited && { LimitMaterialTable: limit }),
    OldBarcodeArr: texts('BasicBarcode'),
    ...(definition.billCode && { BillCode: definition.billCode }),
  })
  const free = () => !!state.ready && state.read === 'done'

  function add() {
    if (free()) window.openNew('/kit/saoma', beginning())
  }

  /** A saved bill's first batch begins with its codes; after that the page has a batch to take them out of. */
  function remove() {
    if (!free()) return
    if (saved && !state.Guid) window.openNew('/kit/saomaUpdate', { ...beginning(), InOutBarTable: saved })
    else window.openNew('/kit/saomaDel', { Guid: state.Guid, BasicBarcodeArr: texts('BarcodeDetails') })
  }

  let reading = Promise.resolve()
  /** A visit that changed nothing costs nothing: the page keeps the batch it had. */
  function visited({ Guid, changed }: Visit) {
    if (!Guid) return
    state.read = 'under way'
    reading = changed.then(async changed => {
      if (!changed) state.read = 'done'
      else await read((state.Guid = Guid)).catch(tell)
    })
  }
  for (const event of ['resa', 'resaDel', 'resaUpdate']) window.on(event, visited)

  async function read(Guid: string) {
    state.read = 'under way'
    try {
      const answer = await serverData(Guid)
      state.read = 'done'
      if (!succeeded(answer)) return void alert(textOf(answer.message))
      const { BarDetailTable: codes = [], BarSummaryTable: lines = [] } = answer.data
      if (codes.length || !lines.length) state.codes = codes
      state.lines = numbered(lines)
    } catch (failure) {
      state.read = 'failed'
      throw failure
    }
  }

  return {
    state,
    scans: !definition.asCited,
    cite,
    edit,
    add,
    remove,
    /** Reads the batch again after a call without an answer. */
    retry() {
      reading = read(state.Guid).catch(tell)
    },
    /** The batch to save the bill with, once the page shows what it holds; fails when it cannot be read. */
    async toSave() {
      await reading
      if (state.read === 'failed') await read(state.Guid)
      return state.Guid
    },
  }
}

export type ScanBatch = ReturnType<typeof scanBatch>
