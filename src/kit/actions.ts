import { change, outcomeOf, type Answer, type Outcome } from '../lib/server'
import { alert, confirmAction, refuse, toast, waiting } from '../lib/tips'
import type { PageWindow } from '../lib/windows'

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
): Promise<Outcome['is']> {
  const { is, reason } = await outcomeOf(call)
  if (is === 'done') toast(done)
  else if (is === 'unsure') void alert(DOUBT)
  else refused(reason)
  return is
}

/** So long a question can be read before what it is about is looked up once more. */
const FRESH = 10_000

/** Looks something up while its user reads a question, so that hardly anybody waits for it. */
export function lookingUp<T>(window: PageWindow, look: () => Promise<T>) {
  /** When it was answered; what is under way is new, what has failed is worth nothing. */
  let since = 0
  let latest: Promise<T>
  function begin() {
    since = Infinity
    const asked = (latest = look())
    const ended = (at: number) => void (asked === latest && (since = at))
    asked.then(
      () => ended(Date.now()),
      () => ended(0),
    )
  }
  return {
    begin,
    async now() {
      if (Date.now() - since > FRESH) begin()
      const end = waiting(window, '正在核对...')
      return latest.finally(end)
    },
  }
}

/** Asks the user, then the server, and tells what has come of it. Only on what `isAsSeen` is anything decided. */
export async function carryOut(
  { path, confirm: question, done, kind }: Pick<Action, 'path' | 'confirm' | 'done' | 'kind'>,
  keys: Parameters<typeof change>[1],
  isAsSeen = () => Promise.resolve(true),
): Promise<Outcome['is'] | 'left'> {
  if (question && !(await confirmAction(question, kind))) return 'left'
  if (await isAsSeen()) return tellOutcome(change(path, keys), done)
  void alert('单据已有变化，现在显示的是最新内容，请核对后再处理。')
  return 'left'
}
