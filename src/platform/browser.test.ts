import { resolveObjectURL } from 'node:buffer'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { beforeEach, expect, it, vi } from 'vitest'
import { browser, modelOf } from './browser'
import type { View } from './phone'

beforeEach(() => void vi.unstubAllGlobals())

it.each([
  ['(Linux; Android 13; PGT-AN10 Build/HUAWEIPGT; wv) AppleWebKit/537.36', 'PGT-AN10'],
  ['(Linux; U; Android 9; zh-cn; Redmi Note 7 Build/PKQ1) AppleWebKit/537.36', 'Redmi Note 7'],
  ['(iPhone; CPU iPhone OS 17_0 like Mac OS X) AppleWebKit/605.1.15', 'iPhone'],
  ['(Android 13; Mobile; rv:109.0) Gecko/115.0', ''],
])('reads the model of the phone from %s', (system, model) => {
  expect(modelOf(`Mozilla/5.0 ${system}`)).toBe(model)
})

it('keeps the id of a phone whose store is full for as long as the app runs', () => {
  const full = () => {
    throw new DOMException('', 'QuotaExceededError')
  }
  vi.stubGlobal('localStorage', { getItem: () => null, setItem: full })
  expect(browser.device.id).toMatch(/^[0-9a-f]{32}$/)
  expect(browser.device.id).toBe(browser.device.id)
})

it('goes on from memory where the user lets sites keep nothing', async () => {
  vi.resetModules()
  const { browser } = await import('./browser')
  const blocked = () => {
    throw new DOMException('', 'SecurityError')
  }
  vi.stubGlobal('localStorage', { getItem: blocked })
  vi.stubGlobal('navigator', Object.defineProperty({}, 'serviceWorker', { get: blocked }))
  const { texts, packages } = browser
  texts.set('a', '1')
  packages.started()
  expect([texts.lasting, texts.get('a'), texts.keys()]).toEqual([false, '1', ['a']])
  expect(await packages.takesResources('9.0')).toBe(false)
})

const link = { click: vi.fn() } as unknown as HTMLAnchorElement

it.each([
  ['in a tab of its own after a tap', 'application/pdf', true, { target: '_blank' }],
  [
    'as a download when the tap is long past: no tab would open',
    'application/pdf',
    false,
    { download: '图纸' },
  ],
  ['as a download when no browser shows it', 'application/zip', true, { download: '图纸' }],
  ['as a download when a page hides in it', 'image/png, text/html', true, { download: '图纸' }],
])('opens a file %s', async (_, type, isActive, expected) => {
  const opened = { ...link }
  vi.stubGlobal('document', { createElement: () => opened })
  vi.stubGlobal('navigator', { userActivation: { isActive } })
  await browser.files.open(Promise.resolve(new Blob(['x'], { type })), '图纸')
  const { target, download } = opened
  expect({ target, download }).toEqual({ target: undefined, download: undefined, ...expected })
})

it('shows a picture on a light ground, in a page in which nothing of the file stands', async () => {
  const opened = { ...link }
  vi.stubGlobal('document', { createElement: () => opened })
  vi.stubGlobal('navigator', {})
  const file = new Blob(['<script>'], { type: 'image/png' })
  await browser.files.open(Promise.resolve(file), '<script>.png')
  const page = await resolveObjectURL(opened.href)!.text()
  expect(page).toContain('<body bgcolor="#e6e6e6">')
  expect(page).not.toContain('<script>')
  const [, picture = ''] = /<img src="(.+)">/.exec(page)!
  expect(await resolveObjectURL(picture)!.text()).toBe('<script>')
})

it.each([
  ['shows the file in it', new Blob(['x'], { type: 'image/png' }), 'replace'],
  ['closes it when no file comes', undefined, 'close'],
])('opens a tab in the tap itself on an iPhone, and %s', async (_, file, expected) => {
  let done = ''
  const tab = {
    document: { body: { append() {} } },
    location: { replace: () => (done = 'replace') },
    close: () => (done = 'close'),
  }
  const open = vi.fn(() => tab)
  vi.stubGlobal('window', { open })
  vi.stubGlobal('navigator', { vendor: 'Apple Computer, Inc.' })
  const opened = browser.files.open(Promise.resolve(file), '图纸.PNG')
  expect(open).toHaveBeenCalled()
  await opened
  expect(done).toBe(expected)
})

it('takes a tap on the page for the end of a choice that an older browser does not tell', async () => {
  const former = Object.getOwnPropertyDescriptor(Array, 'fromAsync')
  Reflect.deleteProperty(Array, 'fromAsync')
  vi.stubGlobal('document', { createElement: () => ({ click() {} }) })
  const listen = vi.fn()
  vi.stubGlobal('addEventListener', listen)
  vi.useFakeTimers()
  const chosen = browser.photos.choose()
  const [[, tap]] = listen.mock.calls as [[string, () => void]]
  tap()
  vi.runAllTimers()
  expect(await chosen).toEqual([])
  vi.useRealTimers()
  if (former) Object.defineProperty(Array, 'fromAsync', former)
})

const phone = { width: 390, height: 844, scale: 1, offsetTop: 0, clientHeight: 844 }
const rest = { above: 0, below: 0, height: 844, keyboard: false }
it.each([
  ['nothing lies before it', {}, rest],
  ['an address bar comes', { height: 780, clientHeight: 780 }, { ...rest, height: 780 }],
  [
    'the keyboard makes the app lower',
    { height: 508, clientHeight: 508 },
    { ...rest, height: 508, keyboard: true },
  ],
  [
    'the keyboard lies over the app, which slides up',
    { height: 508, offsetTop: 200 },
    { above: 200, below: 136, height: 508, keyboard: true },
  ],
  ['two fingers have made it larger', { width: 195, height: 422, scale: 2, offsetTop: 300 }, rest],
  [
    'the keyboard opens after that',
    { width: 195, height: 254, scale: 2, offsetTop: 400 },
    { above: 0, below: 336, height: 508, keyboard: true },
  ],
])('tells what can be seen of the app when %s', (_, change, expected) => {
  const view = Object.assign(new EventTarget(), phone)
  vi.stubGlobal('window', { visualViewport: view })
  vi.stubGlobal('document', { documentElement: view })
  vi.stubGlobal('addEventListener', () => {})
  let seen: View | undefined
  browser.onView(now => (seen = now))
  Object.assign(view, change).dispatchEvent(new Event('resize'))
  expect(seen).toEqual(expected)
})

it('gives up a download that stops halfway, and waits for one that is only slow', async () => {
  const server = createServer(({ url }, answer) => {
    let parts = 0
    const timer = setInterval(() => {
      if (++parts < 5) answer.write('part')
      else if (url === '/slow') answer.end()
      else clearInterval(timer)
    }, 250)
    answer.on('close', () => clearInterval(timer))
  }).listen(0)
  const address = `http://localhost:${(server.address() as AddressInfo).port}`
  const get = (path: string) => browser.files.download(address + path, { timeout: 2000 })
  expect((await get('/slow')).file.size).toBe(16)
  await expect(get('/cut')).rejects.toThrow('No answer')
  server.close()
})
