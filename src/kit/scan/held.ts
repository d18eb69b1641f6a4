import { shallowReactive } from 'vue'
import { alert } from '../../lib/tips'
import type { Values } from '../definitions/field'
import { among, batchOf, beginWith, fill, without, type Batch, type Codes } from './batch'
import * as server from './calls'
import { textsOf } from './calls'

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

/** The bill to which the codes belong. */
export interface Bill {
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

/**
 * The codes that a bill holds, and the batch by which the server hears of them. Where that has left a call unanswered, or
 * tells otherwise, another begins with the codes, and nothing counts any more that the former one still says.
 */
export function heldCodes(
  { judged, stored = [], lines = [], isOpen = () => true, mayBeSaved = () => false }: Partial<Bill>,
  scanned?: Scanned,
) {
  const state = shallowReactive({
    codes: scanned?.codes ?? stored,
    waiting: scanned?.waiting ?? [],
    isOut: !!scanned?.isOut,
    /** The batch into which codes go now, or out of which they come. */
    at: undefined as Batch | undefined,
    /** The one that holds the codes. */
    held: scanned?.Guid ? { ...batchOf(scanned.Guid), isSent: true } : (undefined as Batch | undefined),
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

  /** Whether the lines are those of the codes, and a batch holds these. */
  const isTold = () => state.codes === stored || (!!state.held && state.linesOf === state.codes)

  /** Whether it still counts what a batch says. */
  const isInUse = (batch: Batch) => isOpen() && [state.at, state.held].includes(batch)
  function leave(batch: Batch) {
    if (state.at === batch) state.at = undefined
    if (state.held === batch) state.held = undefined
  }

  function newOne(begins: (batch: Batch) => Promise<unknown>, before?: readonly string[]) {
    const batch = batchOf(server.newBatch(), before)
    batch.begun = begins(batch)
    batch.begun.catch(() => leave(batch))
    return batch
  }
  /** Another batch, which begins with all codes. */
  const full = () =>
    newOne(async batch => {
      const gone = await fill(batch, state.codes, stored, judged?.())
      if (isInUse(batch)) shed(gone)
    })
  /** Fails where the server refuses any other, too: for a moment it refuses everything, and says nothing of this one. */
  const tryAnother = () => beginWith(judged?.())

  /** Those that the server takes no longer. For another customer it may. */
  let refused: Codes = []
  /** Goes on without codes that the server takes no longer. */
  function shed(gone: readonly string[]) {
    if (!gone.length || !isOpen()) return
    refused = [...refused, ...among(state.codes, gone)]
    Object.assign(state, { codes: without(state.codes, gone), held: undefined })
    void alert(['服务器不再接受这些条码，单据上已没有：', ...gone].join('\n'))
  }

  /** Another batch is to begin with the codes: the server may have used this one up. */
  function renew() {
    Object.assign(state, { isUsedUp: false, at: undefined, held: undefined })
  }

  return {
    state,
    isOpen,
    isTold,
    mayBeUsedUp,
    isInUse,
    leave,
    full,
    tryAnother,
    shed,
    /** Codes are to come in, each with those that the bill has, or out of a batch that is known to hold all of them. */
    turn(isOut: boolean) {
      const known = isTold() && !mayBeUsedUp() ? state.held : undefined
      // The server need not say that a batch has begun: whether it takes codes shows.
      const begin = ({ Guid }: Batch) => server.createData(Guid, undefined, judged?.())
      const at = isOut ? (known ?? full()) : newOne(begin, textsOf(state.codes))
      Object.assign(state, { isOut, at })
    },
    /** A code has come into a batch, or out of it. */
    change(codes: Codes, held: Batch) {
      Object.assign(state, { codes, held })
      refused = without(refused, textsOf(codes))
    },
    renew,
    /** The codes are for another customer now: all are judged anew, also those that have been refused. */
    judgeAnew() {
      renew()
      if (refused.length) state.codes = [...state.codes, ...refused]
      refused = []
    },
    /**
     * The batch to save the bill with: none for a new one without codes. Stored codes that nobody has touched have one of
     * their own for each save: the server judges them by the header as it is now.
     */
    async toSave() {
      const { codes, held } = state
      if (!codes.length && !stored.length) return ''
      if (codes === stored) return beginWith(judged?.(), codes)
      if (held) held.isSent = true
      return held?.Guid ?? ''
    },
    kept(): Scanned | undefined {
      const { codes, waiting, isOut, held } = state
      if (!codes.length && !waiting.length) return
      return { codes, waiting, isOut, Guid: mayBeUsedUp() ? held!.Guid : undefined }
    },
  }
}

export type HeldCodes = ReturnType<typeof heldCodes>
