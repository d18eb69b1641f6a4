import { note } from '../../lib/note'
import type { Outcome, Row } from '../../lib/server'
import { runtimeStorage } from '../../lib/stores'
import type { PageWindow } from '../../lib/windows'
import type { FormDefinition, Save } from '../definitions/form'
import type { Draft } from './draft'

/**
 * Notes that a new bill may have been saved, from before the call until its answer: the app may be closed meanwhile,
 * and whoever comes back is asked. It goes with the bill that is kept; where none is, with the page, and with the
 * document of which it makes a bill.
 */
export function doubtOf({ corrects, cites, saves }: FormDefinition, window: PageWindow, draft?: Draft) {
  // What is corrected can be saved twice, and some saves the server can be asked about.
  if (corrects || saves.isSaved || window.holdsRecord) return undefined
  const { path, info } = window
  const name = () => `doubt/${path} ${(!cites && draft?.bill()) || JSON.stringify(info)}`
  /** Under which name it is noted: lines may come and go before there is an answer. */
  let noted: string | undefined
  return {
    isNoted() {
      if (runtimeStorage.getItem(name())) noted = name()
      return !!noted
    },
    note(unsure: boolean) {
      if (unsure) return note(runtimeStorage, (noted ??= name()), true)
      if (noted) runtimeStorage.removeItem(noted)
      noted = undefined
    },
  }
}

export type Doubt = NonNullable<ReturnType<typeof doubtOf>>

/** Finds out what has become of a save without an answer, where the server can be asked. */
export function clearingUp({ isSaved }: Save) {
  let inDoubt = false
  return async function clearUp(outcome: Outcome, sent: Row): Promise<Outcome> {
    const { is, reason } = outcome
    inDoubt ||= is === 'unsure'
    // Whoever tries again is refused what has been done already.
    if (!isSaved || !inDoubt || is === 'done') return outcome
    const found = await isSaved(sent).catch(() => undefined)
    if (found) return { is: 'done', reason: '', answer: { code: 200 } }
    if (is !== 'unsure') return outcome
    return { is: 'undone', reason: found === false ? reason : '没有收到答复，可能已经保存，请稍后再试' }
  }
}
