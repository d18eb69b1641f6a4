import { createPublicKey, hash, sign } from 'node:crypto'
import { readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { strToU8, zipSync, type Zippable } from 'fflate'
import { build, type Plugin } from 'vite'

/** The browsers of the oldest phones that the README names. */
export const OLDEST = ['safari16', 'chrome103', 'firefox112']

const publicKey = (key: string) =>
  createPublicKey(key).export({ type: 'spki', format: 'der' }).subarray(-32).toString('base64')

/**
 * Writes the resource package of a build beside it: the zip of its files, its version and the installation it is
 * for; and the signature.
 */
function writePackage(folder: string, version: string, installation: string, key: string) {
  const files: Zippable = { version: strToU8(version), installation: strToU8(installation) }
  for (const name of readdirSync(folder, { recursive: true, encoding: 'utf8' })) {
    const path = join(folder, name)
    if (statSync(path).isFile()) files[name.replaceAll('\\', '/')] = readFileSync(path)
  }
  const content = zipSync(files)
  const path = join(folder, '..', `app-${version}.wgt`)
  writeFileSync(path, content)
  writeFileSync(path + '.sig', sign(null, content, key))
}

/** Builds the worker that keeps the app on the phone: a script of its own, which knows the files of the build. */
function buildWorker(folder: string, version: string, names: string[]) {
  const html = readFileSync(join(folder, 'index.html'), 'utf8')
  const hashed = names.map(name => {
    const content = readFileSync(join(folder, name))
    return ['/' + name, 'sha256-' + hash('sha256', content, 'base64')] as const
  })
  const files = Object.fromEntries(hashed)
  const id = hash('sha256', html + JSON.stringify(files)).slice(0, 8)
  return build({
    configFile: false,
    logLevel: 'error',
    define: { __APP_VERSION__: JSON.stringify(version), __BUILD__: JSON.stringify({ id, html, files }) },
    build: {
      outDir: folder,
      emptyOutDir: false,
      copyPublicDir: false,
      target: OLDEST,
      rolldownOptions: {
        input: 'src/platform/worker.ts',
        output: { format: 'iife', entryFileNames: 'worker.js' },
      },
    },
  })
}

/** What a build needs to live on phones. The key in the file that SIGNING_KEY names signs the package. */
export function release(): Plugin {
  let version = ''
  let installation = ''
  return {
    name: 'release',
    apply: 'build',
    configResolved({ define, env }) {
      version = JSON.parse(define?.__APP_VERSION__ as string) as string
      installation = (env.VITE_INSTALLATION as string | undefined) ?? ''
      const key = process.env.SIGNING_KEY
      if (key && publicKey(readFileSync(key, 'utf8')) !== env.VITE_UPDATE_KEY)
        throw new Error(
          'VITE_UPDATE_KEY does not belong to SIGNING_KEY: this build would take no later package',
        )
    },
    async writeBundle({ dir }, bundle) {
      const assets = Object.keys(bundle).filter(name => name.startsWith('assets/'))
      const key = process.env.SIGNING_KEY
      // Before there is a worker: on a phone it always comes from the web server.
      if (key) writePackage(dir!, version, installation, readFileSync(key, 'utf8'))
      await buildWorker(dir!, version, ['icon.svg', ...assets])
    },
  }
}
