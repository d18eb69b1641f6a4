import { shallowReactive } from 'vue'
import { textOf, type Row } from '../../lib/server'
import { refuse, toast } from '../../lib/tips'
import type { PageWindow } from '../../lib/windows'
import type { CodeReader } from '../definitions/camera'
import type { Line } from '../definitions/effects'
import type { ScannedLines } from '../definitions/table'
import { alertOf } from './camera'
import { answerTo, NOT_YET, tireless } from './tireless'

/** The table on which the lines stand. */
interface Surroundings {
  lines: readonly Line[]
  append(rows: readonly Row[]): void
  /** The server has told what a line is. */
  told(line: Line): void
  drop(line: Line): void
  isOpen(): boolean
}

/**
 * Lines that stand for scanned codes. Each belongs to the bill from the scan on, and comes back with it; the server is
 * asked what it is until it tells.
 */
export function scannedLines(
  { page, key, asks, tells }: ScannedLines,
  { lines, append, told, drop, isOpen }: Surroundings,
) {
  const state = shallowReactive({ stuck: '' })
  const waiting = () => lines.filter(({ row }) => row.waits)
  const codeOn = ({ row }: Line) => textOf(row[key])

  async function find(line: Line) {
    const code = codeOn(line)
    const { is, reason, answer } = await answerTo(asks(code))
    // It may have been taken out meanwhile, or been told by an earlier answer.
    if (!isOpen() || !waiting().includes(line)) return
    if (is !== 'done') {
      drop(line)
      return void alertOf(code, reason)
    }
    Object.assign(line.row, tells(answer!), { ...line.still, waits: '' })
    told(line)
    toast('扫码成功')
  }
  async function work() {
    while (isOpen() && waiting().length) await Promise.all(waiting().map(find))
  }
  const { goOn } = tireless('lines', state, work, isOpen)
  /** Ends when the next code can be read. */
  const begin = async () => void (state.stuck || (await goOn()))

  const reader: CodeReader = {
    take(code) {
      if (lines.some(line => codeOn(line) === code)) return toast('此条码已在单据中')
      append([{ [key]: code, waits: 1 }])
      return begin()
    },
    get state() {
      return { texts: lines.filter(({ row }) => !row.waits).map(codeOn) }
    },
    get queue() {
      return { codes: waiting().map(line => ({ code: codeOn(line) })), stuck: state.stuck }
    },
  }
  return {
    begin,
    reader,
    async rows(window: PageWindow): Promise<Row[]> {
      await window.answerOf(page, { reader })
      return []
    },
    /** Whether the server has told of all of them. */
    async areTold() {
      await goOn()
      if (state.stuck) refuse(NOT_YET)
      return !state.stuck
    },
  }
}
