import { shallowReactive } from 'vue'
import { codesLeft, goesOut, isDone, scannedCode, waitsAgain, type ScannedCode } from '../../kit'
import { isTouched, touch, untouched } from '../../lib/busy'
import { change, codeOf, hasNetwork, NoAnswer, outcomeOf, report, rowsOf, type Row } from '../../lib/server'
import { alert, confirmYes } from '../../lib/tips'
import { inOwnTurn, turn } from '../../lib/user'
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
/** Where pieces wait. */
export const PIECES = 'piece'
const DOUBT = '没有收到答复，可能已经报工，请核对工件信息'

/** Reports pieces as fast as they are scanned: codes wait for their turn, not the hand that scans. */
function newStation() {
  const state = shallowReactive({
    terminal: undefined as Row | undefined,
    /** The pieces reported so far, the last one first. */
    pieces: [] as Row[],
    /** The first of these is being reported, the others wait. */
    queue: [] as ScannedCode[],
    /** There is no network: they are sent when it is back. */
    offline: false,
    /** They outlive the app. */
    kept: true,
    /** The last one first. */
    results: [] as Result[],
  })
  let page: PageWindow | undefined
  const isOpen = () => !!page && windows.includes(page)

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

  /** What is refused while nobody is on duty waits for whoever comes. */
  async function isUnmanned() {
    await refresh()
    return !codeOf(state.terminal?.BindingPerson)
  }

  /** What went well makes room soon; what did not stays, beside others, until it has been read and work goes on. */
  function say(is: Result['is'], text: string, code: string) {
    if (!isOpen()) return is === 'bad' ? void alert(`${code}：${text}`) : undefined
    const result: Result = { is, text, code }
    state.results = [result, ...state.results.filter(other => other.is === 'bad' && other.code !== code)]
    setTimeout(() => {
      result.read = true
      if (is === 'good') state.results = state.results.filter(other => other !== result)
    }, READING)
  }

  const dropRead = () => (state.results = state.results.filter(({ read }) => !read))

  /** Whether the piece has been dealt with. */
  async function send(piece: ScannedCode) {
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
    const stays = state.offline || (is === 'refused' && (await isUnmanned()))
    if (stays) waitsAgain(piece)
    else isDone(piece)
    if (is === 'done') {
      const pieces = answer?.data?.SubTable
      bring(question, pieces)
      const piece = codeOf(rowsOf(pieces)[0]?.BarPartNumber)
      if (piece) say('good', '扫码成功,工件码为', piece)
      else say('bad', '系统出错，请联系管理员', code)
    } else if (is === 'unsure') {
      say('bad', DOUBT, code)
      void refresh()
    } else if (is === 'refused') say('bad', reason, code)
    return !stays
  }

  async function work() {
    while (state.queue.length && (await send(state.queue[0]!))) state.queue = state.queue.slice(1)
  }
  let working: Promise<void> | undefined
  /** Reports what waits, as far as that is possible now. Without network the page tries again; who has left it comes back. */
  const goOn = () =>
    (working ??= touch('pieces', work).finally(() => {
      working = undefined
      if (state.offline) setTimeout(() => isOpen() && void goOn(), PAUSE)
    }))

  /** Finds what the camera has left, or the app when it was closed. What was on its way then may have been reported. */
  async function collect() {
    const { queue } = state
    const { waiting, unsure } = await inOwnTurn(codesLeft(PIECES))
    // Some may have been reported meanwhile.
    const known = new Set([...queue, ...state.queue].map(({ name }) => name))
    const isNew = ({ name }: ScannedCode) => !known.has(name)
    for (const piece of unsure.filter(isNew)) {
      say('bad', DOUBT, piece.code)
      isDone(piece)
    }
    state.queue = [...state.queue, ...waiting.filter(isNew)]
  }
  async function takeUp() {
    // The camera tells when its last code has been answered.
    if (!isTouched(PIECES)) await collect()
    await goOn()
  }

  const theirCodes = () => state.queue.map(({ code }) => '\n' + code).join('')
  async function giveUp() {
    const text = '终端没有人在岗，这些单件还没有报工，上班后会记在上班的人名下。要放弃这些单件吗？'
    if (!(await confirmYes(text + theirCodes()))) return
    state.queue.forEach(isDone)
    state.queue = []
  }

  return {
    state,
    takeUp,
    openOn(window: PageWindow) {
      page = window
      window.beforeBack(() => {
        const left = `没有网络，还有${state.queue.length}件没有报工。恢复网络后再打开本页，会自动报工。`
        if (state.offline) void alert(left)
      })
      dropRead()
      takeUp().catch(() => {})
    },
    start: () => show('/getOne', page),
    refresh,
    take(code: string) {
      const piece = scannedCode(PIECES, code)
      void piece.isKept.then(is => (state.kept = is))
      dropRead()
      state.queue = [...state.queue, piece]
      return goOn()
    },
    isUnmanned,
    /** Pieces count for whoever is on duty: what waits is reported before that changes. */
    async reportAll() {
      await untouched(PIECES, windows.at(-1)!)
      await collect()
      if (!state.queue.length) return
      if ((await isUnmanned()) && state.terminal) return giveUp()
      await goOn()
      const { length } = state.queue
      const left = `还有${length}件没有报工，恢复网络后才能保存：${theirCodes()}`
      if (length) throw new NoAnswer('pieces wait', true, left)
    },
  }
}

let station: ReturnType<typeof newStation> | undefined
let ofTurn = 0

/** The station belongs to a login, not to a page: pieces go on being reported when that is left. */
export function ownStation() {
  if (!station || ofTurn !== turn) [station, ofTurn] = [newStation(), turn]
  return station
}

export function pieceStation(window: PageWindow) {
  const station = ownStation()
  station.openOn(window)
  return station
}
