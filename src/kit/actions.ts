import { change, outcomeOf, type Answer, type Outcome, type Row } from '../lib/server'
import { alert, confirmAction, naming, refuse, tips, toast, waiting } from '../lib/tips'
import { watchOver, type Seen } from '../lib/watching'
import type { PageWindow } from '../lib/windows'
import { filled } from './show'

/** Something that can be done to a document, to one of its lines, or to all ticked documents of a list. */
export interface Action {
  label: string
  /** What takes back stands plain, what destroys stands red; the others lead on. */
  kind?: 'undo' | 'delete'
  /** For the rows of a list their fields may stand in it in braces. */
  path: string
  /** Asked before it happens. Fields of a document or a line may stand in braces; ticked rows are asked about at once. */
  confirm?: string
  /**
   * The user is asked for an opinion, which is sent along: this says on what. Fields of the document may stand in it
   * in braces; for ticked rows it is their `count`.
   */
  opinion?: string
  /** Said when it is done; in a list of each row, whose fields may stand in braces. */
  done: string
}

const DOUBT = '没有收到答复，操作可能已经生效。请先核对单据现在的状态。'

/** Tells the user what has come of a call that does something. */
export async function tellOutcome(
  call: Promise<Answer>,
  done: string,
  refused: (reason: string) => unknown = refuse,
  named = (text: string) => text,
): Promise<Outcome['is']> {
  const { is, reason } = await outcomeOf(call)
  if (is === 'done') toast(named(done))
  else if (is === 'unsure') void alert(named(DOUBT))
  else refused(named(reason))
  return is
}

/** Does something to a document. Its page shows for as long as that takes that it is being done. */
export const carryOut = (
  window: PageWindow,
  name: string,
  { path, done }: Pick<Action, 'path' | 'done'>,
  own: Parameters<typeof change>[1],
) =>
  tellOutcome(change(path, own).finally(waiting(window, '正在处理...')), done, refuse, naming(window, name))

/** Whether the user, who may be asked, wants something done, and it all still is as they have `seen` it. */
export async function agreed(
  window: PageWindow,
  seen: Seen,
  { confirm: question, kind }: Pick<Action, 'confirm' | 'kind'>,
  about: Row = {},
) {
  const answer = !question || confirmAction(filled(question, about), kind)
  // Something else to be read may lie above it by then.
  const dialog = question ? tips.dialogs.at(-1) : undefined
  const watched = watchOver(window, seen, () => dialog?.close(-1))
  try {
    return (await answer) && (await watched.isSame())
  } finally {
    watched.end()
  }
}
