import fc from 'fast-check'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { UCCombineCreate, UCCombineSaoma } from '../src/BarManage/UCCombine'
import type { FormDefinition } from '../src/kit'
import { billForm, type BillForm } from '../src/kit/form/form'
import { linesOf } from '../src/kit/testing'
import type { Row } from '../src/lib/server'
import { tips } from '../src/lib/tips'
import { windows } from '../src/lib/windows'
import { newDisk } from '../src/platform/testing'
import { saoma, toReports } from '../src/Production/terminal/cameras'
import { initialize, submit } from '../src/Production/terminal/reports'
import { pieceStation } from '../src/Production/terminal/station'
import { loggedInPhone, openPage, serveLate, stories, type Fate } from '../src/testing'

/**
 * Somebody scans reports, pieces and packages at random, as fast as it goes: the server is slow, or loses calls and
 * answers, the disk stalls or is full, and the app is closed at any moment. Each code ends up once where it was scanned
 * to, unless the user has been told otherwise. STORIES=10000 tells more of them.
 */

interface Step {
  /** The disk is well, silent or full from then on. */
  does: 'scan' | 'wait' | 'save' | 'empty' | 'leave' | 'close the app' | 'well' | 'silent' | 'full'
  /** So long it takes, also to answer a question. */
  time: number
  /** Codes that still wait are given up, where the app asks. */
  givesUp: boolean
}

const pass = (time: number) => vi.advanceTimersByTimeAsync(time)

type Kind = 'reports' | 'pieces' | 'packages'

/** Gives what went wrong. */
async function tell(kind: Kind, steps: readonly Step[], fates: readonly Fate[], areKept: boolean) {
  vi.clearAllTimers()
  const faults: string[] = []
  /** Each code that was scanned, with who was on duty then. */
  const scanned = new Map<string, string>()
  /** Those that the user has given up, and of which the app has said that they are refused. */
  const [givenUp, refused] = [new Set<string>(), new Set<string>()]
  /** The reports that the user has seen. */
  let seen: string[] = []
  /** The codes of the bill that is open. */
  const ofBill: string[] = []

  const isWrong = (code: unknown) => String(code).endsWith('3')
  const done = (data?: object) => ({ code: 200, data })
  const refusal = (message: string) => ({ code: 500, message })
  const reports: string[] = []
  const booked: string[] = []
  let onDuty = '刘'
  const station = () =>
    done({
      MainTable: [{ BindingPerson: onDuty }],
      SubTable: booked.map(piece => ({ BarPartNumber: piece.split(' ')[0] })).reverse(),
    })
  const answers: Record<string, (body: Row) => object> = {
    '/SCScanYielding/Initialize': () => done({ MainTable: reports.map(PRCTaskCode => ({ PRCTaskCode })) }),
    '/SCScanYielding/ScanBar': ({ BasicBarcode: code }) =>
      isWrong(code) ? refusal('不是任务') : done({ count: reports.push(String(code)) }),
    '/SCScanYielding/Submit'() {
      for (const code of reports) if (!seen.includes(code)) faults.push(`${code} submitted unseen`)
      return done({ count: booked.push(...reports.splice(0)) })
    },
    '/SCUnbindBarBrush/getOne': station,
    '/SCUnbindBarBrush/RefreshBar': station,
    '/SCUnbindBarBrush/ScanningBar'({ BarPartNumber: code }) {
      if (isWrong(code)) return refusal('不存在')
      if (!onDuty) return refusal('请先上班')
      if (booked.some(piece => piece.startsWith(code + ' '))) return refusal('已报工')
      booked.push(`${String(code)} ${onDuty}`)
      return station()
    },
    '/UCCombine/ScanningBar': ({ BasicBarcode: code }) =>
      done({ ReturnTable: isWrong(code) ? [] : [{ MatInCode: code }] }),
    '/UCCombine/Insert'(sent) {
      const saved = linesOf(sent).map(line => String(line.MatPackageCode))
      const right = ofBill.splice(0).filter(code => !isWrong(code))
      if (`${saved}` !== `${right}`) faults.push(`saved ${saved}, scanned ${right}`)
      return done({ count: booked.push(...saved) })
    },
  }
  const prompt: Fate = { arrives: 5, answered: 5 }
  let calls = 0
  let isCalm = false
  serveLate(
    (path, body) => answers[path]!(body),
    path => (isCalm || path === '/UCCombine/Insert' ? prompt : fates[calls++ % fates.length]!),
    areKept,
  )

  const disk = newDisk()
  let app: ReturnType<typeof disk.open>
  let form: BillForm
  let pieces: ReturnType<typeof pieceStation> | undefined
  let reader: { take(code: string): unknown }

  function start() {
    // What a silent disk doesn't tell is missing until it does.
    disk.is('well')
    loggedInPhone((app = disk.open()))
  }
  async function open() {
    if (kind === 'reports') reader = saoma.definition!.reads(openPage('Production/saoma'))
    else if (kind === 'pieces') {
      reader = pieces = pieceStation(openPage('Production/SCUnbindBarBrush'))
      pieces.start().catch(() => {})
    } else {
      form = billForm(UCCombineCreate.definition as FormDefinition, openPage('BarManage/UCCombineCreate'))
      form.start()
      // Nobody scans onto a bill before it is there.
      while (form.state.stage !== 'ready') await pass(100)
    }
  }

  /** Reads what the app says, and answers what it asks, until some work has ended; gives what has come of it. */
  async function until<T>(work: Promise<T>, { time, givesUp }: Partial<Step> = {}) {
    let isDone = false
    const end = () => void (isDone = true)
    work.then(end, end)
    while (!isDone || tips.dialogs.length) {
      await pass(100)
      for (const { is, code } of pieces?.state.results ?? []) if (is === 'bad') refused.add(code)
      const dialog = tips.dialogs.at(-1)
      if (!dialog) continue
      const text = dialog.title + dialog.text
      const isAsked = text.includes('要放弃')
      if (isAsked) await pass(time ?? 0)
      dialog.close(isAsked && !givesUp ? -1 : dialog.yes)
      if (isAsked ? givesUp : !text.includes('会自动继续'))
        for (const code of scanned.keys()) if (text.includes(code)) (isAsked ? givenUp : refused).add(code)
    }
    return work.catch(() => undefined)
  }

  async function scan(time: number) {
    const adding = kind === 'packages' && form.add(form.tables[0]!)
    await pass(0)
    if (adding) reader = UCCombineSaoma.definition!.reads(windows.at(-1)!)
    for (let count = time % 4; count >= 0; count--) {
      const code = 'C' + (100 + scanned.size)
      scanned.set(code, onDuty)
      ofBill.push(code)
      void reader.take(code)
      await pass(time / 10)
    }
    if (adding) windows.at(-1)!.back()
  }

  async function save(step: Partial<Step>) {
    if (kind === 'reports') {
      const { queue, areIn } = toReports()
      // Whoever has been shown what has come in goes on.
      for (let tries = 0; tries < 2; tries++) {
        const { length } = queue.codes
        const list = await until(initialize(), step)
        if (!list || queue.codes.length !== length) continue
        seen = list.map(({ PRCTaskCode }) => String(PRCTaskCode))
        if (await until(areIn(), step)) return void (await until(submit(), step))
      }
    } else if (kind === 'pieces') {
      const change = async () => (onDuty = (step.time ?? 0) % 2 ? '' : '张' + scanned.size)
      await until(pieces!.changeDuty(change), step)
    } else {
      form.values.MatPackageCode = 'N'
      await until(form.insert(), step)
      if (!ofBill.length) await open()
    }
  }

  async function take(step: Step) {
    switch (step.does) {
      case 'scan':
        return scan(step.time)
      case 'wait':
        return pass(step.time)
      case 'save':
        return save(step)
      case 'empty':
        if (kind !== 'packages' || !form.state.back) return
        await until(form.empty())
        return ofBill.splice(0).forEach(code => givenUp.add(code))
      case 'leave':
        windows.at(-1)!.back()
        return open()
      case 'close the app':
        // Nobody does while it asks not to be closed. A full phone can't note what has been sent.
        if (disk.isFull() || !(pieces ?? toReports()).queue.kept) return
        for (const { entries } of windows) entries?.write?.()
        app.close()
        start()
        // What has left the phone arrives.
        await pass(7000)
        return open()
      default:
        // A full phone keeps no bill, and says so.
        if (kind !== 'packages' || step.does !== 'full') disk.is(step.does)
    }
  }

  start()
  await open()
  for (const step of steps) {
    await take(step)
    await until(Promise.resolve())
  }
  disk.is('well')
  isCalm = true
  for (let tries = 0; tries < 3; tries++) {
    await until(pass(70_000))
    onDuty ||= '王'
    if (kind !== 'pieces') await save({})
  }
  for (const [code, who] of scanned) {
    const found = booked.filter(one => one.startsWith(code))
    const isOut = givenUp.has(code) || (isWrong(code) && refused.has(code))
    if (found.length > 1 || (!found.length && !isOut)) faults.push(`${code} booked ${found.length} times`)
    if (kind === 'pieces' && found.some(one => !one.endsWith(who))) faults.push(`${code} not for ${who}`)
  }
  return faults
}

const some = <const T>(...values: T[]) => fc.constantFrom(...values)
const step: fc.Arbitrary<Step> = fc.record({
  does: some(
    ...(['scan', 'scan', 'scan', 'wait', 'wait', 'save', 'save', 'empty', 'leave', 'close the app'] as const),
    ...(['well', 'silent', 'full'] as const),
  ),
  time: some(0, 5, 601, 2502, 7003),
  givesUp: fc.boolean(),
})
const time = some(5, 600, 3000)
const lost = some(undefined, undefined, undefined, 'call', 'answer')
const fates = fc.array(fc.record({ arrives: time, answered: time, lost }), { minLength: 1, maxLength: 8 })

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it.each(['reports', 'pieces', 'packages'] as const)(
  'books %s once, unless their user was told otherwise',
  async kind => {
    await fc.assert(
      fc.asyncProperty(fc.array(step, { maxLength: 8 }), fates, fc.boolean(), async (...story) => {
        expect(await tell(kind, ...story)).toEqual([])
      }),
      stories(),
    )
  },
  3_600_000,
)
