import { shallowReactive, watch } from 'vue'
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
import { alertOf } from './camera'
import { createData, insertBar, newBatch, removeBar, scanningBar, serverData } from './calls'
import { codeQueue } from './queue'

/** One visit to the scanner: codes go into a bill's batch, or come out of it. */
export interface ScanDefinition {
  title: string
  codes: 'in' | 'out'
  /** Begins the batch that the bill page names; else the visit changes one that has begun. */
  newBatch: boolean
}

const listOf = <T>(value: unknown) => (Array.isArray(value) ? (value as T[]) : [])
const detailsOf = (code: Row) => show('{BarcodeDetails|BasicBarcode}', code)

/** What the bill page keeps of a visit, should the app be closed meanwhile. */
export interface Heard {
  /** The codes that the batch holds. */
  codes?: string[]
  /** Those that have been read, and not yet been dealt with. */
  waiting: string[]
}

/**
 * Deals with codes, whether a page reads them or they are known. Those without an answer wait and go by themselves, also
 * when the page has been left, for as long as the bill `isOpen`; it `hears` of each.
 */
export function scanning(definition: ScanDefinition, { hears, isOpen, ...info }: Extras) {
  // Whoever comes here by an address alone scans for no bill.
  const Guid = textOf(info.Guid) || newBatch()
  const billCodes = listOf(info.OldBarcodeArr).map(textOf)
  const state = shallowReactive({
    texts: listOf(info.BasicBarcodeArr).map((text, place) => textOf(text) || (billCodes[place] ?? '')),
    /** A page reads further codes. */
    isRead: false,
  })
  const listed = new Set(billCodes)
  const queue = codeQueue<{ code: string }>(Guid, {
    deals: ({ code }) => (definition.codes === 'in' ? add(code) : remove(code)),
    goesOn: () => typeof isOpen !== 'function' || !!isOpen(),
    hears(left) {
      const codes = changed && definition.codes === 'in' ? { codes: [...listed] } : {}
      const waiting = left.map(({ code }) => code)
      if (typeof hears === 'function') hears({ ...codes, waiting } satisfies Heard)
    },
  })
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

  const refuse = ({ message }: Answer<unknown>, text: string) =>
    void alertOf(text, textOf(message).trim() || '无法使用此条码')

  /** A server that was away may have given the batch up. Then another begins under its id, with the codes it had. */
  async function hasBegunAnew() {
    if ((await outcomeOf(serverData(Guid))).is !== 'refused') return false
    beginning = undefined
    mayHaveBegun = true
    await begin()
    if (listed.size) await insertBar(Guid, [...listed])
    return true
  }

  /** What the server has told of codes that may be in the batch by now: it would refuse to tell that again. */
  const asked = new Map<string, Row>()

  /** Gives the refusal, if it is one. */
  async function put(text: string): Promise<Answer | undefined> {
    if (!asked.has(text)) {
      const answer = await scanningBar(Guid, text)
      const code = answer.data?.MainTable?.[0]
      if (!succeeded(answer) || !code) return answer
      asked.set(text, code)
    }
    const known = asked.get(text)!
    const code = textOf(known.BasicBarcode)
    const answer = await insertBar(Guid, [...billCodes, code])
    asked.delete(text)
    if (!succeeded(answer)) return answer
    changed = true
    // The batch holds a code once, however often it is scanned.
    if (!listed.has(code)) state.texts = [...state.texts, detailsOf(known)]
    listed.add(code)
    toast('扫码完成!')
  }

  async function add(text: string) {
    await begin()
    let refusal = await put(text)
    if (refusal && queue.state.stuck && (await hasBegunAnew())) refusal = await put(text)
    if (refusal) refuse(refusal, text)
  }

  /** Codes that may be out of the batch already: then the server refuses to take them out. */
  const inDoubt = new Set<string>()

  async function remove(text: string) {
    await begin()
    const answer = await removeBar(Guid, text).catch(failure => {
      inDoubt.add(text)
      changed = true
      throw failure
    })
    const mayBeOut = inDoubt.delete(text)
    if (!succeeded(answer) && !mayBeOut) return refuse(answer, text)
    changed = true
    toast('移除完成!')
    await showRest().catch(report)
  }

  /** Only the server knows which of the texts shown stood for a code that was read. */
  async function showRest() {
    const rest = await serverData(Guid)
    const codes = rest.data?.BarDetailTable
    if (succeeded(rest) && Array.isArray(codes)) state.texts = codes.map(detailsOf)
  }

  begin().catch(() => {})
  return {
    Guid,
    state,
    queue,
    take: (text: string) => queue.take({ code: text }),
    /** Known once the last code has been dealt with. */
    changed: () =>
      new Promise<boolean>(resolve => {
        const isDealtWith = () => !state.isRead && !queue.state.codes.length
        watch(isDealtWith, is => is && resolve(changed), { immediate: true, flush: 'sync' })
      }),
  }
}

/** One visit to the scanner, which the page hands to the bill when it is left. What is left goes on by itself. */
export type Visit = ReturnType<typeof scanning>

export function scanVisit(definition: ScanDefinition, window: PageWindow) {
  // An address brings no more than texts.
  const { visit: begun } = window.info
  const visit = begun instanceof Object ? (begun as Visit) : scanning(definition, window.info)
  const { state, queue, take } = visit
  state.isRead = true
  window.beforeBack(() => {
    state.isRead = false
    window.answer = visit
  })
  return { state, queue: queue.state, take }
}
