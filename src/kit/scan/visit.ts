import { shallowReactive } from 'vue'
import { awaited } from '../../lib/busy'
import {
  NoAnswer,
  outcomeOf,
  report,
  succeeded,
  textOf,
  type Answer,
  type Outcome,
  type Row,
} from '../../lib/server'
import { toast } from '../../lib/tips'
import type { Extras, PageWindow } from '../../lib/windows'
import { show } from '../show'
import { alertOf, tellLeft } from './camera'
import { createData, insertBar, newBatch, removeBar, scanningBar, serverData } from './calls'

/** One visit to the scanner: codes go into a bill's batch, or come out of it. */
export interface ScanDefinition {
  title: string
  codes: 'in' | 'out'
  /** Begins the batch that the bill page names; else the visit changes one that has begun. */
  newBatch: boolean
}

/** What the visit hands to the bill page when it ends. */
export interface Visit {
  Guid: string
  /** Whether a code went in or out; known once the last one has been answered. */
  changed: Promise<boolean>
}

const listOf = <T>(value: unknown) => (Array.isArray(value) ? (value as T[]) : [])
const detailsOf = (code: Row) => show('{BarcodeDetails|BasicBarcode}', code)

/** What the bill page keeps of a visit, should the app be closed meanwhile. */
export interface Heard {
  /** The codes that the batch holds. */
  codes?: string[]
  /** Those that have been read and had no answer. */
  waiting: string[]
}

/** Deals with codes, whether a page reads them or they are known. `hears` is told of each. */
export function scanning(definition: ScanDefinition, info: Extras) {
  const { hears } = info
  // Whoever comes here by an address alone scans for no bill.
  const Guid = textOf(info.Guid) || newBatch()
  const billCodes = listOf(info.OldBarcodeArr).map(textOf)
  const state = shallowReactive({
    texts: listOf(info.BasicBarcodeArr).map((text, place) => textOf(text) || (billCodes[place] ?? '')),
  })
  const listed = new Set(billCodes)
  const waiting = new Set<string>()
  let changed = false

  function tell() {
    const codes = changed && definition.codes === 'in' ? { codes: [...listed] } : {}
    if (typeof hears === 'function') hears({ ...codes, waiting: [...waiting] } satisfies Heard)
  }

  const start = () =>
    createData(Guid, {
      BaccCode: textOf(info.BaccCode),
      BillCode: info.BillCode === undefined ? undefined : textOf(info.BillCode),
      LimitMaterialTable: listOf<Row>(info.LimitMaterialTable),
      LimitBatchTable: listOf<Row>(info.LimitBatchTable),
      LimitUniqueTable: listOf<Row>(info.LimitUniqueTable),
      InOutBarTable: listOf<Row>(info.InOutBarTable),
    })
  let beginning: Promise<Outcome> | undefined
  let mayHaveBegun = false
  /** No code is asked for before its batch has begun. A beginning that failed is tried again. */
  async function begin() {
    if (!definition.newBatch) return
    const { is, reason } = await (beginning ??= outcomeOf(start()))
    if (is === 'done') return
    beginning = undefined
    mayHaveBegun ||= is === 'unsure'
    // A batch that has begun without an answer is refused another beginning, and takes codes.
    if (is !== 'refused' || !mayHaveBegun) throw new NoAnswer(undefined, true, reason)
  }

  const refuse = (answer: Answer<unknown>, text: string) =>
    void alertOf(text, textOf(answer.message).trim() || '无法使用此条码')

  const { during, ended } = awaited()
  /** What the server knows of codes that it may not have put into the batch. */
  const resolved = new Map<string, Row>()

  const follow = (work: Promise<unknown>, again: () => void) =>
    during(
      work.catch(failure => {
        again()
        report(failure)
      }),
    )
  function answered(text: string) {
    waiting.delete(text)
    tell()
  }

  /**
   * Takes a code that has been read; the next one is read when this one has been answered. Without an
   * answer, `again` has it read once more.
   */
  function take(text: string, again = () => {}) {
    waiting.add(text)
    tell()
    return follow(definition.codes === 'in' ? add(text, again) : remove(text), again)
  }

  async function resolve(text: string) {
    const answer = await scanningBar(Guid, text)
    const code = answer.data?.MainTable?.[0]
    if (succeeded(answer) && code) return code
    refuse(answer, text)
  }

  async function add(text: string, again: () => void) {
    await begin()
    const code = resolved.get(text) ?? (await resolve(text))
    resolved.delete(text)
    if (code) void follow(insert(code, text), again)
    else answered(text)
  }

  async function insert(known: Row, text: string) {
    const code = textOf(known.BasicBarcode)
    const answer = await insertBar(Guid, [...billCodes, code]).catch(failure => {
      resolved.set(text, known)
      throw failure
    })
    if (succeeded(answer)) {
      changed = true
      // The batch holds a code once, however often it is scanned.
      if (!listed.has(code)) state.texts = [...state.texts, detailsOf(known)]
      listed.add(code)
      toast('扫码完成!')
    } else refuse(answer, text)
    answered(text)
  }

  async function remove(text: string) {
    await begin()
    const answer = await removeBar(Guid, text).catch(failure => {
      // The code may be out all the same: the bill page has to look.
      changed = true
      throw failure
    })
    if (succeeded(answer)) {
      changed = true
      toast('移除完成!')
    } else refuse(answer, text)
    answered(text)
    if (changed) await showRest().catch(report)
  }

  let asked = 0
  /** Only the server knows which of the texts shown stood for a code that was read. */
  async function showRest() {
    const turn = ++asked
    const rest = await serverData(Guid)
    const codes = rest.data?.BarDetailTable
    if (turn === asked && succeeded(rest) && Array.isArray(codes)) state.texts = codes.map(detailsOf)
  }

  /** Waits for the codes that are under way, and names those that got no answer. */
  async function rest() {
    await ended()
    if (waiting.size)
      void tellLeft(waiting).then(() => {
        waiting.clear()
        tell()
      })
    return changed
  }

  begin().catch(() => {})
  return { state, take, end: (): Visit => ({ Guid, changed: rest() }) }
}

export function scanVisit(definition: ScanDefinition, window: PageWindow) {
  const { state, take, end } = scanning(definition, window.info)
  window.beforeBack(() => {
    window.answer = end()
  })
  return { state, take }
}
