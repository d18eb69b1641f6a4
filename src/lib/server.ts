import { toast, waiting } from './tips'
import { identity, logOuts, serverAddress } from './user'

export type Row = Record<string, unknown>

/** What both servers answer. */
export interface Answer<Data = Record<string, Row[] | undefined>> {
  code: number | string
  message?: string
  data: Data
  rows?: Row[]
  total?: number
  pageCount?: number
}

/** Thrown when a call gets no usable answer: no network, a time-out, an error page. */
export class NoAnswer extends Error {
  constructor(cause?: unknown) {
    super('网络不给力，请稍后再试', { cause })
  }
}

/** Tells the user that no answer came; faults of our own go on to the console. */
export function tell(failure: unknown) {
  if (!(failure instanceof NoAnswer)) throw failure
  toast(failure.message)
}

const TIMEOUT = 60_000

interface Options {
  /** Shows the waiting dialog until the call ends. */
  waiting?: boolean
}

/** Posts the parameters to a full address and gives the answer, whatever its code. */
export async function request<Data = Answer['data']>(
  address: string,
  parameters: object = {},
  options: Options = {},
): Promise<Answer<Data>> {
  const done = options.waiting ? waiting() : undefined
  try {
    const response = await fetch(address, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(parameters),
      signal: AbortSignal.timeout(TIMEOUT),
    })
    if (!response.ok) throw new Error(`HTTP ${response.status}`)
    const answer: unknown = await response.json()
    if (answer === null || typeof answer !== 'object') throw new Error('not an answer')
    return answer as Answer<Data>
  } catch (failure) {
    throw new NoAnswer(failure)
  } finally {
    done?.()
  }
}

/** What comes after the user has logged out reaches nobody: the next user must not see it. */
async function unlessLoggedOut<T>(call: Promise<T>): Promise<T> {
  const login = logOuts
  try {
    return await call
  } finally {
    if (login !== logOuts) await new Promise(() => {})
  }
}

type Identity = ReturnType<typeof identity>

/**
 * Asks the firm's ERP server. Who asks goes first, the call's own parameters next, the device last; a call
 * that lists them otherwise places `userName` and `dbName` itself.
 */
export function ask<Data = Answer['data']>(
  path: string,
  own: object | ((me: Identity) => object) = {},
  options?: Options,
) {
  const me = identity()
  const parameters =
    typeof own === 'function' ? own(me) : { userName: me.userName, dbName: me.dbName, ...own }
  return unlessLoggedOut(
    request<Data>(serverAddress() + path, { ...parameters, uuid: me.uuid, unitType: me.unitType }, options),
  )
}

export const succeeded = (answer: Pick<Answer, 'code'>) => String(answer.code) === '200'

export const textOf = (value: unknown) => (value === null || value === undefined ? '' : String(value))

/** Servers pad codes with blanks. */
export const codeOf = (value: unknown) => textOf(value).trim()
