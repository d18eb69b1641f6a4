import { computed, reactive, shallowRef } from 'vue'
import { codeOf, type Row } from '../lib/server'
import { watchOver, type Seen } from '../lib/watching'
import type { PageWindow } from '../lib/windows'

/** What an approver says to a document, as it is sent. */
export interface Opinion {
  IsPass: 1 | 0
  ApproveText: string
}

const words = { 1: '同意', 0: '不同意' }

/** The step on which the document waits for the opinion. */
export const stepKeys = (document: Row) => ({
  NodeID: codeOf(document.NodeID),
  StepID: codeOf(document.StepID),
})

/** What is sent of an opinion: its words stand before the document that `names` it. */
export const saying = (names: object, { ApproveText, ...keys }: Partial<Opinion>) => ({
  ...(ApproveText !== undefined && { ApproveText }),
  ...names,
  ...keys,
})

/** Asks the approver for an opinion; it stays on the screen until it has been accepted or closed. */
export function opinions(window: PageWindow, alone: (work: () => Promise<void>) => Promise<void>) {
  const agrees: Opinion = { IsPass: 1, ApproveText: words[1] }
  const opinion = reactive({ ...agrees })
  /** What stands behind each choice: words that were written for one would say the opposite of the other. */
  const said = { ...words }
  const state = reactive({ open: false, given: false })
  /** Words of the approver's own, not those that a choice has brought. */
  const isOwn = () => !['', ...Object.values(words)].includes(opinion.ApproveText.trim())
  window.entries = { unsaved: () => isOwn() && !state.given, kept: () => false }
  /** What is decided. */
  const subject = shallowRef(() => '' as string)
  let uncover = () => {}
  let see: () => Seen
  let watched: ReturnType<typeof watchOver> | undefined
  let give: (opinion: Opinion) => Promise<void>

  function close() {
    state.open = false
    // Whoever has confirmed and then goes back has not taken it back.
    if (!state.given) watched?.end()
    uncover()
  }
  function open() {
    state.open = true
    watched = watchOver(window, see(), close)
  }

  return {
    opinion,
    state,
    heading: computed(() => subject.value()),
    close,
    /** The next opinion begins anew. */
    accepted() {
      Object.assign(opinion, agrees)
      Object.assign(said, words)
      close()
    },
    /** `seen` is what the opinion is about, each time that it is asked for. */
    ask(on: () => string, seen: typeof see, then: typeof give) {
      close()
      give = then
      see = seen
      subject.value = on
      uncover = window.cover(close)
      open()
    },
    choose(IsPass: Opinion['IsPass']) {
      said[opinion.IsPass] = opinion.ApproveText
      Object.assign(opinion, { IsPass, ApproveText: said[IsPass] })
    },
    confirm: () =>
      alone(async () => {
        state.given = true
        try {
          if (await watched!.isSame()) await give({ ...opinion })
        } finally {
          state.given = false
          watched!.end()
          if (state.open) open()
        }
      }),
  }
}
