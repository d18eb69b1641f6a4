import { shallowReactive } from 'vue'
import type { Page } from '../../lib/pages'
import { outcomeOf, type Answer } from '../../lib/server'
import { alert, refuse, toast } from '../../lib/tips'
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
    reads: window => ({
      take(code) {
        window.answer = code
        window.back()
      },
    }),
  })

/** Says of which code it speaks: another may have been read meanwhile, or the page been left. */
export const alertOf = (code: string, text: string) => void alert(text, text.includes(code) ? '' : code)

/** What a visit to a camera page has come to, once the last code has been answered. */
export interface CodesRead {
  accepted: { code: string; answer: Answer }[]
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
  /** Said of a code without an answer that may have done its work; one that was only asked about is read again. */
  doubt?: string
}

/** Sends code after code to the server, each when the one before has been answered. */
export const codeAfterCode = ({ posts, lists, once, doubt, ...page }: CodeAfterCode) =>
  cameraPage({
    ...page,
    reads(window) {
      const state = shallowReactive({ last: '', texts: lists ? ([] as string[]) : undefined })
      const visit: CodesRead = { accepted: [], unsure: false }
      const known = new Set(once && [window.info.codes ?? []].flat())
      let last: Promise<unknown> = Promise.resolve()

      async function send(code: string, again: () => void) {
        state.last = ''
        const { is, reason, answer } = await outcomeOf(posts(code))
        if (is === 'done') {
          visit.accepted.push({ code, answer: answer! })
          known.add(code)
          state.last = code
          if (state.texts) state.texts = [...state.texts, lists + code]
          toast('扫码成功')
        } else if (is === 'refused') alertOf(code, reason)
        else if (is === 'unsure' && doubt) {
          visit.unsure = true
          alertOf(code, doubt)
        } else if (window.isOnTop()) {
          again()
          refuse(reason)
        } else alertOf(code, reason)
      }

      window.beforeBack(() => {
        window.answer = last.then(() => visit)
      })
      return {
        state,
        take(code, again = () => {}) {
          // Codes that are typed come while the one before is still on its way.
          return (last = last.then(() =>
            once && known.has(code) ? toast('此条码已在单据中') : send(code, again),
          ))
        },
      }
    },
  })
