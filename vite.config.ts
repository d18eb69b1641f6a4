import { readFileSync } from 'node:fs'
import vue from '@vitejs/plugin-vue'
import type { Plugin } from 'vite'
import { defineConfig } from 'vitest/config'
import { demoServers } from './demo/index.ts'
import { licences } from './scripts/licences.ts'
import { protection } from './scripts/protection.ts'
import { OLDEST, release } from './scripts/release.ts'

const { version, dependencies } = JSON.parse(
  readFileSync(new URL('package.json', import.meta.url), 'utf8'),
) as { version: string; dependencies: Record<string, string> }

/** Vite's own loader never gets a module that once failed to come. */
function loader(): Plugin {
  let isReplaced = false
  return {
    name: 'loader',
    transform: {
      filter: { id: /vite\/preload-helper/ },
      handler() {
        isReplaced = true
        return `export { loadWith as __vitePreload } from '/src/platform/modules.ts'`
      },
    },
    generateBundle() {
      if (!isReplaced)
        this.error('Vite calls its loader by another name now: src/platform/modules.ts has no effect')
    },
  }
}

/** Vue writes into each component what only its developer tools and the compiler ask for. */
const nameless: Plugin = {
  name: 'nameless',
  apply: 'build',
  transform: {
    filter: { id: /\.vue/ },
    handler: code => code.replace(/__name: "\w+",/, '').replace('/*@__PURE__*/ _defineComponent({', '({'),
  },
}

/** The app takes no roots or powers: what it never calculates is left out. `globals.d.ts` declares the rest. */
const decimals: Plugin = {
  name: 'decimals',
  apply: 'build',
  transform: {
    filter: { id: /big\.mjs/ },
    handler: code =>
      code.replace(
        /\nP\.(abs|gte|lte|mod|neg|pow|prec|sqrt|toExponential|toNumber|toPrecision|valueOf) = [^]*?\n};/g,
        '',
      ),
  },
}

export default defineConfig({
  define: { __APP_VERSION__: JSON.stringify(version) },
  plugins: [
    // What never changes is made anew with each drawing: that takes no longer, and the app is a page of code shorter.
    vue({
      features: { optionsAPI: false },
      template: { compilerOptions: { hoistStatic: false, cacheHandlers: false } },
    }),
    nameless,
    decimals,
    protection(),
    demoServers(),
    loader(),
    licences(Object.keys(dependencies)),
    release(),
  ],
  build: {
    target: OLDEST,
    modulePreload: { polyfill: false },
    // All styles resemble one another, and compress better together.
    cssCodeSplit: false,
    rolldownOptions: {
      output: {
        codeSplitting: {
          // Few files are here sooner than many, and compress better. Each also holds what it needs of what none before
          // it has: so the start gets nothing of the scanner, and the scanner nothing of the bills.
          groups: [
            { name: 'index', tags: ['$initial'] },
            { name: 'updates', test: /\/src\/(shell\/system|platform\/packages)/ },
            { name: 'camera', test: /\/src\/platform\/(camera|photos|pictures|shrinking)\.ts/ },
            { name: 'scan', test: /\/src\/kit\/scan\// },
            { name: 'kit', test: /\/src\/(kit|refer|bills)\// },
            // Much the same bills, with the scanner in hand or without, for the same people.
            { name: 'stock', test: /\/src\/((WareHouse|Trustee)(Bar)?|WorkShop|SFLC)\// },
          ],
        },
      },
    },
  },
  test: {
    include: ['src/**/*.test.ts', 'demo/**/*.test.ts'],
    // A busy machine is no fault of the code.
    testTimeout: 30_000,
    hookTimeout: 60_000,
  },
})
