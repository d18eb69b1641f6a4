import { NoAnswer } from '../../lib/server'
import { areSame, hasLost, MOST, without } from './batch'
import { contentOf, textsOf, unlessRefused } from './calls'
import { USED_UP, type HeldCodes } from './held'

/** Looks at what the server has of the codes that a bill holds, and at what it makes of them. */
export function looking({ state, mayBeUsedUp, isInUse, full, leave, shed, tryAnother }: HeldCodes) {
  const isGone = async (batch = state.held) => !!batch && (await hasLost(batch, state.codes))

  /** Whether the server still has the batch with which the bill may have been saved: then there is no bill. */
  async function isUnused() {
    const { held } = state
    if (!(await isGone(held))) return true
    await tryAnother()
    const isUsedUp = await isGone(held)
    // Whoever has looked into the list by then has begun another.
    if (state.held === held) state.isUsedUp = isUsedUp
    return !isUsedUp
  }

  /** So many batches in a row have been lost, or have held something else than the codes. */
  let unlike = 0
  /** Has the server make lines of the codes. */
  async function look() {
    const { codes } = state
    const batch = state.held ?? (state.at = full())
    await batch.begun
    const content = await contentOf(batch.Guid).catch(unlessRefused)
    if (!isInUse(batch) || state.codes !== codes) return
    const now = content?.codes ?? codes
    const isRight = !!content && areSame(now, codes)
    if (!isRight && mayBeUsedUp()) {
      const reason = (await isUnused()) ? undefined : USED_UP
      if (!isInUse(batch)) return
      throw new NoAnswer(content, true, reason)
    }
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

  return {
    look,
    isUnused,
    /** Whether the server is known to have lost the batch that holds the codes. */
    isLost: () => isGone().catch(() => false),
  }
}
