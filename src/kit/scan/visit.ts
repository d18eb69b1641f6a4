import { shallowReactive } from 'vue'
import { refusalOf, succeeded, report, textOf, type Answer, type Row } from '../../lib/server'
import { alert, toast } from '../../lib/tips'
import type { PageWindow } from '../../lib/windows'
import { show } from '../show'
import { createData, insertBar, newBatch, removeBar, scanningBar, serverData } from './calls'

/** One visit to the scanner: codes go into a bill's batch, or come out of it. */
export interface ScanDefinition {
  title: string
  codes: 'in' | 'out'
  /** Begins a batch of its own; else the visit changes the one that the bill page holds. */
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
  const Guid = definition.newBatch ? newBatch() : textOf(info.Guid)
  const billCodes = listOf(info.OldBarcodeArr).map(textOf)
  const state = shallowReactive({
    texts: listOf(info.BasicBarcodeArr).map((text, place) => textOf(text) || (billCodes[place] ?? '')),
  })
  const listed = new Set(billCodes)
  const changes: Promise<void>[] = []
  let changed = false
  let left = false

  let beginning: Promise<unknown> | undefined
  async function start() {
    const answer = await createData(Guid, {
      BaccCode: textOf(info.BaccCode),
      BillCode: info.BillCode === undefined ? undefined : textOf(info.BillCode),
      LimitMaterialTable: listOf<Row>(info.LimitMaterialTable),
      LimitBatchTable: listOf<Row>(info.LimitBatchTable),
      LimitUniqueTable: listOf<Row>(info.LimitUniqueTable),
      InOutBarTable: listOf<Row>(info.InOutBarTable),
    })
    if (!succeeded(answer)) throw refusalOf(answer)
  }
  /** No code is asked for before its batch has begun. A beginning that failed is tried again. */
  async function begin() {
    beginning ??= start()
    try {
      await beginning
    } catch (failure) {
      beginning = undefined
      throw failure
    }
  }

  const refuse = (answer: Answer<unknown>) => void alert(textOf(answer.message).trim() || '无法使用此条码')

  /**
   * Takes a code that the camera has read; the next one is read when this one has been answered. Without an
   * answer, `again` has it read once more.
   */
  async function take(text: string, again = () => {}) {
    try {
      if (definition.newBatch) await begin()
      if (definition.codes === 'in') await add(text, again)
      else await follow(remove(text))
    } catch (failure) {
      again()
      report(failure)
    }
  }

  function follow(change: Promise<void>) {
    changes.push(change)
    return change
  }

  /** Codes that the server knows, but may not have put into the batch. */
  const unanswered = new Map<string, Row>()

  async function resolve(text: string) {
    const answer = await scanningBar(Guid, text)
    const code = answer.data?.MainTable?.[0]
    if (succeeded(answer) && code) return code
    refuse(answer)
  }

  async function add(text: string, again: () => void) {
    const code = unanswered.get(text) ?? (await resolve(text))
    if (!code || left) return
    unanswered.delete(text)
    follow(insert(code)).catch(failure => {
      unanswered.set(text, code)
      again()
      report(failure)
    })
  }

  async function insert(resolved: Row) {
    const code = textOf(resolved.BasicBarcode)
    const answer = await insertBar(Guid, [...billCodes, code])
    if (!succeeded(answer)) return refuse(answer)
    changed = true
    // The batch holds a code once, however often it is scanned.
    if (!listed.has(code)) state.texts = [...state.texts, detailsOf(resolved)]
    listed.add(code)
    toast('扫码完成!')
  }

  async function remove(text: string) {
    const answer = await removeBar(Guid, text).catch(failure => {
      // The code may be out all the same: the bill page has to look.
      changed = true
      throw failure
    })
    if (succeeded(answer)) {
      changed = true
      toast('移除完成!')
    } else refuse(answer)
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

  window.beforeBack(() => {
    left = true
    const visit: Visit = { Guid, changed: Promise.allSettled(changes).then(() => changed) }
    window.answer = visit
  })
  if (definition.newBatch) begin().catch(() => {})

  return { state, take }
}
