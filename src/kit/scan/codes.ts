import { shallowReactive } from 'vue'
import { codeOf, NoAnswer, refusalOf, succeeded, textOf, type Answer, type Row } from '../../lib/server'
import { alert, toast } from '../../lib/tips'
import type { Values } from '../definitions/field'
import * as server from './calls'
import { textsOf, unlessRefused } from './calls'
import { alertOf } from './camera'
import { tireless } from './tireless'

type Codes = readonly Row[]

/** What a scanned bill holds, as it stands on the phone until the server has the bill. */
export interface Scanned {
  /** The codes that its user has seen accepted, less those taken out. */
  codes: Codes
  /** Those that have been scanned, and have had no answer yet. */
  waiting: readonly string[]
  /** These are to be taken out. */
  isOut?: boolean
  /** The batch with which the bill may have been saved. */
  Guid?: string
  /** For whom they have been scanned, as the header tells it. */
  party?: Values
}

/** The codes of a bill as the server has them. */
interface Batch {
  Guid: string
  begun: Promise<unknown>
  /** Each code that is put in brings these along. */
  before: readonly string[]
  /** The codes that are on their way to it. */
  sent: Map<string, Promise<void>>
  /** The bill has been sent with it, and perhaps saved. */
  isSent?: boolean
}

const batchAt = (Guid: string): Batch => ({ Guid, begun: Promise.resolve(), before: [], sent: new Map() })

/** The bill to which the codes belong. */
interface Bill {
  judged(): server.Judged
  /** What it came with: codes that are stored, and the lines that were made of them. */
  stored: Codes
  lines: Codes
  /** Whether anybody still waits for what the server says. */
  isOpen(): boolean
  /** A save has had no answer, and another must not make another bill. */
  mayBeSaved(): boolean
}

export const USED_UP = '扫描的条码已不能再用，单据很可能已经保存。'

/** A server that restarts loses two batches in a row at most. What a third one lacks is refused. */
const MOST = 3

const among = (codes: Codes, texts: readonly string[], are = true) =>
  codes.filter(({ BasicBarcode }) => texts.includes(codeOf(BasicBarcode)) === are)
const without = (codes: Codes, texts: readonly string[]) => among(codes, texts, false)

/** Whether these are the same codes, in whatever order. A stored bill may tell one twice. */
const areSame = (...both: [Codes, Codes]) =>
  new Set(both.map(codes => [...new Set(textsOf(codes))].sort().join())).size === 1

/**
 * The codes of a scanned bill: the phone tells which they are. The server hears of them by a batch, into which they go as
 * they are scanned, or out of which they come. Where that has left a call unanswered, or tells otherwise, another begins
 * with the codes, and nothing counts any more that the former one still says.
 */
export function scannedCodes(
  { judged, stored = [], lines = [], isOpen = () => true, mayBeSaved = () => false }: Partial<Bill> = {},
  scanned?: Scanned,
) {
  const state = shallowReactive({
    codes: scanned?.codes ?? stored,
    waiting: scanned?.waiting ?? [],
    isOut: !!scanned?.isOut,
    /** The batch into which codes go now, or out of which they come. */
    at: undefined as Batch | undefined,
    /** The one that holds the codes. */
    held: scanned?.Guid ? { ...batchAt(scanned.Guid), isSent: true } : (undefined as Batch | undefined),
    /** The server has the batch no longer with which the bill may have been saved: very probably there is a bill. */
    isUsedUp: false,
    /** What the server has made of the codes, and of which. */
    lines,
    linesOf: stored,
    /** Somebody is at the scanner. */
    isScanned: false,
    /** Why the server doesn't get on with it. */
    stuck: '',
  })

  /**
   * What may have been saved is saved again with the same batch, and no other: of that there is one bill at most. Nothing else
   * comes into it, or out of it.
   */
  const mayBeUsedUp = () => !!state.held?.isSent && mayBeSaved()

  function leave(batch: Batch) {
    if (state.at === batch) state.at = undefined
    if (state.held === batch) state.held = undefined
  }

  function newOne(begins: (batch: Batch) => Promise<unknown>, before: readonly string[] = []) {
    const batch = { ...batchAt(server.newBatch()), before }
    batch.begun = begins(batch)
    batch.begun.catch(() => leave(batch))
    return batch
  }
  /** Servers need not say that a batch has begun: whether it takes codes shows. */
  const begin = ({ Guid }: Batch) => server.createData(Guid, undefined, judged?.())
  /** Begins with codes that are stored. Where the server doesn't say that it has them, it is asked for them. */
  async function beginWith(Guid: string, codes: Codes = []) {
    const begun = await server.createData(Guid, codes, judged?.())
    if (succeeded(begun)) return
    const content = await server.contentOf(Guid).catch(unlessRefused)
    if (!content || !areSame(content.codes ?? codes, codes)) throw refusalOf(begun)
  }
  /** What one says that was begun before the last renewal counts no more. */
  let renewals = 0
  /** Begins with all codes: with those that are stored as they came. One that is taken no longer keeps no other out. */
  async function fill(batch: Batch) {
    const round = renewals
    const texts = textsOf(state.codes)
    const known = among(stored, texts)
    const isBegun = !!known.length && (await beginWith(batch.Guid, known).then(() => true, unlessRefused))
    if (isBegun && known.length === texts.length) return
    if (!isBegun) {
      batch.Guid = server.newBatch()
      await begin(batch)
    }
    const gone = await server.refusedOf(batch.Guid, texts)
    if (round === renewals) shed(gone)
  }
  /** Those that the server takes no longer. For another customer it may. */
  let refused: Codes = []
  /** Goes on without codes that the server takes no longer. */
  function shed(gone: readonly string[]) {
    if (!gone.length || !isOpen()) return
    refused = [...refused, ...among(state.codes, gone)]
    Object.assign(state, { codes: without(state.codes, gone), held: undefined })
    void alert(['服务器不再接受这些条码，单据上已没有：', ...gone].join('\n'))
  }

  /** Whether the lines are those of the codes, and a batch holds these. */
  const isTold = () => state.codes === stored || (!!state.held && state.linesOf === state.codes)

  /** So many batches in a row have been lost, or have held something else than the codes. */
  let unlike = 0
  /** Has the server make lines of the codes. */
  async function look() {
    const { held, codes } = state
    const round = renewals
    const batch = held ?? newOne(fill)
    await batch.begun
    const content = await server.contentOf(batch.Guid).catch(unlessRefused)
    if (state.held !== held || state.codes !== codes || round !== renewals || !isOpen()) return
    const now = content?.codes ?? codes
    const isRight = !!content && areSame(now, codes)
    if (!isRight && mayBeUsedUp()) throw new NoAnswer(content, true, (await isUnused()) ? undefined : USED_UP)
    unlike = isRight ? 0 : unlike + 1
    if (!content || (unlike && unlike < MOST)) {
      leave(batch)
      // Another batch is tried at once, and any further one after a rest.
      if (unlike === 1) return
      throw new NoAnswer(content, true)
    }
    if (now.length < codes.length) shed(textsOf(without(codes, textsOf(now))))
    Object.assign(state, { codes: now, lines: content.lines, linesOf: now, held: batch })
  }

  /** The server refuses a scanned code, or has taken it in or out: then the bill's codes change, whatever they are by now. */
  type Outcome =
    { refusal: Answer; change?: undefined } | { refusal?: undefined; change(codes: Codes): Codes }

  async function putIn(code: string, { Guid, before }: Batch, next: () => void): Promise<Outcome> {
    const asked = await server.scanningBar(Guid, code)
    next()
    const row = asked.data?.MainTable?.[0]
    if (!succeeded(asked) || !row) return { refusal: asked }
    const put = await server.insertBar(Guid, [...before, textOf(row.BasicBarcode)])
    // It may be one of the others that is refused: another batch tells.
    if (before.length) server.accepted(put)
    if (!succeeded(put)) return { refusal: put }
    // The batch holds a code once, however often it is scanned.
    return { change: codes => [...codes, ...without([row], textsOf(codes))] }
  }

  async function takeOut(code: string, batch: Batch): Promise<Outcome> {
    const answer = await server.removeBar(batch.Guid, code)
    if (!succeeded(answer)) return { refusal: answer }
    if (textsOf(state.codes).includes(code)) return { change: codes => without(codes, [code]) }
    // A label may bear more than the code: only the server knows which one it meant.
    const { codes: left = state.codes } = await server.contentOf(batch.Guid)
    if (without(state.codes, textsOf(left)).length > 1) throw new NoAnswer(left, true)
    return { change: codes => among(codes, textsOf(left)) }
  }

  const besides = (code: string) => state.waiting.filter(other => other !== code)
  const isAt = (batch: Batch) => state.at === batch && isOpen()

  /** A batch that the server has lost refuses everything. It may also know it as an empty one. */
  async function hasLost(batch: Batch) {
    const { codes, held, isOut } = state
    const content = await server.contentOf(batch.Guid).catch(unlessRefused)
    const missing = without(codes, textsOf(content?.codes ?? codes))
    return !content || ((isOut || held === batch) && missing.length > 0)
  }

  const isGone = async () => !!state.held && (await hasLost(state.held))
  /** Whether the server still has the batch with which the bill may have been saved: then there is no bill. */
  async function isUnused() {
    if (!(await isGone())) return true
    // A server that refuses everything for a moment has used up nothing.
    await beginWith(server.newBatch())
    state.isUsedUp = await isGone()
    return !state.isUsedUp
  }

  /** Those in a row of which the server tells nothing: it has lost them, or it tells nothing of one without codes. */
  const untold = new Set<Batch>()
  async function deal(code: string, batch: Batch, next: () => void) {
    await batch.begun
    const { refusal, change } = await (state.isOut ? takeOut(code, batch) : putIn(code, batch, next))
    if (refusal && (await hasLost(batch).catch(() => true))) {
      // A server that refuses everything for a moment says nothing of the code.
      await beginWith(server.newBatch())
      if (untold.add(batch).size < MOST) throw refusalOf(refusal)
    }
    untold.clear()
    if (!isAt(batch)) return
    Object.assign(state, { waiting: besides(code), stuck: '' })
    if (refusal) return void alertOf(code, textOf(refusal.message).trim() || '无法使用此条码')
    Object.assign(state, { codes: change(state.codes), held: batch })
    refused = without(refused, textsOf(state.codes))
    toast(state.isOut ? '移除完成!' : '扫码完成!')
  }

  /** Ends when it is known what has become of a code; `next` is called when another can be read. */
  function send(code: string, next = () => {}) {
    const batch = (state.at ??= newOne(fill))
    const fail = (failure: unknown) => {
      if (isAt(batch)) {
        // Where one never gets through, others may.
        state.waiting = [...besides(code), code]
        interrupt(failure)
      }
      leave(batch)
      throw failure
    }
    const sent =
      batch.sent.get(code) ??
      deal(code, batch, next)
        .catch(fail)
        .finally(() => batch.sent.delete(code))
    batch.sent.set(code, sent)
    return sent
  }

  /** Nobody waits any more for what is still on its way to a batch that has been left. */
  let interrupt: (failure: unknown) => void = () => {}
  /**
   * Codes go out as they are scanned. A server that has given no answer is tried with one at a time, and one at a time
   * comes out of a batch: it is to be seen which.
   */
  async function work() {
    while (isOpen()) {
      const due = state.waiting.slice(0, state.stuck || state.isOut ? 1 : undefined)
      if (due.length)
        await Promise.race([
          Promise.all(due.map(code => send(code))),
          new Promise((_, fail) => (interrupt = fail)),
        ])
      else if (!state.isScanned && !isTold()) await look()
      else return
    }
  }
  const { goOn } = tireless(server.newBatch(), state, work, () => isOpen() && !state.isUsedUp)

  function renew() {
    renewals++
    Object.assign(state, { isUsedUp: false, at: undefined, held: undefined })
  }

  return {
    state,
    isTold,
    goOn,
    /** Ends when the next code can be read. */
    take: (code: string) =>
      new Promise<void>(next => {
        if (state.waiting.includes(code)) return next()
        state.waiting = [...state.waiting, code]
        if (state.stuck || (state.isOut && state.waiting.length > 1)) return next()
        send(code, next).then(next, next)
        void goOn()
      }),
    /** Somebody begins to scan codes in, or out. Those that still wait go on as they were. */
    open(isOut: boolean) {
      state.isScanned = true
      if (state.waiting.length) return
      state.isOut = isOut
      // Codes come only out of a batch that is known to hold all of them.
      const held = isTold() && !mayBeUsedUp() ? state.held : undefined
      state.at = isOut ? (held ?? newOne(fill)) : newOne(begin, textsOf(state.codes))
    },
    close() {
      state.isScanned = false
      void goOn()
    },
    kept(): Scanned | undefined {
      const { codes, waiting, isOut, held } = state
      if (!codes.length && !waiting.length) return
      return { codes, waiting, isOut, Guid: mayBeUsedUp() ? held!.Guid : undefined }
    },
    isUnused,
    /** Has the server tell of the codes once more: it may have used them up. */
    check() {
      state.linesOf = []
      void goOn()
    },
    /** Another batch is to begin with the codes: the server may have used this one up. */
    renew,
    /** The codes are for another customer now: all are judged anew, also those that have been refused. */
    judgeAnew() {
      renew()
      if (refused.length) state.codes = [...state.codes, ...refused]
      refused = []
    },
    /** Whether the server is known to have lost the batch that holds the codes. */
    isLost: () => isGone().catch(() => false),
    /**
     * The batch to save the bill with: none for a new one without codes. Stored codes that nobody has touched have one of
     * their own for each save: the server judges them by the header as it is now.
     */
    async toSave() {
      const { codes, held } = state
      if (!codes.length && !stored.length) return ''
      if (codes !== stored) {
        if (held) held.isSent = true
        return held?.Guid ?? ''
      }
      const Guid = server.newBatch()
      await beginWith(Guid, codes)
      return Guid
    },
  }
}

export type ScannedCodes = ReturnType<typeof scannedCodes>
