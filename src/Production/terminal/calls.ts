import {
  NoAnswer,
  ask,
  codeOf,
  refusalOf,
  rowsOf,
  succeeded,
  textOf,
  type Identity,
  type Row,
} from '../../lib/server'
import { refuse } from '../../lib/tips'
import { terminalId } from '../../lib/user'
import type { PageWindow } from '../../lib/windows'

/** A terminal is the phone itself: with these keys every question about it begins. */
export const atTerminal = ({ dbName, userName }: Identity) => ({
  dbName,
  userName,
  ScanDeviceID: terminalId(),
})

/** The terminal, if the server knows it, and what belongs to it: its people, or the pieces made there. */
export interface Terminal {
  terminal?: Row
  rows: Row[]
}

export const isRegistered = ({ terminal }: Terminal) => !!terminal

/** Whether the server now has something as somebody has sent it. */
export const isAsWanted = (stored: Row | undefined, wanted: Row) =>
  Object.entries(wanted).every(([key, value]) => codeOf(stored?.[key]) === codeOf(value))

/** An empty table says that the terminal is not registered, whatever the answer says besides. */
export async function askTerminal(path: string, waiting?: PageWindow): Promise<Terminal> {
  const answer = await ask(path, atTerminal, { waiting })
  const { MainTable, SubTable } = answer.data ?? {}
  if (MainTable === undefined)
    throw succeeded(answer) ? new NoAnswer(answer, true, '服务器没有给出终端的资料') : refusalOf(answer)
  const [terminal] = rowsOf(MainTable)
  if (!terminal && !succeeded(answer)) refuse(textOf(answer.message).trim())
  return { terminal, rows: rowsOf(SubTable) }
}
