import { fileURLToPath } from 'node:url'
import { defineConfig } from 'vitest/config'
import walks from '../vitest.config.ts'

/** The walks that carry the day's work, on WebKit: bills by hand and by scanner, prices, and claims with photos. */
export default defineConfig({
  resolve: { alias: { 'playwright-core': fileURLToPath(new URL('playwright.ts', import.meta.url)) } },
  test: {
    ...walks.test,
    include: ['e2e/{expenses,sales,scannedReceipts,trustee}.test.ts'],
    globalSetup: ['e2e/build.ts', 'e2e/webkit/screen.ts'],
    // Once in some hundred pages this engine crashes by itself. What an app does to it happens again.
    retry: { count: 1, condition: /browser has crashed/ },
  },
})
