/*
 * Times what happens to large photos: making them small and showing them on a slow CPU, and
 * storing three of them over a slow line. A picture is painted in the page, written to a temporary
 * folder and handed to the app through the file chooser. The clocks run in the test's own process,
 * unlike those that run inside a page.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { listed } from '../documents.ts'
import { withInfo } from '../forms.ts'
import { phones } from '../phone.ts'
import { figure, often, slowCpu } from './figure.ts'

const phone = phones()

/** A photo as a phone takes it: 12 megapixels, with so much to see in it that 1 MB is left when it has been made small. */
async function photograph() {
  const [width, height] = [4000, 3000]
  const canvas = new OffscreenCanvas(width, height)
  const paper = canvas.getContext('2d')!
  paper.fillStyle = '#8a6f55'
  paper.fillRect(0, 0, width, height)
  // Scatters the spots by arithmetic, so that each run gets the same picture: spot 1 has hue 37
  // and lightness 18%, and lies at 3919, 1047.
  for (let spot = 0; spot < 35_000; spot++) {
    paper.fillStyle = `hsl(${(spot * 37) % 60} 60% ${5 + ((spot * 13) % 95)}%)`
    paper.fillRect((spot * 7919) % width, Math.floor(spot * 1047.29) % height, 24, 6)
  }
  const photo = await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.95 })
  // What evaluate returns has to survive the way out of the page, so the bytes travel as base64
  // text.
  return btoa(
    Array.from(new Uint8Array(await photo.arrayBuffer()), byte => String.fromCharCode(byte)).join(''),
  )
}

/** Chosen from the disk, as from a phone's album: handed over as text it would take longer than all the rest. */
async function inAlbum(page: Page) {
  const album = mkdtempSync(join(tmpdir(), 'album-'))
  const photo = join(album, 'IMG_1.jpg')
  writeFileSync(photo, Buffer.from(await page.evaluate(photograph), 'base64'))
  return { photo, throwAway: () => rmSync(album, { recursive: true }) }
}

async function choose(page: Page, ...photos: string[]) {
  // The wait for the chooser begins before the click, or its event could be missed.
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByRole('button', { name: '从手机相册选择' }).click(),
  ])
  const start = Date.now()
  await chooser.setFiles(photos)
  return start
}

figure('a photo of 12 megapixels made small and shown', 1200, 'ms', async () => {
  const page = await phone.openAsKeeper('#/reimburse/BXReimburseApplyCreate')
  const { photo, throwAway } = await inAlbum(page)
  await slowCpu(page)
  // Photos pile up on the page, so turn 3 waits for the third one. Of four turns, often returns
  // the quickest.
  let taken = 0
  const time = await often(async () => {
    const start = await choose(page, photo)
    await page.locator(`.photos li:nth-child(${++taken}) img`).waitFor()
    return Date.now() - start
  }, 4)
  throwAway()
  return time
})

figure('three large photos stored over a line of 400 kbit/s', 100, 's', async () => {
  const claims = listed('/admin/BX_ReimburseApply_QueryCondition', { ApplyStatusCode: '01' })
  const { ReimburseApplyMainID: id } = claims.at(-1)!
  const page = await phone.openAsKeeper('#/' + withInfo('reimburse/BXReimburseApplyUpdate', { id }))
  const { photo, throwAway } = await inAlbum(page)
  await choose(page, photo, photo, photo)
  // With all three shown, the files on disk can go and the line can be slowed without slowing this
  // preparation.
  await page.locator('.photos li:nth-child(3) img').waitFor()
  throwAway()
  // The browser takes bytes per second: 400,000 bits are 50,000 bytes, so 1 MB needs 20 s.
  const speed = 400_000 / 8
  const line = { offline: false, latency: 100, downloadThroughput: speed, uploadThroughput: speed }
  await (await page.context().newCDPSession(page)).send('Network.emulateNetworkConditions', line)
  const start = Date.now()
  await page.getByRole('button', { name: '保存' }).click()
  // Waits longer than the budget of 100 s, so that a time slightly over it is still reported as a
  // figure.
  await page.getByText('修改完成!').last().waitFor({ timeout: 120_000 })
  return (Date.now() - start) / 1000
})
