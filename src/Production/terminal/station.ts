import { shallowReactive } from 'vue'
import { touch } from '../../lib/busy'
import { change, codeOf, outcomeOf, report, rowsOf, type Row } from '../../lib/server'
import { alert, confirmYes } from '../../lib/tips'
import { windows, type PageWindow } from '../../lib/windows'
import { askTerminal, atTerminal } from './calls'

/** What has become of a scanned code. */
export interface Result {
  is: 'good' | 'bad' | 'none'
  text: string
  code: string
  /** It has stood long enough to be read. */
  read?: boolean
}

const READING = 3000
/** So long a code waits that could not be sent. */
const PAUSE = 3000
const DOUBT = '没有收到答复，可能已经报工，请核对工件信息'

/** Reports pieces as fast as they are scanned: codes wait for their turn, not the hand that scans. */
export function pieceStation(window: PageWindow) {
  const state = shallowReactive({
    terminal: undefined as Row | undefined,
    /** The pieces reported so far, the last one first. */
    pieces: [] as Row[],
    /** The first of these codes is being reported, the others wait. */
    queue: [] as string[],
    /** There is no network: they are sent when it is back. */
    offline: false,
    /** The last one first. */
    results: [] as Result[],
  })
  let left = false
  // Who goes back is asked below, in words that tell how many.
  window.entries = { unsaved: () => state.offline, kept: () => state.offline }
  window.beforeBack(() => {
    left = !state.offline
    if (state.offline) void giveUp()
    return left
  })
  async function giveUp() {
    const question = `没有网络，还有${state.queue.length}件没有报工。确定放弃并离开吗？`
    if (!(await confirmYes(question))) return
    Object.assign(state, { queue: [], offline: false })
    window.back()
  }

  /** Each answer brings all pieces; one that has been overtaken brings too few. */
  let asked = 0
  let shown = 0
  function bring(turn: number, pieces: unknown) {
    if (turn < shown || !Array.isArray(pieces)) return
    shown = turn
    state.pieces = pieces as Row[]
  }

  async function show(action: string, waiting?: PageWindow) {
    const turn = ++asked
    const { terminal, rows } = await askTerminal('/SCUnbindBarBrush' + action, waiting)
    state.terminal = terminal
    bring(turn, rows)
  }
  const refresh = () => show('/RefreshBar').catch(report)

  /** What went well makes room soon; what did not stays, beside others, until it has been read and work goes on. */
  function say(is: Result['is'], text: string, code: string) {
    if (left) return is === 'bad' ? void alert(`${code}：${text}`) : undefined
    const result: Result = { is, text, code }
    state.results = [result, ...state.results.filter(({ is }) => is === 'bad')]
    setTimeout(() => {
      result.read = true
      if (is === 'good') state.results = state.results.filter(other => other !== result)
    }, READING)
  }

  /** Whether the code has been dealt with. */
  async function send(code: string) {
    const turn = ++asked
    const call = change('/SCUnbindBarBrush/ScanningBar', me => ({ ...atTerminal(me), BarPartNumber: code }))
    const { is, reason, answer } = await outcomeOf(call)
    state.offline = is === 'undone' && !left
    if (state.offline) return false
    if (is === 'done') {
      const pieces = answer?.data?.SubTable
      bring(turn, pieces)
      const piece = codeOf(rowsOf(pieces)[0]?.BarPartNumber)
      if (piece) say('good', '扫码成功,工件码为', piece)
      else say('bad', '系统出错，请联系管理员', code)
    } else if (is === 'unsure') {
      say('bad', DOUBT, code)
      void refresh()
    } else say('bad', reason, code)
    return true
  }

  async function work() {
    while (state.queue.length) {
      if (await send(state.queue[0]!)) state.queue = state.queue.slice(1)
      else await new Promise(resolve => setTimeout(resolve, PAUSE))
      if (state.offline && !windows.includes(window)) return
    }
  }

  return {
    state,
    start: () => show('/getOne', window),
    refresh,
    take(code: string) {
      state.results = state.results.filter(({ read }) => !read)
      state.queue = [...state.queue, code]
      return state.queue.length > 1 ? undefined : touch(`${window.path} ${window.id}`, work)
    },
  }
}
