import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { matrixText, type Package } from '../demo/packages.ts'
import { nameOf } from './documents.ts'
import { camera, type Scene } from './film.ts'
import { button, top } from './forms.ts'

/** A package bears a barcode and a matrix code; every other one is held so that the matrix code is seen. */
const codeOn = (pack: Package, place: number): Scene['code'] =>
  place % 2 ? { bcid: 'datamatrix', text: matrixText(pack) } : { bcid: 'code128', text: pack.code }

/** A phone's camera before which packages are held. */
export function scanner() {
  const { args, sees } = camera()

  /** Opens the scanner, and holds packages before the camera, one after another. */
  async function show(page: Page, is: '添加' | '移除', held: Package[]) {
    const scenes = held.map((pack, place) => ({ code: codeOn(pack, place), seconds: 3 }))
    sees([{ seconds: 1 }, ...scenes, { seconds: 30 }])
    await button(page, `扫码${is}`).click()
  }

  /** Leaves the scanner once it has these packages, of which the bill's lines are made. */
  async function done(page: Page, had: Package[]) {
    await expect.poll(() => page.locator('.scan-list li').count(), { timeout: 12_000 }).toBe(had.length)
    await button(page, '完成').click()
    const codes = top(page).locator('.scanned small')
    await expect.poll(() => codes.allTextContents()).toEqual(had.map(({ code }) => code))
    for (const pack of had)
      await top(page)
        .locator('.scanned-lines li', { hasText: nameOf(pack) })
        .first()
        .waitFor()
  }

  return {
    args,
    async scan(page: Page, is: '添加' | '移除', held: Package[], had = held) {
      await show(page, is, held)
      await done(page, had)
    },
    /** Holds goods before the camera that the cited document does not name, and then some that it does. */
    async scanAfterForeign(page: Page, foreign: Package, pack: Package) {
      await show(page, '添加', [foreign, pack])
      await page.getByRole('dialog').getByText('不在引用的单据中').waitFor({ timeout: 15_000 })
      await button(page, '确定').click()
      await done(page, [pack])
    },
  }
}
