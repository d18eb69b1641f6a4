import { shallowReactive } from 'vue'
import { alertOf, answerTo, type CodeReader } from '../../kit'
import { change, codeOf, NoAnswer, Refused, report, rowsOf, type Answer, type Row } from '../../lib/server'
import { alert, confirmYes, toast } from '../../lib/tips'
import { ofLogin } from '../../lib/user'
import { windows, type PageWindow } from '../../lib/windows'
import { askTerminal, atTerminal } from './calls'
import { codeQueue, type KeptCode } from './queue'

/** What has become of a scanned code. */
export interface Result {
  is: 'good' | 'bad' | 'none'
  text: string
  code: string
  /** It has stood long enough to be read. */
  read?: boolean
}

const READING = 3000
const SUCCESS = '扫码成功,工件码为'
const UNMANNED = '终端没有人在岗，上班后自动报工'
/** Where pieces wait. */
export const PIECES = 'piece'

/** How a piece is reported, and who hears what has become of it. */
interface Way {
  posts(code: string): Promise<Answer>
  says(is: Result['is'], text: string, code: string): void
}
type Piece = KeptCode & Partial<Way>

const wasSent = ({ after }: Piece) => after !== undefined

/** Reports pieces as fast as they are scanned: codes wait for answers, not the hand that scans. */
function newStation() {
  const state = shallowReactive({
    terminal: undefined as Row | undefined,
    /** The pieces reported so far, the last one first. */
    pieces: [] as Row[],
    /** The last one first. */
    results: [] as Result[],
    /** A piece has been refused while nobody was on duty: it waits for whoever comes. */
    unmanned: false,
  })
  const queue = codeQueue<Way>(PIECES, deals)
  const waiting = () => queue.state.codes
  /** Somebody is coming on duty, or going: it is not known yet for whom pieces count. */
  let changing: Promise<unknown> | undefined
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
  /** A server may refuse to list pieces where there are none: that holds up none that come. */
  const look = () =>
    show('/RefreshBar').catch((failure: unknown) => {
      if (!(failure instanceof Refused)) throw failure
    })
  /** Some servers take pieces while nobody is on duty, too. What they refuse then doesn't wait for anybody. */
  let needsNobody = false
  const nobodyIsThere = () => !needsNobody && !codeOf(state.terminal?.BindingPerson)
  /** The last piece that was refused while nobody was there. The next one tells whether that was the reason. */
  let refused = ''
  const isTried = ({ name }: Piece) => !!refused && name !== refused && name === waiting().at(-1)?.name

  /** What went well makes room soon; what did not stays, beside others, until it has been read and work goes on. */
  function say(is: Result['is'], text: string, code: string) {
    if (!isOpen()) return void (is === 'bad' && alertOf(code, text))
    const result: Result = { is, text, code }
    state.results = [result, ...state.results.filter(other => other.is === 'bad' && other.code !== code)]
    setTimeout(() => {
      result.read = true
      if (is === 'good') state.results = state.results.filter(other => other !== result)
    }, READING)
  }
  const dropRead = () => (state.results = state.results.filter(({ read }) => !read))

  const way: Way = {
    says: say,
    posts: BarPartNumber =>
      change('/SCUnbindBarBrush/ScanningBar', me => ({ ...atTerminal(me), BarPartNumber })),
  }

  const isReported = (code: string) =>
    state.pieces.some(({ BarPartNumber }) => codeOf(BarPartNumber) === code)

  /** Nothing is sent before it is known what has become of the pieces that had no answer. */
  async function deals(piece: Piece) {
    await changing
    const { code, says } = { ...way, ...piece }
    const mayBeReported = wasSent(piece)
    if (state.unmanned || waiting().some(wasSent)) await look()
    if (state.unmanned && nobodyIsThere() && !isTried(piece)) throw new NoAnswer('unmanned', true, UNMANNED)
    state.unmanned = false
    if (mayBeReported && isReported(code)) says('good', SUCCESS, code)
    // What another tab has reported is to be seen here, too.
    else if (!(await queue.note(piece, 0))) await refresh()
    else await send({ ...way, ...piece }, mayBeReported)
  }

  async function send({ code, name, posts, says }: KeptCode & Way, again: boolean) {
    const question = ++asked
    const wasUnmanned = state.terminal && nobodyIsThere()
    const { is, reason, answer } = await answerTo(posts(code))
    if (is === 'done') {
      const pieces = answer?.data?.SubTable
      bring(question, pieces)
      if (wasUnmanned) needsNobody = await look().then(nobodyIsThere, () => false)
      // The camera's call brings none.
      if (!pieces) void refresh()
      const reported = pieces ? codeOf(rowsOf(pieces)[0]?.BarPartNumber) : code
      return reported ? says('good', SUCCESS, reported) : says('bad', '系统出错，请联系管理员', code)
    }
    if (!again) says('bad', reason, code)
    await look()
    // A slow server refuses to report again what it has reported after all.
    if (again && isReported(code)) return says('good', SUCCESS, code)
    if (again) says('bad', reason, code)
    // Somebody may have come just since.
    if (!wasUnmanned && !nobodyIsThere()) return
    state.unmanned = true
    refused = name
    throw new NoAnswer(reason, true, UNMANNED)
  }

  const take = (code: string, way?: Way) => {
    dropRead()
    return queue.take(code, way)
  }

  const theirCodes = () =>
    waiting()
      .map(({ code }) => '\n' + code)
      .join('')
  /** Lets the user do without the pieces that wait, but for those scanned on below the question. */
  async function mayGiveUp(why: string) {
    const asked = waiting()
    if (await confirmYes(`${why}要放弃这些单件吗？${theirCodes()}`)) await queue.giveUp(asked)
  }

  async function reportAll() {
    await queue.collect()
    // A piece that is refused while nobody is there waits for whoever comes, if that is known before they do.
    await queue.atRest()
    let isThere = true
    // Where one never gets through, others may.
    for (let tries = waiting().length; isThere && tries && waiting().length; tries--) {
      isThere = await look().then(
        () => true,
        () => false,
      )
      if (isThere && state.terminal && nobodyIsThere()) {
        state.unmanned = true
        return mayGiveUp('终端没有人在岗，这些单件还没有报工，上班后会记在上班的人名下。')
      }
      if (isThere) await queue.goOn()
    }
    if (isThere && waiting().length) await mayGiveUp('服务器没有处理这些单件。')
    const { length } = waiting()
    if (!length) return
    throw new NoAnswer('pieces wait', true, `还有${length}件没有报工，报工后才能保存：${theirCodes()}`)
  }

  /** Goes on with what was left when the app was closed. Whoever leaves the page hears of what still waits. */
  function goOnAt(window: PageWindow) {
    window.beforeBack(() => {
      void queue.atRest().then(() => {
        const left = `还有${waiting().length}件没有报工，会自动继续。关闭应用后，请再打开单件快速报工。`
        if (queue.state.stuck && !state.unmanned) void alert(left)
      })
    })
    void queue.collect().then(queue.goOn)
  }

  return {
    state,
    queue: queue.state,
    openOn(window: PageWindow) {
      page = window
      dropRead()
      goOnAt(window)
    },
    start: () => show('/getOne', page),
    take: (code: string) => take(code),
    /** Those that the camera reads stand in the same queue; what becomes of them is told there. */
    withCamera(window: PageWindow, posts: Way['posts']): CodeReader {
      const told = shallowReactive({ last: '', texts: [] as readonly string[] })
      function says(is: Result['is'], text: string, code: string) {
        if (is === 'bad') return void alertOf(code, text)
        Object.assign(told, { last: code, texts: [...told.texts, '条码:' + code] })
        toast('扫码成功')
      }
      // The app may have been closed here, and opened again without the page below.
      if (!isOpen()) goOnAt(window)
      return { state: told, queue: queue.state, take: code => take(code, { posts, says }) }
    },
    /** Pieces count for whoever is on duty: what waits is reported before that changes, and what is scanned meanwhile after. */
    async changeDuty<Changed>(change: () => Promise<Changed>) {
      await reportAll()
      const changed = change()
      changing = Promise.allSettled([changing, changed])
      return changed
    },
  }
}

/** Pieces go on being reported when the page is left. */
export const ownStation = ofLogin(newStation)

export function pieceStation(window: PageWindow) {
  const station = ownStation()
  station.openOn(window)
  return station
}
