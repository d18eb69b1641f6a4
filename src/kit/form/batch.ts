import { shallowReactive } from 'vue'
import { isZero, type Amount } from '../../lib/numbers'
import {
  codeOf,
  NoAnswer,
  outcomeOf,
  refusalOf,
  Refused,
  report,
  rowsOf,
  succeeded,
  textOf,
  type Row,
  type Tables,
} from '../../lib/server'
import { alert, confirmYes, refuse, toast } from '../../lib/tips'
import type { PageWindow } from '../../lib/windows'
import type { Values } from '../definitions/field'
import type { BatchDefinition } from '../definitions/form'
import { createData, insertBar, newBatch, serverData } from '../scan/calls'
import * as scanners from '../scan/pages'
import { scanning, type Heard, type Visit } from '../scan/visit'

/** A batch as the phone knows it, which outlasts the app and perhaps the server's. */
export interface Batch extends Partial<Heard> {
  Guid: string
  codes: string[]
  /** The scanner takes codes out of it. */
  loses?: true
}

/** So long a reading without an answer rests. */
const PAUSE = 3000

/** What the server holds of a batch: its codes, and the lines that it makes of them. */
interface Content {
  Guid: string
  codes: Row[]
  lines: Row[]
}

async function contentOf(Guid: string): Promise<Content> {
  const answer = await serverData(Guid)
  if (!succeeded(answer)) throw refusalOf(answer)
  const { BarDetailTable: codes, BarSummaryTable: lines } = answer.data ?? {}
  if (codes === undefined || lines === undefined)
    throw new NoAnswer(answer, true, '服务器没有给出完整的扫码结果')
  return { Guid, codes: rowsOf(codes), lines: rowsOf(lines) }
}

function unlessRefused(failure: unknown): undefined {
  if (!(failure instanceof Refused)) throw failure
}

const codesOf = (codes: Row[]) => codes.map(({ BasicBarcode }) => codeOf(BasicBarcode)).join()

const USED_UP =
  '上次保存没有收到答复，而扫描的条码已不能再用：单据很可能已经保存。请到列表中核对，再点“清空”。'

const RENEWED = '扫码批次已重新建立，请再次扫码移除'

interface Limited extends BatchDefinition {
  /** Only the goods of the bill's document may be scanned. */
  limited?: boolean
}

/**
 * The scanned codes behind a bill, and the lines that the server makes of them. The bill is saved with the
 * batch's id and without lines. `header` holds the values of the bill's form, `number` numbers its lines.
 */
export function scanBatch(definition: Limited, window: PageWindow, header: Values = {}, number = '') {
  const state = shallowReactive({
    Guid: '',
    codes: [] as Row[],
    lines: [] as Row[],
    /** What is to be scanned for a cited document. */
    hints: [] as string[],
    /** Whether there is anything to scan; not known before the lines are there that limit it. */
    ready: definition.limited ? undefined : true,
    /** Whether the page has caught up with its batch. */
    read: 'done' as 'done' | 'under way' | 'failed',
    /**
     * While the scanner is at a batch, and after the app has been closed meanwhile: that batch and the one before it, if
     * any. The page's is the first that holds codes.
     */
    inQuestion: [] as Batch[],
    /** The last visit to the scanner. */
    visit: undefined as Visit | undefined,
  })
  let limit: Row[] = []
  /** The scanner that was opened last. */
  let page = ''
  /** The codes that the bill came with. */
  let stored = state.codes
  /** What an earlier visit to the page has left. */
  let found: Batch[] = []
  /** They may have been used up by a save that had no answer. */
  let mayBeSaved = false
  /** The page shows codes that are in no batch, such as those of a saved bill. */
  const withoutBatch = () => state.codes.length > 0 && !state.Guid
  const itsCodes = () => state.codes.map(({ BasicBarcode, Quantity }) => ({ BasicBarcode, Quantity }))

  /** A line that the server has made, with its figures under all their names. */
  function known(line: Row): Row {
    const whole = { ...line }
    for (const names of definition.figures ?? []) {
      const name = names.find(name => !isZero(line[name] as Amount))
      for (const other of names) if (name && isZero(line[other] as Amount)) whole[other] = line[name]
    }
    return whole
  }
  const numbered = (lines: Row[]) =>
    lines.map((line, place) => ({ ...known(line), ...(number && { [number]: place + 1 }) }))

  function limitTo(lines: Row[]) {
    limit = lines.map(({ MatInCode }) => ({ MatInCode }))
    // A batch that is limited to nothing would take any goods.
    state.ready = lines.length > 0
  }

  /** Begins with the lines of a cited document, whose goods are still to be scanned. */
  function cite(lines: Row[]) {
    limitTo(lines)
    state.hints = lines.map((line, place) => `${place + 1}、${textOf(line.ReferBarScanningInfo)}`)
  }

  /** Begins with a saved bill: its codes and its lines. */
  function edit(bill: Tables) {
    const codes = rowsOf(bill.InOutBarTable)
    const lines = rowsOf(bill.SubTable)
    limitTo(lines)
    // A first code would take the place of all goods that nobody has scanned.
    if (!codes.length) state.ready = false
    Object.assign(state, { codes, lines: numbered(lines) })
    stored = codes
  }

  const texts = (field: string) => state.codes.map(code => textOf(code[field]).trim())
  /** What a new batch begins with. */
  const beginning = () => ({
    BaccCode: definition.counterparty ? textOf(header[definition.counterparty]) : '',
    BasicBarcodeArr: texts('BarcodeDetails'),
    ...(definition.limited && { LimitMaterialTable: limit }),
    OldBarcodeArr: texts('BasicBarcode'),
    ...(definition.billCode && { BillCode: definition.billCode }),
  })
  const free = () => !!state.ready && !state.inQuestion.length && state.read === 'done'
  /** The page's batch, unless nothing is left in it. */
  const inUse = () => (state.codes.length || state.read !== 'done' ? state.Guid : '')
  const own = (): Batch => ({ Guid: inUse(), codes: texts('BasicBarcode') })

  /** Lets the scanner read codes into the first of the batches, or out of it. Those that are `known` need none. */
  async function scan(
    scanner: keyof typeof scanners,
    batches: [Batch, ...Batch[]],
    extras: object,
    known?: string[],
  ) {
    const [{ Guid }] = batches
    state.inQuestion = batches
    page = '/kit/' + scanner
    function hears(heard: Heard) {
      const [batch, ...others] = state.inQuestion
      if (batch?.Guid === Guid) state.inQuestion = [{ ...batch, ...heard }, ...others]
    }
    const info = { Guid, ...extras, hears, isOpen }
    if (!known) return visited(await window.answerOf<Visit>(page, info))
    state.read = 'under way'
    const visit = scanning(scanners[scanner].definition!, info)
    for (const code of known) void visit.take(code)
    return visited(visit)
  }

  async function add(known?: string[]) {
    if (free()) await scan('saoma', [{ Guid: newBatch(), codes: [] }, own()], beginning(), known)
  }

  /** Codes are taken out of the page's batch, or out of a new one that begins with them. */
  async function remove(known?: string[]) {
    if (!free()) return
    const [scanner, Guid, extras] = withoutBatch()
      ? (['saomaUpdate', newBatch(), { ...beginning(), InOutBarTable: itsCodes() }] as const)
      : (['saomaDel', state.Guid, { BasicBarcodeArr: texts('BarcodeDetails') }] as const)
    await scan(scanner, [{ Guid, codes: texts('BasicBarcode'), loses: true }], extras, known)
  }

  const isOpen = window.asNow()

  let reading: Promise<unknown> = Promise.resolve()
  /** Reads the batch until there is an answer. */
  function readOn(says = report): Promise<unknown> {
    return (reading = catchUp().catch(failure => {
      says(failure)
      const again = () => state.read === 'failed' && isOpen() && readOn(() => {})
      if (!(failure instanceof Refused)) setTimeout(again, PAUSE)
    }))
  }

  /** A visit that changed nothing costs nothing: the page keeps the batch it had. */
  function visited(visit?: Visit) {
    if (!visit) return void (state.inQuestion = [])
    Object.assign(state, { read: 'under way', visit })
    return (reading = visit.changed().then(async changed => {
      if (changed) {
        state.Guid = visit.Guid
        return readOn()
      }
      Object.assign(state, { inQuestion: [], read: 'done' })
      if (visit.Guid === state.Guid && (await renewed())) toast(RENEWED)
    }))
  }

  function show(codes: Row[], lines: Row[]) {
    if (codes.length || !lines.length) state.codes = codes
    Object.assign(state, { lines: numbered(lines), inQuestion: [], read: 'done' })
    mayBeSaved = false
  }

  /** What the page shows is what will be saved; until it has been read, nothing is. */
  async function read(Guid = state.Guid) {
    Object.assign(state, { Guid, read: 'under way' })
    const [batch, ...former] = state.inQuestion
    try {
      const found = batch ? await contentNow({ ...batch, Guid }, former) : await contentOf(Guid)
      if (!found) return lost()
      state.Guid = found.Guid
      show(found.codes, found.lines)
    } catch (failure) {
      state.read = 'failed'
      throw failure
    }
  }

  /** What the batch holds, or else the one before it; nothing, where the server has none of their codes any more. */
  async function contentNow({ Guid, codes, loses }: Batch, former: Batch[]): Promise<Content | undefined> {
    if (!Guid) return { Guid, codes: [], lines: [] }
    // A batch out of which codes are taken may be empty.
    const isFound = (content?: Content) => !!content && (!!loses || content.lines.length > 0)
    let content = await contentOf(Guid).catch(unlessRefused)
    // What has been saved goes on in no other batch: so the server refuses it a second time.
    if (mayBeSaved && !isFound(content)) throw new Refused(content, true, USED_UP)
    // Servers give batches up after a while. The codes that the phone knows of one go on in another.
    if (codes.length && !isFound(content)) {
      content = await contentOf(await batchOf(codes))
      if (loses) toast(RENEWED)
    }
    if (isFound(content)) return content
    const [before, ...others] = former
    return before && contentNow(before, others)
  }

  function lost() {
    empty()
    void alert('服务器没有保留上次扫描的条码。如果单据还没有保存，请重新扫描。')
  }

  /** Reads the batch, and deals with what had no answer when the app was closed. */
  async function catchUp() {
    const [{ waiting = [], codes, loses } = own()] = state.inQuestion
    await read()
    const now = texts('BasicBarcode')
    const isIn = (code: string) => now.includes(code)
    const isOut = (code: string) => codes.includes(code) && !isIn(code)
    const left = waiting.filter(code => !(loses ? isOut : isIn)(code))
    if (left.length) await (loses ? remove : add)(left)
  }

  /** The server has given up the batch, and the codes that the page shows are in another now. */
  async function renewed() {
    if (!state.Guid || !state.codes.length || state.read !== 'done') return false
    if ((await outcomeOf(serverData(state.Guid))).is !== 'refused') return false
    const Guid = await batchOf().catch(report)
    if (Guid) state.Guid = Guid
    return !!Guid
  }

  /**
   * A saved bill whose codes nobody touched keeps them in a batch that begins with them. Each save has its own: the
   * server may have used up the last one, and judges the codes by the header as it is now.
   */
  async function batchOf(codes = texts('BasicBarcode')) {
    const Guid = newBatch()
    const { BaccCode, BillCode, LimitMaterialTable = [] } = beginning()
    const start = { BaccCode, BillCode, LimitMaterialTable, LimitBatchTable: [], LimitUniqueTable: [] }
    const InOutBarTable = itsCodes().filter(({ BasicBarcode }) => codes.includes(codeOf(BasicBarcode)))
    const calls = [() => createData(Guid, { ...start, InOutBarTable })]
    if (InOutBarTable.length < codes.length) calls.push(() => insertBar(Guid, codes))
    for (const call of calls) {
      const answer = await call()
      if (!succeeded(answer)) throw refusalOf(answer)
    }
    return Guid
  }

  const empty = () =>
    void Object.assign(state, { Guid: '', codes: [], lines: [], read: 'done', inQuestion: [] })

  return {
    state,
    empty,
    /** What to go on with after the app has been closed. */
    kept() {
      const batches = state.inQuestion.length ? state.inQuestion : [own()]
      return batches[0]!.Guid ? { batches } : undefined
    },
    /** Goes on with what an earlier visit to the page has left; gives how many lines it makes. */
    async resume(batches: Batch[], isInDoubt = false) {
      mayBeSaved = isInDoubt
      state.inQuestion = found = batches
      state.Guid = batches[0]!.Guid
      await readOn()
      return state.lines.length
    },
    /** Whether codes have been scanned, or taken out. */
    unsaved: () =>
      state.read !== 'done' || (state.codes !== stored && state.codes.length + stored.length > 0),
    scans: !definition.asCited,
    free,
    cite,
    edit,
    add: () => void add(),
    remove: () => void remove(),
    /** Reads further codes beside those that wait. */
    scanOn: () => window.openNew(page, { visit: state.visit }),
    /** Reads the batch again that could not be read. */
    retry: () => void readOn(),
    /** Goes on without the codes that can't be read, with those that the page shows or had before. */
    async giveUp() {
      if (!(await confirmYes('放弃没有读到的条码吗？'))) return
      if (state.visit?.queue.state.stuck) return void state.visit.queue.drop()
      const [, former] = state.inQuestion
      if (former?.Guid) return void (reading = read((state.inQuestion = [former])[0]!.Guid).catch(report))
      Object.assign(state, { inQuestion: [], read: 'done', Guid: '' })
      mayBeSaved = false
      if (state.codes.length) state.Guid = (await batchOf().catch(report)) ?? ''
    },
    /** Whether the page shows what its batch holds; only that can be saved. */
    async caughtUp() {
      await state.visit?.queue.atRest()
      if (state.visit?.queue.state.stuck) {
        refuse('还有条码没有处理，请稍后再保存')
        return false
      }
      await reading
      const before = codesOf(state.codes)
      // A code that was under way when the app was closed may have come since.
      const mayHaveMore = found.some(({ Guid }) => Guid && Guid === state.Guid)
      if (state.read !== 'done') await catchUp()
      else if (mayHaveMore) {
        const content = await contentOf(state.Guid).catch(unlessRefused)
        if (content) show(content.codes, content.lines)
      }
      const isSeen = !mayHaveMore || codesOf(state.codes) === before
      if (!isSeen) refuse('扫描的条码有变化，请核对后再保存')
      return isSeen
    },
    /** The batch to save the bill with, a new one where that is `usedUp`. */
    toSave: async (usedUp = false) =>
      withoutBatch() || (usedUp && state.codes.length) ? batchOf() : state.Guid,
    renewed,
  }
}

export type ScanBatch = ReturnType<typeof scanBatch>
