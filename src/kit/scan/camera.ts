import { shallowReactive } from 'vue'
import type { Page } from '../../lib/pages'
import { outcomeOf, type Answer } from '../../lib/server'
import { alert, refuse, toast } from '../../lib/tips'
import { windows } from '../../lib/windows'
import type { CameraDefinition } from '../definitions/camera'
import ScanPage from './ScanPage.vue'

export const cameraPage = <Definition extends CameraDefinition>(
  definition: Definition,
): Page<Definition> => ({
  component: ScanPage,
  definition,
})

/** Hands the first code that is read to the page below. */
export const oneCode = (title: string, leaves: string) =>
  cameraPage({
    title,
    leaves,
    cancels: true,
    reads: window => ({
      take(code) {
        window.answer = code
        window.back()
      },
    }),
  })

/** Says of which code it speaks: another may have been read meanwhile, or the page been left. */
export const alertOf = (code: string, text: string) => void alert(text, text.includes(code) ? '' : code)

/** Names the codes that are left: whoever has read them must see to them. */
export const tellLeft = (codes: Iterable<string>) =>
  void alert(['这些条码没有处理完成，请核对：', ...codes].join('\n'))

export interface CodeRead {
  code: string
  answer: Answer
}

/** What a visit to a camera page has come to, once the last code has been answered. */
export interface CodesRead {
  accepted: CodeRead[]
  /** A call got no answer: the server may have taken its code all the same. */
  unsure: boolean
}

interface CodeAfterCode extends Omit<CameraDefinition, 'reads'> {
  /** Sends a code to the server. */
  posts(code: string): Promise<Answer>
  /** Stands before each accepted code where these are listed below the camera. */
  lists?: string
  /** No code is sent twice, nor any of the `codes` with which the page is opened. */
  once?: true
  /** Said of a code without an answer that may have done its work; one that was only asked about is sent again. */
  doubt?: string
}

/** So long a code waits that could not be sent, or asked about. */
const PAUSE = 3000

/**
 * Sends code after code to the server, each when the one before has been answered. Whoever opens the page with `hears`
 * is handed each one as soon as it is accepted.
 */
export const codeAfterCode = ({ posts, lists, once, doubt, ...page }: CodeAfterCode) =>
  cameraPage({
    ...page,
    reads(window) {
      const state = shallowReactive({
        last: '',
        texts: lists ? ([] as string[]) : undefined,
        waiting: [] as string[],
      })
      const visit: CodesRead = { accepted: [], unsure: false }
      const { codes, hears } = window.info
      const known = new Set(once && [codes ?? []].flat())
      let last: Promise<unknown> = Promise.resolve()
      let timer: ReturnType<typeof setTimeout> | undefined

      function accept(read: CodeRead) {
        visit.accepted.push(read)
        if (typeof hears === 'function') hears(read)
        known.add(read.code)
        state.last = read.code
        if (state.texts) state.texts = [...state.texts, lists + read.code]
        toast('扫码成功')
      }

      async function send(code: string) {
        state.last = ''
        const { is, reason, answer } = await outcomeOf(posts(code))
        const waits = is === 'undone' || (is === 'unsure' && !doubt)
        if (waits && !state.waiting.length) refuse(reason)
        state.waiting = [...state.waiting.filter(other => other !== code), ...(waits ? [code] : [])]
        if (waits) timer ??= setTimeout(sendWaiting, PAUSE)
        else if (is === 'done') accept({ code, answer: answer! })
        else if (is === 'refused') alertOf(code, reason)
        else {
          visit.unsure = true
          alertOf(code, doubt!)
        }
      }

      function sendWaiting() {
        timer = undefined
        if (!windows.includes(window)) return
        for (const code of state.waiting)
          last = last.then(() => (state.waiting.includes(code) ? send(code) : undefined))
      }

      window.beforeBack(() => {
        window.answer = last.then(() => {
          if (state.waiting.length) tellLeft(state.waiting)
          return visit
        })
      })
      return {
        state,
        take(code) {
          // Codes that are typed come while the one before is still on its way.
          return (last = last.then(() => (once && known.has(code) ? toast('此条码已在单据中') : send(code))))
        },
      }
    },
  })
