import { defineConfig } from 'vitest/config'

// Packages come from a server of their own. Builds and previews must agree on it.
process.env.VITE_SERVERS = 'http://localhost:*'

/** Walks through the built app in a real browser; each file talks to demo servers of its own. */
export default defineConfig({
  test: {
    include: ['e2e/**/*.test.ts'],
    globalSetup: 'e2e/build.ts',
    testTimeout: 120_000,
    // A busy machine draws its pages later.
    expect: { poll: { timeout: 8000 } },
    hookTimeout: 60_000,
    maxWorkers: 4,
  },
})
