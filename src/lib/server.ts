import { phone, type DownloadOptions } from '../platform'
import { drawn } from './drawing'
import { modals } from './modal'
import { refuse, toast, waiting } from './tips'
import { identity, inOwnLogin, isStillIn, ofLogin, restarting, serverAddress } from './user'
import { windows, type PageWindow } from './windows'

export type Row = Record<string, unknown>

/** A document as it comes: its header alone in the first table, its lines in others. */
export type Tables = Record<string, Row[] | undefined>

/** What both servers answer. */
export interface Answer<Data = Tables> {
  code: number | string
  message?: string
  data?: Data
  rows?: Row[]
  total?: number
  pageCount?: number
}

const UNREACHED = '网络不给力，请稍后再试'

/** Thrown when a call gets no usable answer: no network, a time-out, an error page. */
export class NoAnswer extends Error {
  constructor(
    cause?: unknown,
    /** Nothing has happened: the call never left the phone, or was refused. Any other may have been carried out. */
    readonly undone = false,
    message = '服务器累了，请稍后再试',
  ) {
    super(message, { cause })
  }
}

/** Tells the user why there is no answer; faults of our own go on to the console. */
export function report(failure: unknown) {
  if (!(failure instanceof NoAnswer)) throw failure
  refuse(failure.message)
}

const TIMEOUT = 60_000
/** A connection that says nothing for so long may have gone silent. */
const SILENCE = 6000
/** Bytes that a poor line carries in a millisecond. What browsers tell as sent may lie in the phone for a minute more. */
const SLOWEST = 10
/** What is no larger goes in seconds on any line, so that a new connection is soon tried. */
const SMALL = 20_000

export interface CallOptions {
  /** The page that shows a sign of waiting until the call ends. */
  waiting?: PageWindow
  /** The server is not told from which device it is asked. */
  device?: false
  /** It happens once, however often it is sent: so it soon leaves a connection that has gone silent. */
  once?: boolean
}

/**
 * When a connection breaks, browsers send its call again by themselves, even if the server has carried it out. The web
 * server answers an id that it knows as it did before; one at another address might refuse the whole call for such a
 * header.
 */
const idFor = (address: string) =>
  phone.comesFrom(address) && { 'X-Request-Id': `${Date.now()}-${Math.random()}` }

/** Whether the web server keeps its answers, as it says with each. Another firm's may not. */
const web = ofLogin(() => ({ keepsAnswers: false }))

/** A browser keeps so many connections to a server, and sends on another of them what it is to send again. */
const CONNECTIONS = 6

/**
 * Where answers are kept, a call that comes again under its id gets the first one, or happens only now. So nobody waits
 * long on connections that have gone silent, or died while the phone slept. Of an answer that has begun to come nobody
 * knows whether it broke off before the web server had it whole.
 */
async function untilAnswered(attempt: () => Promise<Response>, last: () => Promise<Response>) {
  for (let tried = 0; tried < CONNECTIONS; tried++) {
    const pause = new Promise<void>(next => setTimeout(next, 1000))
    // Nothing is sent again for somebody who has gone.
    const response = await inOwnLogin(attempt().catch(() => pause))
    if (response) return response
  }
  return last()
}

/** Gives up a connection that says nothing. An answer that has begun to come has all the time that a poor line takes. */
function unlessSilent(send: (signal: AbortSignal) => Promise<Response>, patience: AbortSignal) {
  const connection = new AbortController()
  const giveUp = () => connection.abort()
  patience.addEventListener('abort', giveUp)
  const silence = setTimeout(giveUp, SILENCE)
  return send(connection.signal).finally(() => clearTimeout(silence))
}

/** Posts the parameters to a full address and gives the answer, whatever its code. */
export async function request<Data = Tables>(
  address: string,
  parameters: object = {},
  options: CallOptions = {},
): Promise<Answer<Data>> {
  if (!phone.online()) throw new NoAnswer('offline', true, UNREACHED)
  const done = options.waiting && waiting(options.waiting)
  if (done) await drawn()
  const server = web()
  let isReached = false
  try {
    const body = JSON.stringify(parameters)
    const patience = AbortSignal.timeout(TIMEOUT + Math.round(body.length / SLOWEST))
    const id = options.once && idFor(address)
    const headers = { 'Content-Type': 'application/json', ...id }
    const send = (signal = patience) => fetch(address, { method: 'POST', headers, body, signal })
    // Most questions bear no id. They may take the server long, and are asked again only when the line has broken.
    const comesAgain = server.keepsAnswers && (id || options.once === false)
    const attempt = () => (id && body.length <= SMALL ? unlessSilent(send, patience) : send())
    const response = await (comesAgain ? untilAnswered(attempt, send) : send())
    const text = await response.text()
    isReached = true
    server.keepsAnswers = response.headers.has('X-Answers')
    if (!response.ok) throw new Error(`HTTP ${response.status}`)
    const answer: unknown = JSON.parse(text)
    if (answer === null || typeof answer !== 'object') throw new Error('not an answer')
    return answer as Answer<Data>
  } catch (failure) {
    // Who sends an error page has been reached.
    throw new NoAnswer(failure, false, isReached ? undefined : UNREACHED)
  } finally {
    done?.()
  }
}

const LOGIN = 'login/login'
const NOBODY = '手机上的登录信息已被清除，请重新登录'

/** Whoever has to log in again does so above the page, and finds it as it was. */
function logInAgain() {
  const top = windows.at(-1)
  if (modals.length || !top || top.path === LOGIN) return
  toast(NOBODY)
  top.openNew('/' + LOGIN)
}

/**
 * Posts just these parameters to the firm's ERP server, for calls that name who asks in a way of their own. Only
 * questions may come there more than `once`. Nothing is sent from a page whose user has made room for another.
 */
export async function post<Data = Tables>(
  path: string,
  parameters: object,
  { once = true, ...options }: CallOptions = {},
): Promise<Answer<Data>> {
  if (isStillIn()) return inOwnLogin(request(serverAddress() + path, parameters, { once, ...options }))
  if (restarting) return new Promise(() => {})
  logInAgain()
  throw new NoAnswer('nobody', true, NOBODY)
}

export type Identity = ReturnType<typeof identity>

/**
 * Has the firm's ERP server do something. Who asks goes first, the call's own parameters next, the device last; a call
 * that lists them otherwise places `userName` and `dbName` itself.
 */
export function change<Data = Tables>(
  path: string,
  own: object | ((me: Identity) => object) = {},
  options?: CallOptions,
) {
  const me = identity()
  const parameters =
    typeof own === 'function' ? own(me) : { userName: me.userName, dbName: me.dbName, ...own }
  const device = options?.device === false ? {} : { uuid: me.uuid, unitType: me.unitType }
  return post<Data>(path, { ...parameters, ...device }, options)
}

/**
 * Asks the firm's ERP server what it knows. Whatever saves, decides, deletes or makes something is a `change`. A question on
 * which one of these waits goes `once`, too.
 */
export const ask: typeof change = (path, own, options) => change(path, own, { once: false, ...options })

/** A file of the firm's ERP server; nothing where it has none there. */
export async function download(path: string, options?: DownloadOptions) {
  // Names of files may hold what an address gives a meaning of its own.
  const address = serverAddress() + path.replace(/[%#?]/g, encodeURIComponent)
  const { status, file } = await inOwnLogin(phone.files.download(address, options))
  // In the place of any other file a page is a notice of the web server, as of its maintenance.
  const isFile = !file.type.startsWith('text/html') || /\.html?$/i.test(path)
  return status === 200 && isFile ? file : undefined
}

export const succeeded = (answer: Pick<Answer, 'code'>) => String(answer.code) === '200'

/** Why the server refuses, in its own words where it has any. */
export const reasonOf = ({ message }: Pick<Answer, 'message'>) =>
  textOf(message).trim() || '服务器没有接受，也没有说明原因'

/** A refusal, for callers that want an answer or none. */
export class Refused extends NoAnswer {}
export const refusalOf = (answer: Answer<unknown>) => new Refused(answer, true, reasonOf(answer))

/** Tells a refusal to the user; false when there is none. */
export function tellRefusal(answer: Answer<unknown>) {
  if (succeeded(answer)) return false
  refuse(reasonOf(answer))
  return true
}

/** What became of a call that is to do something. What got no answer may have been done all the same. */
export interface Outcome {
  is: 'done' | 'refused' | 'undone' | 'unsure'
  /** Why it is not done. */
  reason: string
  answer?: Answer
}

export async function outcomeOf(call: Promise<Answer>): Promise<Outcome> {
  try {
    const answer = await call
    if (succeeded(answer)) return { is: 'done', reason: '', answer }
    // Whoever refuses says so by a code.
    if (!codeOf(answer.code)) throw new NoAnswer(answer)
    return { is: 'refused', reason: reasonOf(answer) }
  } catch (failure) {
    if (!(failure instanceof NoAnswer)) throw failure
    return { is: failure.undone ? 'undone' : 'unsure', reason: failure.message }
  }
}

export const textOf = (value: unknown) => (value === null || value === undefined ? '' : String(value))

/** Servers pad codes with blanks. */
export const codeOf = (value: unknown) => textOf(value).trim()

/** Flags come as true, 1, "1", "true" or a word; "0" and "false" are none. */
export const isOn = (flag: unknown) => Number(codeOf(flag)) !== 0 && codeOf(flag).toLowerCase() !== 'false'

/** Rows, where a server answers "" or {} for none, or leaves gaps between them. */
export const rowsOf = <T = Row>(rows: unknown) =>
  (Array.isArray(rows) ? rows.filter(row => row && typeof row === 'object') : []) as T[]
