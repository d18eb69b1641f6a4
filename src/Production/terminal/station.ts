import { shallowReactive } from 'vue'
import { isTouched, touch } from '../../lib/busy'
import { change, codeOf, hasNetwork, outcomeOf, report, rowsOf, type Row } from '../../lib/server'
import { alert } from '../../lib/tips'
import { inOwnTurn, turn } from '../../lib/user'
import { windows, type PageWindow } from '../../lib/windows'
import { askTerminal, atTerminal } from './calls'
import { goesOut, isDone, piecesLeft, scannedPiece, waitsAgain, type Piece } from './pieces'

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
function newStation() {
  const state = shallowReactive({
    terminal: undefined as Row | undefined,
    /** The pieces reported so far, the last one first. */
    pieces: [] as Row[],
    /** The first of these is being reported, the others wait. */
    queue: [] as Piece[],
    /** There is no network: they are sent when it is back. */
    offline: false,
    /** They outlive the app. */
    kept: true,
    /** The last one first. */
    results: [] as Result[],
  })
  let page: PageWindow
  const isOpen = () => windows.includes(page)

  /** Each answer brings all pieces; one that has been overtaken brings too few. */
  let asked = 0
  let shown = 0
  function bring(question: number, pieces: unknown) {
    if (question < shown || !Array.isArray(pieces)) return
    shown = question
    state.pieces = pieces as Row[]
  }

  async function show(action: string, waiting?: PageWindow) {
    const question = ++asked
    const { terminal, rows } = await askTerminal('/SCUnbindBarBrush' + action, waiting)
    state.terminal = terminal
    bring(question, rows)
  }
  const refresh = () => show('/RefreshBar').catch(report)

  /** What went well makes room soon; what did not stays, beside others, until it has been read and work goes on. */
  function say(is: Result['is'], text: string, code: string) {
    if (!isOpen()) return is === 'bad' ? void alert(`${code}：${text}`) : undefined
    const result: Result = { is, text, code }
    state.results = [result, ...state.results.filter(({ is }) => is === 'bad')]
    setTimeout(() => {
      result.read = true
      if (is === 'good') state.results = state.results.filter(other => other !== result)
    }, READING)
  }

  const dropRead = () => (state.results = state.results.filter(({ read }) => !read))

  /** Whether the piece has been dealt with. */
  async function send(piece: Piece) {
    state.offline = !hasNetwork()
    if (state.offline) return false
    if (!(await inOwnTurn(goesOut(piece)))) {
      // What another tab has reported is to be seen here, too.
      void refresh()
      return true
    }
    const { code } = piece
    const question = ++asked
    const call = change('/SCUnbindBarBrush/ScanningBar', me => ({ ...atTerminal(me), BarPartNumber: code }))
    const { is, reason, answer } = await outcomeOf(call)
    state.offline = is === 'undone'
    if (state.offline) {
      waitsAgain(piece)
      return false
    }
    isDone(piece)
    if (is === 'done') {
      const pieces = answer?.data?.SubTable
      bring(question, pieces)
      const piece = codeOf(rowsOf(pieces)[0]?.BarPartNumber)
      if (piece) say('good', '扫码成功,工件码为', piece)
      else say('bad', '系统出错，请联系管理员', code)
    } else if (is === 'unsure') {
      say('bad', DOUBT, code)
      void refresh()
    } else say('bad', reason, code)
    return true
  }

  /** Without network it ends when the page is left: who comes back finds what waits. */
  async function work() {
    while (state.queue.length && (isOpen() || !state.offline))
      if (await send(state.queue[0]!)) state.queue = state.queue.slice(1)
      else await new Promise(resolve => setTimeout(resolve, PAUSE))
  }
  const goOn = () => (isTouched(page.path) ? undefined : touch(page.path, work))

  /** Goes on where the app was closed. What was on its way then may have been reported. */
  async function takeUp() {
    const { waiting, unsure } = await inOwnTurn(piecesLeft())
    for (const piece of unsure) {
      say('bad', DOUBT, piece.code)
      isDone(piece)
    }
    state.queue = [...state.queue, ...waiting]
    void goOn()
  }
  takeUp().catch(() => {})

  return {
    state,
    openOn(window: PageWindow) {
      page = window
      window.beforeBack(() => {
        const left = `没有网络，还有${state.queue.length}件没有报工。恢复网络后再打开本页，会自动报工。`
        if (state.offline) void alert(left)
      })
      dropRead()
      void goOn()
    },
    start: () => show('/getOne', page),
    refresh,
    take(code: string) {
      const piece = scannedPiece(code)
      void piece.isKept.then(is => (state.kept = is))
      dropRead()
      state.queue = [...state.queue, piece]
      return goOn()
    },
  }
}

let station: ReturnType<typeof newStation> | undefined
let ofTurn = 0

/** The station belongs to a login, not to a page: pieces go on being reported when that is left. */
export function pieceStation(window: PageWindow) {
  if (!station || ofTurn !== turn) [station, ofTurn] = [newStation(), turn]
  station.openOn(window)
  return station
}
