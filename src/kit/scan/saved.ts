import { shallowReactive } from 'vue'
import { NoAnswer, type Row } from '../../lib/server'
import * as server from './calls'

/** The batch with which a bill was sent, and the codes that it holds for certain. */
export interface Saved {
  Guid: string
  texts: readonly string[]
  /** Those that are being taken out of it. */
  leaving?: readonly string[]
}

export const USED_UP = '扫描的条码已不能再用，单据很可能已经保存。'

/** The bill that was saved. */
interface Bill {
  /** Its codes now. */
  codes(): readonly Row[]
  /** Its save has had no answer. */
  mayBeSaved(): boolean
  /** The server takes some codes no longer. */
  refused(texts: readonly string[]): void
}

/** So often a batch is brought to the codes before it counts as one that doesn't get there. */
const MOST = 3

/**
 * What may have been saved is saved again with the same batch, and no other: once there is a bill, the server refuses a
 * second one. So the batch follows what is scanned meanwhile, and the first save, should it still arrive, makes the same
 * bill.
 */
export function savedBatch({ codes, mayBeSaved, refused }: Bill, last?: Saved) {
  const state = shallowReactive({
    last,
    /** Whether the server still has the batch, as far as it is known. Else very probably there is a bill. */
    isThere: undefined as boolean | undefined,
    /** The codes to which it has been brought. */
    follows: undefined as readonly Row[] | undefined,
  })
  const isInDoubt = () => !!state.last && mayBeSaved()

  /** Gives the codes in the batch. */
  async function find(): Promise<readonly string[]> {
    const { Guid, texts: held, leaving = [] } = state.last!
    let there: readonly string[] = []
    const isWhole = async () => {
      const content = await server.contentOf(Guid).catch(server.unlessRefused)
      there = content ? (content.codes ? server.textsOf(content.codes) : held.concat(leaving)) : []
      return !!content && held.every(text => there.includes(text))
    }
    let isThere = await isWhole()
    if (!isThere) {
      // A server that refuses everything for a moment has used up nothing.
      server.accepted(await server.createData(server.newBatch()))
      isThere = await isWhole()
    }
    state.isThere = isThere
    if (isThere) return there
    // Some servers take codes even into a batch that they have used up: no bill has these.
    state.last = { Guid, texts: held.filter(text => !there.includes(text)) }
    throw new NoAnswer('used up', true, USED_UP)
  }

  /** Brings the batch to the codes of the bill, and gives its id. */
  async function follow(tries = MOST): Promise<string> {
    const there = await find()
    const follows = codes()
    const wanted = server.textsOf(follows)
    const { Guid } = state.last!
    const missing = wanted.filter(text => !there.includes(text))
    const more = there.filter(text => !wanted.includes(text))
    state.last = { Guid, texts: wanted.filter(text => there.includes(text)), leaving: more }
    if (!missing.length && !more.length) {
      state.follows = follows
      return Guid
    }
    if (!tries) throw new NoAnswer('unlike', true)
    for (const text of more) await server.removeBar(Guid, text)
    const left = await server.refusedOf(Guid, missing)
    state.last = { Guid, texts: wanted.filter(text => !left.includes(text)) }
    refused(left)
    return follow(tries - 1)
  }

  return {
    state,
    isInDoubt,
    /** Very probably there is a bill. */
    isUsedUp: () => isInDoubt() && state.isThere === false,
    /** Whether a save may still use up a batch. */
    mayUseUp: (batch?: { Guid: string }) => isInDoubt() && batch?.Guid === state.last!.Guid,
    find,
    follow,
    /** Whether the codes have changed since it was brought to them. */
    lags: () => isInDoubt() && state.follows !== codes(),
    /** The bill is sent with a batch; or what has become of that one is to be found out. */
    begin(last = state.last) {
      Object.assign(state, { last, isThere: undefined, follows: undefined })
    },
  }
}
