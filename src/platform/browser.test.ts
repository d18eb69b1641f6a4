import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { expect, it, vi } from 'vitest'
import { browser, modelOf } from './browser'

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
  await browser.files.open(new Blob(['x'], { type }), '图纸')
  const { target, download } = opened
  expect({ target, download }).toEqual({ target: undefined, download: undefined, ...expected })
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
