import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { phones } from '../phone.ts'
import { figure, often, slowCpu } from './figure.ts'

const phone = phones()

/** A photo as a phone takes it: 12 megapixels, with as much to see in it as a till receipt on a table. */
async function photograph() {
  const [width, height] = [4000, 3000]
  const canvas = new OffscreenCanvas(width, height)
  const paper = canvas.getContext('2d')!
  paper.fillStyle = '#8a6f55'
  paper.fillRect(0, 0, width, height)
  for (let spot = 0; spot < 60_000; spot++) {
    paper.fillStyle = `hsl(${(spot * 37) % 60} 30% ${30 + ((spot * 13) % 50)}%)`
    paper.fillRect((spot * 7919) % width, (spot * 104_729) % height, 24, 6)
  }
  const photo = await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.95 })
  return btoa(
    Array.from(new Uint8Array(await photo.arrayBuffer()), byte => String.fromCharCode(byte)).join(''),
  )
}

figure('a photo of 12 megapixels made small and shown', 1200, 'ms', async () => {
  const page = await phone.openAsKeeper('#/reimburse/BXReimburseApplyCreate')
  // Chosen from the disk, as from a phone's album: handed over as text it would take longer than all the rest.
  const album = mkdtempSync(join(tmpdir(), 'album-'))
  const photo = join(album, 'IMG_1.jpg')
  writeFileSync(photo, Buffer.from(await page.evaluate(photograph), 'base64'))
  await slowCpu(page)
  let taken = 0
  const time = await often(async () => {
    const [chooser] = await Promise.all([
      page.waitForEvent('filechooser'),
      page.getByRole('button', { name: '从手机相册选择' }).click(),
    ])
    const start = Date.now()
    await chooser.setFiles(photo)
    await page.locator(`.photos li:nth-child(${++taken}) img`).waitFor()
    return Date.now() - start
  }, 4)
  rmSync(album, { recursive: true })
  return time
})
