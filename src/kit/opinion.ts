import { computed, reactive, shallowRef } from 'vue'
import { codeOf, type Row } from '../lib/server'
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
export function opinions(window: PageWindow) {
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
  let give: (opinion: Opinion) => unknown

  function close() {
    state.open = false
    uncover()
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
    ask(on: () => string, then: typeof give) {
      give = then
      subject.value = on
      state.open = true
      uncover = window.cover(close)
    },
    choose(IsPass: Opinion['IsPass']) {
      said[opinion.IsPass] = opinion.ApproveText
      Object.assign(opinion, { IsPass, ApproveText: said[IsPass] })
    },
    async confirm() {
      if (state.given) return
      state.given = true
      try {
        await give({ ...opinion })
      } finally {
        state.given = false
      }
    },
  }
}
