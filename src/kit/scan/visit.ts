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
import type { PageWindow } from '../../lib/windows'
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

export function scanVisit(definition: ScanDefinition, window: PageWindow) {
  const { info } = window
  // Whoever comes here by an address alone scans for no bill.
  const Guid = textOf(info.Guid) || newBatch()
  const billCodes = listOf(info.OldBarcodeArr).map(textOf)
  const state = shallowReactive({
    texts: listOf(info.BasicBarcodeArr).map((text, place) => textOf(text) || (billCodes[place] ?? '')),
  })
  const listed = new Set(billCodes)
  let changed = false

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
    alertOf(text, textOf(answer.message).trim() || '无法使用此条码')

  const { during, ended } = awaited()
  /** Codes without an answer, with what the server knows of them: it may not have put them into the batch. */
  const unanswered = new Map<string, Row | undefined>()

  const follow = (work: Promise<unknown>, text: string, again: () => void, code?: Row) =>
    during(
      work.catch(failure => {
        unanswered.set(text, code)
        again()
        report(failure)
      }),
    )

  /**
   * Takes a code that has been read; the next one is read when this one has been answered. Without an
   * answer, `again` has it read once more.
   */
  const take = (text: string, again = () => {}) =>
    follow(definition.codes === 'in' ? add(text, again) : remove(text), text, again)

  async function resolve(text: string) {
    const answer = await scanningBar(Guid, text)
    const code = answer.data?.MainTable?.[0]
    if (succeeded(answer) && code) return code
    refuse(answer, text)
  }

  async function add(text: string, again: () => void) {
    await begin()
    const code = unanswered.get(text) ?? (await resolve(text))
    unanswered.delete(text)
    if (code) void follow(insert(code, text), text, again, code)
  }

  async function insert(resolved: Row, text: string) {
    const code = textOf(resolved.BasicBarcode)
    const answer = await insertBar(Guid, [...billCodes, code])
    if (!succeeded(answer)) return refuse(answer, text)
    changed = true
    // The batch holds a code once, however often it is scanned.
    if (!listed.has(code)) state.texts = [...state.texts, detailsOf(resolved)]
    listed.add(code)
    toast('扫码完成!')
  }

  async function remove(text: string) {
    await begin()
    const answer = await removeBar(Guid, text).catch(failure => {
      // The code may be out all the same: the bill page has to look.
      changed = true
      throw failure
    })
    unanswered.delete(text)
    if (succeeded(answer)) {
      changed = true
      toast('移除完成!')
    } else refuse(answer, text)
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
  async function end() {
    await ended()
    if (unanswered.size) tellLeft(unanswered.keys())
    return changed
  }

  window.beforeBack(() => {
    const visit: Visit = { Guid, changed: end() }
    window.answer = visit
  })
  begin().catch(() => {})

  return { state, take }
}
