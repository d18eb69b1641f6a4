import fc from 'fast-check'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { watch } from 'vue'
import type { Row } from '../../lib/server'
import { tips, type Dialog } from '../../lib/tips'
import { windows, type PageWindow } from '../../lib/windows'
import { loggedInPhone, logIn, openPage, serveLate, stories, type Fate } from '../../testing'
import type { CameraDefinition } from '../definitions/camera'
import { inserts, updates, type FormDefinition } from '../definitions/form'
import { picked, typed } from '../fields'
import * as scanners from '../scan/pages'
import { batches, codeRow } from '../testing'
import { billForm, type BillForm } from './form'

/**
 * Somebody scans bills at random: the server is slow, refuses, loses calls, answers and all that it keeps, and the app is
 * closed at any moment. Whatever happens, each code that was scanned ends up on one bill, as its page showed it, and
 * nobody who looks into the list as told scans it twice. STORIES=10000 tells more of them.
 */

/** What the server may do or not. */
interface Temper {
  /** 'vague': it knows of any batch, and those that it has lost are empty. 'tacit': it tells of lines, not of codes. */
  is: 'plain' | 'vague' | 'tacit'
  /** It doesn't say whether a batch has begun. */
  isMute: boolean
  /** Codes go only to their customer. */
  judges: boolean
  /** Codes of a new bill go onto no other. */
  usesUp: boolean
  /** A refused save costs the batch. */
  spends: boolean
  /** The web server before it keeps its answers. */
  keeps: boolean
}

/** Somebody taps 保存, and may leave a moment after. */
interface Save {
  does: 'save'
  fate?: Pick<Fate, 'lost' | 'late'>
  leaves?: 'the page' | 'the app'
  after?: number
}

type Step =
  | Save
  | { does: 'scan in' | 'scan out'; codes: string[]; looks: number; closes?: boolean }
  | { does: 'wait' | 'keep the server busy'; time: number }
  | { does: 'sell'; code: string }
  | { does: 'choose'; customer: string; looks: number }
  | { does: 'remark'; text: string }
  | { does: 'refuse saves'; count: number }
  | { does: 'close the app'; writes: boolean }
  | { does: 'empty' | 'give up' | 'leave the page' | 'restart the server' }

/** So long it takes at most until a bill is in the list. */
const LISTED = 4000
const STORED = ['S1', 'S2', 'S3']
/** No goods have this one. */
const UNKNOWN = 'X'
/** Some labels bear more than the code. */
const codeOn = (label: string) => label.replace('*', '')

const pass = (time: number) => vi.advanceTimersByTimeAsync(time)
const codesIn = (rows: readonly Row[] = [], key = 'BasicBarcode') => rows.map(row => String(row[key])).sort()
const refusal = (message: string) => ({ code: 500, message })

const partner = picked('Bacc', '客户', 'BaccRef')
const remark = typed('Remark', '备注')
const bill: FormDefinition = {
  title: '入库',
  header: [partner, remark],
  lines: { title: '', fields: [] },
  needsLines: '请选择货品',
  scans: { counterparty: 'BaccCode' },
  saves: inserts('/X/Insert', 'again'),
}
const KINDS = {
  new: bill,
  cited: { ...bill, cites: '/X/getOne', saves: inserts('/X/Insert', 'close') },
  correction: { ...bill, corrects: '/X/getOne', saves: updates('/X/Update') },
} satisfies Record<string, FormDefinition>
type Kind = keyof typeof KINDS

/** What the page shows when it is saved, and when that was. */
interface Shown {
  shown?: string[][]
  header?: Row
  sent?: number
}

function newServer(fates: readonly Fate[], temper: Temper) {
  const { answers, kept, refused } = batches(undefined, temper.is === 'vague')
  refused.add(UNKNOWN)
  const now = {
    saving: {} as Save['fate'] & { form?: BillForm },
    /** When its user last tapped 保存, and how often the server has been asked to since. */
    tapped: 0,
    saves: 0,
    refuses: 0,
    /** When the last one was sent that has arrived. */
    lastSave: 0,
    busyUntil: 0,
    isCalm: false,
  }
  /** Those that its user has not seen in the list yet. */
  const bills: string[][] = []
  const faults: string[] = []
  const nobodys = new Set<string>()
  /** For whom each batch has begun. */
  const customers = new Map<unknown, unknown>()
  let restarted = 0
  let calls = 0

  function save({ Guid, map }: Row, { shown = [], header }: Shown) {
    const saved = [...(kept.get(Guid) ?? [])].sort()
    if (now.refuses) {
      now.refuses--
      if (temper.spends) kept.delete(Guid)
      return refusal('仓库已盘点')
    }
    if (!saved.length) return refusal('请先扫描货品条码')
    const { BaccCode, Remark } = map as Row
    if (Remark !== header?.Remark) faults.push(`saved “${Remark}”, shown “${header?.Remark}”`)
    if ((customers.get(Guid) ?? BaccCode) !== BaccCode)
      faults.push(`saved for ${BaccCode}, scanned for ${customers.get(Guid)}`)
    for (const part of shown) if (`${part}` !== `${saved}`) faults.push(`saved ${saved}, shown ${part}`)
    kept.delete(Guid)
    bills.push(saved)
    if (temper.usesUp) saved.forEach(code => refused.add(code))
    return { code: 200 }
  }
  const judged = (path: string) => (body: Row) =>
    [...nobodys].some(Guid => JSON.stringify(body).includes(Guid))
      ? refusal('条码属于别的客户')
      : answers[path]!(body)
  const SubTable = STORED.map(MatInCode => ({ MatInCode }))
  const all: Record<string, (body: Row, fate: Shown) => object> = {
    ...answers,
    '/CreateData'(body) {
      customers.set(body.Guid, body.BaccCode)
      if (temper.judges && !body.BaccCode) nobodys.add(String(body.Guid))
      const answer = answers['/CreateData']!(body)
      return temper.isMute ? {} : answer
    },
    '/ScanningBar': judged('/ScanningBar'),
    '/InsertBar': judged('/InsertBar'),
    '/ServerData'(body) {
      const answer = answers['/ServerData']!(body) as { data?: Row }
      if (temper.is === 'tacit' && answer.data) answer.data.BarDetailTable = []
      return answer
    },
    '/X/getOne': () => ({
      code: 200,
      data: { MainTable: [{ BaccCode: 'K1' }], SubTable, InOutBarTable: STORED.map(codeRow) },
    }),
    '/X/Insert': save,
    '/X/Update': save,
  }

  serveLate<Fate & Shown>(
    (path, body, fate) => {
      // Whether a code has come out after all, nobody can know of a server that tells no codes.
      const isPatient = path === '/X/getOne' || (temper.is === 'tacit' && path === '/RemoveBar')
      if (all[path] === save) {
        // None gets through that a later one has overtaken.
        if (fate.sent! < now.lastSave) return refusal('数据库忙')
        now.lastSave = fate.sent!
        if (fate.sent! >= now.tapped) now.saves++
      }
      return !isPatient && Date.now() < now.busyUntil ? refusal('数据库忙') : all[path]!(body, fate)
    },
    path => {
      // What a page begins with always comes.
      if (path === '/X/getOne') return { arrives: 0, answered: 5 }
      const fate = fates[calls++ % fates.length]!
      const isSave = all[path] === save
      const { lost, late }: Partial<Fate> = now.isCalm ? {} : isSave && now.saving.lost ? now.saving : fate
      // A correction that comes when its user has gone on is another matter, and so is a code where the server tells none.
      const isLost = path === '/X/Update' || (temper.is === 'tacit' && !isSave)
      const { scanned, values } = now.saving.form ?? {}
      const shown = [codesIn(scanned?.now.codes), codesIn(scanned?.lines, 'MatInCode')]
      const its = { shown, header: { ...values }, sent: Date.now() }
      return { ...fate, ...its, late, lost: isLost && lost === 'late' ? 'call' : lost }
    },
    temper.keeps,
  )
  function restart() {
    // One that refuses nothing can't be told from one that loses codes, when it restarts while they come back.
    if (temper.is !== 'vague' || Date.now() > restarted + 10_000) kept.clear()
    restarted = Date.now()
  }
  return { now, bills, faults, refused, restart }
}

/** Gives what went wrong, and what the app has said. */
async function tell(steps: readonly Step[], fates: readonly Fate[], temper: Temper, kind: Kind) {
  vi.clearAllTimers()
  loggedInPhone()
  const server = newServer(fates, temper)
  const { bills, faults } = server
  const isNew = kind !== 'correction'
  const info = kind === 'new' ? {} : { id: '7' }
  const sold = new Set([UNKNOWN])
  let window: PageWindow
  let round = 0
  let form!: BillForm
  let customer = 'K1'
  /** A correction has been saved. */
  let isOver = false
  /** What has been scanned for the bill, in and out. */
  let scanned: { label: string; isIn: boolean }[] = []
  const now = () => form.scanned!.now

  /** A code that is refused or given up stays as it was. */
  const forget = (label: string) =>
    void scanned.push({ label, isIn: codesIn(now().codes).includes(codeOn(label)) })
  const heard = new Map<number, string>()
  function hear({ id, text, title = '' }: Pick<Dialog, 'id' | 'text'> & Partial<Dialog>) {
    if (title && !heard.has(id) && !/已扫描|不在本单中/.test(text)) forget(title)
    heard.set(id, text)
  }
  const hears = watch(
    () => [...tips.dialogs, ...tips.toasts],
    said => said.forEach(hear),
    { flush: 'sync' },
  )

  /** The codes that have been scanned in, and not out since. Nobody knows what becomes of sold ones. */
  function wanted() {
    const codes = new Set<string>()
    for (const { label, isIn } of scanned) codes[isIn ? 'add' : 'delete'](codeOn(label))
    return [...codes].filter(code => !sold.has(code)).sort()
  }
  /** Each code is on one bill, or still on the page. */
  function check() {
    const saved = bills.splice(0).flat()
    const page = isNew ? codesIn(now().codes).concat(now().waiting.map(codeOn)) : []
    const is = saved
      .concat(...new Set(page))
      .filter(code => !sold.has(code))
      .sort()
    if (`${is}` !== `${wanted()}`) faults.push(`saved ${saved}, left ${page}, scanned ${wanted()}`)
    begin(page)
  }
  function begin(codes: readonly string[] = isNew ? [] : STORED) {
    scanned = codes.map(label => ({ label, isIn: true }))
  }
  async function draw() {
    round = window.round
    isOver = !isNew && bills.length > 0
    if (isOver) return void check()
    if (!isNew) begin()
    form = billForm(KINDS[kind], window)
    form.start()
    do await pass(10)
    while (form.state.stage === 'loading')
    if (!form.state.back) form.values.BaccCode = customer = 'K1'
    else if (form.values.BaccCode !== customer) faults.push('codes come back without their customer')
  }
  async function open() {
    window = openPage('a/Bill', info)
    await draw()
  }
  /** What stands on the page is on no bill, unless its user has been told of a save without an answer. */
  async function look() {
    if (isNew && !windows.includes(window)) await open()
    if (window.round !== round || (!isNew && bills.length)) await draw()
    if (isOver) return
    if (isNew && !now().codes.length && !now().waiting.length) check()
    else if (bills.length && form.unsaved.state.save === 'none') faults.push('saved, and nobody says so')
  }

  async function isListed() {
    await pass(LISTED)
    return bills.length > 0
  }
  /** Reads what the app says, and agrees. Whether to save once more the list tells. */
  async function read() {
    for (let dialog; (dialog = tips.dialogs.at(-1)); await pass(0))
      dialog.close(dialog.buttons.includes('列表中没有，保存') && (await isListed()) ? 1 : dialog.yes)
  }
  async function empty() {
    if (!form.unsaved.inDoubt && !form.state.back) return
    // Who has been told of a bill that may be there empties the page only where it is.
    if (form.unsaved.state.save !== 'none' && !(form.unsaved.inDoubt && (await isListed()))) return
    void form.empty()
    await read()
    if (window.round !== round) await draw()
    if (bills.length) check()
    else begin()
  }

  async function scan(isIn: boolean, labels: readonly string[], looks: number, closes = false) {
    // Nobody taps a button that is grey.
    for (let tries = 0; !form.scanned!.free(!isIn) && tries < 10; tries++) await pass(500)
    form.scanned![isIn ? 'add' : 'remove']()
    await pass(0)
    const scanner = windows.at(-1)!
    if (scanner === window) return
    const { definition } = scanners[scanner.path.replace('kit/', '') as keyof typeof scanners]
    const { take } = (definition as CameraDefinition).reads(scanner)
    for (const text of labels) {
      // Which code has left by another text only codes tell.
      const label = temper.is === 'tacit' ? codeOn(text) : text
      if (!now().waiting.includes(label)) scanned.push({ label, isIn })
      void take(label)
      await pass(200)
    }
    await pass(looks)
    if (closes) return close()
    await read()
    scanner.back()
    await pass(0)
  }

  async function leave() {
    while (windows.includes(window)) {
      window.backKey()
      await read()
    }
    const again = windows[0]!.openNew('/a/Bill', info)!
    if (again === window) return
    window = again
    await draw()
  }
  async function close(writes = true) {
    if (writes) window.entries?.write?.()
    // Whoever has read what the app says finds it noted.
    else await pass(10)
    tips.dialogs = []
    logIn()
    if (!isNew) await pass(LISTED)
    await open()
  }
  async function save({ fate, leaves, after = 0 }: Partial<Save> = {}) {
    Object.assign(server.now, { saving: { form, ...fate }, tapped: Date.now(), saves: 0 })
    void form.insert()
    if (leaves) await pass(after)
    if (leaves === 'the app') return close()
    if (leaves) await leave()
    for (let time = 0; !time || form.busy.value; time++) {
      if (time > 300) return void faults.push('a save without end')
      await pass(1000)
      await read()
    }
    if (server.now.saves > 2) faults.push('saved again and again')
  }

  async function choose(code: string, looks: number) {
    void form.fill(partner)
    await pass(looks)
    const picker = windows.at(-1)!
    if (picker !== window) {
      picker.answer = { code, name: code }
      picker.back()
    }
    await pass(0)
    customer = String(form.values.BaccCode)
  }

  async function take(step: Step) {
    switch (step.does) {
      case 'scan in':
      case 'scan out':
        return scan(step.does === 'scan in', step.codes, step.looks, step.closes)
      case 'wait':
        return pass(step.time)
      case 'choose':
        return choose(step.customer, step.looks)
      case 'remark':
        return form.type(remark, step.text)
      case 'sell':
        return void [sold, server.refused].forEach(codes => codes.add(step.code))
      case 'keep the server busy':
        return void (server.now.busyUntil = Date.now() + step.time)
      case 'refuse saves':
        return void (server.now.refuses = step.count)
      case 'restart the server':
        return server.restart()
      case 'empty':
        return empty()
      case 'give up':
        now().waiting.forEach(forget)
        void form.scanned!.giveUp()
        await pass(0)
        return read()
      case 'close the app':
        return close(step.writes)
      case 'leave the page':
        return leave()
      case 'save':
        return save(step)
    }
  }

  async function story() {
    begin()
    await open()
    for (const step of steps) {
      await read()
      await take(step)
      await look()
      if (isOver || faults.length) return
    }
    Object.assign(server.now, { isCalm: true, busyUntil: 0, refuses: 0 })
    for (let tries = 0; tries < 6; tries++) {
      await pass(10_000)
      await read()
      await look()
      if (isOver || (isNew && !now().codes.length && !now().waiting.length)) return
      if (form.unsaved.inDoubt) await empty()
      await save()
    }
    faults.push('never saved')
  }
  await story()
  hears()
  return { faults, heard: [...heard.values()] }
}

const some = <const T>(...values: T[]) => fc.constantFrom(...values)
const time = some(5, 600, 3000)
const goods = ['A', 'B', '*C', '*D', 'E', 'S1', 'S2']
const scans = (does: 'scan in' | 'scan out', ...more: string[]) =>
  fc.record({
    does: some(does),
    codes: fc.array(some(...goods, ...more), { minLength: 1, maxLength: 3 }),
    looks: some(0, 400, 5000),
    closes: some(false, false, false, true),
  })
const closes = fc.record({ does: some('close the app'), writes: fc.boolean() })
const waits = fc.record({ does: some('wait'), time })
const events = fc.oneof(
  waits,
  closes,
  fc.record({ does: some('keep the server busy'), time: some(600, 3000, 9000) }),
  fc.record({ does: some('sell'), code: some('A', 'C') }),
  fc.record({ does: some('choose'), customer: some('K1', 'K2'), looks: some(0, 600, 9000) }),
  fc.record({ does: some('remark'), text: some('急', '') }),
  fc.record({ does: some('refuse saves'), count: some(1, 3) }),
  fc.record({ does: some('empty', 'give up', 'leave the page', 'restart the server') }),
)
const saves = fc.record({
  does: some('save'),
  fate: some(
    undefined,
    { lost: 'call' },
    { lost: 'answer' },
    { lost: 'late', late: 9000 },
    { lost: 'late', late: 20_000 },
  ),
  leaves: some(undefined, undefined, 'the page', 'the app'),
  after: some(0, 10, 700, 3100),
})
/** A save that has had no answer, and may still arrive, is refused when it is tried again. */
const doubt = saves
  .filter(({ fate, leaves }) => !!fate && !leaves)
  .map((save): Step[] => [
    { does: 'scan in', codes: ['A', 'B'], looks: 5000 },
    { does: 'refuse saves', count: 1 },
    save,
    { does: 'save' },
  ])
const inTime = fc.record({ arrives: time, answered: time })
const lost = fc.record({ arrives: time, answered: time, lost: some('call', 'answer', 'late') })

/** Tells stories of these steps and fates; `wrong` gives what must not be. */
async function tellAll(
  steps: fc.WeightedArbitrary<Step>[],
  fates: fc.WeightedArbitrary<Fate>[],
  wrong: (told: Awaited<ReturnType<typeof tell>>) => string[],
  begins: fc.Arbitrary<Step[]> = fc.constant([]),
) {
  const story = [
    begins,
    fc.array(fc.oneof(...steps), { maxLength: 10, size: 'max' }),
    fc.array(fc.oneof(...fates), { minLength: 1, maxLength: 12 }),
    fc.record({
      is: some('plain', 'vague', 'tacit'),
      isMute: fc.boolean(),
      judges: fc.boolean(),
      usesUp: fc.boolean(),
      spends: fc.boolean(),
      keeps: fc.boolean(),
    }),
    some('new', 'new', 'cited', 'correction'),
  ] as const
  await fc.assert(
    fc.asyncProperty(...story, async (first, steps, ...told) => {
      expect(wrong(await tell([...first, ...steps], ...told))).toEqual([])
    }),
    stories(),
  )
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('saves each code on one bill, as its page shows it', async () => {
  const steps = [
    { weight: 4, arbitrary: scans('scan in', UNKNOWN) },
    { weight: 1, arbitrary: scans('scan out', UNKNOWN) },
    { weight: 4, arbitrary: saves },
    { weight: 5, arbitrary: events },
  ]
  const fates = [
    { weight: 9, arbitrary: inTime },
    { weight: 1, arbitrary: lost },
  ]
  await tellAll(steps, fates, ({ faults }) => faults, fc.oneof(fc.constant<Step[]>([]), doubt))
}, 3_600_000)

it('says nothing of a server that is only slow', async () => {
  const steps = [
    { weight: 4, arbitrary: scans('scan in') },
    { weight: 1, arbitrary: scans('scan out') },
    {
      weight: 3,
      arbitrary: fc.record({ does: some('save'), leaves: some(undefined, 'the page'), after: time }),
    },
    { weight: 1, arbitrary: fc.oneof(waits, closes) },
  ]
  // What is wrong with a code is its user's to know.
  const isRight = (text: string) => /^条码|(完成|成功)!$|^请选择货品|确定离开吗/.test(text)
  await tellAll(steps, [{ weight: 1, arbitrary: inTime }], ({ faults, heard }) => [
    ...faults,
    ...heard.filter(text => !isRight(text)),
  ])
}, 3_600_000)
