import { shallowReactive } from 'vue'
import type { Page } from '../../lib/pages'
import type { Answer } from '../../lib/server'
import { alert, confirmYes, toast } from '../../lib/tips'
import { ofLogin } from '../../lib/user'
import type { PageWindow } from '../../lib/windows'
import type { CameraDefinition, CodeReader } from '../definitions/camera'
import { answerTo, codeQueue, type KeptCode } from './queue'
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

/** Where codes wait that have had no answer. */
interface CodeAfterCode {
  /** The page that reads them. */
  path: string
  /** Sends a code to the server. */
  posts(code: string): Promise<Answer>
  /** How many the server has: where a code had no answer, one more tells that it went in all the same. */
  count(): Promise<number>
}

/** Sends code after code to the server, also when the page that reads them has been left. */
export const codeAfterCode = ({ path, posts, count }: CodeAfterCode) =>
  ofLogin(() => {
    const state = shallowReactive({ last: '' })
    const queue = codeQueue('code/' + path, deals)
    const waiting = () => queue.state.codes.map(({ code }) => code)

    function accept(code: string) {
      state.last = code
      toast('扫码成功')
    }

    /** Nothing is sent before it is known what has become of the code before. */
    async function settled() {
      const now = await count()
      const last = queue.state.codes.find(({ after }) => after !== undefined)
      if (last && now > last.after!) {
        queue.end([last])
        accept(last.code)
      } else if (last) await queue.note(last)
      return now
    }

    async function deals(scanned: KeptCode) {
      const { code } = scanned
      state.last = ''
      const now = await settled()
      if (!(await queue.note(scanned, now))) return
      const { is, reason } = await answerTo(posts(code))
      if (is === 'done') accept(code)
      else void alertOf(code, reason)
    }

    /** Goes on with what was left. */
    async function goOn() {
      await queue.collect()
      await queue.goOn()
    }

    return {
      queue: queue.state,
      goOn,
      /** Reads codes on a page. */
      on(window: PageWindow): CodeReader {
        state.last = ''
        void goOn()
        window.beforeBack(() => {
          void queue.atRest().then(() => {
            if (waiting().length) void alert(['这些条码还没有处理，会自动继续：', ...waiting()].join('\n'))
          })
        })
        return {
          state,
          queue: queue.state,
          take: async code => void (waiting().includes(code) || (await queue.take(code))),
        }
      },
      /** Whether none was on its way any more. Else its user sees first what has become of them. */
      async areIn() {
        if (!waiting().length) return true
        await queue.goOn()
        const asked = () => `这些条码还没有处理，会自动继续：\n${waiting().join('\n')}\n要放弃这些条码吗？`
        if (waiting().length && (await confirmYes(asked()))) await queue.giveUp()
        if (!waiting().length) toast('请核对后再继续')
        return false
      },
    }
  })
