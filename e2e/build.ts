import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build } from 'vite'
import type { TestProject } from 'vitest/node'

declare module 'vitest' {
  interface ProvidedContext {
    dist: string
  }
}

/** Builds the app into a folder of this run's own, so that several runs can stand side by side. */
export async function setup(project: TestProject) {
  const dist = await mkdtemp(join(tmpdir(), 'walks-'))
  // What is walked through and measured is what users get, not a build for tests.
  process.env.NODE_ENV = 'production'
  await build({ logLevel: 'error', build: { outDir: dist, emptyOutDir: true, manifest: true } })
  project.provide('dist', dist)
  return () => rm(dist, { recursive: true })
}
