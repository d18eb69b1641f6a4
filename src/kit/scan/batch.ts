import { codeOf, NoAnswer, refusalOf, succeeded, textOf, type Answer, type Row } from '../../lib/server'
import * as server from './calls'
import { textsOf, unlessRefused } from './calls'

export type Codes = readonly Row[]

/** The codes of a bill as the server has them. */
export interface Batch {
  Guid: string
  begun: Promise<unknown>
  /** Each code that is put in brings these along. */
  before: readonly string[]
  /** The codes that are on their way to it. */
  sent: Map<string, Promise<void>>
  /** The bill has been sent with it, and perhaps saved. */
  isSent?: boolean
}

export const batchOf = (Guid: string, before: readonly string[] = []): Batch => ({
  ...{ Guid, before },
  begun: Promise.resolve(),
  sent: new Map(),
})

/** A server that restarts loses two batches in a row at most. What a third one lacks is refused. */
export const MOST = 3

export const among = (codes: Codes, texts: readonly string[], are = true) =>
  codes.filter(({ BasicBarcode }) => texts.includes(codeOf(BasicBarcode)) === are)
export const without = (codes: Codes, texts: readonly string[]) => among(codes, texts, false)

/** Whether these are the same codes, in whatever order. A stored bill may tell one twice. */
export const areSame = (...both: [Codes, Codes]) =>
  new Set(both.map(codes => [...new Set(textsOf(codes))].sort().join())).size === 1

/**
 * Begins a batch with codes that are stored, or with none, and gives its id. Where the server doesn't say that it has them,
 * it is asked for them.
 */
export async function beginWith(judged?: server.Judged, codes: Codes = [], Guid = server.newBatch()) {
  const begun = await server.createData(Guid, codes, judged)
  if (succeeded(begun)) return Guid
  const content = await server.contentOf(Guid).catch(unlessRefused)
  if (!content || !areSame(content.codes ?? codes, codes)) throw refusalOf(begun)
  return Guid
}

/**
 * Begins a batch with all codes of a bill: with those that are stored as they came. Gives those that the server takes no
 * longer: none of them keeps another out.
 */
export async function fill(batch: Batch, codes: Codes, stored: Codes, judged?: server.Judged) {
  const texts = textsOf(codes)
  const known = among(stored, texts)
  const isBegun =
    !!known.length && (await beginWith(judged, known, batch.Guid).then(() => true, unlessRefused))
  if (isBegun && known.length === texts.length) return []
  if (!isBegun) {
    batch.Guid = server.newBatch()
    await server.createData(batch.Guid, undefined, judged)
  }
  return server.refusedOf(batch.Guid, texts)
}

/** Whether the server has lost a batch, which should hold these codes: it refuses everything, or knows it as an empty one. */
export async function hasLost({ Guid }: Batch, codes: Codes) {
  const content = await server.contentOf(Guid).catch(unlessRefused)
  return !content || without(codes, textsOf(content.codes ?? codes)).length > 0
}

/** The server refuses a code, or has taken it in or out: then the bill's codes change, whatever they are by now. */
type Outcome = { refusal: Answer; change?: undefined } | { refusal?: undefined; change(codes: Codes): Codes }

/** `next` is called when the server knows the code, and another can be read. */
export async function putIn(code: string, { Guid, before }: Batch, next: () => void): Promise<Outcome> {
  const asked = await server.scanningBar(Guid, code)
  next()
  const row = asked.data?.MainTable?.[0]
  if (!succeeded(asked) || !row) return { refusal: asked }
  const put = await server.insertBar(Guid, [...before, textOf(row.BasicBarcode)])
  // It may be one of the others that is refused: another batch tells.
  if (before.length) server.accepted(put)
  if (!succeeded(put)) return { refusal: put }
  // The batch holds a code once, however often it is scanned.
  return { change: codes => [...codes, ...without([row], textsOf(codes))] }
}

/** `codes` are those that the batch holds. */
export async function takeOut(code: string, { Guid }: Batch, codes: Codes): Promise<Outcome> {
  const answer = await server.removeBar(Guid, code)
  if (!succeeded(answer)) return { refusal: answer }
  if (textsOf(codes).includes(code)) return { change: codes => without(codes, [code]) }
  // A label may bear more than the code: only the server knows which one it meant.
  const { codes: left = codes } = await server.contentOf(Guid)
  const gone = textsOf(without(codes, textsOf(left)))
  if (gone.length > 1) throw new NoAnswer(left, true)
  return { change: codes => without(codes, gone) }
}
