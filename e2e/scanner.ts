import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import type { Package } from '../demo/packages.ts'
import { camera } from './film.ts'
import { button } from './forms.ts'

/** A phone's camera before which packages are held. */
export function scanner() {
  const { args, sees } = camera()

  /** Opens the scanner, and holds packages before the camera, one after another. */
  async function show(page: Page, is: '添加' | '移除', held: Package[]) {
    sees([
      { seconds: 1 },
      ...held.map(({ code }) => ({ code: { bcid: 'code128', text: code } as const, seconds: 3 })),
      { seconds: 30 },
    ])
    await button(page, `扫码${is}`).click()
  }

  /** Leaves the scanner once it has these codes. */
  async function done(page: Page, had: Package[]) {
    await expect.poll(() => page.locator('.scan-list li').count(), { timeout: 12_000 }).toBe(had.length)
    await button(page, '完成').click()
    const codes = page.locator('.window:not(.covered) .batch small')
    await expect.poll(() => codes.allTextContents()).toEqual(had.map(({ code }) => code))
  }

  return {
    args,
    show,
    done,
    async scan(page: Page, is: '添加' | '移除', held: Package[], had: Package[]) {
      await show(page, is, held)
      await done(page, had)
    },
  }
}
