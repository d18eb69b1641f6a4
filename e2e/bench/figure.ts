import type { Page } from 'playwright-core'
import { expect, it } from 'vitest'

declare module 'vitest' {
  interface TaskMeta {
    figure?: { value: number; budget: number; unit: string }
  }
}

type Unit = 'KB' | 'MB' | 'ms' | 's'

/** Measures a figure of the app and holds it against its budget. */
export function figure(name: string, budget: number, unit: Unit, measure: () => Promise<number>) {
  it(name, async ({ task }) => {
    const value = Math.round((await measure()) * 10) / 10
    task.meta.figure = { value, budget, unit }
    expect(value).toBeLessThanOrEqual(budget)
  })
}

/** A cheap phone: a CPU four times slower than this one. */
export async function slowCpu(page: Page) {
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: 4 })
}

/**
 * Takes the same steps many times. What else runs on the machine only ever adds to a time, so one of the
 * quickest turns tells the app's own.
 */
export async function often(measure: () => Promise<number>, turns = 40) {
  const times: number[] = []
  for (let turn = 0; turn < turns; turn++) times.push(await measure())
  return times.sort((a, b) => a - b)[Math.floor(turns / 10)] ?? 0
}

interface TraceEvent {
  name: string
  pid: number
  args: { name?: string; dumps?: { process_totals?: { private_footprint_bytes: string } } }
}

/** Megabytes that a browser's pages hold, pictures and all: the heap of their scripts is the least of it. */
export async function memoryOf(page: Page) {
  const session = await page.context().browser()!.newBrowserCDPSession()
  const events: TraceEvent[] = []
  session.on('Tracing.dataCollected', ({ value }) => events.push(...(value as unknown as TraceEvent[])))
  const complete = new Promise(resolve => session.once('Tracing.tracingComplete', resolve))
  await session.send('Tracing.start', {
    traceConfig: { includedCategories: ['disabled-by-default-memory-infra'], memoryDumpConfig: {} },
  })
  await session.send('Tracing.requestMemoryDump', { deterministic: true })
  await session.send('Tracing.end')
  await complete
  const pages = events.flatMap(({ pid, args }) => (args.name === 'Renderer' ? [pid] : []))
  const bytes = events.map(({ pid, args }) =>
    pages.includes(pid) ? parseInt(args.dumps?.process_totals?.private_footprint_bytes ?? '0', 16) : 0,
  )
  return bytes.reduce((all, some) => all + some, 0) / 1e6
}

/** Milliseconds from a tap until what it brings is drawn; `named` chooses among several of a kind. */
export function fromTapTo(page: Page, tapped: string, drawn: string, named = '') {
  return page.evaluate(
    ([tapped, drawn, named]) =>
      new Promise<number>((resolve, reject) => {
        const found = [...document.querySelectorAll<HTMLElement>(tapped)]
        const target = found.find(({ textContent }) => textContent?.includes(named))
        if (!target) return reject(new Error(`nothing to tap: ${tapped} ${named}`))
        const start = performance.now()
        // The frame that holds it has been drawn when the task after it begins. Asked for before the tap, that
        // task comes ahead of what the app puts off until then, and the answer after it.
        const look = () => {
          if (!document.querySelector(drawn)) return void requestAnimationFrame(look)
          setTimeout(() => {
            const time = performance.now() - start
            setTimeout(() => resolve(time))
          })
        }
        requestAnimationFrame(look)
        target.click()
      }),
    [tapped, drawn, named] as const,
  )
}
