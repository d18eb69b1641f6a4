import { defineConfig } from 'vitest/config'

/** One figure at a time, so that none slows another down. */
export default defineConfig({
  test: {
    include: ['e2e/bench/**/*.bench.ts'],
    globalSetup: 'e2e/build.ts',
    reporters: ['./e2e/bench/table.ts'],
    fileParallelism: false,
    testTimeout: 150_000,
    hookTimeout: 60_000,
  },
})
