import { shallowReactive } from 'vue'
import type { Page } from '../../lib/pages'
import { NoAnswer, textOf, type Answer } from '../../lib/server'
import { alert, confirmYes, toast } from '../../lib/tips'
import { ofLogin } from '../../lib/user'
import type { PageWindow } from '../../lib/windows'
import type { CameraDefinition, CodeReader } from '../definitions/camera'
import { answerTo, codeQueue, codesLeft, type KeptCode } from './queue'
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

/** Hands each code at once to the page below. */
export const eachCode = (title: string, leaves: string) =>
  cameraPage({
    title,
    leaves,
    // Whoever comes here by an address alone scans for no bill.
    reads: ({ info }) => (info.reader instanceof Object ? (info.reader as CodeReader) : { take() {} }),
  })

/** Says of which code it speaks: another may have been read meanwhile, or the page been left. */
export const alertOf = (code: string, text: string) => alert(text, text.includes(code) ? '' : code)

const tell = async (text: string, codes: readonly string[]) =>
  codes.length ? alert([text, ...codes].join('\n')) : undefined

export interface CodeRead {
  code: string
  answer: Answer
}

/** For whom codes are read. */
interface Receiver {
  /** Those that are there already. */
  codes?: unknown
  /** Is handed each code as soon as it is accepted. */
  hears?(read: CodeRead): void
  /** Whether what they are read for is still there; else they wait until it is opened again. */
  isOpen?(): boolean
}

interface CodeAfterCode {
  /** The page that reads them. */
  path: string
  /** Sends a code to the server. */
  posts(code: string): Promise<Answer>
  /** Stands before each accepted code where these are listed below the camera. */
  lists?: string
  /** No code is sent twice, nor any that is there already. */
  once?: true
  /**
   * How many the server has: where a code had no answer, one more tells that it went in all the same. What was only asked
   * about is asked about again.
   */
  count?(): Promise<number>
}

/** Sends code after code to the server, also when the page that reads them has been left. */
export const codeAfterCode = ({ path, posts, lists, once, count }: CodeAfterCode) =>
  ofLogin(() => {
    const place = 'code/' + path
    const state = shallowReactive({ last: '', texts: undefined as string[] | undefined })
    let receiver: Receiver = {}
    const isOpen = () => typeof receiver.isOpen !== 'function' || receiver.isOpen()
    const queue = codeQueue(place, deals, isOpen)
    const waiting = () => queue.state.codes.map(({ code }) => code)
    let known = new Set<string>()
    let accepted = 0

    function accept(read: CodeRead) {
      accepted++
      // An address brings no more than texts.
      if (typeof receiver.hears === 'function') receiver.hears(read)
      known.add(read.code)
      state.last = read.code
      if (state.texts) state.texts = [...state.texts, lists + read.code]
      toast('扫码成功')
    }

    /** Nothing is sent before it is known what has become of the code before. */
    async function settled() {
      const now = await count!()
      const last = queue.state.codes.find(({ after }) => after !== undefined)
      if (last && now > last.after!) {
        queue.end([last])
        accept({ code: last.code, answer: { code: 200 } })
      } else if (last) await queue.note(last)
      return now
    }

    async function deals(scanned: KeptCode) {
      const { code } = scanned
      state.last = ''
      if (count) {
        const now = await settled()
        if (!queue.state.codes.includes(scanned) || !(await queue.note(scanned, now))) return
      }
      const { is, reason, answer } = await answerTo(posts(code))
      if (!isOpen()) throw new NoAnswer('nobody hears', true)
      if (is === 'done') accept({ code, answer: answer! })
      else void alertOf(code, reason)
    }

    /** Goes on with what was left, unless the bill for which it was has gone since. */
    async function goOn(next: Receiver = {}) {
      receiver = next
      known = new Set(once && [next.codes ?? []].flat().map(textOf))
      await queue.collect().catch(() => {})
      const lost = queue.state.codes.filter(({ beside }) => !beside.every(code => known.has(code)))
      if (lost.length) {
        // Whoever has read them must see to them.
        void tell(
          '这些条码没有处理完成，请核对：',
          lost.map(({ code }) => code),
        )
        queue.end(lost)
      }
      await queue.goOn()
    }

    return {
      queue: queue.state,
      goOn,
      /** Says which codes wait since the app was closed. */
      tellLeft: async () => tell('这些条码还没有处理，再打开扫码页面会自动继续：', await codesLeft(place)),
      /** Reads codes on a page, which hands back whether any has been accepted. */
      on(window: PageWindow): CodeReader {
        const before = accepted
        Object.assign(state, { last: '', texts: lists && [] })
        void goOn(window.info)
        window.beforeBack(() => {
          window.answer = queue.atRest().then(() => {
            void tell('这些条码还没有处理，会自动继续：', waiting())
            return accepted > before
          })
        })
        return {
          state,
          queue: queue.state,
          async take(code) {
            if (once && known.has(code)) return toast('此条码已在单据中')
            if (!waiting().includes(code)) await queue.take(code, once && [...known])
          },
        }
      },
      /** Whether none is on its way any more, before something is done with what they are read for. */
      async areIn() {
        if (isOpen()) await queue.goOn()
        const left = waiting()
        if (!left.length || !isOpen()) return true
        const names = left.map(code => code + '\n').join('')
        if (!(await confirmYes(`这些条码还没有处理，会自动继续：\n${names}要放弃这些条码吗？`))) return false
        queue.end()
        return true
      },
    }
  })
