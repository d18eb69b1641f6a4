import { execFileSync } from 'node:child_process'
import { chromium, type Browser, type LaunchOptions, type Page } from 'playwright-core'
import { preview } from 'vite'
import { afterAll, afterEach, beforeAll, expect } from 'vitest'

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

/** Serves the built app with fresh demo servers for one test file, and gives phones to walk with. */
export function phones(options: LaunchOptions = {}) {
  let browser: Browser
  let server: Awaited<ReturnType<typeof preview>>
  let address = ''
  const faults: string[] = []

  beforeAll(async () => {
    server = await preview({ logLevel: 'error', preview: { port: 5200 + Math.floor(Math.random() * 4000) } })
    address = server.resolvedUrls!.local[0]!
    browser = await chromium.launch({ executablePath: findChromium(), ...options })
  })
  afterAll(async () => {
    await browser?.close()
    await server?.close()
  })
  afterEach(() => {
    expect(faults.splice(0), 'the console stays clean').toEqual([])
  })

  return {
    get address() {
      return address
    },
    /** A phone on which the app has never run; `at` is an address of the app such as "#/main". */
    async open(at = '', viewport = { width: 390, height: 844 }): Promise<Page> {
      const context = await browser.newContext({ viewport, hasTouch: true, isMobile: true, locale: 'zh-CN' })
      const page = await context.newPage()
      page.setDefaultTimeout(8000)
      page.on('pageerror', failure => faults.push(String(failure)))
      page.on('console', message => {
        // A cut network is a case here, not a fault.
        if (message.type() === 'error' && !/Failed to load resource|net::ERR/.test(message.text()))
          faults.push(message.text())
      })
      await page.goto(address + at)
      return page
    },
  }
}
