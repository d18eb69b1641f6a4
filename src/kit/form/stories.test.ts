import fc from 'fast-check'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Row } from '../../lib/server'
import { tips } from '../../lib/tips'
import { windows, type PageWindow } from '../../lib/windows'
import { ERP, loggedInPhone, openPage } from '../../testing'
import type { CameraDefinition } from '../definitions/camera'
import { inserts, updates, type FormDefinition } from '../definitions/form'
import * as scanners from '../scan/pages'
import { batches, codeRow } from '../testing'
import { billForm, type BillForm } from './form'

/**
 * Somebody scans bills at random: the server is slow, loses calls, answers and all that it keeps, and the app is closed
 * at any moment. Whatever happens, a bill is saved with what its page shows, and has each code that was scanned for it.
 * STORIES=10000 tells more of them.
 */

/** What becomes of a call: after how many milliseconds it arrives and is answered, and whether it does at all. */
interface Fate {
  arrives: number
  answered: number
  /** 'late': it arrives when the phone has given it up. */
  lost?: 'call' | 'answer' | 'late'
}

const PROMPT: Fate = { arrives: 0, answered: 5 }

type Step =
  | { does: 'scan in' | 'scan out'; codes: string[]; looks: number }
  | { does: 'wait'; time: number }
  | { does: 'sell'; code: string }
  | { does: 'save' | 'empty' | 'give up' | 'close the app' | 'leave the page' | 'restart the server' }

const STORED = ['S1', 'S2', 'S3']
/** No goods have this one. */
const UNKNOWN = 'X'
/** Some labels bear more than the code. */
const codeOn = (label: unknown) => String(label).replace('*', '')

const pass = (time: number) => vi.advanceTimersByTimeAsync(time)
const codesIn = (rows: readonly Row[], key = 'BasicBarcode') => rows.map(row => String(row[key])).sort()

/** A server that keeps batches until it is restarted. */
function newServer(fates: readonly Fate[], isVague: boolean) {
  const { answers, kept, refused } = batches(undefined, isVague)
  refused.add(UNKNOWN)
  const bills: string[][] = []
  const faults: string[] = []
  let stored = STORED
  let form: BillForm
  let isCalm = false
  let restarted = 0
  let calls = 0

  function save({ Guid }: Row, shown: string[][]) {
    const saved = [...(kept.get(Guid) ?? [])].sort()
    if (!saved.length) return { code: 500, message: '请先扫描货品条码' }
    for (const part of shown) if (`${part}` !== `${saved}`) faults.push(`saved ${saved}, shown ${part}`)
    kept.delete(Guid)
    bills.push((stored = saved))
    return { code: 200 }
  }
  function load() {
    const SubTable = stored.map(MatInCode => ({ MatInCode }))
    return { code: 200, data: { MainTable: [{}], SubTable, InOutBarTable: stored.map(codeRow) } }
  }
  const all: Record<string, (body: Row, shown: string[][]) => object> = {
    ...answers,
    '/X/getOne': load,
    '/X/Insert': save,
    '/X/Update': save,
  }

  vi.stubGlobal('fetch', (address: string, { body }: { body: string }) => {
    const path = address.replace(ERP, '')
    // A correction that doesn't come is not scanned for.
    const { arrives, answered, lost } = path === '/X/getOne' ? PROMPT : fates[calls++ % fates.length]!
    const shown = form
      ? [codesIn(form.batch!.state.scanned.state.codes), codesIn(form.batch!.lines, 'MatInCode')]
      : []
    return new Promise((resolve, reject) => {
      const fail = () => reject(new TypeError('cut'))
      if (isCalm || !lost || lost === 'answer') setTimeout(arrive, arrives)
      else {
        setTimeout(fail, arrives)
        // A bill that comes when its user has gone on is another matter.
        if (lost === 'late' && !path.startsWith('/X')) setTimeout(arrive, arrives + 2000)
      }
      function arrive() {
        const answer = JSON.stringify(all[path]!(JSON.parse(body) as Row, shown))
        const text = () => Promise.resolve(answer)
        setTimeout(() => (lost && !isCalm ? fail() : resolve({ ok: true, text })), answered)
      }
    })
  })
  return {
    bills,
    faults,
    sold: refused,
    sees: (now: BillForm) => (form = now),
    restart() {
      // One that refuses nothing can't be told from one that loses codes, when it restarts while they come back.
      if (!isVague || Date.now() > restarted + 10_000) kept.clear()
      restarted = Date.now()
    },
    calm: () => (isCalm = true),
  }
}

const bill: FormDefinition = {
  title: '入库',
  header: [],
  lines: { title: '', fields: [] },
  needsLines: '请选择货品',
  batch: {},
  saves: inserts('/X/Insert', 'again'),
}
const correction: FormDefinition = { ...bill, corrects: '/X/getOne', saves: updates('/X/Update') }

/** Gives what went wrong. */
async function tell(steps: readonly Step[], fates: readonly Fate[], isNew: boolean, isVague: boolean) {
  loggedInPhone()
  const server = newServer(fates, isVague)
  let window: PageWindow
  let form!: BillForm
  /** What has been scanned for the bill, in and out. */
  let scanned: { label: string; isIn: boolean }[] = []
  const now = () => form.batch!.state.scanned.state

  async function open(anew = true) {
    if (anew) window = openPage('a/Bill', isNew ? {} : { id: '7' })
    form = billForm(isNew ? bill : correction, window)
    server.sees(form)
    if (anew && !isNew) begin()
    form.start()
    await pass(10)
  }
  function begin() {
    scanned = isNew ? [] : STORED.map(label => ({ label, isIn: true }))
  }
  /** Reads what the app says, and agrees. */
  async function read() {
    for (let dialog; (dialog = tips.dialogs.at(-1)); await pass(0)) dialog.close(dialog.yes)
  }

  async function scan(isIn: boolean, labels: readonly string[], looks: number) {
    // Nobody taps a button that is grey.
    for (let tries = 0; !form.batch!.free(!isIn) && tries < 10; tries++) await pass(500)
    form.batch![isIn ? 'add' : 'remove']()
    await pass(0)
    const scanner = windows.at(-1)!
    if (scanner === window) return
    const { definition } = scanners[scanner.path.replace('kit/', '') as keyof typeof scanners]
    const { take } = (definition as CameraDefinition).reads(scanner)
    for (const label of labels) {
      if (!now().waiting.includes(label)) scanned.push({ label, isIn })
      void take(label)
      await pass(200)
    }
    await pass(looks)
    await read()
    scanner.back()
    await pass(0)
  }

  /** Saved are just the codes that have been scanned in, and not out since. Nobody knows what becomes of sold ones. */
  function check(saved: readonly string[]) {
    const wanted = new Set<string>()
    for (const { label, isIn } of scanned) wanted[isIn ? 'add' : 'delete'](codeOn(label))
    const [right, is] = [[...wanted], saved].map(codes => codes.filter(code => !server.sold.has(code)).sort())
    if (`${is}` !== `${right}`) server.faults.push(`saved ${is}, scanned ${right}`)
  }
  async function empty() {
    if (!form.unsaved.inDoubt && !form.state.back) return
    const { round } = window
    void form.empty()
    await read()
    begin()
    if (window.round !== round) await open(false)
  }
  /** Gives whether there is a bill. */
  async function save() {
    const { round } = window
    const { length } = server.bills
    void form.insert()
    for (let time = 0; !time || form.busy.value; time++) {
      await pass(1000)
      await read()
    }
    if (server.bills.length === length) return false
    check(server.bills.at(-1)!)
    if (!isNew) return true
    // Without an answer the list has told.
    if (window.round === round) await empty()
    else {
      begin()
      await open(false)
    }
    return true
  }

  async function take(step: Step) {
    switch (step.does) {
      case 'scan in':
      case 'scan out':
        return scan(step.does === 'scan in', step.codes, step.looks)
      case 'wait':
        return pass(step.time)
      case 'sell':
        return void server.sold.add(step.code)
      case 'restart the server':
        return server.restart()
      case 'empty':
        return empty()
      case 'give up':
        for (const label of now().waiting)
          scanned.splice(scanned.map(({ label }) => label).lastIndexOf(label), 1)
        void form.batch!.giveUp()
        await pass(0)
        return read()
      case 'close the app':
        window.entries?.write?.()
        return open()
      case 'leave the page':
        window.back()
        return open()
      case 'save':
        return save()
    }
  }

  begin()
  await open()
  for (const step of steps) {
    await read()
    if ((await take(step)) === true && !isNew) return server.faults
  }
  server.calm()
  for (let tries = 0; tries < 5; tries++) {
    await pass(10_000)
    await read()
    const isNothing = !now().codes.length && !now().waiting.length
    if (isNothing) check([])
    if (isNothing || (await save())) return server.faults
    // A server that had lost the codes when a save got no answer can't tell whether there is a bill.
    if (isNew && form.unsaved.state.save !== 'none') return server.faults
  }
  return [...server.faults, 'never saved']
}

const some = <const T>(...values: T[]) => fc.constantFrom(...values)
const time = some(5, 600, 3000)
const code = some('A', 'B', '*C', '*D', 'E', UNKNOWN, 'S1', 'S2')
const codes = fc.array(code, { minLength: 1, maxLength: 3 })
const scan = { codes, looks: some(0, 400, 5000) }
const step: fc.Arbitrary<Step> = fc.oneof(
  { weight: 5, arbitrary: fc.record({ does: some('scan in'), ...scan }) },
  { weight: 3, arbitrary: fc.record({ does: some('scan out'), ...scan }) },
  { weight: 2, arbitrary: fc.record({ does: some('wait'), time }) },
  { weight: 1, arbitrary: fc.record({ does: some('sell'), code: some('A', 'C') }) },
  { weight: 3, arbitrary: fc.record({ does: some('empty', 'close the app') }) },
  {
    weight: 4,
    arbitrary: fc.record({ does: some('save', 'give up', 'leave the page', 'restart the server') }),
  },
)
const inTime = fc.record({ arrives: time, answered: time })
const lost = fc.record({ arrives: time, answered: time, lost: some('call', 'answer', 'late') })
const fates = fc.array(fc.oneof({ weight: 9, arbitrary: inTime }, { weight: 1, arbitrary: lost }), {
  minLength: 1,
  maxLength: 12,
})

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('saves each bill with what its page shows, and with each code that was scanned for it', async () => {
  const story = [fc.array(step, { maxLength: 8 }), fates, fc.boolean(), fc.boolean()] as const
  const numRuns = Number(process.env.STORIES ?? 500)
  await fc.assert(
    fc.asyncProperty(...story, async (...told) => {
      expect(await tell(...told)).toEqual([])
    }),
    { numRuns, ...(process.env.SEED && { seed: Number(process.env.SEED) }) },
  )
}, 600_000)
