import { generateKeyPairSync } from 'node:crypto'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build } from 'vite'
import type { TestProject } from 'vitest/node'

declare module 'vitest' {
  interface ProvidedContext {
    dist: string
    /** The public key whose signature the built app trusts; the private one lies where SIGNING_KEY says. */
    updateKey: string
  }
}

/** Builds the app into a folder of this run's own, so that several runs can stand side by side. */
export async function setup(project: TestProject) {
  const folder = mkdtempSync(join(tmpdir(), 'walks-'))
  const dist = join(folder, 'web')
  // What is walked through and measured is what users get, not a build for tests.
  process.env.NODE_ENV = 'production'
  const { publicKey, privateKey } = generateKeyPairSync('ed25519')
  const updateKey = publicKey.export({ type: 'spki', format: 'der' }).subarray(-32).toString('base64')
  process.env.VITE_UPDATE_KEY = updateKey
  process.env.SIGNING_KEY = join(folder, 'key.pem')
  writeFileSync(process.env.SIGNING_KEY, privateKey.export({ type: 'pkcs8', format: 'pem' }))
  await build({ logLevel: 'error', build: { outDir: dist, emptyOutDir: true, manifest: true } })
  project.provide('dist', dist)
  project.provide('updateKey', updateKey)
  return () => rmSync(folder, { recursive: true })
}
