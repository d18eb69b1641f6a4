/** Runs everything that must hold. Ends with an error when any of it doesn't. */
import './install.mjs'
import { spawn } from 'node:child_process'
import { hasWebKit } from './browsers.mjs'

/**
 * The name becomes the file, as in test-results/units.json, so that one run does not overwrite the
 * figures of another.
 */
const results = name => [
  '--reporter=default',
  '--reporter=json',
  `--outputFile.json=test-results/${name}.json`,
]

/** What runs at the same time is told one after the other. */
function run(what, program, ...options) {
  // The promise is never rejected and tells failure by false, so one failed check does not cut
  // short the waiting for the others.
  return new Promise(resolve => {
    const started = Date.now()
    const output = []
    const work = spawn('npx', ['--no-install', program, ...options], {
      stdio: ['ignore', 'pipe', 'pipe'],
      shell: process.platform === 'win32',
    })
    // Output is held back until the program ends, since parts of parallel runs would mix on the
    // screen. It is shown after a failure, and for vitest after a success, too.
    for (const stream of [work.stdout, work.stderr]) stream.on('data', part => output.push(part))
    work.on('close', code => {
      const seconds = ((Date.now() - started) / 1000).toFixed(0)
      if (code || program === 'vitest') process.stdout.write(Buffer.concat(output))
      console.log(`${code ? 'FAILED' : 'ok'}  ${what} (${seconds} s)`)
      resolve(code === 0)
    })
  })
}

/**
 * The first four run side by side; the walks in Chromium start when those have ended, whether or
 * not they passed.
 */
const passed = [
  ...(await Promise.all([
    run('types', 'vue-tsc', '--noEmit'),
    run('lint', 'eslint', '.'),
    run('format', 'prettier', '--check', '.'),
    run('unit tests', 'vitest', 'run', ...results('units')),
  ])),
  await run('walks in Chromium', 'vitest', 'run', '--config', 'e2e/vitest.config.ts', ...results('walks')),
]
const onWebKit = ['run', '--config', 'e2e/webkit/vitest.config.ts', ...results('webkit')]
if (hasWebKit()) passed.push(await run('walks in WebKit', 'vitest', ...onWebKit))
else console.log('left out  walks in WebKit: there is no WebKitWebDriver, or no Xvfb')
process.exitCode = passed.every(Boolean) ? 0 : 1
