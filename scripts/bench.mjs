/** Measures the built app in Chromium and holds each figure against its budget. */
import './install.mjs'
import './browsers.mjs'
import { spawnSync } from 'node:child_process'

const { status } = spawnSync(
  'npx',
  ['--no-install', 'vitest', 'run', '--config', 'e2e/bench/vitest.config.ts'],
  {
    stdio: 'inherit',
    shell: process.platform === 'win32',
  },
)
process.exitCode = status ?? 1
