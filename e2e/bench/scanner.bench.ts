import { gzipSync } from 'node:zlib'
import type { Page, Response } from 'playwright-core'
import { cameraSees } from '../film.ts'
import { button } from '../forms.ts'
import { phones } from '../phone.ts'
import { figure, memoryOf, often, slowCpu } from './figure.ts'

/** A code comes into view every four seconds; no server knows it. */
const phone = phones({
  args: cameraSees([{ seconds: 2 }, { code: { bcid: 'code128', text: 'NOBODYS' }, seconds: 2 }]),
})

declare const times: { seen: number; asked: number }

/** Notes when the white paper of a code fills the picture, and when the page asks for the code. */
function watchTheClock() {
  const times = { seen: 0, asked: 0 }
  Object.assign(window, { times })
  const post = window.fetch
  window.fetch = (address, options) => {
    if (String(address).endsWith('/ScanningBar')) times.asked = performance.now()
    return post(address, options)
  }
  const corner = new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true })!
  let white = false
  const look = (video: HTMLVideoElement) => {
    corner.drawImage(video, 0, 0, 1, 1)
    const light = corner.getImageData(0, 0, 1, 1).data[0]! > 200
    if (light && !white) times.seen = performance.now()
    white = light
    video.requestVideoFrameCallback(() => look(video))
  }
  look(document.querySelector('video')!)
}

figure('from a code in view to its request', 250, 'ms', async () => {
  const page = await phone.openAsKeeper('#/kit/saoma')
  await slowCpu(page)
  await page.locator('.camera-aim').waitFor()
  await page.evaluate(watchTheClock)
  // The first code may have come before the clock.
  await page.getByRole('button', { name: '确定' }).click()
  return often(async () => {
    await page.getByRole('button', { name: '确定' }).click()
    return page.evaluate(() => times.asked - times.seen)
  }, 5)
})

figure('what a scanner loads, compressed', 450, 'KB', async () => {
  const page = await phone.openAsKeeper('#/main')
  const files: Response[] = []
  page.on('response', answer => void (/\.(js|css|wasm)$/.test(answer.url()) && files.push(answer)))
  await page.goto(phone.address + '#/kit/saoma')
  await page.locator('.camera-aim').waitFor()
  // The browser has a script in its store when it loads what was fetched as a text.
  const once = new Map(files.map(file => [file.url(), file]))
  const sizes = await Promise.all([...once.values()].map(async file => gzipSync(await file.body()).length))
  return sizes.reduce((all, size) => all + size, 0) / 1000
})

async function visitScanner(page: Page, times: number) {
  for (let left = times; left > 0; left--) {
    await button(page, '扫码添加').click()
    await page.locator('.camera-aim').waitFor()
    // A visit without a picture is none.
    await page.waitForTimeout(200)
    await button(page, '完成').click()
    await page.locator('.camera').waitFor({ state: 'detached' })
  }
  // Chromium itself holds on to a camera for ten seconds, and tidies up when it likes.
  const held: number[] = []
  for (let look = 0; look < 5; look++) {
    await page.waitForTimeout(3000)
    held.push(await memoryOf(page))
  }
  return Math.min(...held)
}

figure('what a visit to the scanner leaves behind in memory', 0.1, 'MB', async () => {
  const page = await phone.openAsKeeper('#/WareHouseBar/KFMoveOutBarCreate')
  const before = await visitScanner(page, 20)
  return ((await visitScanner(page, 60)) - before) / 60
})
