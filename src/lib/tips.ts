import { reactive, shallowReactive } from 'vue'
import { drawn } from './drawing'

/** Everything that speaks to the user above the pages. The shell draws it, so it outlives any page. */
export interface Dialog {
  id: number
  text: string
  title: string
  buttons: string[]
  /** The button that confirms. */
  yes: number
  /** What is confirmed takes something back, or destroys it; news come without a tap. */
  kind?: 'undo' | 'delete' | 'news'
  /** The text being edited, in a prompt. */
  input?: string
  close(button: number): void
}

/** The window of a page, as far as what lies above the pages has to know it. */
interface Below {
  isOnTop(): boolean
}

/** A sign of waiting; it stands on its page alone and leaves the way back free. */
export interface Waiting {
  text: string
  /** None: the whole app waits. */
  window?: Below
  /** The user may go on meanwhile. */
  free: boolean
}

export const tips = reactive({
  toasts: [] as { id: number; text: string }[],
  top: '',
  waiting: [] as Waiting[],
  dialogs: [] as Dialog[],
})

let lastId = 0
let lastTop = 0

/** Lets a few words stand for 2.5 seconds. A dark screen and a hidden tab draw nothing: nobody reads there. */
async function read() {
  for (let glance = 0; glance < 10; glance++) {
    await drawn()
    await new Promise(resolve => setTimeout(resolve, 250))
  }
}

export function toast(text: unknown) {
  const message = String(text ?? '').trim()
  if (!message) return
  const id = ++lastId
  tips.toasts.push({ id, text: message })
  void read().then(() => (tips.toasts = tips.toasts.filter(shown => shown.id !== id)))
}

/** A tip on top of the page. */
export function showTopTip(text: unknown) {
  tips.top = String(text ?? '').trim()
  const id = (lastTop = ++lastId)
  void read().then(() => id === lastTop && (tips.top = ''))
}

/** Letters that are read before a toast has gone. */
const GLANCE = 24

/** Tells why something was refused. What takes time to read stays until the user has closed it. */
export const refuse = (reason: string, briefly = toast) =>
  reason.length > GLANCE ? void alert(reason) : briefly(reason)

/** What is said of something names it once its page no longer lies on top. */
export const naming = (page: Below, name: string) => (text: string) =>
  page.isOnTop() || !name ? text : `${name}：${text}`

/** Shows a sign of waiting until the returned function is called; its text may change meanwhile. */
export function waiting(window?: Below, text = '加载中...', free = false) {
  const dialog: Waiting = shallowReactive({ text, window, free })
  tips.waiting.push(dialog)
  const done = () => {
    const place = tips.waiting.indexOf(dialog)
    if (place >= 0) tips.waiting.splice(place, 1)
  }
  done.says = (next: string) => (dialog.text = next)
  return done
}

/** The sign to show now: the whole app's, else that of the page on top. A question comes first. */
export function signOfWaiting() {
  if (tips.dialogs.length) return undefined
  const { waiting } = tips
  return waiting.find(({ window }) => !window) ?? waiting.filter(({ window }) => window?.isOnTop()).at(-1)
}

type Question = Pick<Dialog, 'buttons' | 'yes'> & Partial<Pick<Dialog, 'text' | 'title' | 'kind' | 'input'>>

function ask(question: Question) {
  return new Promise<{ button: number; input: string }>(resolve => {
    const dialog: Dialog = reactive({
      id: ++lastId,
      text: '',
      title: '',
      ...question,
      close(button: number) {
        tips.dialogs = tips.dialogs.filter(({ id }) => id !== dialog.id)
        resolve({ button, input: dialog.input ?? '' })
      },
    })
    tips.dialogs.push(dialog)
  })
}

/** Asks before something happens; true when the button `yes` was chosen. */
export const confirm = async (
  text: string,
  buttons: [string, string] = ['确定', '取消'],
  yes: 0 | 1 = 0,
  title = '',
) => (await ask({ text, title, buttons, yes })).button === yes

/** Asks whether to try again what got no answer. Only its own button gives up: whoever goes back has not said so. */
export const triesAgain = async (text: string) =>
  (await ask({ text, buttons: ['重试', '放弃'], yes: 0 })).button !== 1

/** Asks before something is done to a document. */
export const confirmAction = async (text: string, kind?: Dialog['kind']) =>
  (await ask({ text, buttons: ['确定', '取消'], yes: 0, kind })).button === 0

/** Asks before a deletion or a farewell. */
export const confirmYes = async (text: string) =>
  (await ask({ text, buttons: ['否', '是'], yes: 1, kind: 'delete' })).button === 1

/** Lets the user choose between two ways, of which the second destroys something; whoever goes back takes neither. */
export const eitherOf = async <Way extends string>(text: string, buttons: [Way, Way]) =>
  buttons[(await ask({ text, buttons, yes: 1, kind: 'delete' })).button]

export const alert = (text: string, title = '', kind?: Dialog['kind']) =>
  ask({ text, title, buttons: ['确定'], yes: 0, kind }).then(() => {})

/** Lets the user edit a text; undefined when it stays as it was. */
export async function prompt(title: string, value: string) {
  const answer = await ask({ title, buttons: ['取消', '确定'], yes: 1, input: value })
  // Going back is no reason to lose it.
  return answer.button ? answer.input : undefined
}

/** Closes the dialog on top as the back key does: with no button chosen. */
export function dismissDialog() {
  const dialog = tips.dialogs.at(-1)
  dialog?.close(-1)
  return !!dialog
}
