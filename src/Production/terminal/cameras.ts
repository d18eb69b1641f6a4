import { shallowReactive } from 'vue'
import { alertOf, answerTo, cameraPage, type CameraDefinition, type CodeReader } from '../../kit'
import { post, Refused } from '../../lib/server'
import { alert, confirmYes, toast } from '../../lib/tips'
import { identity, ofLogin, terminalId } from '../../lib/user'
import type { PageWindow } from '../../lib/windows'
import { codeQueue, type KeptCode } from './queue'
import { initialize } from './reports'
import { ownStation } from './station'

function report(BasicBarcode: string) {
  const { userName, dbName, uuid } = identity()
  return post('/SCScanYielding/ScanBar', { BasicBarcode, userName, dbName, uuid })
}

/** Puts tasks and processes among the reports, code after code, also when the page that reads them has been left. */
export const toReports = ofLogin(() => {
  const state = shallowReactive({ last: '' })
  const queue = codeQueue('code/Production/saoma', deals)
  const waiting = () => queue.state.codes.map(({ code }) => code)
  const told = () => ['这些条码还没有处理，会自动继续：', ...waiting()].join('\n')

  function accept(code: string) {
    state.last = code
    toast('扫码成功')
  }

  /**
   * Gives how many reports there are. Where a code had no answer, one more tells that it went in all the same, and nothing
   * is sent before that is known.
   */
  async function settled() {
    const last = queue.state.codes.find(({ after }) => after !== undefined)
    const { length } = await initialize().catch((failure: unknown) => {
      // A server may refuse to list reports where there are none. Where there were some it has another reason.
      if (last?.after || !(failure instanceof Refused)) throw failure
      return []
    })
    if (last && length > last.after!) {
      queue.end([last])
      accept(last.code)
    } else if (last) await queue.note(last)
    return length
  }

  async function deals(scanned: KeptCode) {
    const { code } = scanned
    state.last = ''
    const before = await settled()
    if (!(await queue.note(scanned, before))) return
    const { is, reason } = await answerTo(report(code))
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
          if (waiting().length) void alert(told())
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
      const { codes } = queue.state
      if (codes.length && (await confirmYes(told() + '\n要放弃这些条码吗？'))) await queue.giveUp(codes)
      if (!waiting().length) toast('请核对后再继续')
      return false
    },
  }
})
export const saoma = cameraPage<CameraDefinition>({
  title: '扫码',
  leaves: '扫码完成',
  reads: window => toReports().on(window),
})

/** Reports pieces, in one queue with those that are scanned into the field of the station. */
export const saoma2 = cameraPage<CameraDefinition>({
  title: '扫码',
  reads: window =>
    ownStation().withCamera(window, BarPartNumber => {
      const { userName, dbName, uuid } = identity()
      const ScanDeviceID = terminalId()
      return post('/SCUnbindBarBrush/MobileBar', { BarPartNumber, ScanDeviceID, userName, dbName, uuid })
    }),
})
