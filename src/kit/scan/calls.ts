import {
  codeOf,
  NoAnswer,
  post,
  refusalOf,
  Refused,
  rowsOf,
  succeeded,
  type Answer,
  type Row,
} from '../../lib/server'
import { identity } from '../../lib/user'

/** The scanned codes that the server keeps for a bill stand under an id that the phone draws at random. */
export function newBatch() {
  const four = () =>
    Math.floor(Math.random() * 0x10000)
      .toString(16)
      .padStart(4, '0')
  return [four() + four(), four(), four(), four(), four() + four() + four()].join('-')
}

/** By what the server judges the codes of a batch. */
export interface Judged {
  BaccCode: string
  BillCode?: string
  /** Only these goods may be scanned; any, where there are none. */
  LimitMaterialTable: Row[]
}

/** Begins a batch, with codes that are stored already. */
export function createData(Guid: string, codes: readonly Row[] = [], judged: Partial<Judged> = {}) {
  const { userName, dbName, uuid, unitType } = identity()
  const InOutBarTable = codes.map(({ BasicBarcode, Quantity }) => ({ BasicBarcode, Quantity }))
  const { BaccCode = '', BillCode, LimitMaterialTable = [] } = judged
  const limits = { LimitMaterialTable, LimitBatchTable: [], LimitUniqueTable: [] }
  const datas = JSON.stringify({ title: '', ...limits, InOutBarTable })
  return post('/CreateData', { userName, dbName, datas, uuid, BaccCode, unitType, Guid, BillCode })
}

/** Asks what the text of a code stands for. */
export function scanningBar(Guid: string, BasicBarcode: string) {
  const { userName, dbName, uuid } = identity()
  return post('/ScanningBar', { BasicBarcode, userName, dbName, uuid, Guid }, { once: false })
}

export function insertBar(Guid: string, codes: readonly string[]) {
  const { userName, dbName, uuid, unitType } = identity()
  const InOutBarTable = codes.map(BasicBarcode => ({ BarServiceID: Guid, BasicBarcode }))
  const datas = JSON.stringify({ title: '', InOutBarTable })
  return post('/InsertBar', { userName, dbName, uuid, unitType, datas })
}

export function removeBar(Guid: string, BasicBarcode: string) {
  const { userName, dbName, uuid } = identity()
  return post('/RemoveBar', { BasicBarcode, userName, dbName, uuid, Guid })
}

export function accepted(answer: Answer) {
  if (!succeeded(answer)) throw refusalOf(answer)
  return answer
}

export function unlessRefused(failure: unknown): undefined {
  if (!(failure instanceof Refused)) throw failure
}

export const textsOf = (codes: readonly Row[]) => codes.map(({ BasicBarcode }) => codeOf(BasicBarcode))

/** The codes of a batch, and the bill lines that the server makes of them. Where it has lines, it may leave out the codes. */
export async function contentOf(Guid: string) {
  const { userName, dbName, uuid, unitType } = identity()
  const asked = post('/ServerData', { dbName, userName, uuid, unitType, Guid }, { once: false })
  const { BarDetailTable, BarSummaryTable } = accepted(await asked).data ?? {}
  if (BarDetailTable === undefined || BarSummaryTable === undefined)
    throw new NoAnswer(await asked, true, '服务器没有给出完整的扫码结果')
  const [codes, lines] = [rowsOf(BarDetailTable), rowsOf(BarSummaryTable)]
  return { codes: codes.length || !lines.length ? codes : undefined, lines }
}

/** Puts in all codes but those that the server refuses, and gives these. A few calls find one among hundreds. */
export async function refusedOf(Guid: string, texts: readonly string[]) {
  async function put(texts: readonly string[]): Promise<readonly string[]> {
    if (!texts.length || succeeded(await insertBar(Guid, texts))) return []
    const half = texts.length >> 1
    if (!half) return texts
    return (await Promise.all([texts.slice(0, half), texts.slice(half)].map(put))).flat()
  }
  let refused = texts
  for (let time = 0; time < 2; time++) {
    refused = await put(refused)
    // A batch that has been lost since refuses everything, and so does a server that is busy for a moment.
    if (refused.length) await contentOf(Guid)
  }
  return refused
}
