import { shallowReactive } from 'vue'
import { isTouched } from '../../lib/busy'
import type { Page } from '../../lib/pages'
import { textOf, type Answer } from '../../lib/server'
import { alert, toast } from '../../lib/tips'
import { inOwnLogin } from '../../lib/user'
import { windows } from '../../lib/windows'
import type { CameraDefinition } from '../definitions/camera'
import { codesLeft, isDone, isSent, scannedCode, type ScannedCode } from './codes'
import { answerTo, codeLine } from './line'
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
export const alertOf = (code: string, text: string) => alert(text, text.includes(code) ? '' : code)

const tell = async (text: string, codes: readonly ScannedCode[]) =>
  codes.length ? alert([text, ...codes.map(({ code }) => code)].join('\n')) : undefined

const tellKept = (codes: readonly ScannedCode[]) =>
  tell('这些条码还没有处理，再打开扫码页面会自动继续：', codes)

/** Names the codes with which nobody can go on: whoever has read them must see to them. */
const giveUp = (codes: readonly ScannedCode[]) =>
  tell('这些条码没有处理完成，请核对：', codes).then(() => codes.forEach(isDone))

export interface CodeRead {
  code: string
  answer: Answer
}

interface CodeAfterCode extends Omit<CameraDefinition, 'reads'> {
  /** Sends a code to the server. */
  posts(code: string): Promise<Answer>
  /** Stands before each accepted code where these are listed below the camera. */
  lists?: string
  /** No code is sent twice, nor any of the `codes` with which the page is opened. */
  once?: true
  /**
   * How many the server has: where a code had no answer, one more tells that it went in all the same. What was only asked
   * about is asked about again.
   */
  count?(): Promise<number>
}

/** Where the codes of a camera page wait. */
const placeOf = (path: string) => 'code/' + path

/** Says which codes wait for a camera page since it was left. */
export const tellWaiting = async (path: string) => tellKept(await inOwnLogin(codesLeft(placeOf(path))))

/**
 * Sends code after code to the server. Whoever opens the page with `hears` is handed each one as soon as it is accepted;
 * when it is left, it hands back whether there was any.
 */
export const codeAfterCode = ({ posts, lists, once, count, ...page }: CodeAfterCode) =>
  cameraPage({
    ...page,
    reads(window) {
      const place = placeOf(window.path)
      const state = shallowReactive({ last: '', texts: lists ? ([] as string[]) : undefined })
      const { codes, hears } = window.info
      const known = new Set(once && [codes ?? []].flat().map(textOf))
      let isAny = false

      function accept(read: CodeRead) {
        isAny = true
        if (typeof hears === 'function') hears(read)
        known.add(read.code)
        state.last = read.code
        if (state.texts) state.texts = [...state.texts, lists + read.code]
        toast('扫码成功')
      }

      /** Nothing is sent before it is known what has become of the code before. */
      async function settled() {
        const now = await count!()
        const last = line.state.codes.find(({ after }) => after !== undefined)
        if (last && now > last.after!) {
          line.drop([last])
          accept({ code: last.code, answer: { code: 200 } })
          isDone(last)
        } else if (last) await isSent(last)
        return now
      }

      async function deals(scanned: ScannedCode) {
        const { code } = scanned
        state.last = ''
        if (count) {
          const now = await settled()
          if (!line.state.codes.includes(scanned) || !(await inOwnLogin(isSent(scanned, now)))) return
        }
        const { is, reason, answer } = await answerTo(posts(code))
        if (is === 'done') accept({ code, answer: answer! })
        else void alertOf(code, reason)
        isDone(scanned)
      }
      const line = codeLine<ScannedCode>(place, { deals, goesOn: () => windows.includes(window) })

      /** Goes on where the page was left, unless the bill for which it was has gone since. */
      async function takeUp() {
        const left = await inOwnLogin(codesLeft(place))
        const goesOn = ({ beside }: ScannedCode) => beside.every(code => known.has(code))
        void giveUp(left.filter(scanned => !goesOn(scanned)))
        line.add(...left.filter(goesOn))
        await line.goOn()
      }

      // What is still on its way goes on by itself.
      if (!isTouched(place)) takeUp().catch(() => {})
      window.beforeBack(() => {
        window.answer = line.atRest().then(() => {
          void tellKept(line.state.codes)
          return isAny
        })
      })
      return {
        state,
        line: line.state,
        async take(code) {
          if (known.has(code)) return toast('此条码已在单据中')
          if (line.state.codes.some(waits => waits.code === code)) return
          await line.take(scannedCode(place, code, once && [...known]))
        },
      }
    },
  })
