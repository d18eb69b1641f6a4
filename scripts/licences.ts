import { readdirSync, readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

const PACKAGES = new URL('../node_modules/', import.meta.url)

/** The licence that lies in a package. */
function licenceOf(name: string) {
  const folder = new URL(name + '/', PACKAGES)
  const file = readdirSync(folder).find(file => /^licen[cs]e/i.test(file))
  if (!file) throw new Error(`${name} comes without a licence: see scripts/licences.ts`)
  return readFileSync(new URL(file, folder), 'utf8').trim()
}

/**
 * Puts the notices that the libraries in the app ask for beside it: whoever gets a build gets them, too, and the app
 * itself loads none.
 */
export const licences = (libraries: string[]): Plugin => ({
  name: 'licences',
  apply: 'build',
  generateBundle() {
    const texts = libraries.map(name => [name, licenceOf(name)])
    // The barcode reader is compiled of zxing-cpp, whose licence it only names. The compiler has the same one.
    texts.push(['zxing-cpp', licenceOf('typescript')])
    const source = texts.map(([name, text]) => `# ${name}\n\n${text}\n`).join('\n\n')
    // Web servers mostly don't tell how a text is written: its first sign does.
    this.emitFile({ type: 'asset', fileName: 'licences.txt', source: '\uFEFF' + source })
  },
})
