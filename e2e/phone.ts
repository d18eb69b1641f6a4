import { execFileSync } from 'node:child_process'
import {
  chromium,
  type Browser,
  type BrowserContextOptions,
  type LaunchOptions,
  type Page,
} from 'playwright-core'
import { preview } from 'vite'
import { afterAll, afterEach, beforeAll, expect, inject } from 'vitest'
import type { Trouble } from '../demo/aids.ts'

/** Chromium from the setting CHROMIUM, else from the PATH. */
export function findChromium() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM
  for (const name of ['chromium', 'chromium-browser', 'google-chrome'])
    try {
      return execFileSync('which', [name], { encoding: 'utf8' }).trim()
    } catch {
      // The next name may be there.
    }
  throw new Error('No Chromium found: install it, or name it in the setting CHROMIUM')
}

type Viewport = { width: number; height: number }

/** The smallest screen that the app is made for. */
export const small = { width: 360, height: 640 }

/** Nobody is faster than the address of a page, which follows its drawing by a frame. */
export const addressShown = (page: Page) =>
  page.evaluate(() => new Promise<void>(done => requestAnimationFrame(() => setTimeout(done, 20))))

/** Serves the built app with fresh demo servers for one test file, and gives phones to walk with. */
export function phones(options: LaunchOptions = {}, settings: BrowserContextOptions = {}) {
  let browser: Browser
  let server: Awaited<ReturnType<typeof preview>>
  let address = ''
  const faults: string[] = []

  beforeAll(async () => {
    server = await preview({
      logLevel: 'error',
      build: { outDir: inject('dist') },
      preview: { port: 7000 + Math.floor(Math.random() * 2900) },
    })
    address = server.resolvedUrls!.local[0]!
    browser = await chromium.launch({ executablePath: findChromium(), ...options })
  })
  afterAll(async () => {
    await browser?.close()
    await server?.close()
  })
  afterEach(async () => {
    // A page that is left open goes on taking time from the next.
    await Promise.all(browser.contexts().map(context => context.close()))
    await tell('calm')
    expect(faults.splice(0), 'the console stays clean').toEqual([])
  })

  const tell = (aid: string, how: object = {}) =>
    fetch(`${address}demo/${aid}`, { method: 'POST', body: JSON.stringify(how) })

  async function open(at = '', viewport = { width: 390, height: 844 }): Promise<Page> {
    const context = await browser.newContext({
      ...{ viewport, hasTouch: true, isMobile: true, locale: 'zh-CN' },
      // What a worker has kept would hide what the app loads, and when.
      serviceWorkers: 'block',
      ...settings,
    })
    const page = await context.newPage()
    page.setDefaultTimeout(8000)
    page.on('pageerror', failure => faults.push(String(failure)))
    page.on('console', message => {
      // A cut network is a case here, not a fault.
      if (message.type() === 'error' && !/Failed to load resource|net::ERR/.test(message.text()))
        faults.push(message.text())
    })
    const goBack = page.goBack.bind(page)
    page.goBack = async () => {
      await addressShown(page)
      return goBack()
    }
    await page.goto(address + at)
    return page
  }

  async function openAs(username: string, Name: string, at = '', viewport?: Viewport): Promise<Page> {
    const page = await open('', viewport)
    const who = { username, password: '123456', dbName: 'HX_ERP' }
    const answer = await fetch(address + 'erp/doLogin', { method: 'POST', body: JSON.stringify(who) })
    const { data } = (await answer.json()) as { data: { MobilePersonTable: [Record<string, string>] } }
    const record = {
      ...{ user: { id: 'D1' }, url: { u: address + 'erp' }, u: address + 'erp' },
      ...{ username, dbName: who.dbName, unitType: 'HX', Name },
      ...data.MobilePersonTable[0],
    }
    await page.evaluate(record => {
      for (const [key, value] of Object.entries(record))
        localStorage.setItem('baseStorageDate/' + key, JSON.stringify(value))
    }, record)
    // Another address of the same page would only be followed, not loaded.
    await page.goto('about:blank')
    await page.goto(address + at)
    return page
  }

  return {
    get address() {
      return address
    },
    /** A phone on which the app has never run; `at` is an address of the app such as "#/main". */
    open,
    /** A phone on which the warehouse keeper 王芳 is logged in. */
    openAsKeeper: (at?: string, viewport?: Viewport) => openAs('U0012', '王芳', at, viewport),
    /** A phone on which her manager 李建国 is. */
    openAsManager: (at?: string) => openAs('U0003', '李建国', at),
    /** Lets something go wrong with the calls of a path until the test ends. */
    trouble: (path: string, how: Omit<Trouble, 'path'>) => tell('trouble', { path, ...how }),
    /** The ERP server restarts, and has lost all batches of scanned codes. */
    restart: () => tell('restart'),
    /** What the demo servers have been asked under a path by this test. */
    async sent(path: string): Promise<Record<string, unknown>[]> {
      const answer = await tell('calls')
      const calls = (await answer.json()) as { path: string; body: Record<string, unknown> }[]
      return calls.filter(call => call.path === path).map(call => call.body)
    },
  }
}
