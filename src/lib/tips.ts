import { reactive } from 'vue'

/** Everything that speaks to the user above the pages. The shell draws it, so it outlives any page. */
export interface Dialog {
  id: number
  text: string
  title: string
  buttons: string[]
  /** The text being edited, in a prompt. */
  input?: string
  close(button: number): void
}

export const tips = reactive({
  toasts: [] as { id: number; text: string }[],
  top: '',
  waiting: [] as { text: string }[],
  dialogs: [] as Dialog[],
})

const TOAST_TIME = 2500
let lastId = 0
let topTimer: ReturnType<typeof setTimeout> | undefined

export function toast(text: unknown) {
  const message = String(text ?? '').trim()
  if (!message) return
  const id = ++lastId
  tips.toasts.push({ id, text: message })
  setTimeout(() => (tips.toasts = tips.toasts.filter(shown => shown.id !== id)), TOAST_TIME)
}

/** A tip on top of the page. */
export function showTopTip(text: unknown) {
  tips.top = String(text ?? '').trim()
  clearTimeout(topTimer)
  topTimer = setTimeout(() => (tips.top = ''), TOAST_TIME)
}

/** Shows the waiting dialog until the returned function is called; its text may change meanwhile. */
export function waiting(text = '加载中...') {
  const dialog = reactive({ text })
  tips.waiting.push(dialog)
  const done = () => {
    const place = tips.waiting.indexOf(dialog)
    if (place >= 0) tips.waiting.splice(place, 1)
  }
  done.says = (next: string) => (dialog.text = next)
  return done
}

function ask(text: string, title: string, buttons: string[], input?: string) {
  return new Promise<{ button: number; input: string }>(resolve => {
    const dialog: Dialog = reactive({
      id: ++lastId,
      text,
      title,
      buttons,
      input,
      close(button: number) {
        tips.dialogs.splice(tips.dialogs.indexOf(dialog), 1)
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
) => (await ask(text, title, buttons)).button === yes

/** Deletions and farewells are confirmed with the second button. */
export const confirmYes = (text: string) => confirm(text, ['否', '是'], 1)

export const alert = (text: string, title = '') => ask(text, title, ['确定']).then(() => {})

/** Lets the user edit a text; undefined when it stays as it was. */
export async function prompt(title: string, value: string) {
  const answer = await ask('', title, ['取消', '确定'], value)
  return answer.button === 1 ? answer.input : undefined
}

/** Closes the dialog on top as the back key does: with no button chosen. */
export function dismissDialog() {
  const dialog = tips.dialogs.at(-1)
  dialog?.close(-1)
  return !!dialog
}
